/*
 * Signs members in with a code sent to their address or number, and ends their sessions. Both
 * requests for a code go through sendCode. The login refuses spent tries, uses up the code, finds
 * or makes the account, checks its status and only then starts a session. An account is made at
 * login and not when a code is asked for.
 */
import { isNumber } from '../../src/text/phone-numbers.ts';
import { registerDevice } from '../community/devices.ts';
import { readUserName } from '../community/sign-in-names.ts';
import {
  countGuess,
  findAccount,
  forgiveTries,
  makeCode,
  refuseGuessing,
  useCode,
  welcome,
} from '../community/sign-in.ts';
import { readConfig } from '../community/settings.ts';
import { startSession, tokenFor } from '../community/sessions.ts';
import { line, optional, text } from '../http/fields.ts';
import { hasLeft, invalidCode, invalidToken, isSuspended, Refusal, wordsIn } from '../http/refusal.ts';
import { openGet, openPost, post } from '../http/route.ts';
import type { OpenCall } from '../http/route.ts';

const userName = { user_name: optional(text) };

export const signInRoutes = [
  openPost('/user/invite/request', { body: userName }, call => {
    const name = readUserName(call.body.user_name);
    sendCode(call, name);
    // An unknown name gives no account here, which the answer shows as an incomplete profile.
    const account = findAccount(call.db, name);
    // Whether an account exists is told for phone numbers only; for an address the spread adds no
    // key.
    return {
      data: {
        ...(isNumber(name) && { is_user_exists: account ? 1 : 0 }),
        is_profile_complete: account?.is_profile_complete ?? 0,
      },
    };
  }),

  openPost('/user/forgot/code', { body: userName }, call => {
    const name = readUserName(call.body.user_name);
    // When no new code was made, the text points to the one sent before.
    const text = sendCode(call, name)
      ? { english: `We have sent a new invite code to ${name}`, hindi: `हमने ${name} पर नया इनवाइट कोड भेजा है` }
      : {
          english: `Please enter the newest code that we have sent to ${name}`,
          hindi: `कृपया वह नया कोड लिखें जो हमने ${name} पर भेजा है`,
        };
    return { message: wordsIn(text, call.language) };
  }),

  openPost(
    '/user/login',
    { body: { ...userName, code: line, device_id: optional(text), request_id: optional(line) } },
    call => {
      const { db, body } = call;
      const name = readUserName(body.user_name);
      const code = body.code.trim().toLowerCase();
      // Has to come before useCode, or a right guess would still get through after too many wrong
      // ones.
      refuseGuessing(db, name, code);
      // The request_id lets the same request be repeated when its answer got lost; other requests
      // find the code used.
      if (!useCode(db, name, code, body.request_id)) {
        // Only a code that failed counts as a guess.
        countGuess(db, name, code);
        // Invitations by other apps bring a code too, which proves nothing about the address.
        const invited = db.value('SELECT 1 FROM identities WHERE lower(invite_code) = ?', [code]);
        return new Refusal(
          invited
            ? {
                english: `This code is the invitation's. To sign in, please enter the one that we have just sent to ${name}`,
                hindi: `यह कोड न्योते का है। साइन इन करने के लिए कृपया वह कोड लिखें जो हमने अभी ${name} पर भेजा है`,
              }
            : invalidCode,
        );
      }
      // Reached only with an accepted code, so no member is made for a name that somebody merely
      // typed.
      const account = findAccount(db, name) ?? welcome(db, name, call.language);
      // Checked after the code, so whoever lacks a valid one does not learn the status here.
      if (account.status === 'suspended') throw new Refusal(isSuspended, 403);
      if (account.status === 'deleted') throw new Refusal(hasLeft, 403);
      // Comes after the status checks: a login refused there leaves the count as it was.
      forgiveTries(db, name);
      // The secret goes into the token, while the id ties the device to this session.
      const { secret, id } = startSession(db, account.id);
      if (body.device_id) registerDevice(db, { device_id: body.device_id, member_id: account.id, session_id: id });
      return {
        token: tokenFor('member', secret),
        is_first_time: account.is_first_time,
        is_profile_complete: account.is_profile_complete,
      };
    },
  ),

  openGet('/user/token/validate', {}, ({ session }) => {
    // An open route also lets requests without a session in, so it is refused here.
    if (!session) throw new Refusal(invalidToken, 401);
    // A suspended session gets an answer with 0, not a refusal.
    return { user: session.suspended ? 0 : 1 };
  }),

  // The devices of the session go with it.
  post('/user/logout', {}, ({ db, viewer }) => void db.run('DELETE FROM sessions WHERE id = ?', [viewer.sessionId])),
];

/** False when the code sent last has to do. */
function sendCode({ db, language, outbox }: OpenCall, name: string): boolean {
  const code = makeCode(db, name);
  // Nothing is mailed without a new code, and the caller words its answer accordingly.
  if (!code) return false;
  // The sign-in page asks for it by this name.
  const { company_name: company = '' } = readConfig(db);
  const text = {
    english: `Your invite code for ${company} is ${code}`,
    hindi: `${company} के लिए आपका इनवाइट कोड: ${code}`,
  };
  outbox.mail(name, wordsIn(text, language));
  return true;
}
