import { asksRating, discovery, givesRating, poll, post, question, showcase } from './card.ts';
import type { DemoCard } from './card.ts';

/** What members wrote in the last days. */
export const thisWeek: DemoCard[] = [
  {
    by: 'meera', age: { minutes: 1 }, columns: post, tags: ['bengaluru', 'running'],
    title: 'The lake path is open again! Who joins me for a slow five kilometres tomorrow at six?',
    likes: ['ravi', 'gurpreet'], comments: [{ by: 'gurpreet', text: 'Slow is my middle name. Count me in.' }],
  },
  {
    by: 'ravi', age: { minutes: 25 }, columns: question, tags: ['food', 'bengaluru'],
    title: 'Where do you get filter coffee worth getting up for?',
    options: [
      { text: 'The counter behind the old market', by: 'noor', votes: ['noor', 'meera', 'lakshmi'] },
      { text: 'My grandmother. No, you are not invited.', by: 'ben', votes: ['ben', 'fatima'] },
      { text: 'Any place where they still use brass', by: 'asha', votes: ['asha'] },
    ],
    likes: ['asha', 'meera'],
  },
  {
    by: 'asha', age: { minutes: 40 }, again: 'Finished: a courtyard school for 200 children', tags: ['architecture', 'education'], likes: ['fatima'],
  },
  {
    by: 'ben', age: { hours: 1 }, again: 'Finished: a courtyard school for 200 children', tags: ['structures'], likes: ['fatima', 'meera'],
  },
  {
    by: 'fatima', age: { hours: 2 }, columns: post, tags: ['architecture', 'photography', 'design'],
    title: 'Finished: a courtyard school for 200 children',
    description: 'Two years, one monsoon too many and a budget that shrank twice. The classrooms face north, the walls are local stone, and the rain runs into a tank under the playground.\n\nThe children have already found the best hiding place. We had not planned it.',
    pictures: ['scene-city', 'scene-hills', 'scene-plant', 'scene-books', 'scene-art'],
    likes: ['asha', 'ben', 'meera', 'noor', 'lakshmi'],
    comments: [
      { by: 'ben', text: 'How deep is the tank?', replies: [{ by: 'fatima', text: 'Three metres. It was full in August.' }, { by: 'ben', text: 'Impressive!' }] },
      { by: "meera's mask", text: 'I would have stayed at school for this.', likes: ['asha', 'fatima'] },
      { by: 'asha', text: 'Beautiful, @{fatima}. Can we visit with the Design Circle?' },
      { by: 'fatima', text: 'Any Saturday!' },
      { by: 'noor', text: 'The light in the third picture…' },
      { by: 'chitra', text: 'Write-up here: https://courtyard.example.org/rain-school', likes: ['fatima'] },
    ],
  },
  {
    by: 'asha', age: { hours: 5 }, columns: poll, tags: ['design', 'startups'],
    title: 'Our next meet-up: what should we talk about?',
    options: [
      { text: 'Designing for slow networks', votes: ['meera', 'ben', 'fatima'] },
      { text: 'Pricing your first product', votes: ['ravi'] },
      { text: 'Portfolio evening', votes: ['noor', 'chitra'] },
      { text: 'Any other' },
    ],
    comments: [{ by: 'ravi', text: 'I bring snacks, whatever wins.' }],
  },
  {
    by: 'chitra', age: { hours: 9 }, columns: asksRating, tags: ['data', 'writing'],
    title: 'How clear is this chart? 0 is fog, 10 is glass.',
    description: 'It shows the tide at the harbour over one year. I want my father to understand it without asking me.',
    pictures: ['scene-sea'], ratings: { meera: 8, ben: 7, lakshmi: 4, fatima: 9, noor: null },
  },
  {
    by: 'gurpreet', age: { hours: 20 }, columns: { ...post, audience: 'allmembers' }, zone: 'Sunday Riders',
    title: 'Sunday: meet at the water tower at six. Lights on, tyres full, excuses at home.', likes: ['ben'],
  },
  {
    by: 'gurpreet', age: { hours: 22 }, columns: { ...post, audience: 'allfollowers' }, zone: 'Sunday Riders',
    title: 'For those who follow me up every hill: new brake pads are in the blue box. Take two, leave a joke.',
  },
  {
    by: "asha's mask", age: { days: 1 }, columns: post, tags: ['leadership', 'sleep'],
    title: 'I have said yes to nine meetings this week. What would happen if I simply didn’t go?',
    description: 'Asking for a friend. The friend is me. @{meera\'s mask}, you once wrote that you feel lighter?',
    likes: ['meera', 'chitra', 'noor', 'member9', 'member15'],
    comments: [{ by: 'rahul', text: 'Eight of them would not notice. The ninth would be grateful.', likes: ['asha', 'meera'] }],
  },
  {
    by: 'noor', age: { days: 1, hours: 3 }, columns: givesRating, tags: ['books'],
    title: '“The Salt Road”: nine out of ten, and one for the ending',
    description: 'A quiet book about a loud family. Available in the main library, second floor, next to the broken lamp.',
    ratings: { noor: 9, lakshmi: 10, asha: 8, chitra: 6 }, comments: [{ by: 'lakshmi', text: 'The ending is the best part!' }],
  },
  {
    by: 'ravi', age: { days: 1, hours: 8 }, tags: ['food', 'gardening'],
    title: 'A kitchen garden on a balcony: what grew and what gave up',
    description: 'Curry leaves love neglect. Basil does not.',
    columns: showcase('https://balcony.example.org/kitchen-garden', 'scene-plant'),
    likes: ['asha'], dislikes: ['ben'],
  },
  {
    by: 'lakshmi', age: { days: 2 }, columns: discovery, tags: ['books', 'bengaluru'],
    title: 'Walks through the old city',
    results: ['Markets before sunrise', 'The forgotten step wells', 'Three houses with a story', 'A river under the road'].map((title, n) => ({
      title, link: `https://walks.example.org/${title.toLowerCase().replaceAll(' ', '-')}`, picture: n % 2 ? undefined : 'scene-city',
      excerpt: 'Two hours on foot, with places to sit and something to eat on the way.',
    })),
  },
  {
    by: "meera's mask", age: { days: 2, hours: 6 }, columns: post, tags: ['hiring', 'mentoring'],
    title: 'I turned down a promotion today and feel lighter. Has anybody regretted that later?',
    likes: ['asha', 'noor', 'fatima'], comments: [{ by: 'lakshmi', text: 'Never. I got twenty good years of teaching for it.' }, { by: "asha's mask", text: 'Not once.' }],
  },
  {
    by: 'ben', age: { days: 3 }, columns: post,
    title: 'Found at the harbour: a grey umbrella and one very calm tortoise. Owners, please write to me.', pictures: ['scene-sea'],
  },
  {
    by: 'asha', age: { days: 4 }, columns: post, zone: 'Design Circle', tags: ['design'],
    title: 'Draft of the new logo. Be kind, then be honest.', pictures: ['scene-art'],
    comments: [{ by: 'fatima', text: 'The curve wants to be a circle. Let it.' }],
  },
  {
    by: 'vikram', age: { days: 5 }, columns: post, zone: 'Silver Jubilee', tags: ['reunion', 'communities'],
    title: 'Thank you all for coming. Somebody took my shoes home; I have theirs, and they are better.',
    likes: ['lakshmi', 'leela', 'gurpreet'],
  },
  {
    by: 'noor', age: { days: 6 }, columns: post, tags: ['काम', 'books'],
    title: 'पुस्तकालय में हिंदी की नई किताबें आ गई हैं 📚 कौन पहले पढ़ना चाहता है?', likes: ['asha', 'lakshmi'],
  },
  {
    by: 'asha', age: { days: 9 }, columns: question, tags: ['mentoring', 'design'],
    title: 'Which exercise taught you most when you began to draw?',
  },
  {
    by: 'chitra', age: { days: 16 }, columns: post, tags: ['c++', 'nightsky'],
    title: 'My telescope tracks the moon now. <b>Bold</b> claim, {small} program: https://moon.example.org/tracker',
  },
  {
    by: 'gurpreet', age: { days: 40 }, columns: asksRating, tags: ['cycling'],
    title: 'Rate this route: 60 km, two climbs, one tea stall', ratings: { ben: 10, asha: 2, ravi: 1 },
  },
];

