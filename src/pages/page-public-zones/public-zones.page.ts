/*
 * Loads the public zones on entering and narrows them in memory. `zones` is computed from the
 * loaded list and the search text, so it follows a change in either, and typing sends no request.
 * Apart from that, the scroll position sets `topUpStatus`, and `scrollToTop` moves the content
 * back.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ListState } from '../../components/layout/list-state';
import { PageHeader } from '../../components/layout/page-header';
import { SearchBox } from '../../components/layout/search-box';
import { ToTheTop } from '../../components/layout/to-the-top';
import { ZoneActions } from '../../components/zones/zone-actions';
import { ZoneTiles } from '../../components/zones/zone-tiles';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import { ownTexts } from '../../providers/own-texts';
import { PagedList } from '../../providers/paged-list';
import { folded } from '../../text/folded';
import type { PageHooks } from '../page-hooks';

/** Every public zone of the community. They come together, so the phone itself searches them. */
@Component({
  selector: 'page-public-zones',
  imports: [IonContent, ListState, PageHeader, SearchBox, ToTheTop, ZoneTiles],
  templateUrl: './public-zones.page.html',
  styleUrl: './public-zones.page.css',
})
export class PublicZonesPage implements PageHooks {
  private readonly api = inject(ZoneApi);
  private readonly menu = inject(Menu);
  protected readonly actions = inject(ZoneActions);
  protected readonly labels = inject(LanguagesProvider).section('PUBLICZONES');
  protected readonly texts = ownTexts();
  private readonly content = viewChild.required(IonContent);

  protected readonly all = new PagedList(() => this.api.publicZones());
  protected readonly searchInput = signal('');
  protected readonly zones = computed(() => {
    // The search text and the names go through the same folding, or they could not be compared.
    // Because of the trimming, a box with only spaces counts the same as an empty one.
    const sought = folded(this.searchInput().trim());
    return this.all.items().filter(({ zone }) => folded(zone.name).includes(sought));
  });
  protected readonly topUpStatus = signal(false);

  ionViewDidEnter(): void {
    // Set on every entry, as another page may have changed this shared state meanwhile.
    this.menu.swipes.set(true);
    // Without the catch, a failed load would end as an unhandled rejection.
    this.all.first().catch(() => undefined);
  }

  protected onScroll(event: Event): void {
    // Angular passes a plain `Event` here, while Ionic puts the position in `detail`, hence the
    // cast.
    const { scrollTop } = (event as CustomEvent<{ scrollTop: number }>).detail;
    // Positions 0 and 1 still count as the top; 2 sets the flag.
    this.topUpStatus.set(scrollTop > 1);
  }

  protected scrollToTop(): void {
    // The duration is in milliseconds. It needs the rendered `ion-content`, as the required query
    // throws before that.
    void this.content().scrollToTop(300);
  }
}
