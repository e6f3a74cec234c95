/*
 * Suggests places for typed text, finds a place by id or coordinates, and stores where a member
 * lives. The first two routes are open and only read the gazetteer. The third takes the parts of a
 * chosen place, with its components, and saves a short form to show, a city, a country and the
 * whole of what was sent.
 */
import type { PlaceSuggestion } from '../../src/records/members.ts';
import { shortPlace } from '../../src/text/places.ts';
import { anything, line, nullable, optional, text } from '../http/fields.ts';
import { missing } from '../http/refusal.ts';
import { openGet, openPost, post, WholeAnswer } from '../http/route.ts';
import { nearestPlace, placesNamed, placeWithId, wasTyped } from '../places/gazetteer.ts';

/**
 * A part may be left out or null, as places differ in what they have.
 */
const part = optional(nullable(line));

export const placeRoutes = [
  openPost('/util/google/location/suggestions', { body: { query: text } }, ({ body }) => ({
    predictions: placesNamed(body.query).map(({ formatted_address, place_id }): PlaceSuggestion => ({
      description: formatted_address,
      place_id,
    })),
  })),

  openGet('/geocode', { query: { latlng: optional(text), place_id: optional(text) } }, ({ query }) => {
    // An id goes before coordinates. Without latlng the split yields one empty string, which
    // becomes 0, and longitude stays undefined, so no search starts from there. The sum is finite
    // only if both numbers are: "nowhere" gives NaN and finds nothing.
    const [latitude, longitude] = (query.latlng ?? '').split(',').map(Number);
    const found = query.place_id
      ? placeWithId(query.place_id)
      : latitude !== undefined && longitude !== undefined && Number.isFinite(latitude + longitude)
        ? nearestPlace(latitude, longitude)
        : undefined;
    return new WholeAnswer(found ? { status: 'OK', results: [found] } : { status: 'ZERO_RESULTS', results: [] });
  }),

  post(
    '/user/location/update',
    {
      body: { country: part, state: part, city: part, sublocality: part, name: part, components: anything },
    },
    ({ db, viewer, body }) => {
      const typed = wasTyped(body.components);
      // Smallest part first, as shortPlace keeps the beginning. Null, missing and empty parts drop
      // out.
      const parts = [body.sublocality, body.city, body.state, body.country].filter(name => !!name);
      if (!parts.length) missing('place');
      db.update('members', viewer.memberId, {
        display_location: shortPlace(parts.join(', ')),
        // A town can be a state of its own, such as Berlin.
        city: (typed ? body.country : (body.city ?? body.state)) ?? '',
        country: (!typed && body.country) || '',
        address: JSON.stringify(body),
      });
    },
  ),
];
