/*
 * Searches for people outside a zone, invites them singly or as whole lists, and keeps requests
 * for more room. The two searches go through findInvitingZone, because their answers carry
 * addresses. The two inviting routes resolve their members and call invite within storeOnce, then
 * answer with the same message. The last two routes invite nobody: they put a request into words
 * and hand it to keepRequest.
 */
import { emailAddresses } from '../community/email-addresses.ts';
import { directoryByField, directoryPage, membersFound } from '../community/member-search.ts';
import type { SearchField } from '../community/member-search.ts';
import { People } from '../community/people.ts';
import { keepRequest } from '../community/requests.ts';
import { sentShape, storeOnce } from '../community/sending.ts';
import { invite, mayInvite, mayNotInvite } from '../community/zone-invitations.ts';
import { membersNamed } from '../community/zone-members.ts';
import { findLedZone, findOwnZone, findZone } from '../community/zone-rights.ts';
import type { ZoneStanding } from '../community/zone-rights.ts';
import { flag, line, list, object, oneOf, page, pageSize, text, withDefault } from '../http/fields.ts';
import { notAllowed, refuse, wordsIn } from '../http/refusal.ts';
import { post } from '../http/route.ts';
import type { Call } from '../http/route.ts';

const search = withDefault(text, '');
const name = withDefault(line, '');
const chosen = withDefault(flag, false);

/** The lists that can be invited whole, by the names that requests have for them. */
const lists = { name: 'name', company: 'company_name', designation: 'designation', location: 'location' } as const;

/** Whom a zone can still win, and how they are invited. */
export const zoneInvitationRoutes = [
  post('/zone/:id/search/people', { body: { search_string: search, page, page_size: pageSize(15) } }, call => {
    const zone = findInvitingZone(call);
    // Answers with the matches grouped by field, while the conditional search below takes two
    // texts and gives a single list of users.
    return directoryByField(
      new People(call.db, call.viewer),
      { texts: [call.body.search_string], zone: zone.id, outside: true },
      call.body,
    );
  }),

  post(
    '/zone/:id/condition/search/people',
    { body: { search_string_1: search, search_string_2: search, page, page_size: pageSize(30) } },
    call => {
      const { db, viewer, body } = call;
      const texts = [body.search_string_1, body.search_string_2];
      return {
        users: directoryPage(new People(db, viewer), { texts, zone: findInvitingZone(call).id, outside: true }, body),
      };
    },
  ),

  post(
    '/zone/:id/invite',
    {
      body: {
        ...sentShape,
        invite_members: object({ users: withDefault(list(line), []), emails: withDefault(emailAddresses, []) }),
      },
    },
    call => {
      const { users, emails } = call.body.invite_members;
      // findOwnZone lets plain members through as well, so whether the viewer may invite is left
      // to invite itself.
      const zone = findOwnZone(call.db, call.viewer, call.params.id);
      storeOnce(call, 'invitation', call.body, () => {
        invite(call, zone, { members: membersNamed(call.db, call.viewer, users), emails });
        return zone.id;
      });
      return invited(call);
    },
  ),

  post(
    '/zone/:id/selectall/members',
    {
      body: {
        ...sentShape,
        all: chosen,
        name: chosen,
        company: chosen,
        designation: chosen,
        location: chosen,
        search_string: search,
      },
    },
    call => {
      const { db, body } = call;
      const zone = findOwnZone(db, call.viewer, call.params.id);
      const outside = { zone: zone.id, outside: true };
      // Turns the flags of the request into search fields: name and company set to true give
      // ['name', 'company_name']. A flag that is not sent counts as false, so a request without
      // flags selects nothing.
      const fields = Object.entries(lists).flatMap(([name, field]): SearchField[] =>
        body[name as keyof typeof lists] ? [field] : [],
      );
      storeOnce(call, 'invitation', body, () => {
        // Without a text these lists are empty.
        const matches = body.search_string.trim()
          ? fields.flatMap(field => membersFound(db, { texts: [body.search_string], field, ...outside }))
          : [];
        const everybody = body.all ? membersFound(db, { texts: [''], ...outside }) : [];
        // Somebody who matches in two fields stands in this list twice, and once more if everybody
        // is asked for. The repeats are handed on as they are.
        invite(call, zone, { members: [...matches, ...everybody] });
        return zone.id;
      });
      return invited(call);
    },
  ),

  post(
    '/zone/approval/request',
    {
      body: {
        ...sentShape,
        until: line,
        business_justification: text,
        zone_id: line,
        users: withDefault(list(line), []),
        emails: withDefault(list(line), []),
        action: withDefault(oneOf('NEW'), 'NEW'),
      },
    },
    call => {
      const { db, viewer, outbox, body } = call;
      const zone = findLedZone(db, viewer, body.zone_id);
      // The shape of the body asks for both texts but accepts empty ones, so these are refused
      // here.
      if (!body.until || !body.business_justification)
        refuse({ english: 'Please fill out all details accurately!', hindi: 'कृपया सारी जानकारी ठीक से भरें!' });
      const about = `asks for more members in the zone "${zone.name}" (${zone.id}) until ${body.until}: ${body.business_justification}`;
      // The request is kept before the zone is marked, so a failure here leaves no zone pending
      // without a request. The id of the zone that was found replaces the text that was sent.
      keepRequest(call, 'approval', { ...body, zone_id: zone.id }, about);
      // This only marks the zone as waiting. Its member_limit stays as it is.
      db.run("UPDATE zones SET approval_status = 'Pending' WHERE id = ?", [zone.id]);
      outbox.zone(zone.id);
      return {
        message: wordsIn({ english: 'Your request is on its way', hindi: 'आपकी रिक्वेस्ट भेज दी गई है' }, viewer.language),
      };
    },
  ),

  post(
    '/zone/:id/large_group/contact',
    { body: { ...sentShape, 'Zone name': name, 'Contact name': name, 'Contact email': name, feedback: search } },
    call => {
      // findZone is enough here, so somebody who sees a public zone can write without being a
      // member of it.
      const zone = findZone(call.db, call.viewer, call.params.id);
      // An address would tell whose mask it is.
      const body = call.viewer.masked ? { ...call.body, 'Contact email': '' } : call.body;
      // Without an address the name would keep a space behind it: 'Lea ' becomes 'Lea'.
      const contact = `${body['Contact name']} ${body['Contact email']}`.trim();
      const about = `asks for a larger group than the zone "${zone.name}" (${zone.id}), for ${contact}: ${body.feedback}`;
      keepRequest(call, 'large group', { ...body, zone_id: zone.id }, about);
      const message = { english: 'Thank you! We will write to you soon', hindi: 'शुक्रिया! हम जल्द ही आपसे संपर्क करेंगे' };
      return { message: wordsIn(message, call.viewer.language) };
    },
  ),
];

/** Its lists of people carry addresses, so only those get them who may invite. */
function findInvitingZone({ db, viewer, params }: Pick<Call, 'db' | 'viewer' | 'params'>): ZoneStanding {
  const zone = findOwnZone(db, viewer, params.id);
  // Being in the zone is settled first, by findOwnZone. Whoever is in it but may not invite gets a
  // refusal with its own words.
  return mayInvite(db, viewer, zone) ? zone : notAllowed(mayNotInvite);
}

function invited({ viewer }: Pick<Call, 'viewer'>): { message: string } {
  return {
    message: wordsIn({ english: 'Your invitations are sent', hindi: 'आपके न्योते भेज दिए गए हैं' }, viewer.language),
  };
}
