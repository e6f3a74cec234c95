import { isNumber } from '../../src/text/phone-numbers.ts';
import { confirm, findConfirmation } from '../community/confirmations.ts';
import { nameless } from '../community/people.ts';
import { belongsToAnother, ownerOf } from '../community/sign-in-names.ts';
import { wordsIn } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import type { Page } from './pages.ts';

/**
 * Behind the link that was sent to a new address or number. It says whose account asks, since anybody may have written
 * the name of anybody, and does nothing before its button is pressed.
 */
export function confirmationPage(call: Pick<Call, 'db' | 'outbox'>, secret: string, pressed: boolean): Page {
  const { db } = call;
  const asked = findConfirmation(db, secret);
  if (!asked) {
    return {
      title: 'This link is no longer valid',
      text: ['Enter the address or number on your profile again, and you will get a new link.'],
    };
  }
  const { user_name, name, language } = asked;
  const say = (english: string, hindi: string) => wordsIn({ english, hindi }, language);
  if (ownerOf(db, user_name) !== undefined) {
    return { language, title: wordsIn(belongsToAnother(user_name), language), text: [] };
  }
  if (pressed) {
    confirm(call, asked);
    return {
      language,
      title: say('Confirmed', 'पुष्टि हो गई'),
      text: [say(`From now on you can sign in with ${user_name}.`, `अब से आप ${user_name} से साइन इन कर सकते हैं।`)],
    };
  }
  const who = name || wordsIn(nameless, language);
  const present = [asked.email, asked.phone]
    .filter(known => known !== null)
    .map(hint)
    .join(say(' and ', ' और '));
  return {
    language,
    title: say('Is this your account?', 'क्या यह आपका खाता है?'),
    text: [
      say(
        `${who} wants to sign in with ${user_name} from now on. At present that account opens with ${present}.`,
        `${who} अब से ${user_name} से साइन इन करना चाहते हैं। अभी यह खाता ${present} से खुलता है।`,
      ),
      say(
        "Confirm it only if the account is your own. If it isn't, close this page: nothing will change.",
        'पुष्टि तभी करें जब यह खाता आपका अपना हो। अगर नहीं है, तो यह पेज बंद कर दें: कुछ नहीं बदलेगा।',
      ),
    ],
    button: say('Yes, this is my account', 'हाँ, यह मेरा खाता है'),
  };
}

/** Enough for the owner to recognise it, and for nobody else to learn it. */
function hint(userName: string): string {
  return isNumber(userName) ? `•••${userName.slice(-3)}` : userName.replace(/^(.)[^@]*/, '$1•••');
}
