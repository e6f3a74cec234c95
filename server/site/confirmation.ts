import { isNumber } from '../../src/text/phone-numbers.ts';
import { confirm, findConfirmation } from '../community/confirmations.ts';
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
  const inHindi = language === 'hindi';
  if (ownerOf(db, user_name) !== undefined) {
    return { language, title: wordsIn(belongsToAnother(user_name), language), text: [] };
  }
  if (pressed) {
    confirm(call, asked);
    return inHindi
      ? { language, title: 'पुष्टि हो गई', text: [`अब से आप ${user_name} से साइन इन कर सकते हैं।`] }
      : { language, title: 'Confirmed', text: [`From now on you can sign in with ${user_name}.`] };
  }
  const present = [asked.email, asked.phone].filter(known => known !== null).map(hint);
  return inHindi
    ? {
        language,
        title: 'क्या यह आपका खाता है?',
        text: [
          `${name || 'एक सदस्य'} अब से ${user_name} से साइन इन करना चाहते हैं। अभी यह खाता ${present.join(' और ')} से खुलता है।`,
          'पुष्टि तभी करें जब यह खाता आपका अपना हो। अगर नहीं है, तो यह पेज बंद कर दें: कुछ नहीं बदलेगा।',
        ],
        button: 'हाँ, यह मेरा खाता है',
      }
    : {
        language,
        title: 'Is this your account?',
        text: [
          `${name || 'A member'} wants to sign in with ${user_name} from now on. At present that account opens with ${present.join(' and ')}.`,
          "Confirm it only if the account is your own. If it isn't, close this page: nothing will change.",
        ],
        button: 'Yes, this is my account',
      };
}

/** Enough for the owner to recognise it, and for nobody else to learn it. */
function hint(userName: string): string {
  return isNumber(userName) ? `•••${userName.slice(-3)}` : userName.replace(/^(.)[^@]*/, '$1•••');
}
