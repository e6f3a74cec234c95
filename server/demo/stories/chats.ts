/*
 * Describes the conversations of the demo community: what was said, by whom, in which room and how
 * long ago. A chat consists of sittings, and a sitting of lines that share one age. Nearly
 * everything is written out by hand; only the bird count is calculated, to get a room with far
 * more messages than anybody would type. The parts are joined into a single list at the end, which
 * is what other modules import. Nothing is stored here, and times are given as distances into the
 * past, not as dates.
 */
import { read } from './articles.ts';
import type { Age } from './card.ts';

/** A message: "meera: text", or with more than words. Texts may hold `@{fatima}` and the `{links}` of this server. */
export type Line = string | { by: string; text?: string; files?: string[]; answers?: string; deleted?: true };

/** What was written in one go. The age is that of its first message. */
interface Sitting extends Age {
  /**
   * In the order in which they were written. In the short form the author ends at the first colon,
   * because the text may have colons of its own, as in asha's message about the app for boats. The
   * long form is needed for files, for answers and for deleted messages, which keep their text
   * here. `answers` quotes the opening words of an earlier message in the same chat: 'Is there
   * parking' stands for member4's question. Whoever rewrites the beginning of a quoted message has
   * to change the quote as well.
   */
  lines: Line[];
}

/**
 * The form of `room` tells the two kinds of chat apart: a pair of identities for a private
 * conversation, a single string for a zone. In a pair, every line comes from one of the two
 * identities named there. A mask counts as an identity of its own, so its lines have to be signed
 * with the mask too, as "fatima's mask" does; the plain name would belong to somebody who isn't in
 * that room.
 */
export interface DemoChat {
  /** Two identities, or a zone. */
  room: [string, string] | string;
  /**
   * From the oldest to the newest, in every chat below. The parts of an age add up, and `ago` in
   * server/demo/seed.ts, which takes the same three fields, counts a missing one as zero: `days:
   * 9, hours: 2` lies nine days and two hours back, `days: 3` exactly three days. `unread` counts
   * from the end of the last sitting, so a sitting added after it changes which messages are
   * unread.
   */
  sittings: Sitting[];
  /** So many of the last messages are unread by those who didn't write them. */
  unread?: number;
}

/**
 * The longest of the handwritten chats, with eight sittings from nine days ago until 24 minutes
 * ago. It has nearly everything that a message can contain: pictures, sound, film, a PDF, two
 * files at once, deleted messages and answers. One answer reaches back over several sittings: 'I
 * have a first slide.' was written eight days ago and is quoted two days ago. The two invitations
 * to a video session have the same words, including the double space, and differ only in the link,
 * `{ended meeting}` or `{running meeting}`. The three unread messages are the last three, all from
 * meera.
 */
