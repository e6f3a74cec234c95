/*
 * Holds the texts of fifteen small articles under short names, and builds the address at which
 * each can be read. The name is what the rest of the demo passes around: cards take the publisher
 * and the picture from the entry with that name, and chats put its address into their messages.
 * Five of the articles are collections with parts, the others are plain texts. Everything here is
 * fixed data without any access to the database, so it can be used while other modules are still
 * loading their own constants, as the chats do with `read`.
 */
import { ownHost } from '../../community/mentions.ts';

/** A page from outside the community, as members link to it. */
export interface Article {
  /** Who publishes it. */
  site: string;
  /**
   * The headline of the article itself. `showcase` in card.ts returns the publisher as `domain`
   * but no title, so a card that shows an article has to bring its own. The titles of parts
   * further down serve as references too: server/demo/prompts.ts passes 'How to get there' to
   * `addressOf` together with 'gathering'. A part that is renamed here leaves that call with a
   * title that no longer exists, and because it is an ordinary string, the compiler doesn't
   * notice.
   */
  title: string;
  /**
   * One string for each paragraph. The plain articles have two to five of them, the collections a
   * single one that introduces their parts. The type would accept an empty list, but every entry
   * below has at least one paragraph. The text of a part is a single string instead, so a part
   * can't be divided into paragraphs this way.
   */
  text: string[];
  /**
   * The bare name of a drawing, without folder or ending: `showcase` in card.ts turns 'scene-sea'
   * into '/demo/scene-sea.svg', so an ending written here would appear twice in the address. Where
   * the picture is left out, as in 'harbour-letters' and 'less-is-less', the card's `cover_image`
   * becomes null. The same happens when the caller asks for no cover, whatever stands here. Flash
   * cards work differently: server/demo/prompts.ts writes their `flash_image` as a complete path.
   */
  picture?: string;
  /** Pieces of a collection: a discovery card shows one result for each. */
  parts?: { title: string; text: string; picture?: string }[];
}

/**
 * Lets the collections below be written as short rows and turns each row into an object. The order
 * in a row is title, text, picture; as all three are strings, a title and a text that have changed
 * places still compile. A row of two, such as 'Keys and locks' with its sentence, gives an object
 * whose `picture` is undefined. The parameter type also makes the compiler read each row as a
 * tuple; without it the rows would be plain arrays of strings, and a missing text would go
 * unnoticed. The parts keep the order of the rows.
 */
const parts = (texts: [title: string, text: string, picture?: string][]) =>
  texts.map(([title, text, picture]) => ({ title, text, picture }));

