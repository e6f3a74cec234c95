import type { LocationAddress } from '../records/members.ts';

const partsOf = (place: string): string[] => place.split(',').map(part => part.trim());

/** The parts of a written place, which ends with its country. What lies before the fourth from the end is dropped. */
export function placeParts(place: string): Pick<LocationAddress, 'country' | 'state' | 'city' | 'sublocality'> {
  const [country = null, state = null, city = null, sublocality = null] = partsOf(place).reverse();
  return { country, state, city, sublocality };
}

/** A place as members read it: the two smallest of its known parts, and dots for the larger ones. */
export function shortPlace(place: string): string {
  const parts = partsOf(place).slice(-4);
  return parts.length > 2 ? `${parts[0]}, ${parts[1]} ...` : parts.join(', ');
}