const friends: DemoChat = {
  room: ['asha', 'meera'],
  sittings: [
    {
      days: 9,
      hours: 2,
      lines: [
        'meera: Are you still in the office?',
        'asha: Define office.',
        'meera: The place with the plant that we are killing.',
        'asha: Then yes.',
        'meera: Water it on your way out, please. Not coffee. Water.',
        'asha: It liked the coffee.',
        'meera: It had no choice!',
        'asha: Done. It looks surprised.',
      ],
    },
    {
      days: 8,
      hours: 5,
      lines: [
        'asha: The Makers want us to open the evening. Ten minutes, both of us.',
        'meera: About what?',
        'asha: Designing for slow networks. You suffer from it, I draw it.',
        'meera: Perfect division of labour.',
        'asha: I have a first slide.',
        { by: 'asha', files: ['scene-desk'] },
        'meera: That is a photograph of your desk.',
        'asha: It took forty seconds to load. That is the point!',
        'meera: Oh. OH. That is good.',
        { by: 'meera', text: 'I take back what I said about the gradient', deleted: true },
        'asha: What did you delete?',
        'meera: Praise. You would have got used to it.',
      ],
    },
    {
      days: 6,
      hours: 3,
      lines: [
        'meera: Listen to this. The lift in our building hums a tune now.',
        { by: 'meera', files: ['tune.mp3'] },
        'asha: Is it the one from the ice cream van?',
        'meera: I KNEW it.',
        'asha: Now I want ice cream.',
        'meera: It is half past ten.',
        'asha: And?',
        'meera: Corner shop. Five minutes.',
      ],
    },
    {
      days: 5,
      hours: 7,
      lines: [
        `asha: Good talk by somebody who built an app for boats: ${read('offline-first')}`,
        'meera: Boats! Of course. No network and a lot of time.',
        { by: 'meera', text: 'The sync part at minute 12 is what we need', answers: 'Good talk by somebody' },
        'asha: I watched it twice.',
        'meera: I am on the bus, I have watched four seconds of it. Three times.',
        'asha: You are our target group.',
        'meera: I am honoured.',
      ],
    },
    {
      days: 4,
      hours: 1,
      lines: [
        'asha: From this morning. Nobody awake but us and the cows.',
        { by: 'asha', files: ['clip-hills.mp4'] },
        'meera: You cycled up THERE?',
        'asha: Gurpreet says it is flat.',
        'meera: Gurpreet says that about stairs.',
        { by: 'asha', text: 'Here is his plan for next Sunday. Page 2 has the tea stalls.', files: ['ride-plan.pdf'] },
        'meera: Page 2 is all I need.',
        'meera: कल मिलते हैं? लेक वाले गेट पर?',
        'asha: हाँ! छह बजे। सच में छह।',
        'meera: सच में छह बजकर दस मिनट।',
      ],
    },
    {
      days: 2,
      hours: 4,
      lines: [
        'meera: Rehearsal! I have sent the link, are you coming?',
        "meera: You are invited to join  Meera Nair's video session. Please click on the link below to join the call.  {ended meeting}",
        'asha: Here, but you are frozen. You look wise.',
        'meera: Stay where you are, I’ll walk to the window.',
        'asha: Now I hear a pressure cooker.',
        'meera: That is my co-presenter.',
        'asha: Eleven minutes. We have to lose one.',
        { by: 'meera', text: 'Then the desk photograph goes', answers: 'I have a first slide.' },
        'asha: Never.',
        'meera: Fine, I’ll speak faster.',
      ],
    },
    {
      days: 1,
      hours: 3,
      lines: [
        'asha: They are streaming the evening for everybody who cannot come: {stream}',
        'meera: My mother will watch.',
        'asha: Mine too. They will comment.',
        'meera: In real time.',
        { by: 'asha', text: 'Two pictures from the sound check', files: ['scene-music', 'scene-lamps'] },
        'meera: Are those real flames?',
        'asha: They came with the room.',
        { by: 'asha', text: 'Wrong window, sorry', deleted: true },
        'meera: I saw nothing. It was a nice cat.',
      ],
    },
    {
      minutes: 24,
      lines: [
        'meera: Last question before tonight: who says hello first?',
        'asha: You. You have the voice, I have the clicker.',
        "meera: You are invited to join  Meera Nair's video session. Please click on the link below to join the call.  {running meeting}",
        'meera: Five minutes, just the first two sentences',
        'asha: Coming. Let me find a wall without laundry.',
        'meera: Bring the laundry. It is authentic.',
        { by: 'meera', files: ['scene-coffee'] },
        'meera: Your cup is waiting',
      ],
    },
  ],
  unread: 3,
};

/**
 * Private conversations, most of them with asha. She has two rooms with fatima, one with the
 * person and one with the mask, and kavya likewise talks to asha and to "asha's mask" separately;
 * the lines must not be mixed up, or a mask would be lifted. Where messages are unread, they all
 * come from the same person: the two in the chat with ravi are his last two, and asha's question
 * before them is read. The list isn't sorted by age: rahul, with 10 days, stands after tara, with
 * 20.
 */
