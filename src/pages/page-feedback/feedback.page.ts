/*
 * Gathers a type, a feature, a text and pictures in signals and sends them together as one
 * feedback. Pictures are uploaded as soon as they are picked, so `submit` passes on only their
 * addresses. Sending waits until `complete` holds, and the page is left only after the member has
 * confirmed the thanks.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { attachOutline, closeOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { ListLoader } from '../../components/layout/list-loader';
import { PageHeader } from '../../components/layout/page-header';
import { controlNames } from '../../providers/control-names';
import { FeedbackApi } from '../../providers/api/feedback-api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { Uploads } from '../../providers/uploads';
import type { SentAttachment } from '../../records/media';
import type { LabelName } from '../../text/labels';

/** What feedback may be about, as the server knows it, and its label. */
const FEATURES: [value: string, label: LabelName<'FEEDBACK'>][] = [
  ['overall', 'overall'],
  ['login', 'login'],
  ['home', 'home_feed'],
  ['cards', 'cards'],
  ['profile', 'profile'],
  ['tags', 'tags'],
  ['zones', 'zones'],
  ['personalchat', 'individual_chat'],
  ['groupchat', 'group_chat'],
  ['invites', 'invites'],
  ['notifications', 'notifications'],
  ['other', 'other'],
];
/**
 * Counts for one picking: of 12 files chosen together, the first 10 are uploaded and the other 2
 * are dropped.
 */
const MOST_PICTURES = 10;

/** Praise, wishes and faults, with pictures. */
@Component({
  selector: 'page-feedback',
  imports: [IonContent, Icon, ListLoader, PageHeader],
  templateUrl: './feedback.page.html',
  styleUrl: './feedback.page.css',
})
export class FeedbackPage {
  private readonly api = inject(FeedbackApi);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly uploads = inject(Uploads);

  protected readonly names = controlNames();
  protected readonly features = FEATURES;
  protected readonly icons = { attach: attachOutline, close: closeOutline };
  protected readonly labels = inject(LanguagesProvider).section('FEEDBACK');

  protected readonly type = signal<'FEEDBACK' | 'BUG'>('FEEDBACK');
  protected readonly feature = signal<string | null>(null);
  protected readonly feedback = signal<string | null>(null);
  protected readonly attachedImages = signal<SentAttachment[]>([]);
  protected readonly uploading = signal(false);
  /**
   * Stays set after the first try, so missing fields are pointed out only once the member has
   * tried to send.
   */
  protected readonly submitAttempt = signal(false);
  /**
   * Null and an empty text both count as missing. The type needs no check, as it starts with a
   * value.
   */
  protected readonly complete = computed(() => !!this.feature() && !!this.feedback());

  protected async attach(picker: HTMLInputElement): Promise<void> {
    // Copied into an array first, because clearing the picker's value also empties its `files`.
    const pictures = [...(picker.files ?? [])].slice(0, MOST_PICTURES);
    // The same picture may be picked again later.
    picker.value = '';
    // A picker closed without a choice brings no files, and then nothing is uploaded.
    if (!pictures.length) return;
    this.uploading.set(true);
    try {
      const addresses = await this.uploads.photos(pictures);
      const added = addresses.map(url => ({ type: 'image' as const, url, name: 'name_image' }));
      // Appends to the list as it is after the upload, so a picture removed in the meantime stays
      // removed.
      this.attachedImages.update(images => [...images, ...added]);
    } catch (error) {
      console.warn('The pictures were not uploaded', error);
    } finally {
      this.uploading.set(false);
    }
  }

  protected remove(image: SentAttachment): void {
    // Compares by identity, so the very object from the list must be passed. Two pictures with
    // equal contents stay distinct.
    this.attachedImages.update(images => images.filter(one => one !== image));
  }

  protected readonly submit = once(async () => {
    // Set before the check, or an incomplete form would be turned away without a word.
    this.submitAttempt.set(true);
    if (!this.complete()) return;
    try {
      // The assertions on `feature` and `feedback` hold because `complete` has just ruled out
      // null.
      await this.api.send({
        feedback_type: this.type(),
        attachments: this.attachedImages(),
        feature: this.feature()!,
        feedback: this.feedback()!,
      });
    } catch (error) {
      console.warn('The feedback was not sent', error);
      // Everything filled in stays in place, so the member can send it again.
      return;
    }
    const answer = await this.overlays.ask({
      message: this.labels()['got_your_feedback'],
      buttons: { ok: this.labels()['OK'] || 'OK' },
      closesOutside: true,
    });
    // Any other answer leaves the member on this page.
    if (answer === 'ok') await this.navigation.setRoot('TabsPage');
  });
}
