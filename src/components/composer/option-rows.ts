/** A field of the poll's form. Its key stays with it when fields above it go. */
export interface OptionRow {
  readonly key: number;
  readonly text: string;
}

const LEAST = 2;
let lastKey = 0;

/** A row for each option and an empty one to go on with, at least two. Rows that still fit keep their keys. */
export function rowsOf(options: readonly string[], before: readonly OptionRow[] = []): OptionRow[] {
  const typed = before.filter(row => row.text);
  const isSame = typed.length === options.length && typed.every((row, index) => row.text === options[index]);
  return isSame && before.length ? [...before] : filledUp(options.map(text => ({ key: ++lastKey, text })));
}

/** The rows after a change of one field. An emptied one goes, and those below it move up. */
export function retypeRow(rows: readonly OptionRow[], key: number, text: string): OptionRow[] {
  const typed = rows.map(row => (row.key === key ? { key, text } : row)).filter(row => row.text);
  const last = typed.at(-1);
  const spare = rows.slice(rows.findIndex(row => row.key === last?.key) + 1).filter(row => !row.text);
  return filledUp(typed, spare);
}

function filledUp(typed: OptionRow[], spare: readonly OptionRow[] = []): OptionRow[] {
  const length = Math.max(LEAST, typed.length + 1);
  const rows = [...typed, ...spare].slice(0, length);
  while (rows.length < length) rows.push({ key: ++lastKey, text: '' });
  return rows;
}
