import { listed } from '../community/hashtags.ts';
import { previewOf } from '../community/link-previews.ts';
import { text, withDefault } from '../http/fields.ts';
import { refuse } from '../http/refusal.ts';
import { post } from '../http/route.ts';

/** What helps members while they write. */
export const composerRoutes = [
  post('/util/hashtags/similar/new', { body: { query: withDefault(text, '') } }, ({ db, viewer, body }) =>
    db.column<string>(
      `
      SELECT name FROM hashtags WHERE instr(folded, :query) AND ${listed}
      ORDER BY :query <> '' AND instr(folded, :query) > 1, followers_count DESC, name LIMIT 20`,
      { query: body.query.trim().toLowerCase(), member: viewer.memberId },
    ),
  ),

  post(
    '/util/url/preview',
    { body: { url: text } },
    ({ body }) =>
      previewOf(body.url) ??
      refuse({ english: 'Sorry, there is no preview for this link', hindi: 'माफ़ कीजिए, इस लिंक का प्रीव्यू उपलब्ध नहीं है' }),
  ),
];
