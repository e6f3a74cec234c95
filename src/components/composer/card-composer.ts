import { afterRenderEffect, Component, computed, effect, ElementRef, inject } from '@angular/core';
import { arrowBack } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { ProfileService } from '../../providers/profile';
import { focusNext } from '../layout/focus-next';
import { Icon } from '../layout/icon';
import { PersonPicture } from '../layout/person-picture';
import { TypedLinkBox } from '../media/link-preview-box';
import { PickedMediaStrip } from '../media/picked-media-strip';
import type { ComposedKind } from './card-draft';
import { ComposerPage, TITLE } from './composer-page';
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
  host: { '[class.open]': 'page.isOpen()' },
})
export class CardComposer {
  protected readonly names = controlNames();
  protected readonly page = inject(ComposerPage);
  protected readonly me = inject(ProfileService).me;
  protected readonly navigation = inject(Navigation);
  protected readonly labels = inject(LanguagesProvider).section(this.page.variant.labels);

  protected readonly arrowBack = arrowBack;
  protected readonly title = TITLE;
  protected readonly options = partOf(this.page.draft, 'options');
  protected readonly name = computed(() => {
    const me = this.me();
    return me && (me.name.trim().split(' ')[0] || 'User');
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const goOn = focusNext();
    let wasOpen = false;
    effect(() => {
      const isOpen = this.page.isOpen();
      // PREV and SEND go with the fields that they stand below.
      if (wasOpen && !isOpen && host.contains(document.activeElement)) goOn(() => host.querySelector('section'));
      wasOpen = isOpen;
    });
    // Beside the keyboard there is room for nothing else.
    afterRenderEffect(onCleanup => {
      if (!this.page.isOpen()) return;
      host.scrollIntoView({ block: 'start', behavior: 'smooth' });
      // The keyboard makes the page smaller while it still scrolls, and stops it on its way.
      const arrive = () => host.scrollIntoView({ block: 'start' });
      addEventListener('resize', arrive, { signal: AbortSignal.timeout(KEYBOARD_MS) });
      onCleanup(() => removeEventListener('resize', arrive));
    });
  }

  protected changeCardType(kind: ComposedKind): void {
    this.page.draft.update(draft => ({ ...draft, kind }));
    this.page.prompt.set(kind);
  }

  /** Folds the card up and keeps it; only a card to share again is dropped. */
  protected previous(): void {
    this.page.scrollUp();
    if (this.page.draft().reshare) this.page.reset();
    else this.page.isOpen.set(false);
  }
}
