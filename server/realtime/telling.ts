import type { WebSocket } from 'ws';

/** So many phones are told at once, and as many again with each beat. */
const atOnce = 15;
const beat = 50;

/**
 * Tells phones that something has changed. Each of them reads it then, so in a crowd one after the other hears of it, and what
 * happens until its turn it hears once.
 */
export class Telling {
  #say: (phone: WebSocket, frame: string) => void;
  #waiting = new Map<WebSocket, Set<string>>();
  #left = atOnce;
  #timer?: NodeJS.Timeout;

  constructor(say: (phone: WebSocket, frame: string) => void) {
    this.#say = say;
  }

  tell(phone: WebSocket, frame: string): void {
    this.#waiting.set(phone, (this.#waiting.get(phone) ?? new Set()).add(frame));
    this.#timer ??= setInterval(() => this.#goOn(), beat).unref();
    this.#tellNext();
  }

  forget(phone: WebSocket): void {
    this.#waiting.delete(phone);
  }

  close(): void {
    clearInterval(this.#timer);
    this.#waiting.clear();
  }

  #goOn(): void {
    if (!this.#waiting.size && this.#left === atOnce) {
      clearInterval(this.#timer);
      this.#timer = undefined;
    }
    this.#left = atOnce;
    this.#tellNext();
  }

  #tellNext(): void {
    for (const [phone, frames] of this.#waiting) {
      if (this.#left <= 0) return;
      this.#waiting.delete(phone);
      this.#left -= frames.size;
      for (const frame of frames) this.#say(phone, frame);
    }
  }
}
