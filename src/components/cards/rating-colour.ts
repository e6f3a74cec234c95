export type RatingColour = 'danger' | 'yellow' | 'green';

export function ratingColour(rating: number): RatingColour {
  return rating < 7 ? 'danger' : rating < 9 ? 'yellow' : 'green';
}

/** The colour of the slider after a move; a zero leaves the former one. */
export function sliderColour(value: number | null, former: RatingColour | null): RatingColour | null {
  return value ? ratingColour(value) : former;
}
