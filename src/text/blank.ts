/** Nothing of it can be seen: it is empty, or blanks, that of Braille among them, or characters that draw nothing. */
export function isBlank(text: string): boolean {
  return !/[^\s\u2800\p{Default_Ignorable_Code_Point}]/u.test(text);
}
