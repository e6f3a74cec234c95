/*
 * Draws the bar above the feed and reports a tap on its search button, without opening anything
 * itself. TimelinePage gives the focus back to the first button it finds in the bar, so one placed
 * before the search button would get it instead.
 */
import { Component, output } from '@angular/core';
import { searchOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { TabHeader } from '../../components/layout/tab-header';
import { TabButtons } from '../../components/members/tab-buttons';
import { controlNames } from '../../providers/control-names';

/** The header of the home tab, with the feed's search. */
@Component({
  selector: 'home-header',
  imports: [Icon, TabButtons, TabHeader],
  template: `
    <tab-header>
      <button type="button" class="icon-button" [attr.aria-label]="names().search" (click)="openSearch.emit()">
        <app-icon [icon]="searchOutline" aria-hidden="true" />
      </button>
      <tab-buttons place="from timeline -" />
    </tab-header>
  `,
})
export class HomeHeader {
  readonly openSearch = output();

  protected readonly names = controlNames();
  protected readonly searchOutline = searchOutline;
}
