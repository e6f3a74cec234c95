import type { QuizCard } from '../../records/prompts';
import { bareTag } from '../../text/tags';

/** A quiz card and what the member has answered so far. */
export interface QuizEntry {
  readonly id: string;
  readonly title: string;
  readonly qcard_type: QuizCard['qcard_type'];
  /** Named by the member, or offered to choose from. */
  readonly topics: readonly string[];
  readonly chosen: readonly string[];
  /** So many topics fit on the card; without a number all of them. */
  readonly showTopicCount?: number;
  /** The member has named a topic. */
  readonly isAddTopic: boolean;
}

export function quizEntry({ id, title, qcard_type, options }: QuizCard): QuizEntry {
  const entry = { id, title, qcard_type, topics: options, chosen: [], isAddTopic: false };
  return qcard_type === 'MRQ' ? { ...counted(entry), topics: shuffled(options) } : entry;
}

/** A blank or a comma completes a topic; null while the member is still typing one. */
export function completedTopic(text: string): string | null {
  const blank = text.indexOf(' ');
  const comma = text.indexOf(',');
  if (blank < 1 && comma < 1) return null;
  return text.slice(0, blank > 0 ? blank : comma).trim();
}

/** The text of the field when the member presses Enter. */
export function enteredTopic(text: string): string {
  return text.startsWith('#') ? bareTag(text) : text;
}

export function withTopic(entry: QuizEntry, text: string): QuizEntry {
  const topic = text.trim().toLowerCase();
  const isNew = topic.length > 1 && !entry.topics.includes(topic);
  const named = isNew ? counted({ ...entry, topics: [...entry.topics, topic] }) : entry;
  return { ...named, isAddTopic: named.topics.length > 0 };
}

export function withoutTopic(entry: QuizEntry, topic: string): QuizEntry {
  const topics = entry.topics.filter(name => name !== topic);
  return { ...entry, topics, isAddTopic: entry.isAddTopic && topics.length > 0 };
}

export function marked(entry: QuizEntry, topic: string): QuizEntry {
  const { chosen } = entry;
  const isChosen = chosen.includes(topic);
  return { ...entry, chosen: isChosen ? chosen.filter(name => name !== topic) : [...chosen, topic] };
}

/** What goes to the server, in the order in which the topics stand there. */
export function answerOf({ qcard_type, topics, chosen }: QuizEntry): readonly string[] {
  return qcard_type === 'MRQ' ? topics.filter(topic => chosen.includes(topic)) : topics;
}

/** About two lines of topics fit on the card; from there on "See all" opens the others. */
function counted<T extends Pick<QuizEntry, 'qcard_type' | 'topics'>>(entry: T): T & { showTopicCount?: number } {
  const least = entry.qcard_type === 'MRQ' ? 50 : 25;
  let length = 0;
  let showTopicCount: number | undefined;
  entry.topics.forEach((topic, index) => {
    length += topic.length;
    if (length > least && length < least + 10) showTopicCount = index;
  });
  return showTopicCount === undefined ? entry : { ...entry, showTopicCount };
}

function shuffled(texts: readonly string[]): string[] {
  return texts
    .map(text => ({ text, place: Math.random() }))
    .sort((a, b) => a.place - b.place)
    .map(({ text }) => text);
}