/** Short, and served by the demo community itself: no link leads into nowhere. */
export const articles = {
  gathering: {
    site: 'The gathering committee',
    title: 'The annual gathering',
    text: ['One afternoon on the lawn behind the library. Everybody is invited, even those who said never again.'],
    picture: 'scene-lamps',
    parts: parts([
      ['3:30 pm: Tea', 'Ginger or cardamom. There is one steel glass with a dent; whoever gets it makes the speech.'],
      ['4:15 pm: Samosas', 'At 4:20 they are gone. We have tried larger numbers. It makes no difference.'],
      ['5:00 pm: What became of us', 'Three minutes each, no slides. Leela madam has the bell, and she uses it.'],
      [
        '6:30 pm: Chess under the neem tree',
        'Alumni against professors. The professors have asked for a shorter clock.',
      ],
      [
        '7:30 pm: Dinner',
        'Curd rice in newspaper, as it should be, and nine other dishes for those who have grown up since.',
      ],
      ['9:00 pm: Songs', 'Until the guard coughs.'],
      [
        'How to get there',
        'From the station it is twelve minutes on foot: past the lime soda, left at the gate that squeaks, and then towards the noise. The last bus back leaves at 11:10. Run for it, for old times’ sake.',
      ],
    ]),
  },
  'rain-school': {
    site: 'Stone & Shade',
    title: 'The school that drinks the rain',
    text: [
      'Six classrooms face north, towards the even light. Their walls are local stone, half a metre thick, and at noon in May they are eleven degrees cooler than the street.',
      'The roofs lean towards the courtyard, and every drop runs into a tank below the playground. When the rains end it is full, and it waters the school until March.',
      'What the architect didn’t plan: a water jar by the library door, in which exactly one seven-year-old fits.',
    ],
    picture: 'school-tank',
  },
  'kitchen-garden': {
    site: 'Balcony Notes',
    title: 'A kitchen garden on a balcony: what grew and what gave up',
    text: [
      'Curry leaves love neglect. Forget them for a week, and they thank you with a new branch.',
      'Tomatoes want sun, water and somebody to talk to. You get nine. Eight, if there is a squirrel.',
      'Basil does not forgive. I watered it too much, then too little, then I moved it, and it looked at me and lay down.',
      'Begin with mint. Nobody has ever killed mint, and many have tried.',
    ],
    picture: 'balcony',
  },
  'old-city': {
    site: 'Slow Feet',
    title: 'Walks through the old city',
    text: ['Each takes two hours, with places to sit and something to eat on the way.'],
    picture: 'step-well',
    parts: parts([
      [
        'Markets before sunrise',
        'At half past four the flowers arrive, by the ton. At six the whole street smells of jasmine and diesel. Have the first dosa of the day with the porters.',
        'scene-market',
      ],
      [
        'The forgotten step wells',
        'Three of them, the deepest with a hundred and four steps. Count on the way down; on the way up you will have other worries.',
        'step-well',
      ],
      [
        'Three houses with a story',
        'In one a king hid, in one a printer, and in the third a grandmother hid both of them from each other.',
      ],
      [
        'A river under the road',
        'It has been gone from the maps for ninety years. Put your ear to the iron lid in front of the bank.',
        'scene-lake',
      ],
    ]),
  },
  'small-museums': {
    site: 'Worth a Detour',
    title: 'Small museums that are worth a detour',
    text: ['None of them has a café. All of them have somebody who will tell you everything.'],
    picture: 'scene-books',
    parts: parts([
      ['Keys and locks', 'Nine hundred keys. The guard knows the door to nine of them.'],
      ['The typewriter room', 'You may use every machine that is older than you.', 'scene-desk'],
      ['Brass and bells', 'Come at noon and cover your ears.'],
      ['Paper boats', 'Made by fishermen in the monsoon, when nobody can go out.', 'scene-sea'],
      ['The map cellar', 'Cool, quiet and full of mistakes that sailors died of.'],
      ['Lamps before electricity', 'The last room is dark. That is the point.', 'scene-lamps'],
      ['One family, one kitchen', 'A hundred and forty years of pans.'],
      ['The button collection', 'Two coats are missing all of theirs.'],
      ['Railway clocks', 'All of them right, in six towns.', 'scene-train'],
      ['Toys made of waste', 'Bring something broken and take something home.'],
      ['The salt house', 'Lick the wall. Everybody does.'],
      ['Signs of the old market', 'Painted by three brothers who never agreed on a red.', 'scene-market'],
      ['Umbrellas', 'Open on rainy days only.', 'scene-rain'],
      ['Sewing machines', 'Still running, in the hands of the women who owned them.'],
      ['The radio attic', 'Fourteen stations, none of them left on air.'],
      ['Bridges in miniature', 'Matchsticks, glue and forty years of evenings.', 'footbridge'],
      ['The tea tasters', 'Slurping is allowed.', 'scene-coffee'],
      ['Wooden letters', 'Print your name and leave one letter behind.', 'print-kavya'],
      ['The weather station', 'A notebook for every day since 1871.'],
      ['Carpets from above', 'You look down from a gallery, like a bird.'],
      ['School benches', 'Find your grandfather’s initials.', 'scene-class'],
      ['Glass eyes', 'They don’t follow you. It only feels that way.'],
      ['The kite loft', 'Best in January, when the windows are open.'],
      ['Ship in a bottle', 'One bottle, four metres long.'],
      ['Things left on trains', 'A wedding dress, a tuba, eight hundred umbrellas.'],
    ]),
  },
  'harbour-letters': {
    site: 'The port archive',
    title: 'Three letters from the harbour master, 1804',
    text: ['Read aloud by the students of Professor Iyer, with all the anger that is in them.'],
    parts: parts([
      [
        'On the missing anchor',
        '“Sir, an anchor of two tons does not walk. I therefore beg you to ask your nephew once more.”',
      ],
      [
        'On the governor’s parrot',
        '“The bird has learned the signal for fire. Three ships have left in the night. I request that it be promoted, inland.”',
      ],
      [
        'On not being paid',
        '“I have the honour to remain, Sir, as I have remained for eleven months, without a rupee, your obedient servant.”',
      ],
    ]),
  },
  'tea-stalls': {
    site: 'Sunday Riders',
    title: 'Every tea stall on the road to the hills',
    text: ['Tested on forty Sundays, in all weathers, by people who would have stopped anyway.'],
    picture: 'route',
    parts: parts([
      ['Kilometre 9: The early one', 'Opens at five. The owner knows how you slept.', 'scene-coffee'],
      ['Kilometre 21: Two cups', 'He has two cups. It teaches patience.'],
      ['Kilometre 34: The one before the climb', 'Drink half. You will see why.', 'route'],
      [
        'Kilometre 35: The one on the climb',
        'It is there because a truck broke down in 1987 and the driver liked the view.',
      ],
      ['Kilometre 52: The good one', 'Cardamom, a bench, and a dog who has opinions about cyclists.', 'scene-hills'],
    ]),
  },
  'wrapper-tyre': {
    site: 'The Long Way Round',
    title: 'How to mend a tyre with a biscuit wrapper',
    text: [
      'A cut in the tyre lets the tube out, and the tube doesn’t like it outside. Fold a biscuit wrapper twice and put it between the two. Pump gently. Ride home.',
      'It holds for forty kilometres. Cream biscuits hold no longer than plain ones; we have tried.',
    ],
    picture: 'scene-hills',
  },
  'five-sentences': {
    site: 'Plain Law',
    title: 'Five sentences that belong in every freelance contract',
    text: [
      'What I make is yours once it is paid, and mine until then.',
      'Two rounds of changes are included; the third one has a price, and it is this one.',
      'If nobody answers for ten days, the last version is the final one.',
      '“Soon” is not a date. The date is here.',
      'If you stop the work, you pay for what is done. If I stop it, I give you what is done.',
    ],
    picture: 'scene-desk',
  },
  'tired-eyes': {
    site: 'Letters, Slowly',
    title: 'Letters for tired eyes',
    text: [
      'A street sign has one second, and its reader is doing a hundred. So it says two words, in large letters, with air around them, and it never says “please note”.',
      'Our screens have all the time in the world, and they behave like it. Take the sign for home: one name, one arrow, one number. What would you leave out first?',
    ],
    picture: 'sign',
  },
  'kite-jobs': {
    site: 'Kite Batteries',
    title: 'Two engineers who like batteries more than slides',
    text: [
      'You build the small computer inside the pack: it measures, it warns, and it never, ever catches fire.',
      'You get: a lab with a window, honest hours, lunch from Sunita’s kitchen, and a sleeve allowance.',
      'Tell us what you last took apart, and whether you got it back together. Both answers are fine.',
    ],
    picture: 'battery',
  },
  'moon-tracker': {
    site: 'Chitra’s roof',
    title: 'Following the moon with forty lines of code',
    text: [
      'The moon moves by its own width in two minutes. That doesn’t sound like much, until you look through a telescope and it leaves the room.',
      'A motor from a broken printer turns the tube; a program tells it how far. The first night it followed a street lamp. The second night, an aeroplane. Tonight it followed the moon for three hours, and my neighbour brought soup.',
    ],
    picture: 'scene-night',
  },
  'less-is-less': {
    site: 'Meera writes it down',
    title: 'Less is less, and that is the point',
    text: [
      'Four thousand lines counted words. They had been written by five people in nine years, and each of them had been afraid to touch what was there.',
      'I wrote one test for every number that anybody still looked at. There were three. Then I deleted until a test complained, put that line back, and went home early.',
    ],
  },
  'offline-first': {
    site: 'Slow Networks',
    title: 'An app for boats',
    text: [
      'At sea there is no network and a lot of time. So the app never asks “Are you online?”. It takes what you write, says thank you, and finds the shore by itself.',
      'From minute 12 on: what happens when two boats have changed the same thing. (Both are right. The sea decides.)',
    ],
    picture: 'scene-sea',
  },
  makers: {
    site: 'Bengaluru Makers',
    title: 'How an evening goes',
    text: [
      'Doors at seven, two short talks, then the open table: whoever has something that doesn’t work yet puts it there, and whoever walks past may touch it.',
      'Finished things go to the museum. Ask at the door where that is; there isn’t one.',
    ],
    picture: 'scene-desk',
  },
} satisfies Record<string, Article>;

/**
 * The exact names above, not just any string. This works because `articles` is checked with
 * `satisfies`: an annotation as `Record<string, Article>` would widen the keys to `string`, and a
 * misspelt name in `read` or `showcase` would compile. In return each entry has only the
 * properties it was written with, so code that takes any name and wants the optional `picture`
 * must first treat the entry as an `Article`, as `showcase` does. A name goes into the address as
 * it is, which is why the names keep to small letters and hyphens.
 */
export type ArticleName = keyof typeof articles;

/** An article's address in a text that members wrote. */
export const read = (name: ArticleName): string => `${ownHost}/read/${name}`;
