/** In what the chat between two and the chat of a zone differ. Pieces ask this table and never which page they stand on. */
export interface ChatVariant {
  /** The section of labels. */
  labels: 'MESSAGES' | 'CHATSTREAM';
  /** Asked before deleting, and told when messages of others were marked too. */
  sureToDelete: 'sure_want_delete_selected_messages' | 'confirmation_delete_selected_messages';
  onlyOwn: 'your_own_message_will_be_deleted' | 'own_message_delete';
  /** What the bar shows of a chat without a picture. One that fails to load is a placeholder in both. */
  noPicture: 'placeholder' | 'nothing';
  /** The bar's title opens what its picture opens. */
  titleOpens: boolean;
  /** What others say begins with their name, and a badge for those who lead. */
  names: boolean;
  /** How a quote inside a message names the member who reads it. */
  quotedMe: 'you' | 'name';
  /** The first link of a text is marked and the whole text opens it, or each link is one of its own. */
  links: 'first' | 'each';
  /** Whole messages open what they hold: meetings, streams, links. */
  opens: boolean;
  /** What stands for a link's picture that fails to load: on its card and in a quote, of others' and of own messages. */
  failedPreview: Record<'card' | 'quote', { others: string; own: string }>;
  /** The time under pictures without words is grey. */
  greyPictureTime: boolean;
  /** How the photos over the whole screen are closed. */
  closePhotos: 'back' | 'cross';
}

const PERSON = 'assets/images/person.svg';
const ADD_PIC = 'assets/images/add_pic.svg';

export const ONE_TO_ONE: ChatVariant = {
  labels: 'MESSAGES',
  sureToDelete: 'sure_want_delete_selected_messages',
  onlyOwn: 'your_own_message_will_be_deleted',
  noPicture: 'placeholder',
  titleOpens: false,
  names: false,
  quotedMe: 'you',
  links: 'first',
  opens: true,
  failedPreview: { card: { others: PERSON, own: PERSON }, quote: { others: ADD_PIC, own: ADD_PIC } },
  greyPictureTime: true,
  closePhotos: 'back',
};

const BY_SIDE = { others: ADD_PIC, own: PERSON };

export const ZONE_CHAT: ChatVariant = {
  labels: 'CHATSTREAM',
  sureToDelete: 'confirmation_delete_selected_messages',
  onlyOwn: 'own_message_delete',
  noPicture: 'nothing',
  titleOpens: true,
  names: true,
  quotedMe: 'name',
  links: 'each',
  opens: false,
  failedPreview: { card: BY_SIDE, quote: BY_SIDE },
  greyPictureTime: false,
  closePhotos: 'cross',
};
