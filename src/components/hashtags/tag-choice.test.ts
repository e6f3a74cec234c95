/*
 * Tests `TagChoice` through its public methods and signals, with a stub for the suggestions whose
 * answers the test releases by hand. `choice` builds one and settles the suggestions for the empty
 * field, so the tests start from 'books' and 'food'. `type` then feeds it text letter by letter,
 * which the choice treats differently from a text that arrives in one piece.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { TagChoice } from './tag-choice';

/** Suggestions whose answers come when the test says so. */
class SlowSuggestions {
  /**
   * Keeps the resolver of the latest request per query; asking the same query again replaces the
   * earlier one.
   */
  readonly asked = new Map<string, (tags: string[]) => void>();
  similar(query: string): Promise<string[]> {
    return new Promise(resolve => this.asked.set(query, resolve));
  }
  async answer(query: string, ...tags: string[]): Promise<void> {
    // A query that was never asked is passed over silently, so answering it proves nothing.
    this.asked.get(query)?.(tags);
    // Lets the promise callbacks run before the test goes on.
    await new Promise(resolve => setTimeout(resolve));
  }
}

async function choice(options?: ConstructorParameters<typeof TagChoice>[1], chosen: string[] = []) {
  const api = new SlowSuggestions();
  TestBed.configureTestingModule({ providers: [{ provide: HashtagApi, useValue: api }] });
  const tags = TestBed.runInInjectionContext(() => new TagChoice(signal<readonly string[]>(chosen), options));
  await expect.poll(() => api.asked.has('')).toBe(true);
  await api.answer('', 'books', 'food');
  return { api, tags };
}

/** Letter by letter, as a keyboard does it. */
function type(tags: TagChoice, text: string): void {
  for (const letter of text) {
    // Reads the field anew for each letter, because a separator may just have emptied it. The tick
    // lets pending effects run between letters, so that 't' and 'tr' can each become a query.
    tags.changeHashTag(tags.typed() + letter);
    TestBed.tick();
  }
}

// The space and the comma end a tag, and the '?' is cleaned away. The single letter 'a' is
// dropped, the second 'art' is a duplicate, while 'Art' differs by its case. Without a separator
// 'half' stays in the field.
it.each([
  { typed: '#travel art,a why? ', chosen: ['travel', 'art', 'why'] },
  { typed: 'Art art art ', chosen: ['Art', 'art'] },
  { typed: 'half', chosen: [] },
])('"$typed" chooses $chosen', async ({ typed, chosen }) => {
  const { tags } = await choice();
  type(tags, typed);
  expect(tags.chosen()).toEqual(chosen);
});

it('takes a pasted text as one tag, and Enter for what was typed', async () => {
  const { tags } = await choice();
  // Several characters arrive at once, so the space inside doesn't split them.
  tags.changeHashTag('night trains ');
  type(tags, '#sea#side');
  tags.enterTag();
  expect(tags.chosen()).toEqual(['night trains', 'sea']);
  expect(tags.typed()).toBe('');
});

it('takes every letter where nothing is cleaned', async () => {
  const { tags } = await choice({ clean: text => text.trim() });
  type(tags, 'a ');
  expect(tags.chosen()).toEqual(['a']);
});

it('lets a page say what is meant and in which order the tags stand', async () => {
  const bare = (text: string) => text.split('#').at(-1)!;
  const { tags } = await choice({ bare, arrange: tags => tags.toReversed() });
  type(tags, 'ab cd #x#ef ');
  // The order is applied after each tag: ab; ab, cd turned to cd, ab; then cd, ab, ef turned to
  // ef, ab, cd.
  expect(tags.chosen()).toEqual(['ef', 'ab', 'cd']);
});

it('leaves out what stands somewhere else', async () => {
  const { tags } = await choice({ taken: () => ['art'] });
  type(tags, 'art,food ');
  // `choose` adds to what is there, and leaves out taken tags just as typing does.
  tags.choose(['art', 'sea']);
  expect(tags.chosen()).toEqual(['food', 'sea']);
});

it('puts a suggestion in and takes it out again', async () => {
  const { tags } = await choice({}, ['food', 'art']);
  tags.categorySelection('food');
  expect(tags.chosen()).toEqual(['art']);
  tags.categorySelection('food');
  // Put in again, the tag goes to the end, not to its old place.
  expect(tags.chosen()).toEqual(['art', 'food']);
});

it('takes what was typed before a chosen tag comes back into the field', async () => {
  const { tags } = await choice({}, ['art', 'food', 'sea']);
  type(tags, 'half');
  tags.editHashTag('art');
  expect([tags.typed(), tags.chosen()]).toEqual(['art', ['food', 'sea', 'half']]);
  tags.editHashTag('food');
  expect([tags.typed(), tags.chosen()]).toEqual(['food', ['sea', 'half', 'art']]);
  // With `true` the tag comes into the field and also keeps its place in the list.
  tags.editHashTag('sea', true);
  expect([tags.typed(), tags.chosen()]).toEqual(['sea', ['sea', 'half', 'art', 'food']]);
});

it('suggests for the latest text, whichever answer comes last', async () => {
  const { api, tags } = await choice();
  type(tags, 'tr');
  await api.answer('tr', 'travel');
  // The older query answers last and must not replace the suggestions for 'tr'.
  await api.answer('t', 'tea');
  expect(tags.suggested()).toEqual(['travel']);
  // The space turns 'tra' into a tag and empties the field, so its late answer is ignored and the
  // suggestions for the empty text stand again.
  type(tags, 'a ');
  await api.answer('tra', 'trams');
  expect(tags.suggested()).toEqual(['books', 'food']);
});
