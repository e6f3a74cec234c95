import { Component, computed, inject, input, linkedSignal, type OnInit } from '@angular/core';
import {
  albumsOutline,
  arrowDownCircleOutline,
  arrowUpCircleOutline,
  createOutline,
  eyeOffOutline,
  flagOutline,
  trashOutline,
} from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { LanguagesProvider } from '../../providers/languages';
import { closing, Navigation } from '../../providers/navigation';
import { spoken } from '../../providers/own-texts';
import { ProfileService } from '../../providers/profile';
import { ZoneApi } from '../../providers/api/zone-api';
import type { Story } from '../../records/card';
import { sameMember } from '../../text/ids';

type CardChoice =
  | 'viewcards'
  | 'edit_card'
  | 'delete Card'
  | 'remove Card'
  | 'report Card'
  | 'Pin this Card'
  | 'Un Pin this Card'
  | 'cancel';

/** What a member may do with a card: their own, somebody else's, or one of a zone that they lead. */
@Component({
  selector: 'page-popup-delete',
  imports: [Icon],
  templateUrl: './popup-delete.page.html',
  styleUrl: './popup-delete.page.css',
})
export class PopupDeletePage implements OnInit {
  /** The card's author; empty for a card that nobody may delete from here. */
  readonly userId = input('');
  /** Only where the card may be pinned. */
  readonly story = input<Story | null>(null);
  /** The member is known to lead the card's zone: what they can do there stands in its place from the start. */
  readonly leads = input(false);

  readonly close = closing<CardChoice>();

  private readonly zones = inject(ZoneApi);
  private readonly navigation = inject(Navigation);
  private readonly me = inject(ProfileService).me;
  protected readonly labels = inject(LanguagesProvider).section('POPUPDELETE');
  protected readonly icons = {
    albumsOutline,
    arrowDownCircleOutline,
    arrowUpCircleOutline,
    createOutline,
    eyeOffOutline,
    flagOutline,
    trashOutline,
  };

  protected readonly author = computed(() => {
    const me = this.me();
    return me && (sameMember(me.id, this.userId()) ? 'me' : 'another');
  });
  protected readonly mayPin = linkedSignal(() => this.leads());
  private readonly texts = spoken({
    english: {
      pin: { name: 'Pin this Card', line: 'To the top of Zone feed' },
      unpin: { name: 'Un Pin this Card', line: 'From the top of Zone feed' },
    },
    hindi: {
      pin: { name: 'यह कार्ड पिन करें', line: 'ज़ोन की फ़ीड में सबसे ऊपर' },
      unpin: { name: 'यह कार्ड अनपिन करें', line: 'ज़ोन की फ़ीड में सबसे ऊपर से हटाएँ' },
    },
  });
  protected readonly pin = computed(() => this.texts()[this.story()?.pinstatus ? 'unpin' : 'pin']);
  /** Until the zone has told, it may have a pinned card. */
  private zoneHasPin = true;

  ngOnInit(): void {
    const zone = this.story()?.zone;
    if (!zone) return;
    void this.getUserStatus(zone.id);
    void this.getZoneDetails(zone.id);
  }

  protected choose(choice: CardChoice): void {
    void this.close(choice);
  }

  protected async pinCard(): Promise<void> {
    const choice = this.story()?.pinstatus ? 'Un Pin this Card' : 'Pin this Card';
    const replaces = choice === 'Pin this Card' && this.zoneHasPin;
    const agreed = !replaces || (await this.navigation.popover('PopupPinCardPage')) === 'yes_do_it';
    this.choose(agreed ? choice : 'cancel');
  }

  private async getUserStatus(zoneId: string): Promise<void> {
    try {
      const { role } = await this.zones.status(zoneId);
      this.mayPin.set(role.includes('FOUNDER') || role.includes('LEADER'));
    } catch {
      // Without a known role there is no pinning.
    }
  }

  private async getZoneDetails(zoneId: string): Promise<void> {
    try {
      this.zoneHasPin = (await this.zones.zone(zoneId)).pinstatus;
    } catch {
      // The member is asked before a pin might be replaced.
    }
  }
}
