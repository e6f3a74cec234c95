/** Nothing of it can be seen: it is empty, or blanks, or characters that draw nothing. */
export function isBlank(text: string): boolean {
  return !/[^\s\p{Default_Ignorable_Code_Point}]/u.test(text);
}
