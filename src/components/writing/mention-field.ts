import {
  ApplicationRef,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import type { MemberSummary } from '../../records/members';
import { suggestions } from '../../providers/suggestions';
import { isBlank } from '../../text/blank';
import { detectMentions, type Draft, retype, selectName } from '../../text/mentions';
import { folded } from '../../text/folded';
import { OfferCount } from '../layout/offer-count';
import { MentionList, type Offer } from './mention-list';

/**
 * A text field in which members can be mentioned. It grows with its text; buttons that belong inside the field, such as the
 * one for attachments, are its content.
 */
@Component({
  selector: 'mention-field',
  imports: [MentionList, OfferCount],
  templateUrl: './mention-field.html',
  styleUrl: './mention-field.css',
  host: {
    '[style.--rows]': 'maxRows()',
    '[style.--min-rows]': 'minRows()',
    '(focusout)': 'leave($event)',
  },
})
export class MentionField {
  readonly draft = model.required<Draft>();
  /** Who may be meant by what was typed after an "@". */
  readonly people = input.required<(query: string) => Promise<MemberSummary[]>>();
  /** #tags to suggest while one is typed at the end of the text. */
  readonly topics = input<readonly string[]>([]);
  /** The field's name for screen readers. */
  readonly label = input.required<string>();
  readonly placeholder = input('');
  /** From here on the text scrolls; the half row shows that there is more. */
  readonly maxRows = input(4.5);
  readonly minRows = input(1);
  /** Drops blanks and line breaks at the start of the text. */
  readonly startsWithText = input(false);
  /** For fields at the top of a page. */
  readonly listBelow = input(false);
  readonly focused = output();
  /** Ctrl or Cmd with Enter; Enter alone is a line break. */
  readonly submitted = output();

  private readonly app = inject(ApplicationRef);
  private readonly area = viewChild.required<ElementRef<HTMLTextAreaElement>>('area');
  /** What stands after an "@" at the caret. */
  private readonly name = signal<string | undefined>(undefined);
  private readonly found = suggestions(this.name, name => this.people()(name));
  /** A tag was picked, or the field left; the next letter suggests again. */
  private readonly isTagged = signal(true);
  private readonly tags = computed(() => {
    const typed = /(?:^|\s)#(\S*)$/.exec(this.draft().text)?.[1];
    if (typed === undefined || this.isTagged()) return [];
    return this.topics().filter(topic => folded(topic).includes(folded(typed)));
  });
  private readonly candidates = computed(() =>
    this.name() !== undefined && this.draft().text ? this.found().filter(({ name }) => !isBlank(name)) : [],
  );
  protected readonly offers = computed((): Offer[] => [...this.candidates(), ...this.tags()]);
  /** The place of the one that the arrow keys have come to. Until they have, Enter goes on breaking lines. */
  protected readonly chosen = linkedSignal({ source: this.offers, computation: () => -1 });

  focus(): void {
    this.area().nativeElement.focus();
  }

  protected typed(): void {
    const area = this.area().nativeElement;
    const blanks = this.startsWithText() ? area.value.length - area.value.trimStart().length : 0;
    if (blanks) area.setRangeText('', 0, blanks);
    const { value, selectionStart } = area;
    this.draft.update(draft => retype(draft, value, selectionStart));
    this.isTagged.set(false);
    this.name.set(detectMentions(value, selectionStart)?.query);
    // At once: a text that is sent before the page has taken note of it would stay in the field, and go out again.
    this.app.tick();
  }

  protected choose(event: Event, step: 1 | -1): void {
    const count = this.offers().length;
    if (!count) return;
    event.preventDefault();
    // From the text, the arrow up leads to the last one.
    this.chosen.update(at => ((at < 0 && step < 0 ? count : at) + step + count) % count);
  }

  protected takeChosen(event: Event): void {
    // Enter also ends the writing of a word in other scripts.
    if (this.chosen() < 0 || (event as KeyboardEvent).isComposing) return;
    event.preventDefault();
    this.take(this.offers()[this.chosen()]);
  }

  protected take(offer: Offer): void {
    if (typeof offer === 'string') this.pickTag(offer);
    else this.pick(offer);
  }

  private pick(member: MemberSummary): void {
    const area = this.area().nativeElement;
    const { draft, caret } = selectName(this.draft(), area.selectionStart, member);
    this.close();
    this.draft.set(draft);
    area.value = draft.text;
    area.focus();
    area.setSelectionRange(caret, caret);
  }

  private pickTag(tag: string): void {
    const area = this.area().nativeElement;
    const text = `${area.value.replace(/#\S*$/, '')}#${tag} `;
    this.close();
    this.draft.update(draft => retype(draft, text));
    area.value = text;
    area.focus();
  }

  protected leave({ currentTarget, relatedTarget }: FocusEvent): void {
    if (!(currentTarget as Element).contains(relatedTarget as Node | null)) this.close();
  }

  protected close(): void {
    this.name.set(undefined);
    this.isTagged.set(true);
  }
}
