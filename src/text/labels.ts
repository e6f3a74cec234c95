import type furtherTexts from '../../server/labels/english.json';
import type texts from '../assets/i18n/english.json';

type Texts = typeof texts & typeof furtherTexts;

/** The texts of one screen, which the server hands out under this name. */
export type Section = keyof Texts;
/** The names in this section, or in any of several. */
export type LabelName<S extends Section> = S extends Section ? keyof Texts[S] & string : never;
/** What a screen can ask for: a name that no table has doesn't compile. */
export type LabelsOf<S extends Section> = Readonly<Record<LabelName<S>, string>>;
/** What a piece that stands on several screens can read: only what the section of each of them has. */
export type SharedLabels<S extends Section> = Readonly<Record<keyof Texts[S] & string, string>>;
export type Labels = Record<string, string>;
export type LabelTable = Record<string, Labels>;
