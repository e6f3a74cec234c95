import { folded } from '../../src/text/folded.ts';
import { listed } from '../community/hashtags.ts';
import { previewOf } from '../community/link-previews.ts';
import { text, withDefault } from '../http/fields.ts';
import { refuse } from '../http/refusal.ts';
import { post } from '../http/route.ts';

/** What helps members while they write: of the #tags first those that they follow, then those of their zones. */
export const composerRoutes = [
  post('/util/hashtags/similar/new', { body: { query: withDefault(text, '') } }, ({ db, viewer, body }) =>
    db.column<string>(
      `
      SELECT name FROM hashtags WHERE instr(folded, :query) AND ${listed}
      ORDER BY :query <> '' AND instr(folded, :query) > 1,
        id IN (SELECT hashtag_id FROM hashtag_follows WHERE member_id = :member) DESC,
        id IN (SELECT hashtag_id FROM zone_hashtags JOIN zone_members USING (zone_id) WHERE member_id = :member) DESC,
        followers_count DESC, name LIMIT 20`,
      { query: folded(body.query.trim()), member: viewer.memberId },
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
