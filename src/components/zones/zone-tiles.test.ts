/*
 * Renders the tiles and compares the trimmed text of their buttons, in which a zone's initial
 * follows directly on its name. One case covers missing pictures, the other a list too long to be
 * shown in one step.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import type { ZoneOverviewItem } from '../../records/zones';
import { ZoneTiles } from './zone-tiles';

const PATIENCE = { timeout: 10_000 };

/**
 * Without `is_member` the badge stays empty, so no count mixes with the texts.
 */
const item = (id: number, name: string, url?: string) =>
  ({ zone: { id: String(id), name, zone_type: 'PUBLIC', thumbnail_image: { url } }, count: 0 }) as ZoneOverviewItem;

async function tiles(items: ZoneOverviewItem[], more = 0) {
  const fixture = TestBed.createComponent(ZoneTiles);
  fixture.componentRef.setInput('items', items);
  fixture.componentRef.setInput('more', more);
  await fixture.whenStable();
  const host: HTMLElement = fixture.nativeElement;
  return { host, texts: () => [...host.querySelectorAll('button')].map(({ textContent }) => textContent.trim()) };
}

it('a zone whose picture is missing shows how its name begins', async () => {
  // The initial is the first letter or digit: « is passed over for 2, पु stays whole as one sign,
  // and an empty name gives none.
  const unpictured = ['Repair Café', 'पुस्तक चौपाल', ' «2012»', ''].map((name, n) => item(n, name));
  const { host, texts } = await tiles([...unpictured, item(8, 'Chess', 'chess.svg'), item(9, 'Gone', 'gone.svg')]);
  // No real loading failure is needed: the event alone makes this tile fall back to its G.
  host.querySelector('img[src="gone.svg"]:last-child')!.dispatchEvent(new Event('error'));
  await expect.poll(texts, PATIENCE).toEqual(['Repair CaféR', 'पुस्तक चौपालपु', '«2012»2', '', 'Chess', 'GoneG']);
});

it('hundreds of zones are all there in the end, with the way to more behind them', async () => {
  const names = Array.from({ length: 250 }, (_, n) => `Zone ${n}`);
  const zones = names.map((name, n) => item(n, name, 'zone.svg'));
  const { texts } = await tiles(zones, 7);
  // 250 zones exceed one group of 60, so the texts are polled until the last ones are there.
  await expect.poll(texts, PATIENCE).toEqual([...names, '+7']);
});
