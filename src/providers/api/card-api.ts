import { inject, Injectable } from '@angular/core';
import type { DiscoverResult, FeedItem, StoryViewerState } from '../../records/card';
import type { Comment, Reply } from '../../records/comments';
import type { Id } from '../../records/common';
import type { SentAttachment } from '../../records/media';
import type { ShowcaseCreateRequest, StoryCreateRequest } from '../../records/new-card';
import { toBase64 } from '../../text/encode';
import { Api, path } from './api';
import { insistOnce, isRefused } from './insist';

export type ShareChannel = 'internal_share' | 'email' | 'whatsapp' | 'twitter' | 'facebook' | 'instagram';
export type CommentReaction = 'LIKE' | 'DISLIKE';

/** A comment, reply or response on its way; its text is plain here, mentions already in their sent form. */
export interface SentText {
  text: string;
  attachments?: SentAttachment[];
  /** The same each time that this very text is sent, so that the server stores it once. */
  request_id?: string;
}

const body = ({ text, attachments, request_id }: SentText) => ({
  ...(attachments?.length ? { attachments } : {}),
  description: toBase64(text),
  request_id,
});

/** A further page begins behind the last entry that came, whatever was published or removed meanwhile. */
const behind = (entry: Id | undefined): string => (entry ? path`&after=${entry}` : '');

interface FeedPage {
  stories: FeedItem[];
  stories_count: number;
}

/** Everything that is asked of the server about cards and what members say under them. */
@Injectable({ providedIn: 'root' })
export class CardApi {
  private readonly api = inject(Api);

  // Lists

  feed(
    page: number,
    version: string,
    { refresh = false, after }: { refresh?: boolean; after?: Id } = {},
  ): Promise<FeedPage> {
    const pulled = refresh ? '&refresh=true' : '';
    return this.api.get(
      path`/me/feed?page=${page}&page_size=10` + behind(after) + pulled + path`&version_number=${version}`,
    );
  }

  ofZone(id: Id, page: number, after?: Id): Promise<FeedItem[]> {
    return this.api.get(path`/zone/${id}/timeline?page=${page}&page_size=10` + behind(after));
  }

  /** Other cards with a #tag of this one, all at once. */
  async related(id: Id): Promise<FeedItem[]> {
    return (await this.api.get<{ stories: FeedItem[] }>(path`/story/${id}/related`)).stories;
  }

  card(id: Id): Promise<FeedItem> {
    return this.api.get(path`/feed/story/${id}`);
  }

  async search(text: string, page: number, after?: Id): Promise<FeedItem[]> {
    const answer = await this.api.post<{ stories: FeedItem[] }>('/story/search', {
      page,
      page_size: 7,
      search_string: text,
      after,
    });
    return answer.stories;
  }

  /** Of everybody, or those of one zone. */
  async byTag(tag: string, zone?: Id): Promise<FeedItem[]> {
    const cards = path`/util/hashtags/feed?hashtag=${tag}`;
    return (await this.api.get<{ stories: FeedItem[] }>(zone ? cards + path`&zone_id=${zone}` : cards)).stories;
  }

  moreDiscoveries(id: Id, page: number): Promise<DiscoverResult[]> {
    return this.api.get(path`/story/discover/${id}/all?page=${page}&page_size=10`);
  }

  // Publishing

  publish(kind: 'post' | 'poll' | 'review', card: StoryCreateRequest): Promise<unknown> {
    return this.api.post(path`/story/${kind}/create`, card);
  }

  shareShowcase(card: ShowcaseCreateRequest): Promise<unknown> {
    return this.api.post('/story/showcase/create', card);
  }

  // Reactions

  like(id: Id): Promise<FeedItem> {
    return this.api.post(path`/story/${id}/like`);
  }

  dislike(id: Id): Promise<FeedItem> {
    return this.api.post(path`/story/${id}/dislike`);
  }

  undoReaction(id: Id): Promise<FeedItem> {
    return this.api.post(path`/story/${id}/like/undo`);
  }

  countShare(id: Id, channel: ShareChannel): Promise<unknown> {
    return this.api.post(path`/story/${id}/share/count/increment`, { channel }, { onlyOnce: true });
  }