const pairs: DemoChat[] = [
  {
    room: ['asha', 'ravi'],
    unread: 2,
    sittings: [
      {
        hours: 2,
        lines: [
          'asha: Is there a vegan version of your famous lentils?',
          'ravi: They have always been vegan. Nobody ever asked the lentils.',
          'ravi: Eight portions for tomorrow?',
          'ravi: Ten. I have met your friends.',
        ],
      },
    ],
  },
  {
    room: ['asha', 'lakshmi'],
    unread: 1,
    sittings: [
      {
        days: 1,
        hours: 6,
        lines: [
          'lakshmi: Dear Asha, the students loved your talk. One of them wants to become a "designer of queues".',
          'asha: That is the most useful designer there is!',
          'lakshmi: I told him to start with our canteen.',
        ],
      },
    ],
  },
  {
    room: ['asha', "fatima's mask"],
    sittings: [
      {
        days: 2,
        hours: 1,
        lines: [
          "fatima's mask: I liked what you wrote about asking for more money. May I ask you something without saying who I am?",
          'asha: Of course.',
          "fatima's mask: Did you ever regret it?",
          'asha: Only that I practised it in the lift, and the lift was full.',
        ],
      },
    ],
  },
  {
    room: ['asha', 'ben'],
    sittings: [
      {
        days: 3,
        lines: ['ben: The bridge holds.', 'asha: Was that in doubt?', 'ben: Only between two and four in the morning.'],
      },
    ],
  },
  {
    room: ['asha', 'fatima'],
    sittings: [
      {
        days: 3,
        hours: 5,
        lines: [
          'asha: Can I bring six people to the school on Saturday?',
          'fatima: Bring ten, the children want to give the tour themselves.',
          { by: 'fatima', files: ['school-yard'] },
        ],
      },
    ],
  },
  {
    room: ['asha', 'gurpreet'],
    sittings: [
      {
        days: 4,
        hours: 9,
        lines: ['gurpreet: Sunday, six o’clock, flat.', 'asha: How flat?', 'gurpreet: Flat in the middle.'],
      },
    ],
  },
  {
    room: ['asha', 'noor'],
    sittings: [
      {
        days: 6,
        lines: [
          'noor: आपकी किताब कल तक लौटानी है 🙂',
          'asha: एक दिन और? मैं आख़िरी अध्याय पर हूँ!',
          'noor: ठीक है। मैंने कुछ नहीं देखा।',
        ],
      },
    ],
  },
  {
    room: ['asha', 'chitra'],
    sittings: [
      {
        days: 8,
        lines: [
          'chitra: I have counted: you use the word "simple" in every second card.',
          'asha: It is that simple.',
          'chitra: 34.',
        ],
      },
    ],
  },
  {
    room: ['asha', 'kavya'],
    sittings: [
      {
        days: 12,
        lines: ['kavya: May I quote you on the signs for people who are late?', 'asha: Yes, but be on time with it.'],
      },
    ],
  },
  {
    room: ['asha', 'tara'],
    sittings: [{ days: 20, lines: ['tara: Happy birthday in advance, I will forget it again.'] }],
  },
  {
    room: ['asha', 'rahul'],
    sittings: [
      { days: 10, lines: ['rahul: The handle works! People smile at it.', 'asha: Told you. A handle is a face.'] },
    ],
  },
  {
    room: ['asha', 'zoya'],
    sittings: [
      { days: 41, lines: ['zoya: Greetings from a very small boat.', 'asha: How is the network?', 'zoya: Wet.'] },
    ],
  },
  {
    room: ['asha', 'vikram'],
    sittings: [{ days: 64, lines: ['vikram: The contract is fine. Sign on page 9, and keep the pen.'] }],
  },
  { room: ['asha', 'gita'], sittings: [{ days: 100, lines: ['gita: I am moving. Thank you for everything!'] }] },
  {
    room: ["asha's mask", 'kavya'],
    unread: 1,
    sittings: [
      {
        days: 2,
        lines: [
          "asha's mask: Your column about small talk made me miss my stop.",
          'kavya: That is the nicest complaint of the week. Who are you?',
        ],
      },
    ],
  },
  {
    room: ["asha's mask", "meera's mask"],
    sittings: [
      {
        days: 15,
        lines: [
          "meera's mask: Do owls read poems?",
          "asha's mask: Only after midnight. Do boats?",
          "meera's mask: Only in the rain.",
        ],
      },
    ],
  },
  {
    room: ['ben', 'fatima'],
    unread: 1,
    sittings: [
      {
        hours: 5,
        lines: [
          'ben: Three metres of water above a playground. You sleep well?',
          'fatima: Like a tank. Come and check my maths.',
        ],
      },
    ],
  },
  {
    room: ['ben', 'imran'],
    sittings: [{ days: 1, lines: ['imran: High tide at 4:40. Bring boots.', 'ben: I AM boots.'] }],
  },
];

