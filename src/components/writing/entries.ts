import type { Comment, Reply } from '../../records/comments';
import type { CommentReaction } from '../../providers/api/card-api';
import type { Id } from '../../records/common';

/**
 * A comment, reply or message on the screen. While it is being sent it has no id; its key stays with it when the answer has
 * come, so that nothing jumps.
 */
export type Entry<T extends { id: Id } = Reply> = T & { key?: string };

export const isPending = (entry: { id: Id }): boolean => !entry.id;

/**
 * The latest records in their order. What others deleted stays in its place until the page opens again, as does what is being
 * sent.
 */
export function merged<T extends { id: Id }>(shown: Entry<T>[], latest: T[]): Entry<T>[] {
  const news = new Set(latest.map(({ id }) => id));
  const list = continued(shown, latest);
  for (const [index, entry] of shown.entries()) {
    if (news.has(entry.id)) continue;
    const before = shown[index - 1];
    list.splice(list.findIndex(one => one === before || (!!one.id && one.id === before?.id)) + 1, 0, entry);
  }
  return list;
}

/** The latest records alone, and what is still being sent. */
export function replaced<T extends { id: Id }>(shown: Entry<T>[], latest: T[]): Entry<T>[] {
  return [...continued(shown, latest), ...shown.filter(isPending)];
}

/** The stored record takes the place of its pending entry; nothing shows twice, whichever way it came first. */
export function settled<T extends { id: Id }>(shown: Entry<T>[], key: string, record: T): Entry<T>[] {
  if (!shown.some(entry => entry.key === key)) return merged(shown, [record]);
  return shown
    .filter(entry => entry.id !== record.id || entry.key === key)
    .map(entry => (entry.key === key ? { ...record, key } : entry));
}

export function reacted<T extends Reply>(entry: Entry<T>, before: CommentReaction | undefined, now: CommentReaction) {
  const change = (reaction: CommentReaction) => Number(now === reaction) - Number(before === reaction);
  return { ...entry, likes: entry.likes + change('LIKE'), dislikes: entry.dislikes + change('DISLIKE') };
}

/** What is being answered to a comment stays with it. An entry that hasn't changed stays the same object, and isn't drawn again. */
function continued<T extends { id: Id }>(shown: Entry<T>[], latest: T[]): Entry<T>[] {
  const known = new Map(shown.map(entry => [entry.id, entry]));
  return latest.map(record => {
    const entry = known.get(record.id);
    if (!entry) return record;
    const replies = (entry as Partial<Comment>).replies?.filter(isPending) ?? [];
    const sending = replies.length ? { replies: [...(record as Partial<Comment>).replies!, ...replies] } : {};
    const now = { ...record, ...sending, ...(entry.key ? { key: entry.key } : {}) };
    return JSON.stringify(now) === JSON.stringify(entry) ? entry : now;
  });
}
