const LETTERS = 'abcdefghijkmnpqrstuvwxyz23456789';

/** Twenty letters and digits that nobody can guess. */
export function randomName(): string {
  const numbers = crypto.getRandomValues(new Uint8Array(20));
  return Array.from(numbers, number => LETTERS[number % LETTERS.length]).join('');
}
