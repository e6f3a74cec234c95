import { MONTHS } from './times.ts';

const SOON_MS = 48 * 60 * 60 * 1000;

/** The end of a zone's time: "5 Mar 2026". Unlike every other time, it comes in the phone's own: `2026-03-05 09:30:00`. */
export function expiryDate(expires_at: string): string {
  const end = new Date(expires_at.replace(' ', 'T'));
  return Number.isNaN(end.getTime()) ? '' : `${end.getDate()} ${MONTHS[end.getMonth()]} ${end.getFullYear()}`;
}

/** Two days are left, or none any more. */
export function expiresSoon(expires_at: string, now = new Date()): boolean {
  return new Date(expires_at.replace(' ', 'T')).getTime() - now.getTime() < SOON_MS;
}
