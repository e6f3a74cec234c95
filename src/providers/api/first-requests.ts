import { Injectable } from '@angular/core';
import { writeStored } from '../../device/storage';
import type { Answer } from './line';

declare global {
  /** The requests that have left before the app itself had come (index.html), by their words. */
  var askedEarly: Map<string, Promise<Answer>> | undefined;
}

/**
 * What a start asks for before its first page stands. The next one sends it without waiting for the app, which takes a browser
 * longer than the server its answers.
 */
@Injectable({ providedIn: 'root' })
export class FirstRequests {
  private noted: Set<string> | null = new Set();

  /** The answer to a request that has left already, as long as somebody waits for it. It serves once. */
  take(words: string, signal?: AbortSignal): Promise<Answer> | undefined {
    const answer = globalThis.askedEarly?.get(words);
    globalThis.askedEarly?.delete(words);
    if (!answer || !signal) return answer;
    const endOfWaiting = new Promise<never>((_, giveUp) =>
      signal.addEventListener('abort', () => giveUp(signal.reason)),
    );
    return Promise.race([answer, endOfWaiting]);
  }

  /** The token isn't kept with it: the next start puts in the one that holds by then. */
  note(words: string, address: string, sent: RequestInit, token: string): void {
    const request = JSON.stringify([words, address, { ...sent, signal: undefined }]);
    this.noted?.add(token ? request.replaceAll(token, '{token}') : request);
  }

  /** The first page stands. Answers that nobody has asked for would be old when somebody does. */
  async keep(): Promise<void> {
    globalThis.askedEarly?.clear();
    if (this.noted) await writeStored('firstRequests', [...this.noted]);
    this.noted = null;
  }
}
