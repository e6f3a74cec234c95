/*
 * Runs a Thread on a place made of plain signals and a fake server, without Angular's injector.
 * Each test changes what the server holds, lets the thread act, and checks what is left on the
 * screen. Sending hangs until the test answers it, so a refresh can fall in between.
 */
import { signal } from '@angular/core';
import { expect, it } from 'vitest';
import { Failure } from '../../providers/api/failure';
import type { CommentReaction, SentText } from '../../providers/api/card-api';
import type { Comment } from '../../records/comments';
import { TextBox } from '../writing/text-box';
import type { Entry } from '../writing/entries';
import { Thread } from './thread';

const comment = (id: string, description = id, author = 'me'): Comment => ({
  id,
  description,
  user: { id: author, name: author, profile_image: null },
  created_at: '2024-05-10T12:00:00',
  likes: 0,
  dislikes: 0,
  link_preview: null,
  attachments: [],
  replies: [],
});

/** A conversation whose server answers when the test says so. */
function conversation(...stored: Comment[]) {
  const entries = signal<Entry<Comment>[]>(stored);
  const reactions = signal<Record<string, CommentReaction>>({});
  const server = { comments: [...stored], refuses: false };
  // One resolver for each text on its way, oldest first.
  const answers: ((answer: Comment) => void)[] = [];
  const thread = new Thread<Comment>({
    box: new TextBox(),
    entries,
    known: () => entries().map(({ id }) => id),
    reactions,
    isMine: entry => entry.user.id === 'me',
    change: change => entries.update(change),
    mark: (id, reaction) => reactions.update(all => ({ ...all, [id]: reaction })),
    read: async () => server.comments,
    send: () => new Promise(resolve => answers.push(resolve)),
    // There is nothing to take over here, so the counts come from the thread's own change alone.
    react: async () => () => undefined,
    delete: async () => {
      if (server.refuses) throw new Failure('Not available', 0);
    },
  });
  const post = (text: string) => thread.post({ text } satisfies SentText, comment('', text));
  // A pending entry has an empty id and appears as its text in brackets.
  const shown = () => entries().map(({ id, description }) => id || `(${description})`);
  return { thread, server, answers, post, shown, entries };
}

it('a refresh while a text is on its way shows it once, and keeps what others deleted', async () => {
  const { thread, server, answers, post, shown, entries } = conversation(comment('1'), comment('2', 'x', 'ravi'));
  const [first] = entries();
  const sent = post('a');
  // Lets the sending get as far as the server, so that `answers[0]` exists.
  await new Promise(resolve => setTimeout(resolve));
  // 3 is the text just sent, stored before its answer came: an unknown own entry, so the refresh
  // leaves it out. 4 is somebody else's and comes in; 2 is gone but keeps its place after 1.
  server.comments = [comment('1'), comment('3', 'a'), comment('4', 'y', 'ravi')];
  await thread.refresh();
  expect(shown()).toEqual(['1', '2', '(a)', '4']);
  // Another object would be drawn again.
  expect(entries()[0]).toBe(first);
  answers[0](comment('3', 'a'));
  await sent;
  server.comments = [comment('1'), comment('4', 'y', 'ravi'), comment('3', 'a')];
  await thread.refresh();
  expect(shown()).toEqual(['1', '2', '4', '3']);
  await thread.open();
  expect(shown()).toEqual(['1', '4', '3']);
});

it('an entry that is gone already can still be deleted', async () => {
  const { thread, server, shown } = conversation(comment('1'), comment('2'));
  server.refuses = true;
  server.comments = [comment('2')];
  const [gone, there] = thread.entries();
  // The refusal leads to a read. 1 isn't in it, so it just goes from the list; 2 still is, so its
  // failure is thrown on.
  await thread.delete(gone);
  await expect(thread.delete(there)).rejects.toThrow('Not available');
  expect(shown()).toEqual(['2']);
});

it('a reaction changes the counts once, and the other one replaces it', async () => {
  const { thread, entries } = conversation(comment('1'));
  const counts = () => [entries()[0].likes, entries()[0].dislikes];
  await thread.react(entries()[0], 'LIKE');
  // Returns early, as the reaction is the same. DISLIKE then takes 1 from the likes and adds 1 to
  // the dislikes.
  await thread.react(entries()[0], 'LIKE');
  expect(counts()).toEqual([1, 0]);
  await thread.react(entries()[0], 'DISLIKE');
  expect(counts()).toEqual([0, 1]);
});
