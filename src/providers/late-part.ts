import { computed, signal } from '@angular/core';
import { loadPart } from '../device/app-parts';
import { untilConnected } from './until-connected';

/** The first page has the line to itself. */
const AHEAD_MS = 1500;

/**
 * Files of a `@defer` block. Once `isThere`, the browser's module loader finds them on the phone; before, it would wait for one on
 * a dead line as long as the app runs. What gets lost is asked for again by itself.
 */
export function latePart(load: () => Promise<unknown>) {
  const state = signal<'lost' | 'there' | undefined>(undefined);
  const untilThere = untilConnected();
  let isAsked = false;
  const fetchFiles = async () => {
    await loadPart(load);
    state.set('there');
  };
  const fetch = () => {
    if (!isAsked) void untilThere(fetchFiles, () => state.set('lost'));
    isAsked = true;
  };
  return {
    isThere: computed(() => state() === 'there'),
    isLost: computed(() => state() === 'lost'),
    fetch,
    /** Before anybody wants them. */
    fetchSoon: () => void setTimeout(fetch, AHEAD_MS),
  };
}
