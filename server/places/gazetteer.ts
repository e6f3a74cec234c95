import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, rmSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';

/** Stands in for a geocoder. It knows towns everywhere and takes any other place as it was typed. */
export interface Place {
  place_id: string;
  formatted_address: string;
  geometry?: { location: { lat: number; lng: number } };
}

const project = join(import.meta.dirname, '../..');
/** Made from data packages, once for all communities on this machine. */
const file = join(project, 'dist/places.sqlite');
const sources = [
  join(import.meta.dirname, 'make.ts'),
  join(import.meta.dirname, 'names.ts'),
  join(project, 'package-lock.json'),
];

let prepared: Promise<void> | undefined;
let db: DatabaseSync | undefined;

/** Makes the file of places where it is missing or out of date. Until then every place is taken as typed. */
export function preparePlaces(): Promise<void> {
  return (prepared ??= new Promise(done => {
    const madeAt = existsSync(file) ? statSync(file).mtimeMs : 0;
    if (sources.every(source => statSync(source).mtimeMs < madeAt)) return done();
    // An older one may lack what is asked for today.
    rmSync(file, { force: true });
    mkdirSync(dirname(file), { recursive: true });
    const work = spawn(process.execPath, [sources[0], file], { stdio: ['ignore', 'ignore', 'inherit'] });
    work.on('error', () => done());
    work.on('exit', () => {
      // The next question opens the new file.
      db?.close();
      db = undefined;
      done();
    });
  }));
}

interface Row {
  id: number;
  address: string;
  /** Countries have no position. */
  latitude: number | null;
  longitude: number | null;
  /** Kilometres from its middle to its edge. */
  reach: number;
}

function find(sql: string, ...values: (string | number)[]): Row[] {
  if (!db && existsSync(file)) db = new DatabaseSync(file, { readOnly: true });
  return (db?.prepare(sql).all(...values) ?? []) as unknown as Row[];
}

/** The larger first. What stands behind a comma narrows the search: "Paris, Texas". */
export function placesNamed(typed: string, most = 8): Place[] {
  const text = typed.trim().replace(/\s+/g, ' ');
  const [name, ...parts] = fold(text).split(/ ?, ?/);
  if (!name) return [];
  const named = find(
    `SELECT places.* FROM (
      SELECT place, population FROM names WHERE name >= ? AND name < ? GROUP BY place ORDER BY population DESC LIMIT ?
    ) JOIN places ON id = place ORDER BY population DESC`,
    name,
    name + '\u{10ffff}',
    parts.length ? 200 : most,
  ).map(toPlace);
  const found = named.filter(place => parts.every(part => fold(place.formatted_address).includes(part)));
  return found.length ? found.slice(0, most) : [...named.slice(0, most - 1), asTyped(text)];
}

export function placeWithId(id: string): Place | undefined {
  if (id.startsWith(typedMark)) return asTyped(id.slice(typedMark.length));
  return find('SELECT * FROM places WHERE id = ?', id).map(toPlace)[0];
}

const KILOMETRES_PER_DEGREE = 111;
/** A town further away than this isn't where somebody lives. */
const FURTHEST = 40;

/** The town in which somebody is there, else the nearest one. */
export function nearestPlace(latitude: number, longitude: number): Place | undefined {
  // Degrees of longitude are shorter the further from the equator they lie.
  const width = KILOMETRES_PER_DEGREE * Math.cos((latitude * Math.PI) / 180);
  const distance = (row: Row) =>
    Math.hypot((row.latitude! - latitude) * KILOMETRES_PER_DEGREE, (row.longitude! - longitude) * width);
  /** Below 1 inside a town, where the way to its middle counts by its size: a city wins over the suburb behind its edge. */
  const remoteness = (row: Row) => {
    const kilometres = distance(row);
    return kilometres < row.reach ? kilometres / row.reach : 1 + kilometres;
  };
  const [nearest] = find(
    'SELECT * FROM places WHERE latitude BETWEEN ? AND ? AND longitude BETWEEN ? AND ?',
    latitude - FURTHEST / KILOMETRES_PER_DEGREE,
    latitude + FURTHEST / KILOMETRES_PER_DEGREE,
    longitude - FURTHEST / width,
    longitude + FURTHEST / width,
  ).sort((one, other) => remoteness(one) - remoteness(other));
  return nearest && distance(nearest) <= FURTHEST ? toPlace(nearest) : undefined;
}

function toPlace({ id, address, latitude, longitude }: Row): Place {
  const geometry = latitude !== null && longitude !== null && { location: { lat: latitude, lng: longitude } };
  return { place_id: String(id), formatted_address: address, ...(geometry && { geometry }) };
}

const typedMark = 'typed:';

function asTyped(text: string): Place {
  return { place_id: typedMark + text, formatted_address: text };
}

/** Of a place taken as typed nobody knows which part is the country. */
export function wasTyped(found: unknown): boolean {
  return String((found as Partial<Place> | null)?.place_id).startsWith(typedMark);
}

const letters: Record<string, string> = { ł: 'l', ø: 'o', đ: 'd', ð: 'd', ı: 'i', ß: 'ss', æ: 'ae', œ: 'oe', þ: 'th' };

/** As names are compared: "Saint-Étienne" and "saint etienne" are one. */
export function fold(name: string): string {
  return withoutAccents(name)
    .toLowerCase()
    .replace(/[łøđðıßæœþ]/g, letter => letters[letter] ?? letter)
    .replace(/['’‘`ʻ]/g, '')
    .replace(/[\s-]+/g, ' ');
}

export function withoutAccents(name: string): string {
  return name.normalize('NFD').replace(/\p{M}/gu, '');
}
