import { inject, Injectable } from '@angular/core';
import { Refusal } from '../device/refusal';
import { wait } from '../device/waiting';
import { type Words, wordsIn } from '../records/common';
import { messageOf, SessionOver } from './api/failure';
import { GlobalStore } from './global-store';
import { LanguagesProvider } from './languages';
import { later } from './later';
import { Opened } from './opened';
import { ownTexts } from './own-texts';

/** What is done sooner shows no indicator; it would only flicker. */
const INDICATOR_DELAY_MS = 250;

export interface Question {
  title?: string;
  message?: string;
  /** From left to right; the last one is the confirming one. The answer is the button's name. */
  buttons: Record<string, string>;
  /** A tap outside closes it, and nothing is returned. */
  closesOutside?: boolean;
}

interface ToastOptions {
  duration?: number;
  position?: 'top' | 'middle' | 'bottom';
}

/** Until it stands it takes no tap: the second one of a quick finger would choose something in it. */
export async function present(
  overlay: HTMLIonAlertElement | HTMLIonModalElement | HTMLIonPopoverElement,
): Promise<void> {
  uncoverPages(overlay);
  passFocusBack(overlay);
  overlay.classList.add('opening');
  await overlay.present();
  overlay.classList.remove('opening');
}

type Covering = HTMLIonAlertElement | HTMLIonLoadingElement | HTMLIonModalElement | HTMLIonPopoverElement;

/**
 * While something lies over the pages, Ionic hides them from screen readers. When several close at the same moment, it takes none of
 * them for the last one, and the pages would stay hidden.
 */
function uncoverPages(overlay: Covering): void {
  void overlay.onDidDismiss().then(() => {
    if (document.querySelector('ion-alert, ion-loading, ion-modal, ion-popover')) return;
    document.querySelector('ion-nav')?.removeAttribute('aria-hidden');
    document.body.classList.remove('backdrop-no-scroll');
  });
}

/**
 * Gives the focus back when the overlay closes. Ionic would do it too, but bring the page to what had the focus: the control
 * tapped last, screens away from where the member reads by now.
 */
function passFocusBack(overlay: Covering): void {
  const host = document.activeElement;
  const former = host?.shadowRoot?.activeElement ?? host;
  if (!(former instanceof HTMLElement)) return;
  former.blur();
  void overlay.onDidDismiss().then(() => {
    // Whoever opened it may have passed the focus on already.
    if (!document.activeElement || document.activeElement === document.body) former.focus({ preventScroll: true });
  });
}

/** What interrupts the member for a moment: questions, notes and the sign that something is on its way. */
@Injectable({ providedIn: 'root' })
export class Overlays {
  // Loaded once the first page stands, or with their first use.
  private readonly alerts = later(() => import('@ionic/angular/alert-controller').then(m => m.AlertController));
  private readonly toasts = later(() => import('@ionic/angular/toast-controller').then(m => m.ToastController));
  private readonly loadings = later(() => import('@ionic/angular/loading-controller').then(m => m.LoadingController));
  private readonly store = inject(GlobalStore);
  private readonly languages = inject(LanguagesProvider);
  private readonly opened = inject(Opened);
  private readonly ownTexts = ownTexts();
  /** The questions that stand on the screen, with what they say. */
  private readonly standing = new Map<string, string | undefined>();
  /** Rises when the member doesn't wait for something any more: the back key takes its sign away. */
  signsGivenUp = 0;
  private lastToast: HTMLIonToastElement | undefined;

  /** So that the alert for a lost connection is there when the connection isn't. */
  async prepare(): Promise<void> {
    await Promise.all([this.alerts(), this.toasts(), this.loadings()]);
  }

  /** Returns the name of the tapped button, or nothing when the question was closed in another way. */
  async ask<Name extends string>(question: Question & { buttons: Record<Name, string> }): Promise<Name | undefined> {
    // A double tap asks once, and a failure is told once, however much it stopped.
    const words = JSON.stringify([question.title, question.message, question.buttons]);
    if (this.standing.has(words)) return undefined;
    this.standing.set(words, question.message);
    try {
      return await this.opened.until(this.answerTo(question));
    } finally {
      this.standing.delete(words);
    }
  }

