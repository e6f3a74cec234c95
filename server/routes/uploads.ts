/*
 * Takes up to ten pictures as base64 text, has them stored for the community and answers with an
 * address for each stored path.
 */
import { toAddress } from '../community/addresses.ts';
import { largestPicture } from '../uploads/limits.ts';
import { storePictures } from '../uploads/pictures.ts';
import { list, object } from '../http/fields.ts';
import type { Field } from '../http/fields.ts';
import { malformed, missing } from '../http/refusal.ts';
import { openPost } from '../http/route.ts';

/** As long as the whole request may be. */
const bytes: Field<Buffer> = (value, name) =>
  typeof value === 'string' ? Buffer.from(value, 'base64') : malformed(`${name} must be a text`);

export const uploadRoutes = [
  openPost(
    '/util/upload/images',
    { body: { image_data: list(object({ data: bytes }), 10) }, bodyLimit: largestPicture * 2 ** 20 },
    call => {
      const { community, body } = call;
      // An empty list fits the shape of the body, so it has to be refused here, before anything is
      // stored.
      if (!body.image_data.length) missing('picture');
      // The route is also open to callers without a session, so storePictures is told whether
      // there is one.
      const paths = storePictures(
        community,
        !!call.session,
        body.image_data.map(({ data }) => data),
      );
      return { uploaded_urls: paths.map(path => toAddress(call, path)) };
    },
  ),
];
