/** In the reader's language as far as the labels of the membership card have a word for it. */
export function genderText(gender: string, { female, male, others: other }: Record<string, string>): string {
  const words: Record<string, string | undefined> = { female, male, other };
  const value = gender === 'Trans-Gender' ? 'third gender' : gender.replaceAll('_', ' ');
  return words[gender] || value.charAt(0).toUpperCase() + value.slice(1);
}
