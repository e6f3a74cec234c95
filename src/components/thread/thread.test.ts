import { signal } from '@angular/core';
import { expect, it } from 'vitest';
import { Failure } from '../../providers/api/api';
import type { CommentReaction, SentText } from '../../providers/api/card-api';
import type { StoryViewerState } from '../../records/card';
import type { Comment } from '../../records/comments';
import type { Entry } from './entries';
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
  const server = { comments: [...stored], requests: 0 };
  const answers: ((answer: Comment | Failure) => void)[] = [];
  const thread = new Thread<Comment>({
    entries,
    reactions,
    isMine: entry => entry.user.id === 'me',
    change: change => entries.update(change),
    mark: (id, reaction) => reactions.update(all => ({ ...all, [id]: reaction })),
    takeState: () => undefined,
    read: async () => server.comments,
    send: () => {
      server.requests++;
      return new Promise((resolve, reject) =>
        answers.push(answer =>
          answer instanceof Failure ? reject(answer) : resolve({ entry: answer, user: {} as StoryViewerState }),
        ),
      );
    },
    react: async () => () => undefined,
    delete: async () => undefined,
  });
  const post = (text: string) => thread.post({ text } satisfies SentText, comment('', text));
  const shown = () => entries().map(({ id, description }) => id || `(${description})`);
  return { thread, server, answers, post, shown, entries };
}

it('every answer takes the place of its own text, in whatever order they come', async () => {
  const { answers, post, shown } = conversation(comment('1'));
  const sent = [post('a'), post('b')];
  await Promise.resolve();
  expect(shown()).toEqual(['1', '(a)', '(b)']);
  answers[1](comment('3', 'b'));
  await sent[1];
  expect(shown()).toEqual(['1', '(a)', '3']);
  answers[0](comment('2', 'a'));
  await sent[0];
  expect(shown()).toEqual(['1', '2', '3']);
});

it('a refresh while a text is on its way shows it once, and keeps what others deleted', async () => {
  const { thread, server, answers, post, shown } = conversation(comment('1'), comment('2', 'x', 'ravi'));
  const sent = post('a');
  await Promise.resolve();
  server.comments = [comment('1'), comment('3', 'a'), comment('4', 'y', 'ravi')];
  await thread.refresh();
  expect(shown()).toEqual(['1', '2', '(a)', '4']);
  answers[0](comment('3', 'a'));
  await sent;
  await thread.refresh();
  expect(shown()).toEqual(['1', '2', '3', '4']);
  await thread.open();
  expect(shown()).toEqual(['1', '3', '4']);
});

it('a refused text disappears and goes out again', async () => {
  const { server, answers, post, shown } = conversation(comment('1', 'a'));
  for (const status of [0, 0]) {
    const sent = post('a');
    await Promise.resolve();
    answers.at(-1)!(new Failure('No', status));
    await expect(sent).rejects.toThrow('No');
    expect(shown()).toEqual(['1']);
  }
  expect(server.requests).toBe(2);
});

it('a text whose answer got lost is not sent a second time when it has arrived', async () => {
  const { server, answers, post, shown } = conversation(comment('1', 'Hi @[7]'));
  const text = 'Hi @[7] ';
  const lost = post(text);
  await Promise.resolve();
  server.comments.push(
    comment('2', 'Hi {"id": "7", "name": "Ann"} ', 'ravi'),
    comment('3', 'Hi {"id": "7", "name": "Ann"} '),
  );
  answers[0](new Failure(''));
  await expect(lost).rejects.toThrow();
  await post(text);
  expect(shown()).toEqual(['1', '3']);
  expect(server.requests).toBe(1);
});

it('a reaction changes the counts once, and the other one replaces it', async () => {
  const { thread, entries } = conversation(comment('1'));
  const counts = () => [entries()[0].likes, entries()[0].dislikes];
  await thread.react(entries()[0], 'LIKE');
  await thread.react(entries()[0], 'LIKE');
  expect(counts()).toEqual([1, 0]);
  await thread.react(entries()[0], 'DISLIKE');
  expect(counts()).toEqual([0, 1]);
});
