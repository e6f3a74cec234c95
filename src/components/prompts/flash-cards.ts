/*
 * Loads the flash cards, leaves out those already removed in this run and scrolls the strip on by
 * one every three seconds. Scrolling is the only way to move: buttons and timer both scroll, and
 * the position reached sets the current index. Cards leave the list through one method, which also
 * moves the focus on. Dialogs run inside a pause, so the strip doesn't pass on behind them.
 */
import { Component, computed, DestroyRef, ElementRef, inject, signal, viewChild } from '@angular/core';
import { closeOutline } from 'ionicons/icons';
import { appVersion } from '../../device/app-version';
import { platformName } from '../../device/platform';
import { controlNames } from '../../providers/control-names';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { openAddress } from '../../providers/open-address';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { PromptApi } from '../../providers/api/prompt-api';
import type { FlashCard } from '../../records/prompts';
import { focusNext } from '../layout/focus-next';
import { Icon } from '../layout/icon';
import { Invitations } from '../members/invitations';

const SLIDE_MS = 3000;
const LONGEST_LARGE_NAME = 7;

/**
 * The id alone doesn't identify a card; its type must match too. Cards loaded again are new
 * objects, so comparing references wouldn't find them.
 */
const isSame = (a: FlashCard, b: FlashCard) => a.id === b.id && a.card_type === b.card_type;
const isSlide = ({ interaction }: FlashCard) => interaction === 'NEXT-SLIDE' || interaction === 'END-SLIDE';

/** Short prompts that pass by above the feed. A used or closed one stays away for this run, or for good. */
@Component({
  selector: 'flash-cards',
  imports: [Icon],
  templateUrl: './flash-cards.html',
  styleUrl: './flash-cards.css',
})
export class FlashCards {
  private readonly api = inject(PromptApi);
  private readonly focusNext = focusNext();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly invitations = inject(Invitations);
  private readonly me = inject(ProfileService).me;
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly store = inject(GlobalStore);
  private readonly slides = viewChild<ElementRef<HTMLElement>>('slides');
  /**
   * Read by the timer alone, so it needn't be a signal.
   */
  private isPaused = false;

  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('TIMELINE');
  protected readonly closeOutline = closeOutline;
  protected readonly cards = signal<readonly FlashCard[]>([]);
  /**
   * Set from the scroll position, not by the method that scrolls, so a swipe by hand counts as
   * well. At 610 pixels with slides 300 wide it becomes 2.
   */
  protected readonly current = signal(0);
  /**
   * The first word of the name: "Asha Rao" gives "Asha". Empty while no record is there.
   */
  protected readonly name = computed(() => this.me()?.name.trim().split(' ')[0] ?? '');
  protected readonly isLongName = computed(() => this.name().length > LONGEST_LARGE_NAME);

  constructor() {
    void this.listOfFlashCards();
    const timer = setInterval(() => this.advance(), SLIDE_MS);
    // Without this the interval would go on calling a component that is gone.
    inject(DestroyRef).onDestroy(() => clearInterval(timer));
  }

  protected async actionButton(card: FlashCard): Promise<void> {
    switch (card.interaction) {
      case 'INVITE-POPUP':
        return this.whilePaused(() => this.invitations.open('from timeline -'));
      case 'NEXT-SLIDE':
        // After the last card there is no slide with that index, and nothing moves.
        return this.show(this.cards().indexOf(card) + 1);
      case 'END-SLIDE':
        return this.closeFlashCards(card);
      default:
        void openAddress(card.action_url, 'in-app');
        // The card goes as soon as the address is being opened, without waiting for the outcome.
        this.removeCards([card]);
    }
  }

  protected secondaryButton(card: FlashCard): void {
    void openAddress(card.secondary_url, 'in-app');
    this.removeCards([card]);
  }

  protected updateNow(card: FlashCard): void {
    this.removeCards([card]);
    void openAddress(platformName() === 'ios' ? this.store.ios_url() : this.store.android_url(), 'system');
  }

