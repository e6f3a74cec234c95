/** In milliseconds. */
const longest = 2000;

/**
 * Work that must show neither in the time of an answer nor in that of the next one: each is done within two seconds, at a random
 * moment. Whoever asks for the same again and again has it done once.
 */
export class Afterwards {
  #waiting = new Map<string, { work: () => void; timer: NodeJS.Timeout }>();

  add(name: string, work: () => void): void {
    if (this.#waiting.has(name)) return;
    this.#waiting.set(name, { work, timer: setTimeout(() => this.#do(name), Math.random() * longest) });
  }

  /** Does all that waits, before the server ends. */
  finish(): void {
    for (const name of this.#waiting.keys()) this.#do(name);
  }

  #do(name: string): void {
    const { work, timer } = this.#waiting.get(name)!;
    clearTimeout(timer);
    this.#waiting.delete(name);
    work();
  }
}
