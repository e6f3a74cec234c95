import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { shownFields } from '../../components/membership/field-rules';
import { OwnCard } from '../../components/membership/own-card';
import { entryOf, NOTHING_TYPED, numberOf, profileUpdate } from '../../components/membership/profile-update';
import { AppConfig } from '../../editions/app-config';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { MemberState } from '../../providers/member-state';
import { Navigation, type ResultOf } from '../../providers/navigation';
import { onItsWay } from '../../providers/on-its-way';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { RoleLabels } from '../../providers/role-labels';
import type { Id } from '../../records/common';
import type { MemberProfile } from '../../records/members';
import { isBlank } from '../../text/blank';
import { toBase64 } from '../../text/encode';
import { phoneNumber } from '../../text/phone-numbers';

const NAME_MISSING = { english: 'Please enter your name', hindi: 'कृपया अपना नाम लिखें' };

type MaskChoice = NonNullable<ResultOf<'PopupAvatarPage'>>;

/**
 * What the member has changed and not saved. It waits for whoever leaves the page by mistake or comes back another way, until
 * the mask goes on or off.
 */
@Injectable({ providedIn: 'root' })
class Unsaved {
  readonly draft = signal(NOTHING_TYPED);
  /** The new name or picture of the mask, or both, whichever identity is in use. */
  readonly chosenMask = signal<Partial<MaskChoice> | null>(null);
  /** The mask can't be put on before it has both. */
  readonly needsMask = signal(false);

  constructor() {
    inject(MemberState).onDrop(() => this.forget());
  }

  forget(): void {
    this.draft.set(NOTHING_TYPED);
    this.chosenMask.set(null);
    this.needsMask.set(false);
  }
}

/** The own card while it is edited. All of it belongs to who the member was then, and ends when the mask goes on or off. */
@Injectable()
export class OwnEditing {
  private readonly unsaved = inject(Unsaved);
  private readonly labels = inject(LanguagesProvider).section('YOURPROFILE');
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly ownCard = inject(OwnCard);
  private readonly profile = inject(ProfileService);
  private readonly me = this.profile.me;
  private readonly roleLabels = inject(RoleLabels);
  private readonly store = inject(GlobalStore);

  /** The record on which it was begun. */
  private readonly begunAs = linkedSignal<number, Id | null>({ source: this.store.identity, computation: () => null });
  readonly draft = this.unsaved.draft;
  private readonly chosenMask = this.unsaved.chosenMask;
  readonly needsMask = this.unsaved.needsMask;

  readonly isOn = computed(() => !!this.begunAs() && this.begunAs() === this.me()?.id);
  readonly mask = computed<MaskChoice>(() => {
    const { avatar_name: avatarName = '', avatar_image } = this.me() ?? {};
    return { avatarName, image: avatar_image?.url ?? '', ...this.chosenMask() };
  });

  readonly fields = computed(() => shownFields(this.me()?.membership_role, this.roleLabels.labels()));
  /** Some communities insist on the company. */
  readonly lacksCompany = computed(() => {
    const me = this.me();
    if (!me || !AppConfig.needsCompany || !this.store.show_extra_fields()) return false;
    const isAsked = this.fields().some(({ key }) => key === 'attribute_1');
    return isAsked && !entryOf(me, this.draft(), 'attribute_1').trim();
  });

  editProfile(): void {
    this.begunAs.set(this.me()?.id ?? null);
  }

  /** Lets the member choose who the mask is. */
  async editAvatar(): Promise<void> {
    const identity = this.store.identity();
    const before = this.mask();
    const choice = await this.navigation.popover('PopupAvatarPage', before, { cssClass: 'custom-popoverAvatar' });
    if (!choice || identity !== this.store.identity()) return;
    const { avatarName, image } = choice;
    this.chosenMask.update(chosen => ({
      ...chosen,
      ...(avatarName !== before.avatarName && { avatarName }),
      ...(image !== before.image && { image }),
    }));
  }

  /** Saves what was typed and opens the tabs. What keeps the member here is told, and everything typed stays. */
  readonly next = once(async (): Promise<void> => {
    const me = this.me();
    if (!me || !this.isOn()) return;
    const { OK: ok, updating_your_profile } = this.labels();
    if (me.user_mode === 'NORMAL') {
      if (!this.canBeReached(me)) {
        const { email_or_phone, email_address } = this.labels();
        return this.overlays.tell(this.store.isMobileConfig() ? email_or_phone : email_address, { ok });
      }
      if (isBlank(entryOf(me, this.draft(), 'name'))) return this.overlays.tell(NAME_MISSING, { ok });
      if (this.lacksCompany()) return;
    }
    const isHere = this.navigation.here();
    try {
      await this.overlays.during(updating_your_profile, () => onItsWay(() => this.save(me)));
    } catch (error) {
      await this.overlays.tellFailure(error, { ok });
      return;
    }
    void this.readSaved();
    if (await isHere()) await this.navigation.setRoot('TabsPage');
  });

  /** What was typed stays until the record has it: without it, the card would show the former texts. */
  private async readSaved(): Promise<void> {
    const saved = this.draft();
    try {
      await this.profile.load();
    } catch {
      return;
    }
    if (this.draft() === saved) this.unsaved.forget();
  }

  private canBeReached(me: MemberProfile): boolean {
    const draft = this.draft();
    const { mobile } = draft.entries;
    const number = numberOf(me, mobile) ?? '';
    return !!(mobile === undefined ? number : phoneNumber(number)) || !!entryOf(me, draft, 'email');
  }

  private async save(me: MemberProfile): Promise<void> {
    const changes = profileUpdate(me, this.draft());
    const mask = this.chosenMask();
    if (!mask) return void (await this.ownCard.saveProfile(me.id, changes));
    const { avatarName, image } = mask;
    const worn = { name: avatarName && toBase64(avatarName), profile_image: image };
    if (me.user_mode === 'AVATAR') {
      // A picture that is refused alone still goes along with the rest.
      if (image) await this.ownCard.savePicture(me.id, image).catch(() => undefined);
      await this.ownCard.saveProfile(me.id, { ...changes, ...worn });
    } else {
      await this.ownCard.saveProfile(me.id, changes);
      await this.ownCard.saveMask(me.id, worn);
    }
  }
}
