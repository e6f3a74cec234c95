import { TypedLink } from '../writing/typed-link';
import { CardActions } from './card-actions';
import { CardEvents } from './card-events';
import { Ratings } from './ratings';
import { Reactions } from './reactions';
import { Replies } from './replies';
import { Votes } from './votes';

/** What the taps on a page's cards do. Every page with cards provides this beside itself, see `CardPage`. */
export const CARD_SERVICES = [CardActions, CardEvents, Ratings, Reactions, Replies, TypedLink, Votes];
