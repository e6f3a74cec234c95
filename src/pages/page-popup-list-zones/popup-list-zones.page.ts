import {
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { checkmark, closeOutline, globeOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { LoaderIcon } from '../../components/layout/loader-icon';
import { SearchBox } from '../../components/layout/search-box';
import { NO_AUDIENCE, ZoneAudienceChoice } from '../../components/zones/zone-audience';
import { closing } from '../../providers/navigation';
import { ownTexts } from '../../providers/own-texts';
import { LanguagesProvider } from '../../providers/languages';
import { Overlays } from '../../providers/overlays';
import { suggestions } from '../../providers/suggestions';
import { ZoneApi } from '../../providers/api/zone-api';
import type { ZoneChoice } from '../../records/zones';

/** Asks in which zone a card is published, and for whom there. Closed in any other way than by Send, nothing is chosen. */
@Component({
  selector: 'page-popup-list-zones',
  imports: [Icon, LoaderIcon, SearchBox, ZoneAudienceChoice],
  templateUrl: './popup-list-zones.page.html',
  styleUrl: './popup-list-zones.page.css',
})
export class PopupListZonesPage {
  readonly list = input<readonly ZoneChoice[]>([]);
  /** Chosen from the start. */
  readonly selectedZoneData = input<ZoneChoice | null>(null);

  /** `tags` ends with the mark of the audience, if one was chosen. */
  readonly close = closing<{ data: ZoneChoice; tags: readonly string[] }>();

  private readonly api = inject(ZoneApi);
  private readonly overlays = inject(Overlays);
  protected readonly labels = inject(LanguagesProvider).section('POPUPLISTZONES');
  protected readonly texts = ownTexts();
  protected readonly icons = { checkmark, closeOutline, globeOutline };
  /** What is searched for. */
  protected readonly name = signal('');
  /** On their way: the rows found before stay until then. */
  protected readonly searches = signal(0);
  private readonly zonesList = suggestions(
    () => this.name() || undefined,
    name => this.listOfZones(name),
    () => this.list(),
  );
  protected readonly zone = linkedSignal(() => this.selectedZoneData());
  /** The chosen zone stays in the list, behind those found when it isn't among them. */
  protected readonly shown = computed(() => {
    const zone = this.zone();
    const found = this.zonesList();
    return zone && !found.some(({ id }) => id === zone.id) ? [...found, zone] : found;
  });
  protected readonly audience = signal(NO_AUDIENCE);
  private readonly rows = viewChild.required<ElementRef<HTMLElement>>('rows');

  constructor() {
    effect(() => {
      this.zonesList();
      this.rows().nativeElement.scrollTop = 0;
    });
  }

  protected selectZone(zone: ZoneChoice): void {
    this.zone.set(zone);
    this.audience.set(NO_AUDIENCE);
  }

  private async listOfZones(name: string): Promise<ZoneChoice[]> {
    this.searches.update(count => count + 1);
    try {
      const zones = await this.api.grouped(name);
      // On a zone's own page every card goes to some zone.
      return this.list().some(({ id }) => !id) ? zones : zones.filter(({ id }) => id);
    } finally {
      this.searches.update(count => count - 1);
    }
  }

  protected async next(): Promise<void> {
    const data = this.zone();
    if (!data) return this.overlays.toast(this.labels()['select_zone']);
    const { mark, tags } = this.audience();
    await this.close({ data, tags: mark ? [...tags, mark] : tags });
  }
}