  /** Slides belong together and close together. */
  protected async closeFlashCards(card: FlashCard): Promise<void> {
    await this.whilePaused(async () => {
      const answer = await this.navigation.popover('PopupFlashcardPage', {}, { closesOutside: false, givesWay: true });
      // Closing the dialog without an answer keeps every card.
      if (!answer) return;
      // Looked up after the answer, in the list as it is by then. Closing one slide takes all
      // slides along; another card goes alone.
      const closed = this.cards().filter(other => (isSlide(card) ? isSlide(other) : isSame(card, other)));
      // Any answer but "checked" only notes the cards in the store and asks nothing of the server.
      if (answer !== 'checked') return this.removeCards(closed);
      // One request per card, none of them awaited and failures ignored, so the cards leave the
      // strip at once whatever the server answers.
      for (const { id } of closed) this.api.removeFlashCard(id).catch(() => undefined);
      this.takeOut(closed);
    });
  }

  protected resetBirthDate(): void {
    void this.navigation.push('YourProfilePage', { reset_dob: true });
  }

  /** The slide in the middle of the strip, whoever has moved it there. */
  protected follow(slides: HTMLElement): void {
    // Where lines run from right to left, the slides do too, and the way is counted below zero.
    this.current.set(Math.round(Math.abs(slides.scrollLeft) / slides.clientWidth));
  }

  /** Asks anew what is to be shown. */
  async listOfFlashCards(): Promise<void> {
    try {
      const removed = this.store.deletedFlashcards();
      const cards = await this.api.flashCards(await appVersion());
      // What was removed earlier is filtered out again here, because the server may still send it.
      // If the request fails, the former list stays.
      this.cards.set(cards.filter(card => !removed.some(other => isSame(card, other))));
    } catch (error) {
      await this.overlays.tellFailure(error);
    }
  }

  private removeCards(cards: readonly FlashCard[]): void {
    // Remembers the cards before taking them out, so that the next loading leaves them out too.
    this.store.deletedFlashcards.update(removed => [...removed, ...cards]);
    this.takeOut(cards);
  }

  private takeOut(cards: readonly FlashCard[]): void {
    // Compares by reference, so callers must pass objects from the current list.
    this.cards.update(listed => listed.filter(card => !cards.includes(card)));
    // The button that had the focus disappears with its card. The slide now at the same place
    // takes over, or the last one: with index 2 and two slides left, that is index 1. Without a
    // strip or a button there, the focus goes to the element after this component.
    this.focusNext(() => {
      const slides = this.slides()?.nativeElement.children;
      return (
        slides?.[Math.min(this.current(), slides.length - 1)].querySelector('button') ?? this.host.nextElementSibling
      );
    });
  }

  /** Nobody reads on a page that isn't shown, and nobody wants to lose the card that they are touching. */
  private advance(): void {
    const slides = this.slides()?.nativeElement;
    if (this.isPaused || document.hidden || !slides?.clientWidth) return;
    // A strip that is being pressed or holds the keyboard focus stays put, and so does every strip
    // when the system asks for less motion.
    if (slides.matches(':active, :has(:focus-visible)') || matchMedia('(prefers-reduced-motion: reduce)').matches)
      return;
    // Wraps around: after index 1 of two cards comes 0. With no cards the remainder is NaN, which
    // finds no slide.
    this.show((this.current() + 1) % this.cards().length);
  }

  private show(index: number): void {
    const slides = this.slides()?.nativeElement;
    const slide = slides?.children[index];
    if (!slide) return;
    // Measured from the first slide, so the present scroll position cancels out. In a
    // right-to-left layout the distance is negative, just as scrollLeft is there: the second slide
    // of 300 pixels lies at -300 instead of 300.
    const left = slide.getBoundingClientRect().left - slides.children[0].getBoundingClientRect().left;
    slides.scrollTo({ left, behavior: 'smooth' });
  }

  private async whilePaused(work: () => Promise<void>): Promise<void> {
    this.isPaused = true;
    try {
      await work();
    } finally {
      // Also when the work fails; otherwise the strip would stand still from then on.
      this.isPaused = false;
    }
  }
}
