import { ApplicationRef, inject, signal, type WritableSignal } from '@angular/core';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { Overlays } from '../../providers/overlays';
import { suggestions } from '../../providers/suggestions';
import { LONGEST, TOO_LONG } from '../../text/lengths';
import { bareTag, cleanTag, committedTags } from '../../text/tags';

interface TagChoiceOptions {
  /** Where what is being typed is kept. */
  typed?: WritableSignal<string>;
  /** What is left of a typed tag; "" when it is none. */
  clean?: (text: string) => string;
  /** What is meant when the text begins with a "#". */
  bare?: (text: string) => string;
  /** Puts the tags in their order whenever one was added. */
  arrange?: (tags: readonly string[]) => readonly string[];
  /** When the suggestions to begin with are asked for; null where only typing brings any. */
  after?: Promise<void> | null;
  /** Tags that stand somewhere else and can't be chosen here. */
  taken?: () => readonly string[];
}

/** Choosing #tags: how what is typed becomes a chosen tag, and what is suggested meanwhile. */
export class TagChoice {
  private readonly api = inject(HashtagApi);
  private readonly app = inject(ApplicationRef);
  private readonly overlays = inject(Overlays);
  private readonly clean: (text: string) => string;
  private readonly bare: (text: string) => string;
  private readonly arrange: (tags: readonly string[]) => readonly string[];
  private readonly taken: () => readonly string[];
  private readonly interests = signal<readonly string[]>([]);

  readonly chosen: WritableSignal<readonly string[]>;
  readonly typed: WritableSignal<string>;
  readonly suggested = suggestions(
    () => {
      const tag = this.bare(this.typed());
      return !this.typed() || /[ ,]/.test(tag) ? undefined : tag;
    },
    tag => this.api.similar(tag),
    () => this.interests(),
  );
  /** All chosen tags show, not just the first few. */
  readonly showsAll = signal(false);

  constructor(
    chosen: WritableSignal<readonly string[]>,
    {
      typed = signal(''),
      clean = cleanTag,
      bare = bareTag,
      arrange = tags => tags,
      after = Promise.resolve(),
      taken = () => [],
    }: TagChoiceOptions = {},
  ) {
    this.chosen = chosen;
    this.typed = typed;
    this.clean = clean;
    this.bare = bare;
    this.arrange = arrange;
    this.taken = taken;
    void after?.then(() => this.loadInterests());
  }

  /** Suggestions to begin with, until the server's have come. */
  offer(tags: readonly string[]): void {
    this.interests.set(tags);
  }

  /** A blank or a comma completes a tag; anything else looks for tags that are alike. */
  changeHashTag(text: string): void {
    this.typed.set(text);
    const tags = committedTags(text, this.clean, this.bare);
    if (tags) this.choose(tags);
  }

  enterTag(): void {
    const text = this.typed().trim();
    if (text) this.choose([this.clean(this.bare(text))]);
  }

  /**
   * Puts a chosen tag back into the field, and takes what was typed there first, as Enter would. Whatever is refused stays there
   * alone. On a card that is being written the tag `stays` chosen as well.
   */
  editHashTag(tag: string, stays = false): void {
    this.enterTag();
    if (this.typed().trim()) return;
    if (!stays) this.deleteHashTag(tag);
    this.typed.set(tag.trim());
  }

  categorySelection(tag: string): void {
    if (this.chosen().includes(tag)) {
      this.deleteHashTag(tag);
      this.choose([]);
    } else {
      this.choose([tag]);
    }
  }

  deleteHashTag(tag: string): void {
    this.chosen.update(tags => tags.filter(name => name !== tag));
  }

  /** Those chosen already stay where they are; the field is empty then. */
  choose(tags: readonly string[]): void {
    const added = tags.filter(tag => tag.trim() && !this.taken().includes(tag));
    if (added.some(tag => tag.length > LONGEST.tag)) return void this.overlays.toast(TOO_LONG);
    if (added.length) this.chosen.update(chosen => this.arrange([...new Set([...chosen, ...added])]));
    this.typed.set('');
    // At once: the next letter must not follow what was typed to find this tag.
    this.app.tick();
  }

  private async loadInterests(): Promise<void> {
    try {
      this.interests.set(await this.api.similar(''));
    } catch {
      // Without suggestions every tag can still be typed.
    }
  }
}
