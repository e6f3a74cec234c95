import { Component, inject, input, linkedSignal, output } from '@angular/core';
import { checkmark } from 'ionicons/icons';
import { LanguagesProvider } from '../../providers/languages';
import type { ZoneOverviewItem } from '../../records/zones';
import { Icon } from '../layout/icon';
import { inSteps } from '../layout/in-steps';
import { ZoneInitial } from './zone-initial';

const HIGHEST = 98;
/** Full rows, whether five zones stand in one, or fewer beside large texts. */
const GROUP = 60;

/** Zones as tiles, five in a row. Those of the member say so, and how much is new in them. */
@Component({
  selector: 'zone-tiles',
  imports: [Icon, ZoneInitial],
  templateUrl: './zone-tiles.html',
  styleUrl: './zone-tiles.css',
})
export class ZoneTiles {
  readonly items = input.required<readonly ZoneOverviewItem[]>();
  /** How many further zones there are; a last tile leads to all of them. */
  readonly more = input(0);
  readonly opened = output<ZoneOverviewItem>();
  readonly viewAll = output();

  protected readonly labels = inject(LanguagesProvider).section('ZONES');
  protected readonly roles = inject(LanguagesProvider).section('ADDMEMBERS');
  protected readonly checkmark = checkmark;

  /** A community may have thousands. */
  protected readonly list = inSteps(this.items, GROUP);
  /** Pictures that didn't load; with the next list they are tried again. */
  protected readonly missing = linkedSignal<unknown, ReadonlySet<string>>({
    source: this.items,
    computation: () => new Set(),
  });

  protected badge({ is_member, count }: ZoneOverviewItem): string {
    if (!is_member || count <= 0) return '';
    return count > HIGHEST ? '99+' : String(count);
  }

  protected miss(picture: string): void {
    this.missing.update(missing => new Set(missing).add(picture));
  }
}
