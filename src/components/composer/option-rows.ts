/** A field of the poll's form. Its key stays with it when fields above it go. */
export interface OptionRow {
  readonly key: number;
  readonly text: string;
}

let lastKey = 0;
const rowOf = (text: string): OptionRow => ({ key: ++lastKey, text });

/** A row for each option and an empty one to go on with, at least two. Rows that hold these very options stay. */
export function rowsOf(options: readonly string[], before: readonly OptionRow[] = []): readonly OptionRow[] {
  const typed = before.filter(row => row.text);
  const isSame = typed.length === options.length && typed.every((row, index) => row.text === options[index]);
  if (isSame && before.length) return before;
  return [...options, ...(options.length ? [''] : ['', ''])].map(rowOf);
}

/**
 * The rows after a change of one field. An emptied one goes when others stand below it, and these move up. The changed field
 * itself never moves: a phone's keyboard would lose the word that it is composing there.
 */
export function retypeRow(rows: readonly OptionRow[], key: number, text: string): readonly OptionRow[] {
  const at = rows.findIndex(row => row.key === key);
  if (!text && rows.slice(at + 1).some(row => row.text)) return rows.filter(row => row.key !== key);
  const changed = rows.with(at, { key, text });
  return changed.at(-1)?.text ? [...changed, rowOf('')] : changed;
}
