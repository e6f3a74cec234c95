/*
 * Builds one card with a long discussion below it: 61 comments, made from a list with one answer
 * on each line. Authors, likes and dislikes are calculated from the position in the list, so the
 * card comes out the same on every run. Two answers are recognised by their words instead and get
 * an author of their own.
 */
import { neighbours, post } from './card.ts';
import type { DemoCard } from './card.ts';

/**
 * Each line becomes a comment. `trim` removes the line breaks at both ends, which would otherwise
 * give an empty first and last comment; an empty line in between would still become one. A line
 * that is added or moved shifts the authors and likes of those after it.
 */
const answers = `
The bell that was always four minutes late.
Wet chalk.
Ginger tea from the steel glass with the dent.
Old paper and floor polish: the reading room in June.
The neem tree after rain.
Samosas at 4:15. At 4:20 they were gone.
The squeak of the third step in Block C.
A hundred umbrellas drying in the corridor.
Diesel from the last bus. We ran for it every single day.
Lime soda, no sugar, on credit.
Frogs behind the chemistry lab.
The singing from the women's hostel on Thursdays.
Burnt toast. Always burnt toast.
Sawdust from the workshop.
The cook shouting numbers nobody had asked for.
Jasmine at the gate.
The ceiling fan in room 12, which knocked like a visitor.
Curd rice in a newspaper.
Somebody's radio, one commentary behind.
Carbon paper!
The taste of the blue pen I chewed through every exam.
Rain on the tin roof of the cycle stand.
Coffee with too much chicory at five in the morning.
The peacock who hated the registrar.
Kerosene and idli.
That one door.
Cardamom buns on the last Friday.
Slippers on the marble floor, running.
The whistle of the 6:40 goods train.
Petrichor. I learned the word there too.
Hair oil and ambition.
Guava with chilli, from the cart with one wheel.
The silence when the results went up.
Boiled peanuts in a paper cone.
The guard's cough.
Eucalyptus.
Typewriters in the office, all at once, before the holidays.
Masala dosa on Sundays, one each, no discussion.
Mosquito coils and poetry.
The echo in the empty swimming pool. It was always empty.
Pencil shavings.
Buttermilk from the earthen pot.
A ball on the wall of the back court, tock, tock, tock.
Wood smoke in January.
The warden's keys.
Lemon rice at the station on the way home.
My roommate's harmonium. I married him.
Hot dust, just before the wind.
The click of the slide projector.
Filter paper and vinegar.
Everybody humming the same film song.
The well rope.
Sesame sweets from somebody's mother.
The smell of a new notebook, and of hope.
Crickets. The insects and the game.
Mess dal. I say it with love.
Crows at six, all of them, every day.
The ink of the library stamp.
Mangoes, stolen. Sorry, Leela madam.
Warm milk with turmeric when you had a cold.
The gate, closing behind me the last time.
`
  .trim()
  .split('\n');

/** One question that everybody has an answer to. */
export const campus: DemoCard = {
  by: 'leela',
  age: { hours: 1, minutes: 20 },
  columns: { ...post, shares: 14 },
  tags: ['food', 'nostalgia', 'storytelling'],
  title: 'One smell, one sound or one taste that takes you straight back to the campus. I begin: chalk dust.',
  likes: ['asha', 'ben', 'lakshmi', 'meera', 'ravi', 'fatima', 'noor', 'kavya', 'vikram', ...neighbours(1, 64)],
  comments: answers.map((text, n) => {
    // Found by its first word, so that the answer can move within the list. If that word changes,
    // asha's authorship and leela's reply are both lost.
    const isThief = text.startsWith('Mangoes');
    const counted = {
      by: 'leela',
      text: 'I counted them every evening, dear. I knew.',
      likes: ['asha', 'meera', 'ravi'],
    };
    // As 7 and 117 have no common divisor, the numbered authors don't repeat before 117 answers:
    // position 0 gives member1, 1 gives member8, and 17 gives member3, because 119 leaves 2. The
    // two conditions for likes never meet, since the first takes odd positions and the second even
    // ones. Position 12, the burnt toast, has one like and the only dislike.
    return {
      by: isThief ? 'asha' : text.includes('married') ? "meera's mask" : `member${((n * 7) % 117) + 1}`,
      text,
      likes: n % 4 === 1 ? ['asha', 'leela', `member${n + 1}`] : n % 6 === 0 ? [`member${n + 1}`] : [],
      dislikes: n === 12 ? ['ravi'] : [],
      replies: isThief ? [counted] : [],
    };
  }),
};
