/** In what the forms of a new and an existing zone differ. */
export interface ZoneFormVariant {
  labels: 'CREATEZONE' | 'EDITZONE';
  title: 'create_zone' | 'edit_zone';
  button: 'create' | 'update';
  sending: 'creating_your_zone' | 'updating_your_zone';
  /** A text of blanks alone counts as filled; the server then refuses the name in words. */
  blanksCount: boolean;
  /** A tag stands in one list only, the one it was chosen for first. */
  oneKind: boolean;
  /** Which lists of chosen tags begin with their first five. */
  folded: 'life' | 'filled';
  /** Changing who may share lets the home timeline read itself afresh. */
  boxMarksCards: boolean;
}

export const CREATE_ZONE: ZoneFormVariant = {
  labels: 'CREATEZONE',
  title: 'create_zone',
  button: 'create',
  sending: 'creating_your_zone',
  blanksCount: true,
  oneKind: true,
  folded: 'life',
  boxMarksCards: false,
};

export const EDIT_ZONE: ZoneFormVariant = {
  labels: 'EDITZONE',
  title: 'edit_zone',
  button: 'update',
  sending: 'updating_your_zone',
  blanksCount: false,
  oneKind: false,
  folded: 'filled',
  boxMarksCards: true,
};
