import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { messageOf } from './api';
import { LanguagesProvider } from './languages';

export interface Question {
  title?: string;
  message?: string;
  /** From left to right; the last one is the confirming one. The answer is the button's name. */
  buttons: Record<string, string>;
  /** A tap outside closes it, which answers nothing. */
  closesOutside?: boolean;
  cssClass?: string;
}

/** What interrupts the member for a moment: questions, notes and the sign that something is on its way. */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly alerts = inject(AlertController);
  private readonly toasts = inject(ToastController);
  private readonly loadings = inject(LoadingController);
  private readonly languages = inject(LanguagesProvider);

  /** Asks and answers with the name of the tapped button; nothing when it was closed in another way. */
  async ask<Name extends string>(question: Question & { buttons: Record<Name, string> }): Promise<Name | undefined> {
    const { title, message, buttons, closesOutside = false, cssClass } = question;
    const alert = await this.alerts.create({
      header: title,
      message,
      cssClass,
      backdropDismiss: closesOutside,
      buttons: Object.entries<string>(buttons).map(([role, text]) => ({ role, text })),
    });
    await alert.present();
    const { role } = await alert.onDidDismiss();
    return role !== undefined && role in buttons ? (role as Name) : undefined;
  }

  async tell(
    message: string,
    options: { title?: string; ok?: string; closesOutside?: boolean; cssClass?: string } = {},
  ): Promise<void> {
    const { ok = 'OK', ...rest } = options;
    await this.ask({ ...rest, message, buttons: { ok } });
  }

  /** A refusal in the server's words. Without any, `fallback`, else the words for a lost connection. */
  async tellFailure(error: unknown, options: { title?: string; ok?: string; fallback?: string } = {}): Promise<void> {
    const { fallback, ...rest } = options;
    const message = messageOf(error) || fallback;
    if (message) return this.tell(message, rest);
    const { no_internet, reconnect } = this.languages.noInternet();
    return this.tell(reconnect, { title: no_internet, ok: options.ok });
  }

  async toast(
    message: string,
    options: { duration?: number; position?: 'top' | 'middle' | 'bottom' } = {},
  ): Promise<void> {
    if (!message) return;
    const { duration = 3000, position = 'middle' } = options;
    const toast = await this.toasts.create({ message, duration, position });
    await toast.present();
  }

  async toastFailure(error: unknown, fallback?: string): Promise<void> {
    await this.toast(messageOf(error) || fallback || this.languages.noInternet().reconnect);
  }

  /** Shows that something is on its way until `work` has ended, well or badly, and hands on how it ended. */
  async during<T>(message: string, work: () => Promise<T>, spinner: 'dots' | null = 'dots'): Promise<T> {
    const loading = await this.loadings.create({ message, spinner: spinner ?? undefined });
    await loading.present();
    try {
      return await work();
    } finally {
      await loading.dismiss();
    }
  }
}
