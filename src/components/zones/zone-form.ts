/*
 * Keeps what is entered for a zone in writable signals that begin with `draft`, and hands it all
 * to `send` as one new draft. The `variant` decides the wording, whether blanks count and whether
 * a tag may stand in both lists. A chosen picture is uploaded at once, so the draft carries just
 * its address. `submit` first takes over tags still being typed, then sends, and at last runs the
 * function that `send` answered with.
 */
import { Component, computed, inject, input, linkedSignal, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { cameraOutline, createOutline } from 'ionicons/icons';
import type { ZoneDraft } from '../../providers/api/zone-api';
import { controlNames } from '../../providers/control-names';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { Uploads } from '../../providers/uploads';
import { LONGEST } from '../../text/lengths';
import { TagChoice } from '../hashtags/tag-choice';
import { TagField } from '../hashtags/tag-field';
import { Icon } from '../layout/icon';
import { PageHeader } from '../layout/page-header';
import { StandIn } from '../layout/stand-in';
import { PictureChooser } from '../media/picture-chooser';
import { NEW_ZONE } from './zone-draft';
import type { ZoneFormVariant } from './zone-form-variants';

const COVER = 3 / 2;
/**
 * `isFew` turns true with nine characters left and stays so down to 0.
 */
const FEW = 9;

/** The whole page on which a zone is founded or changed. Whatever goes wrong, it keeps what was entered. */
@Component({
  selector: 'zone-form',
  imports: [Icon, IonContent, PageHeader, StandIn, TagField],
  templateUrl: './zone-form.html',
  styleUrl: './zone-form.css',
})
export class ZoneForm implements OnInit {
  readonly variant = input.required<ZoneFormVariant>();
  /** What the form begins with. */
  readonly draft = input(NEW_ZONE);
  /** Whether cards of a public zone may be shared is settled. */
  readonly isPublic = input(false);
  /** Sends what was entered, and answers what comes then. */
  readonly send = input.required<(draft: ZoneDraft) => Promise<() => unknown>>();

  private readonly chooser = inject(PictureChooser);
  private readonly languages = inject(LanguagesProvider);
  private readonly overlays = inject(Overlays);
  private readonly store = inject(GlobalStore);
  private readonly uploads = inject(Uploads);

  protected readonly icons = { cameraOutline, createOutline };
  protected readonly names = controlNames();
  protected readonly labels = computed(() => this.languages.section(this.variant().labels)());
  protected readonly longest = LONGEST.card;

  /**
   * The form can write to a linked signal, but it starts over from `draft` whenever that input
   * gets another object, and what was typed is then replaced.
   */
  protected readonly zoneName = linkedSignal(() => this.draft().name);
  protected readonly description = linkedSignal(() => this.draft().description);
  protected readonly coverImagePreview = linkedSignal(() => this.draft().cover_image);
  protected readonly isZoneShareable = linkedSignal(() => this.draft().content_sharable);
  /**
   * `life` is assigned after `work`, so `taken` must be a function, to be called only once both
   * fields exist. With `oneKind`, each list is told what the other has chosen; otherwise nothing
   * counts as taken.
   */
  protected readonly work: TagChoice = new TagChoice(
    linkedSignal(() => this.draft().work_hashtags),
    { after: null, taken: () => (this.variant().oneKind ? this.life.chosen() : []) },
  );
  protected readonly life: TagChoice = new TagChoice(
    linkedSignal(() => this.draft().life_hashtags),
    { after: null, taken: () => (this.variant().oneKind ? this.work.chosen() : []) },
  );

  /**
   * A text beyond the limit gives 0, not a negative number.
   */
  protected readonly characterLeft = computed(() => Math.max(0, LONGEST.card - this.description().length));
  protected readonly isFew = computed(() => this.characterLeft() <= FEW);
  protected readonly isFilled = computed(() => !!this.written(this.zoneName()) && !!this.written(this.description()));

  ngOnInit(): void {
    // Required inputs can't be read in the constructor yet, so this waits for the hook. With
    // 'life', work shows all its tags and life is folded even while empty. With 'filled', a list
    // that has tags is folded and an empty one shows all.
    const { folded } = this.variant();
    this.work.showsAll.set(folded === 'life' || !this.work.chosen().length);
    this.life.showsAll.set(folded === 'filled' && !this.life.chosen().length);
  }

  protected async gallery_run(): Promise<void> {
    const picture = await this.chooser.choose(COVER);
    if (!picture) return;
    const { uploading_image, OK: ok } = this.labels();
    try {
      const [address] = await this.overlays.during(uploading_image, () => this.uploads.photos([picture]), null);
      // Set only once the upload has succeeded, so a failure leaves the former cover in place.
      this.coverImagePreview.set(address);
    } catch (error) {
      await this.overlays.tellFailure(error, { ok });
    }
  }

  protected selectShareable(shareable: boolean): void {
    this.isZoneShareable.set(shareable);
    if (this.variant().boxMarksCards) this.store.cardInteracted.set(true);
  }

  protected readonly submit = once(async () => {
    // A tag typed last counts, too.
    this.work.enterTag();
    this.life.enterTag();
    // One that was refused stays in its field.
    if (this.work.typed() || this.life.typed()) return;
    // Built only now, because `enterTag` may just have added to the chosen tags.
    const draft = {
      cover_image: this.coverImagePreview(),
      name: this.written(this.zoneName()),
      description: this.written(this.description()),
      content_sharable: this.isZoneShareable(),
      work_hashtags: this.work.chosen(),
      life_hashtags: this.life.chosen(),
    };
    const { oops: title, OK: ok, [this.variant().sending]: message } = this.labels();
    let then: () => unknown;
    try {
      then = await this.overlays.during(message, () => this.send()(draft));
    } catch (error) {
      return this.overlays.tellFailure(error, { title, ok });
    }
    // Runs outside the `try`, so an error in what follows isn't told to the member as a failed
    // sending.
    await then();
  });

  /**
   * Without `blanksCount`, ' Cooks ' becomes 'Cooks', and blanks alone become '', which `isFilled`
   * takes as missing.
   */
  protected written(text: string): string {
    return this.variant().blanksCount ? text : text.trim();
  }
}
