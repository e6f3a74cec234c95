/*
 * Shows the member's zones as a shortened public list and a full private one, both derived from a
 * single searchable answer. Entering the page starts a read; while it stays in front, news about
 * the shown zones or a new toast starts further ones, spaced by a pause. Replacing the directory's
 * items is enough to refresh both lists and the counts.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { addOutline, globeOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { ListState } from '../../components/layout/list-state';
import { LoaderIcon } from '../../components/layout/loader-icon';
import { SearchBox } from '../../components/layout/search-box';
import { TabHeader } from '../../components/layout/tab-header';
import { TabButtons } from '../../components/members/tab-buttons';
import { ZoneActions } from '../../components/zones/zone-actions';
import { onZoneNews } from '../../components/zones/zone-news';
import { ZoneTiles } from '../../components/zones/zone-tiles';
import { wait } from '../../device/waiting';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { MemberNews } from '../../providers/member-news';
import { Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { SearchedList } from '../../providers/searched-list';
import type { ZonesOverview } from '../../records/zones';
import type { PageHooks } from '../page-hooks';

/**
 * Both the cut of the public list and the count in `more` use this, so the two stay in step.
 */
const FIRST = 9;
const SOON_MS = 1000;

/** The tab with the first public zones and all private ones of the member. */
@Component({
  selector: 'page-zones',
  imports: [Icon, IonContent, ListState, LoaderIcon, SearchBox, TabButtons, TabHeader, ZoneTiles],
  templateUrl: './zones.page.html',
  styleUrl: './zones.page.css',
})
export class ZonesPage implements PageHooks {
  private readonly api = inject(ZoneApi);
  private readonly navigation = inject(Navigation);
  protected readonly actions = inject(ZoneActions);
  protected readonly labels = inject(LanguagesProvider).section('ZONES');
  protected readonly icons = { addOutline, globeOutline };

  /** All zones come in one answer. */
  protected readonly directory = new SearchedList<ZonesOverview>(async name => [await this.api.overview(name)]);
  /**
   * Undefined before the first answer and again after a failed search has emptied the directory;
   * the signals below then fall back to empty lists and zero.
   */
  private readonly overview = computed(() => this.directory.items().at(0));
  protected readonly isKnown = computed(() => !!this.overview());
  protected readonly publicZones = computed(() => this.overview()?.PUBLIC?.list.slice(0, FIRST) ?? []);
  protected readonly privateZones = computed(() => this.overview()?.PRIVATE?.list ?? []);
  protected readonly publicCount = computed(() => this.overview()?.PUBLIC?.total ?? 0);
  /**
   * With 12 public zones this gives 3, with 5 it gives -4, so only a positive value counts zones
   * left out.
   */
  protected readonly more = computed(() => this.publicCount() - FIRST);

  private readonly isInFront = signal(false);
  /**
   * Turns empty as soon as the page is left, and holds just the public zones that are shown, not
   * those beyond the cut.
   */
  private readonly followed = computed(() =>
    this.isInFront() ? [...this.publicZones(), ...this.privateZones()].map(({ zone }) => zone) : [],
  );
  /** Much may happen at once. */
  private readonly pause = once(() => wait(SOON_MS));

  constructor() {
    onZoneNews(this.followed, () => void this.follow());
    const { toasts } = inject(MemberNews);
    // Somebody may have taken the member into a further zone.
    effect(() => {
      // Only `toasts` should rerun the effect; `untracked` keeps signals that `follow` reads
      // before its first await from becoming dependencies.
      if (toasts()) void untracked(() => this.follow());
    });
  }

  ionViewDidEnter(): void {
    this.isInFront.set(true);
    void this.zonesAllOverview();
  }

  ionViewWillLeave(): void {
    this.isInFront.set(false);
  }

  /**
   * Failure is handled here, so callers may drop the promise; unlike in `follow`, it clears the
   * tiles.
   */
  protected async zonesAllOverview(): Promise<void> {
    try {
      await this.directory.first();
    } catch {
      // What was shown may belong to another search.
      this.directory.update(() => []);
    }
  }

  protected viewPublicZones(): void {
    void this.navigation.push('PublicZonesPage');
  }

  protected createZone(): void {
    void this.navigation.push('CreateZonePage');
  }

  /** While the member looks, the tiles follow what others do. */
  private async follow(): Promise<void> {
    // News during the pause needs no read of its own, as the one due after the pause covers it.
    if (this.pause.busy()) return;
    // The member may leave during this second, hence the check of `isInFront` comes after it.
    await this.pause();
    // Without an answer they stay as they are.
    if (this.isInFront()) await this.directory.first().catch(() => undefined);
  }
}
