import { previewOf } from '../community/link-previews.ts';
import { People } from '../community/people.ts';
import { pageSize, text, withDefault } from '../http/fields.ts';
import { refuse } from '../http/refusal.ts';
import { post } from '../http/route.ts';

/** What helps members while they write. */
export const composerRoutes = [
  post('/util/hashtags/similar/new', { body: { query: withDefault(text, '') } }, ({ db, body }) =>
    db.column<string>(`
      SELECT name FROM hashtags WHERE :query = '' OR instr(folded, :query)
      ORDER BY :query <> '' AND instr(folded, :query) > 1, followers_count DESC, name LIMIT 20`,
    { query: body.query.trim().toLowerCase() })),

  post('/util/search/people/autocomplete', { body: { search_string: withDefault(text, ''), page_size: pageSize(20) } }, ({ db, viewer, body }) => {
    const people = new People(db, viewer);
    const ids = db.column<number>(`
      SELECT members.id FROM members JOIN identities ON identities.id = members.id
      WHERE status = 'active' AND name <> '' AND instr(fold(name), fold(:search))
      ORDER BY fold(name), members.id LIMIT :size`, { search: body.search_string, size: body.page_size });
    people.load(ids);
    return { users: ids.map(id => people.summary(id)) };
  }),

  post('/util/url/preview', { body: { url: text } }, ({ body }) =>
    previewOf(body.url) ?? refuse('Sorry, there is no preview of this address')),
];
