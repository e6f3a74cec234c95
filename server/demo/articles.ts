/*
 * Registers a page under `/read/` for each article and builds the links, picture paths and
 * previews that lead there. The route and the preview's `url` both come from `addressOf`, while
 * `articlePreview` spells the path out itself to find it in a text, so a changed path has to
 * change in both.
 */
import type { FastifyInstance } from 'fastify';
import type { LinkPreview } from '../../src/records/media.ts';
import { ownHost } from '../community/mentions.ts';
import { sendPage } from '../site/serve.ts';
import { anchorOf } from '../site/pages.ts';
import { articles } from './stories/articles.ts';
import type { Article, ArticleName } from './stories/articles.ts';

/** Serves what the cards, comments and messages of the demo community link to. */
export function serveArticles(app: FastifyInstance): void {
  for (const [name, article] of Object.entries<Article>(articles)) {
    const { site, picture, parts, ...page } = article;
    app.get(addressOf(name as ArticleName), (_request, reply) =>
      sendPage(reply, site, { ...page, parts, picture: pictureOf(picture) ?? undefined }),
    );
  }
}

export function addressOf(name: ArticleName, part?: string): string {
  return `/read/${name}${part ? `#${anchorOf(part)}` : ''}`;
}

export function pictureOf(name?: string): string | null {
  return name ? `/demo/${name}.svg` : null;
}

/** What is kept with a text that links to an article. */
export function articlePreview(written: string): string | null {
  // The first article in the list whose address occurs in the text wins, whatever the order of the
  // links, so a text gets one preview at most.
  const name = Object.keys(articles).find(name => written.includes(`${ownHost}/read/${name}`)) as
    ArticleName | undefined;
  if (!name) return null;
  const { title, text, picture }: Article = articles[name];
  const image = pictureOf(picture);
  return JSON.stringify({
    title,
    description: text[0],
    image: image ? { url: image } : null,
    source: '/',
    url: addressOf(name),
  } satisfies LinkPreview);
}
