/** In what the boxes of threads and chats differ. */
interface BoxVariant {
  /** The member's own picture stands beside the empty box. */
  me: boolean;
  /** The preview of a typed link shows as it will look in the conversation, or on a card above the text. */
  link: 'entry' | 'card';
  /** In milliseconds: how long a link has to rest before it is looked up. */
  linkRests: number;
  /** What was picked lies over the conversation, and only a document in the box itself. */
  mediaOver: boolean;
  /** Texts go out as typed, curly quotes and all. */
  exact: boolean;
  /** How a text that couldn't be sent is told. */
  refused: 'alert' | 'toast';
}

export const THREAD_BOX: BoxVariant = {
  me: true,
  link: 'entry',
  linkRests: 0,
  mediaOver: false,
  exact: false,
  refused: 'alert',
};

export const CHAT_BOX: BoxVariant = {
  me: false,
  link: 'card',
  linkRests: 1000,
  mediaOver: true,
  exact: true,
  refused: 'toast',
};
