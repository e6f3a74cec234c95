import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import type { ZoneOverviewItem } from '../../records/zones';
import { ZoneTiles } from './zone-tiles';

const item = (id: number, name: string, url?: string) =>
  ({ zone: { id: String(id), name, zone_type: 'PUBLIC', thumbnail_image: { url } }, count: 0 }) as ZoneOverviewItem;

/** What the tiles read by now. */
async function tiles(items: ZoneOverviewItem[], more = 0): Promise<() => string[]> {
  const fixture = TestBed.createComponent(ZoneTiles);
  fixture.componentRef.setInput('items', items);
  fixture.componentRef.setInput('more', more);
  await fixture.whenStable();
  const shown = (fixture.nativeElement as HTMLElement).getElementsByTagName('button');
  return () => [...shown].map(({ textContent }) => textContent.trim());
}

it('a zone without a picture shows how its name begins', async () => {
  const shown = await tiles([
    item(1, 'Repair Café'),
    item(2, 'पुस्तक चौपाल'),
    item(3, 'Chess', 'chess.svg'),
    item(4, ''),
  ]);
  expect(shown()).toEqual(['Repair CaféR', 'पुस्तक चौपालपु', 'Chess', '']);
});

it('hundreds of zones are all there in the end, with the way to more behind them', async () => {
  const names = Array.from({ length: 250 }, (_, n) => `Zone ${n}`);
  const shown = await tiles(
    names.map((name, n) => item(n, name, 'zone.svg')),
    7,
  );
  await expect.poll(shown).toEqual([...names, '+7']);
});
