import { toAddress } from '../community/addresses.ts';
import { storePicture } from '../uploads/pictures.ts';
import { list, object, text } from '../http/fields.ts';
import { refuse } from '../http/refusal.ts';
import { openPost } from '../http/route.ts';

export const uploadRoutes = [
  openPost(
    '/util/upload/images',
    { body: { image_data: list(object({ data: text }), 10) }, bodyLimit: 15 * 2 ** 20 },
    call => {
      const { community, body } = call;
      if (!body.image_data.length) refuse('Please choose a picture');
      return {
        uploaded_urls: body.image_data.map(({ data }) =>
          toAddress(call, storePicture(community, Buffer.from(data, 'base64'))),
        ),
      };
    },
  ),
];