/**
 * Conversations in zones, where `room` is the zone's name and has to be spelt exactly like it, in
 * Hindi too. Unlike in a pair, the authors aren't listed anywhere but in their lines: named
 * members, numbered neighbours and masks can all speak, as the first chat shows. Unread messages
 * can therefore come from several people. Of the two in 'Bengaluru Makers' one is by member12 and
 * one by ravi, so each of these two has only the other's message left to read.
 */
const inZones: DemoChat[] = [
  {
    room: 'Bengaluru Makers',
    unread: 2,
    sittings: [
      {
        days: 2,
        lines: [
          'meera: Doors open at seven. @{asha} and I start, then the open table.',
          'ben: I’ll bring the bridge. The small one.',
          'member4: Is there parking for a cargo bike with a printer on it?',
          { by: 'ravi', text: 'Yes, next to the smoker', answers: 'Is there parking' },
          "kavya's mask: I come for the snacks and stay for the #engineering",
        ],
      },
      {
        hours: 3,
        lines: [
          'member12: Can I show something that does not work yet?',
          'ravi: That is the rule, @{member12}. Finished things go to the museum.',
        ],
      },
    ],
  },
  {
    room: 'Sunday Riders',
    sittings: [
      {
        days: 1,
        hours: 6,
        lines: [
          { by: 'gurpreet', text: 'The plan for Sunday. Flat!', files: ['ride-plan.pdf'] },
          'member45: The profile on page 1 looks like a saw.',
          'gurpreet: A very flat saw.',
          'asha: I’ll ride at the back with whoever likes to talk. #cycling',
          'farid: Sorry, out this time. My knee says no.',
          'ben: Is there tea?',
          { by: 'asha', text: 'Page 2, Ben. Always page 2.', answers: 'Is there tea?' },
        ],
      },
    ],
  },
  {
    room: 'Filter Coffee Society',
    sittings: [
      {
        days: 5,
        lines: [
          'lakshmi: My mother would like to have a word with whoever voted thirty per cent.',
          'noor: माँजी से कहिए, मैं माफ़ी माँगने आ रही हूँ। कप के साथ।',
        ],
      },
    ],
  },
  {
    room: 'Design Circle',
    unread: 3,
    sittings: [
      {
        days: 1,
        lines: [
          'fatima: Thursday at mine? The lift works again.',
          'rahul: I’ll bring the battery. It does not bite any more.',
          'kavya: A or B is still open. I’ll bring the paper.',
        ],
      },
      {
        hours: 1,
        lines: [
          'esther: My pupils ask whether @{asha} is famous.',
          'fatima: What did you say?',
          'esther: "Among chairs."',
          { by: 'esther', text: 'They have drawn you, by the way', files: ['concert'] },
          'kavya: I am the whale, am I not?',
        ],
      },
    ],
  },
  {
    room: 'Reading Room',
    unread: 1,
    sittings: [
      {
        days: 3,
        lines: [
          'noor: Who has finished?',
          'chitra: The book or me?',
          'lakshmi: Page 212 finished me. We should talk about page 212.',
        ],
      },
    ],
  },
  {
    room: 'Darkroom Club',
    unread: 3,
    sittings: [
      {
        days: 1,
        hours: 8,
        lines: [
          'tara: Roll call! City and number of unfinished projects.',
          'vikram: Jaipur. Do cases count?',
          'gurpreet: Bengaluru, 0. I finish everything. Even hills.',
          'member33: Mumbai, 7.',
          'member50: Chennai. I stopped counting, that was one of them.',
        ],
      },
    ],
  },
  {
    room: 'रविवार की रसोई',
    unread: 1,
    sittings: [
      {
        days: 2,
        lines: ['noor: आज कौन-सी ख़ुशबू आ रही है?', 'vikram: जली हुई। मैं सीख रहा हूँ।', 'lakshmi: यही तो असली मसाला है।'],
      },
    ],
  },
  {
    room: 'Harbour Crew',
    unread: 1,
    sittings: [
      { hours: 9, lines: ['zoya: Who left a sandwich in the tide gauge?', 'imran: It was high tide for sandwiches.'] },
    ],
  },
  {
    room: 'Rooftop Dinner',
    unread: 2,
    sittings: [
      {
        hours: 6,
        lines: [
          'asha: Who has the ladder?',
          'ravi: I have A ladder.',
          'tara: That sounds like a story.',
          'fatima: Please send me its height before anybody climbs.',
          { by: 'ravi', text: 'Four metres. It was longer.', answers: 'Please send me its height' },
        ],
      },
    ],
  },
  {
    room: 'Flat Hunt',
    sittings: [
      {
        days: 8,
        lines: [
          'kavya: The agent calls it “compact”.',
          'meera: Can you open the fridge and the door?',
          'kavya: Not on the same day.',
          'asha: Take it. You are never at home, and the tree looks kind.',
        ],
      },
    ],
  },
  {
    room: 'First Job, First Year',
    sittings: [
      {
        hours: 20,
        lines: [
          'member33: My manager says “per my last e-mail”. Is that good?',
          'kavya: It is a door closing very softly.',
          'rahul: Read the e-mail, answer the second question in it, and bring biscuits.',
          { by: 'member33', text: 'There WAS a second question!', answers: 'Read the e-mail' },
        ],
      },
    ],
  },
  {
    room: 'पुस्तक चौपाल',
    sittings: [
      {
        days: 1,
        hours: 4,
        lines: [
          'noor: शुक्रवार की कविता कौन पढ़ेगा?',
          'vikram: मैं। छोटी वाली।',
          'noor: पिछली “छोटी वाली” चालीस मिनट की थी।',
          'vikram: उसमें चाय भी थी।',
        ],
      },
    ],
  },
  {
    room: 'Repair Café',
    sittings: [
      {
        days: 2,
        lines: [
          'member8: Can you mend a radio from 1961?',
          'ben: We can open it and be very respectful.',
          'imran: Mine only gets one station. It is the right one, so I leave it alone.',
        ],
      },
    ],
  },
  {
    room: 'Rain Pictures',
    sittings: [
      {
        days: 3,
        lines: [
          { by: 'fatima', text: 'Day 2. Same street, same minute.', files: ['scene-rain'] },
          'kavya: Even the umbrellas are the same!',
          'fatima: They asked to be paid this time.',
        ],
      },
    ],
  },
  {
    room: "Founders' Table",
    sittings: [
      {
        days: 1,
        hours: 12,
        lines: [
          'rahul: Eight chairs on Tuesday, seven taken.',
          'member40: I’ll take the eighth. May I bring a spreadsheet?',
          'meera: May it stay in the car?',
        ],
      },
    ],
  },
  {
    room: 'Balcony Farmers',
    sittings: [
      {
        hours: 19,
        lines: [
          'member110: The crows have learned to open the compost.',
          'leela: Put a stone on it.',
          'member110: They have taken the stone.',
          'ravi: Employ them.',
        ],
      },
    ],
  },
  {
    room: 'Night Sky',
    sittings: [
      {
        days: 1,
        lines: [
          'chitra: Clear until two, says the forecast.',
          'member30: And what say the clouds?',
          'zoya: Here they say nothing. There are none. I am so sorry.',
        ],
      },
    ],
  },
  {
    room: 'Slow Trains',
    sittings: [
      {
        days: 2,
        hours: 5,
        lines: [
          'imran: Best vada between Pune and Miraj?',
          'vikram: Platform 2, the man with the blue bucket. You have four minutes.',
          'member50: I had three. It was enough for five vadas.',
        ],
      },
    ],
  },
  {
    room: 'Open Mic',
    sittings: [
      {
        hours: 16,
        lines: [
          'member85: May I read my father’s shopping list? It rhymes.',
          'esther: You open the evening.',
          { by: 'esther', text: 'This is what the piano sounds like since the rain', files: ['tune.mp3'] },
          'kavya: Leave it like that.',
        ],
      },
    ],
  },
  {
    room: 'Corner Chess',
    sittings: [
      {
        days: 1,
        hours: 7,
        lines: [
          'imran: The bench is free from five.',
          'member4: I am the one with the hat and no plan.',
          'member9: I am the plan. I don’t work either.',
        ],
      },
    ],
  },
];

