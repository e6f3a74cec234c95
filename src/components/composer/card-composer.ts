/*
 * Connects the template of the card composer with the Composer that the page provides. The draft,
 * the open state and the publishing live in that Composer; here are only views derived from its
 * signals and the handling of focus and scrolling. Effects follow the draft's title to look for a
 * typed link, and the open state to move focus after closing and to scroll into place after
 * opening.
 */
import { afterRenderEffect, Component, computed, effect, ElementRef, inject } from '@angular/core';
import { arrowBack } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { personName } from '../../providers/persons';
import { ProfileService } from '../../providers/profile';
import { focusNext } from '../layout/focus-next';
import { Icon } from '../layout/icon';
import { PersonPicture } from '../layout/person-picture';
import { PickedMediaStrip } from '../media/picked-media-strip';
import { TypedLink } from '../writing/typed-link';
import { TypedLinkBox } from '../writing/typed-link-box';
import type { ComposedKind } from './card-draft';
import { Composer } from './composer';
import { KindTabs } from './kind-tabs';
import { OptionFields } from './option-fields';
import { OwnRating } from './own-rating';
import { partOf } from './part-of';
import { TagPicker } from './tag-picker';
import { TitleField } from './title-field';

/** Until then it has opened. */
const KEYBOARD_MS = 1000;

/** Where members write a new card: one line until it is tapped, then everything a card can have. */
@Component({
  selector: 'card-composer',
  imports: [
    Icon,
    KindTabs,
    OptionFields,
    OwnRating,
    PersonPicture,
    PickedMediaStrip,
    TagPicker,
    TitleField,
    TypedLinkBox,
  ],
  templateUrl: './card-composer.html',
  styleUrl: './card-composer.css',
  host: { '[class.open]': 'composer.isOpen()' },
})
export class CardComposer {
  protected readonly names = controlNames();
  protected readonly composer = inject(Composer);
  protected readonly me = inject(ProfileService).me;
  private readonly nameOf = personName();
  protected readonly navigation = inject(Navigation);
  /**
   * Needs `composer` to be set already, so it has to stand below that field.
   */
  protected readonly labels = inject(LanguagesProvider).section(this.composer.variant.labels);

  protected readonly arrowBack = arrowBack;
  protected readonly title = computed(() => this.composer.draft().title.text);
  protected readonly options = partOf(this.composer.draft, 'options');
  /**
   * Only the first word is shown: "Ann Lee" becomes "Ann". Without a profile there is no name yet.
   */
  protected readonly name = computed(() => {
    const me = this.me();
    return me && this.nameOf(me.name).trim().split(' ')[0];
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const goOn = focusNext();
    const typedLink = inject(TypedLink);
    effect(() => void typedLink.look(this.title));
    let wasOpen = false;
    effect(() => {
      // Read before the condition on purpose: behind a false `wasOpen` it would be skipped, and
      // the effect, tracking nothing, would never run again.
      const isOpen = this.composer.isOpen();
      // PREV and SEND go with the fields that they stand below.
      if (wasOpen && !isOpen && host.contains(document.activeElement)) goOn(() => host.querySelector('section'));
      wasOpen = isOpen;
    });
    // Beside the keyboard there is room for nothing else.
    afterRenderEffect(onCleanup => {
      if (!this.composer.isOpen()) return;
      host.scrollIntoView({ block: 'start', behavior: 'smooth' });
      // The keyboard makes the page smaller while it still scrolls, and stops it on its way.
      const arrive = () => host.scrollIntoView({ block: 'start' });
      // The timeout takes the listener away after 1000 ms, so a later resize no longer moves the
      // page. The cleanup does so earlier if the composer closes or goes away first.
      addEventListener('resize', arrive, { signal: AbortSignal.timeout(KEYBOARD_MS) });
      onCleanup(() => removeEventListener('resize', arrive));
    });
  }

  protected changeCardType(kind: ComposedKind): void {
    // Options and own rating stay in the draft when the kind changes, so switching back finds them
    // again; createRequest sends just what fits the kind.
    this.composer.draft.update(draft => ({ ...draft, kind }));
    this.composer.prompt.set(kind);
  }

  protected previous(): void {
    // Folding keeps an own card, but a card to share again is dropped and the one put aside
    // returns.
    this.composer.scrollUp();
    this.composer.fold();
  }
}
