import { isEmail } from '../../text/identifier';

/** A field for one address. Its key stays with it when fields above it go. */
export interface AddressRow {
  readonly key: number;
  readonly text: string;
  /** Something has been typed, though it may be gone again. */
  readonly isBegun: boolean;
  /** This was no address when the invitations were to be sent. */
  readonly isWrong: boolean;
}

let lastKey = 0;
export const emptyRow = (): AddressRow => ({ key: ++lastKey, text: '', isBegun: false, isWrong: false });

/** The last field always leads on to an empty one, and back when it is emptied itself. */
export function retype(rows: readonly AddressRow[], key: number, typed: string): readonly AddressRow[] {
  const text = typed.trim();
  const at = rows.findIndex(row => row.key === key);
  const changed = rows.with(at, { ...rows[at], text, isBegun: true });
  if (text && at === rows.length - 1) return [...changed, emptyRow()];
  // The empty one may have been taken out already.
  if (!text && at === rows.length - 2 && !rows[at + 1].text) return changed.slice(0, -1);
  return changed;
}

/** Each field that was begun must hold an address; the others are told so. */
export const checked = (rows: readonly AddressRow[]): readonly AddressRow[] =>
  rows.map(row => ({ ...row, isWrong: row.isBegun && !isEmail(row.text) }));

export const addressesIn = (rows: readonly AddressRow[]): string[] =>
  rows.filter(row => row.text).map(row => row.text.toLowerCase());