  // Votes and ratings

  /** Answers whether the vote is in. */
  async vote(card: Id, option: Id, pollType: 'poll' | 'recommend'): Promise<boolean> {
    const body = { poll_option_id: option, poll_type: pollType };
    const answer = await insistOnce(
      () => this.api.post<{ poll_response?: object }>('/story/poll/response/create', body, { onlyOnce: true }),
      async () => (await this.card(card)).user.user_responses.includes(option),
    );
    return !answer || !!answer.poll_response;
  }

  recommend(id: Id, text: string, request_id?: string): Promise<FeedItem> {
    return this.api.post(path`/story/poll/${id}/add/recommendation`, { recommendation: toBase64(text), request_id });
  }

  rate(id: Id, text: string, rating: number | 'not_sure', request_id?: string): Promise<FeedItem> {
    return this.api.post('/story/review/response/create', {
      description: toBase64(text),
      ...(rating === 'not_sure' ? { not_sure: true } : { percentage: rating }),
      review_id: id,
      request_id,
    });
  }

  // The card itself

  edit(id: Id, title: string, description: string): Promise<{ message: string }> {
    return this.api.post(path`/story/${id}/edit`, { title: toBase64(title), description: toBase64(description) });
  }

  async delete(id: Id): Promise<void> {
    await insistOnce(
      () => this.api.post(path`/story/${id}/delete`, {}, { onlyOnce: true }),
      () => isRefused(this.card(id)),
    );
  }

  /** Takes a card out of the own feed; the id is the entry's, not the card's. */
  removeFromFeed(entryId: Id): Promise<unknown> {
    return this.api.post(path`/feed/${entryId}/delete`);
  }

  report(id: Id): Promise<unknown> {
    return this.api.post(path`/story/${id}/report/abuse`);
  }

  /** Returns what the server says about it; "" when only that answer got lost. */
  async togglePin(id: Id, zoneId: Id, isPinned: boolean): Promise<string> {
    const answer = await insistOnce(
      () =>
        this.api.post<{ message: string }>(path`/story/${id}/pincard/toggle`, { zone_id: zoneId }, { onlyOnce: true }),
      async () => !!(await this.card(id)).feed.pinstatus !== isPinned,
    );
    return answer?.message ?? '';
  }

  // Comments and replies

  comment(id: Id, sent: SentText): Promise<FeedItem> {
    return this.api.post(path`/story/${id}/comment`, body(sent));
  }

  /** Comments on posts have a request of their own. */
  respond(id: Id, sent: SentText): Promise<FeedItem> {
    return this.api.post('/story/post/response/create', { ...body(sent), post_id: id });
  }

  async comments(id: Id): Promise<Comment[]> {
    return (await this.api.get<{ comments: Comment[] }>(path`/story/${id}/get-comment`)).comments;
  }

  addComment(id: Id, sent: SentText): Promise<{ comment: Comment; user: StoryViewerState }> {
    return this.api.post(path`/story/${id}/update-comment`, body(sent));
  }

  async replies(commentId: Id): Promise<Reply[]> {
    return (await this.api.get<{ replies: Reply[] }>(path`/story/comment/${commentId}/get-reply`)).replies;
  }

  addReply(commentId: Id, sent: SentText): Promise<{ reply: Reply; user: StoryViewerState }> {
    return this.api.post(path`/story/comment/${commentId}/reply`, body(sent));
  }

  reactToComment(
    id: Id,
    reaction: CommentReaction,
  ): Promise<{ feed: { comments: Comment[] }; user: StoryViewerState }> {
    return this.api.post(path`/comment/${id}/react`, { reaction });
  }

  reactToReply(id: Id, reaction: CommentReaction): Promise<{ feed: { comments: Comment[] }; user: StoryViewerState }> {
    return this.api.post(path`/comment/reply/${id}/react`, { reaction });
  }

  deleteComment(id: Id): Promise<unknown> {
    return this.api.post(path`/comment/${id}/delete`);
  }

  deleteReply(id: Id): Promise<unknown> {
    return this.api.post(path`/comment/reply/${id}/delete`);
  }
}
