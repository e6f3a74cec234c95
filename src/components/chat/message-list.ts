import type { ChatMessage } from '../../records/chats';
import { utcMillis } from '../../text/times';
import { type Entry, isPending } from '../writing/entries';

/** Oldest first; what is being sent stands at the end. */
export type Messages = readonly Entry<ChatMessage>[];

/** So many of them are drawn, or spared, together. */
const GROUP = 10;

export interface Row {
  message: Entry<ChatMessage>;
  /** The first message of a day, in the phone's own time. */
  isNewDay: boolean;
}

/** Some messages that follow each other, and the one above them. */
export interface Group {
  number: number;
  above: Entry<ChatMessage> | undefined;
  rows: readonly Row[];
}

/**
 * The newest messages take the place of all from their oldest one on, and of everything unless they `follow` it without a gap. What was
 * stored after them, or is on its way, stays below.
 */
export function withLatest(shown: Messages, latest: readonly ChatMessage[], follow: boolean): Messages {
  const known = new Map(shown.map(entry => [entry.id, entry]));
  const fresh = new Set(latest.map(({ id }) => id));
  const newest = utcMillis(latest.at(-1)?.sent_at);
  const meeting = Math.max(follow ? shown.findIndex(({ id }) => fresh.has(id)) : 0, 0);
  const since = shown.slice(meeting).filter(({ id, sent_at }) => !fresh.has(id) && !(utcMillis(sent_at) < newest));
  return [...shown.slice(0, meeting), ...latest.map(record => continued(known.get(record.id), record)), ...since];
}

/** What is new of an older page. New messages move the pages, so some of it may be known, or even be newer. */
export function olderThan(shown: Messages, page: readonly ChatMessage[]): ChatMessage[] {
  const known = new Set(shown.map(({ id }) => id));
  const oldest = utcMillis(shown.find(entry => !isPending(entry))?.sent_at);
  return page.filter(({ id, sent_at }) => !known.has(id) && !(utcMillis(sent_at) > oldest));
}

/** A deleted message keeps its place and its sender. */
export function emptied(message: Entry<ChatMessage>): Entry<ChatMessage> {
  const deleted_at = message.deleted_at ?? new Date().toISOString().slice(0, -1);
  return { ...message, message: '', attachments: [], link_preview: null, in_reply_to: null, deleted_at };
}

/**
 * The messages in groups for the browser, which looks at a few of them outside the screen more quickly than at thousands of
 * rows. `first` is the running number of the first message, so groups stay what they are when older ones come. One in which
 * nothing has changed remains the very same, and isn't drawn again.
 */
export function inGroups(messages: Messages, first: number, former: readonly Group[] = []): Group[] {
  const known = new Map(former.map(group => [group.number, group]));
  const groups: Group[] = [];
  for (let start = 0, end: number; start < messages.length; start = end) {
    const number = Math.floor((first + start) / GROUP);
    end = (number + 1) * GROUP - first;
    const above = messages[start - 1];
    const these = messages.slice(start, end);
    const group = known.get(number);
    const isSame =
      group?.above === above &&
      group?.rows.length === these.length &&
      group.rows.every(({ message }, at) => message === these[at]);
    groups.push(isSame ? group : { number, above, rows: rowsOf(these, above) });
  }
  return groups;
}

function rowsOf(messages: Messages, above: ChatMessage | undefined): Row[] {
  let day = above && dayOf(above);
  return messages.map(message => {
    const last = day;
    if (!isPending(message)) day = dayOf(message);
    return { message, isNewDay: day !== last };
  });
}

const dayOf = ({ sent_at }: ChatMessage): string => new Date(utcMillis(sent_at)).toDateString();

/** Redrawn, a film would begin anew: what hasn't changed stays the same object. */
function continued(entry: Entry<ChatMessage> | undefined, record: ChatMessage): Entry<ChatMessage> {
  if (!entry) return record;
  const { key, ...known } = entry;
  if (JSON.stringify(known) === JSON.stringify(record)) return entry;
  return key ? { ...record, key } : record;
}