  private async answerTo<Name extends string>(question: Question): Promise<Name | undefined> {
    const { title, message, buttons, closesOutside = false } = question;
    const alerts = await this.alerts();
    const alert = await alerts.create({
      header: title,
      message,
      // Without a title, what it says is its name.
      htmlAttributes: title ? undefined : { 'aria-label': message ?? '', 'aria-describedby': '' },
      backdropDismiss: closesOutside,
      buttons: Object.entries<string>(buttons).map(([role, text]) => ({ role, text })),
    });
    await present(alert);
    const { role } = await alert.onDidDismiss();
    return role !== undefined && role in buttons ? (role as Name) : undefined;
  }

  async tell(
    message: string | Words,
    options: { title?: string; ok?: string; closesOutside?: boolean } = {},
  ): Promise<void> {
    const { ok, ...rest } = options;
    await this.ask({ ...rest, message: this.spoken(message), buttons: { ok: ok || 'OK' } });
  }

  /** A refusal in the server's words, or in the app's own. Without any, `fallback`, else the words for a lost connection. */
  async tellFailure(error: unknown, options: { title?: string; ok?: string; fallback?: string } = {}): Promise<void> {
    if (error instanceof SessionOver) return;
    const { fallback, ...rest } = options;
    const message = this.wordsFor(error) || fallback;
    if (message) return this.tell(message, rest);
    const { no_internet, reconnect } = this.languages.noInternet();
    return this.tell(reconnect, { title: no_internet, ok: options.ok });
  }

  async toast(text: string | Words, options: ToastOptions = {}): Promise<void> {
    const message = this.spoken(text);
    // An alert says so already.
    if (!message || [...this.standing.values()].includes(message)) return;
    const { duration = 3000, position = 'middle' } = options;
    const toasts = await this.toasts();
    // In the middle an alert would hide it.
    const toast = await toasts.create({ message, duration, position: this.standing.size ? 'top' : position });
    // A shorter one would lie on top of it, with both ends sticking out.
    const former = this.lastToast;
    this.lastToast = toast;
    await former?.dismiss();
    await toast.present();
  }

  async toastFailure(error: unknown, options: ToastOptions & { fallback?: string } = {}): Promise<void> {
    if (error instanceof SessionOver) return;
    const { fallback, ...rest } = options;
    await this.toast(this.wordsFor(error) || fallback || this.languages.noInternet().reconnect, rest);
  }

  /** Shows that something is on its way until `work` has ended, well or badly, and hands on how it ended. */
  async during<T>(message: string, work: () => Promise<T>, spinner: 'dots' | null = 'dots'): Promise<T> {
    return this.under(await this.indicator(message, spinner), work);
  }

  /** The same for something that is usually there before anybody has to wait. */
  async unlessQuick<T>(message: string, work: Promise<T>): Promise<T> {
    let isUnderWay = true;
    const ended = work.finally(() => (isUnderWay = false));
    await Promise.race([ended, wait(INDICATOR_DELAY_MS)]);
    if (!isUnderWay) return work;
    const loading = await this.indicator(message);
    if (!isUnderWay) {
      // Shown now, it would take the focus from a member who has gone on already.
      loading.remove();
      return work;
    }
    return this.under(loading, () => work);
  }

  private async under<T>(loading: HTMLIonLoadingElement, work: () => Promise<T>): Promise<T> {
    uncoverPages(loading);
    passFocusBack(loading);
    let isDone = false;
    void loading.onWillDismiss().then(() => {
      if (!isDone) this.signsGivenUp++;
    });
    await loading.present();
    try {
      return await work();
    } finally {
      isDone = true;
      await loading.dismiss();
    }
  }

  private async indicator(message: string, spinner: 'dots' | null = 'dots'): Promise<HTMLIonLoadingElement> {
    const loadings = await this.loadings();
    return loadings.create({ message, spinner: spinner ?? undefined });
  }

  private spoken(message: string | Words): string {
    return typeof message === 'string' ? message : wordsIn(message, this.store.language());
  }

  private wordsFor(error: unknown): string {
    if (!(error instanceof Refusal)) return messageOf(error);
    return this.ownTexts()[error.reason].replace('{{ megabytes }}', String(error.megabytes));
  }
}
