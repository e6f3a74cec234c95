/*
 * Checks place search, geocoding, the stored location of a member and the rules for profile
 * pictures over HTTP. The server and the gazetteer are prepared once for all cases. Searching and
 * geocoding are tried without signing in; the later cases sign in as ben and share his record, so
 * a case writes a field before it reads it back.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { preparePlaces } from '../places/gazetteer.ts';
import { openTestServer } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
beforeAll(async () => {
  // Both have to be ready before the first case: the requests need the server's address, and their
  // answers come from the gazetteer.
  server = await openTestServer();
  await preparePlaces();
});
afterAll(() => server.close());

/**
 * Uses plain fetch because this answer has status and results at its top level, while the other
 * routes put theirs under data.
 */
const geocode = async (query: string) => (await fetch(`${server.url}/geocode?${query}`)).json();

describe('places', () => {
  it('finds every place that it suggests', async () => {
    const { data } = await server.client().post('/util/google/location/suggestions', { query: 'pune' });
    // Guards the loop below, which would pass without checking a thing if the list were empty.
    expect(data.predictions.length).toBeGreaterThan(1);
    for (const { description, place_id } of data.predictions) {
      // The id of a suggestion has to lead back to a place with the very same description, or
      // choosing it would store something else than was shown.
      expect(await geocode(`place_id=${place_id}`)).toMatchObject({
        status: 'OK',
        results: [{ formatted_address: description }],
      });
    }
  });

  it.each([
    ['leeds', 'Leeds, England, United Kingdom', 'Leeds, Alabama, United States'],
    ['Bangalore', 'Bengaluru, Karnataka, India'],
    ['york', 'New York City, New York, United States'],
    ['Saint etienne', 'Saint-Étienne, Auvergne-Rhône-Alpes, France'],
    ['Paris, texas', 'Paris, Texas, United States'],
    ['singapore', 'Singapore'],
    ['  Under the  old bridge ', 'Under the old bridge'],
    ['', undefined],
  ])('suggests for "%s" the largest place first, and an unknown one as it was typed', async (query, ...places) => {
    const { data } = await server.client().post('/util/google/location/suggestions', { query });
    const found = data.predictions.map((place: { description: string }) => place.description);
    // Compares as many predictions as the case names, in order, and lets others follow: two for
    // "leeds", one for "york". The empty query names a single undefined, so it passes only if
    // there is no first prediction.
    expect(places.map((_place, index) => found[index])).toEqual(places);
  });

  it.each([
    ['latlng=53.8,-1.55', 'Leeds, England, United Kingdom'],
    // Not one of its quarters, or the small town next to where somebody is.
    ['latlng=51.1079,17.0385', 'Wrocław, Lower Silesia, Poland'],
    ['latlng=48.8867,2.3431', 'Paris, Île-de-France, France'],
    ['latlng=43.2965,5.3698', "Marseille, Provence-Alpes-Côte d'Azur, France"],
    ['latlng=48.1667,11.5833', 'Munich, Bavaria, Germany'],
    ['latlng=41.4036,2.1561', 'Barcelona, Catalonia, Spain'],
    ['latlng=53.8197,-1.5783', 'Leeds, England, United Kingdom'],
    // A village ten kilometres from there.
    ['latlng=51.03,17.12', 'Święta Katarzyna, Lower Silesia, Poland'],
    ['latlng=19.04,73.02', 'Navi Mumbai, Maharashtra, India'],
    ['latlng=0,-30', undefined],
    ['latlng=18.51,73.80', 'Kothrud, Pune, Maharashtra, India'],
    ['latlng=12.973,77.642', 'Indiranagar, Bengaluru, Karnataka, India'],
    ['latlng=nowhere', undefined],
    ['place_id=made-up', undefined],
    ['', undefined],
  ])('geocodes %s', async (query, place) => {
    const { status, results } = await geocode(query);
    // A case without a place expects ZERO_RESULTS and an empty list, in which results[0] is
    // undefined. That covers a point far out at sea, coordinates that are not numbers, an unknown
    // id and an empty query.
    expect([status, results[0]?.formatted_address]).toEqual([place ? 'OK' : 'ZERO_RESULTS', place]);
  });

  it('stores the place of the member in its short form', async () => {
    const ben = await server.signIn('ben');
    const place = {
      country: 'India',
      state: 'Maharashtra',
      city: 'Pune',
      sublocality: 'Kothrud',
      name: 'koth',
      components: {},
    };
    // The parts run from the smallest to the largest, and the short form keeps the first two:
    // "Kothrud, Pune, Maharashtra, India" becomes "Kothrud, Pune ...".
    await ben.post('/user/location/update', place);
    expect((await ben.get('/me/profile')).data).toMatchObject({
      display_location: 'Kothrud, Pune ...',
      city: 'Pune',
      country: 'India',
    });
    // With the country alone, the town finds neither city nor state to fall back on and is stored
    // as an empty string.
    await ben.post('/user/location/update', { ...place, state: null, city: null, sublocality: null });
    expect((await ben.get('/me/profile')).data).toMatchObject({
      display_location: 'India',
      city: '',
      country: 'India',
    });
    // The name is not one of the parts that make a place, so sending nothing else is refused.
    expect(await ben.post('/user/location/update', { name: 'koth' })).toMatchObject({ status: 0 });

    // What was only typed names no country: a mask would show it.
    const { data } = await ben.post('/util/google/location/suggestions', { query: 'Moor Cottage, Emley Moor Side' });
    const [components] = (await geocode(`place_id=${encodeURIComponent(data.predictions[0].place_id)}`)).results;
    // The typed text arrives cut at its comma, the last piece as country and the one before as
    // state. From components the route can tell that it was typed, and it files "Emley Moor Side"
    // as the city and leaves the country empty.
    const typed = { country: 'Emley Moor Side', state: 'Moor Cottage', components };
    await ben.post('/user/location/update', typed);
    expect((await ben.get('/me/profile')).data).toMatchObject({
      display_location: 'Moor Cottage, Emley Moor Side',
      city: 'Emley Moor Side',
      country: '',
    });
  });

  it("changes a member's picture at once, and only to an address", async () => {
    const ben = await server.signIn('ben');
    const picture = `${server.url}/demo/person-ravi.svg`;
    await ben.post('/user/profile/image/update', { profile_image: picture });
    // The refused save must leave the earlier picture in place, which the profile read below
    // confirms.
    expect((await ben.post('/user/profile/image/update', { profile_image: 'data:image/png;base64,AAAA' })).status).toBe(
      0,
    );
    expect((await ben.get('/me/profile')).data.profile_image).toEqual({ url: picture });
  });

  it('puts no photo on a mask', async () => {
    const ben = await server.signIn('ben');
    // The token of the mask differs from the member's in its prefix, so exchanging that gives a
    // client for the same person behind the mask.
    const mask = server.client(ben.token.replace('member.', 'mask.'));
    const image_data = [{ data: 'R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==' }];
    // The photo is uploaded by ben as himself. The mask is refused this very address and ben may
    // use it at the end, so the refusal depends on the identity and not on the file.
    const [profile_image] = (await ben.post('/util/upload/images', { image_data })).data.uploaded_urls;
    const photo = { profile_image };
    // A picture can be set through either route, so the rule has to hold in both.
    for (const path of ['/user/profile/image/update', '/user/profile/update']) {
      expect((await mask.post(path, photo)).error?.message).toContain('A photo would show');
    }
    // A drawn mask from the app's own pictures is still allowed.
    expect((await mask.post('/user/profile/image/update', { profile_image: '/masks/07.png' })).status).toBe(1);
    expect((await ben.post('/user/profile/image/update', photo)).status).toBe(1);
  });
});
