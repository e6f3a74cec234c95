import type { Id } from './common.ts';

/** A card of the stack above the home timeline. */
export interface FlashCard {
  id: Id;
  /** "CARD" has a style of its own. */
  card_type: string;
  interaction: 'WISH' | 'STORE' | 'URL' | 'INVITE-POPUP' | 'NEXT-SLIDE' | 'END-SLIDE';
  title: string;
  description: string;
  /** An address, or empty. */
  flash_image: string;
  action_button_content: string;
  action_url: string;
  /** Empty: no second button. */
  secondary_button_content: string;
  secondary_url: string;
}

export interface QuizCard {
  id: Id;
  title: string;
  /** Answered in the member's own words, or by choosing options. */
  qcard_type: 'BLANK' | 'MRQ';
  options: string[];
}
