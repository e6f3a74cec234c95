/*
 * Finds the text of a card by the name it has on the home timeline, whatever section of texts the
 * page uses. `cardLabels` is called once and returns a function that asks for the section and the
 * language at every call, so its result shouldn't be kept where it has to follow a change.
 */
import { inject } from '@angular/core';
import { LanguagesProvider } from '../../providers/languages';
import type { LabelName } from '../../text/labels';
import type { CardVariant } from './card-variants';

/** The texts of cards by their name on the home timeline. */
export type CardLabel =
  | 'OK'
  | 'already_recommended'
  | 'already_voted_for_this'
  | 'ask'
  | 'avg_rating'
  | 'be_first_rate'
  | 'be_first_vote'
  | 'cancel'
  | 'cannot_vote'
  | 'close'
  | 'confirm'
  | 'delete_card_msg'
  | 'discover'
  | 'discoveries'
  | 'filter_feed'
  | 'follow'
  | 'follow_more_tags'
  | 'getting_discover'
  | 'getting_matching_cards'
  | 'added_to_profile'
  | 'loading'
  | 'no_cards'
  | 'no_cards_in_your_feed'
  | 'no_more_discover'
  | 'not_sure'
  | 'oops'
  | 'originally_posted'
  | 'out_of_10'
  | 'please_provide_rating'
  | 'poll'
  | 'post'
  | 'rate'
  | 'rate_not_sure'
  | 'rate_to_see_results'
  | 'rating'
  | 'refreshing'
  | 'ratings'
  | 'removed_from_profile'
  | 'response_saved'
  | 'save_rating'
  | 'say_something'
  | 'see_less'
  | 'see_more'
  | 'showcase'
  | 'something_went_wrong'
  | 'success'
  | 'tap_to_open'
  | 'topics_matched'
  | 'unfollow'
  | 'updating_feed'
  | 'vote'
  | 'vote_above'
  | 'vote_to_see_results'
  | 'voted_already'
  | 'what_say_you'
  | 'wrote'
  | 'you_rated'
  | 'you_wrote'
  | 'your'
  | 'your_feedback'
  | 'your_voting_for'
  | 'zone_no_longer';

/** The profile pages name some of them differently. */
const ON_PROFILES: Partial<Record<CardLabel, LabelName<CardVariant['labels']>>> = {
  be_first_vote: 'be_the_first_vote',
  be_first_rate: 'be_the_first_rate',
  voted_already: 'your_vote_is_already_in',
  originally_posted: 'originally_posted_by',
  say_something: 'say_something_more',
  your_feedback: 'what_your_feedback',
  delete_card_msg: 'deleted_successfully',
  discoveries: 'discoveries_around',
  filter_feed: 'filtering_your_feed',
  getting_matching_cards: 'getting_cards',
  added_to_profile: 'tag_added_to_your_profile',
  removed_from_profile: 'tag_removed_from_your_profile',
  no_cards: 'no_cards_currently',
  no_cards_in_your_feed: 'no_cards',
};

export type CardLabels = (name: CardLabel) => string;

/** The texts as the section of a page has them; reading one follows a change of language. */
export function cardLabels(section: () => CardVariant['labels']): CardLabels {
  // `inject` works only in an injection context, so `cardLabels` must be called in one; the
  // function it returns can be called later.
  const languages = inject(LanguagesProvider);
  return name => {
    const labels = section();
    // Names are translated once and not again: on a profile 'no_cards_in_your_feed' becomes
    // 'no_cards' and stays that, though 'no_cards' itself would become 'no_cards_currently'.
    const names = labels === 'YOURPROFILE' || labels === 'PROFILEUSER' ? ON_PROFILES : {};
    // A name that isn't in the table is used as it is. A missing or empty text gives an empty
    // string, except for 'discoveries', which has English words to fall back on.
    return languages.section(labels)()[names[name] ?? name] || (name === 'discoveries' ? 'discoveries around' : '');
  };
}
