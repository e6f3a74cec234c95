export interface DatedCard {
  id: number;
  published_at: number;
}

/** The newest `:reach` cards with the tag `:tag` that fulfil a condition on `cards`, by the tag's own index. */
export function newestWithTag(condition: string): string {
  return `SELECT cards.id, cards.published_at
    FROM card_hashtags INDEXED BY card_hashtags_newest CROSS JOIN cards ON cards.id = card_id
    WHERE hashtag_id = :tag AND ${condition}
    ORDER BY card_hashtags.published_at DESC, card_id DESC LIMIT :reach`;
}

/** The newest cards of several lists stand among the newest of each. */
export function mergeNewest(cards: DatedCard[], skip: number, size: number): number[] {
  cards.sort((a, b) => b.published_at - a.published_at || b.id - a.id);
  return [...new Set(cards.map(card => card.id))].slice(skip, skip + size);
}