/**
 * Written in the singular, because the plural is made by adding an "s"; a bird such as "goose"
 * would come out wrong. The calculation below divides by 12, the length of this list, as a fixed
 * number. With a longer list the new birds would never appear, and with a shorter one some
 * messages would say "undefined", so the two have to change together.
 */
const birds = [
  'kingfisher',
  'purple heron',
  'spot-billed duck',
  'little grebe',
  'pied bushchat',
  'coppersmith barbet',
  'black kite',
  'painted stork',
  'paddyfield pipit',
  'purple sunbird',
  'cattle egret',
  'rose-ringed parakeet',
];
/**
 * Here the fixed number below is 5. The steps of three visit all the lakes before one returns:
 * Hebbal, Agara, Ulsoor, Madiwala, Jakkur.
 */
const lakes = ['Hebbal', 'Ulsoor', 'Jakkur', 'Agara', 'Madiwala'];

/** Everybody writes down what flies by: more news than a badge can hold. */
const birdCount: DemoChat = {
  room: 'Bird Count',
  unread: 125,
  sittings: [
    {
      days: 2,
      hours: 2,
      lines: ['tara: We count from now on. Bird, number, lake. No eagles that were kites, please.'],
    },
    {
      hours: 4,
      lines: [
        ...Array.from({ length: 123 }, (_, n) => {
          // Between 1 and 9, jumping instead of climbing: the first four messages report 1, 8, 6
          // and 4 birds. The remainder alone would start at 0, and nobody reports zero birds,
          // hence the added 1. Every ninth message, beginning with the first, has a single bird
          // and so needs the singular.
          const count = ((n * 7) % 9) + 1;
          // Remainders take the place of chance, so that each run gives the same messages. The
          // authors are member3 to member30, and each of these 28 has a turn before anybody writes
          // again. Position 0 gives "member3: 1 kingfisher, Hebbal". Position 1 gives member14, 8
          // birds, the bird at index 5 and the lake at index 3: "member14: 8 coppersmith barbets,
          // Agara". Author, number, bird and lake return together only after 1260 messages, so
          // none of the 123 is a repetition. With the two lines below they make up the 125 unread
          // ones; another length here needs another `unread` above.
          return `member${3 + ((n * 11) % 28)}: ${count} ${birds[(n * 5) % 12]}${count > 1 ? 's' : ''}, ${lakes[(n * 3) % 5]}`;
        }),
        'leela: 1 neighbour, asleep under a tree, Ulsoor',
        'tara: Wonderful. We’ll go on until the light goes.',
      ],
    },
  ],
};

/**
 * Forty chats: the long one between friends, 18 other pairs, 20 zones and the bird count. No room
 * occurs twice, so whatever else is said in an existing room belongs there as a further sitting
 * and not in a new entry. The spread copies the references only; the chats here are the same
 * objects as in the lists above.
 */
export const chats: DemoChat[] = [friends, ...pairs, ...inZones, birdCount];
