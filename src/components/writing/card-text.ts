import { Component, computed, inject, input } from '@angular/core';
import { Navigation } from '../../providers/navigation';
import { LINKS_IN_ANY_CASE, type Segment, segments } from '../../text/mentions';

export type MentionLook = (id: string) => 'mention' | 'stranger' | '';

const WORD = /^[\p{L}\p{M}\p{N}]/u;

/** A member's text: mentions and links can be tapped, everything else is plain text, whatever it holds. */
@Component({
  selector: 'card-text',
  host: {
    dir: 'auto',
    '[class.cut]': 'lines()',
    '[class.breaks]': 'breaks()',
    '[style.-webkit-line-clamp]': 'lines() || null',
  },
  // Bound as textContent: the line breaks of this template would show as blanks around every piece.
  template: `
    @for (part of parts(); track $index) {
      @switch (part.kind) {
        @case ('text') {
          <span [textContent]="part.text"></span>
        }
        @case ('mention') {
          @if (taps() && mentionsTap() && !mentionLook()) {
            <button type="button" class="mention" [textContent]="'@' + part.name" (click)="open(part.id)"></button>
          } @else {
            <span [class]="mentionLook()?.(part.id) ?? 'mention'" [textContent]="'@' + part.name"></span>
          }
        }
        @case ('link') {
          @if (taps() && firstLinkOnly()) {
            <button type="button" class="mention" [textContent]="part.text"></button>
          } @else if (taps()) {
            <a
              class="mention"
              [href]="part.href"
              target="_blank"
              rel="noopener noreferrer"
              [textContent]="part.text"
            ></a>
          } @else {
            <span class="mention" [textContent]="part.text"></span>
          }
        }
      }
    }
  `,
  styleUrl: './card-text.css',
})
export class CardText {
  readonly text = input<string | null>();
  /** Cuts the text after so many lines. */
  readonly lines = input(0);
  /** Keeps line breaks. */
  readonly breaks = input(false);
  /** False inside something that is tapped as a whole. */
  readonly taps = input(true);
  /** In conversations only links can be tapped. */
  readonly mentionsTap = input(true);
  /** How a mention of this member looks where a tap doesn't open the profile. */
  readonly mentionLook = input<MentionLook>();
  /** Only the first link is marked. What a tap on it does is up to whoever shows the text. */
  readonly firstLinkOnly = input(false);

  private readonly navigation = inject(Navigation);
  protected readonly parts = computed(() => {
    const text = this.text() ?? '';
    return this.firstLinkOnly() ? withFirstLink(setOff(segments(text, LINKS_IN_ANY_CASE))) : setOff(segments(text));
  });

  protected open(id: string): void {
    void this.navigation.push('YourProfilePage', { id });
  }
}

function withFirstLink(parts: Segment[]): Segment[] {
  const first = parts.find(part => part.kind === 'link' && part.text.includes('://'));
  return parts.map(part => (part.kind === 'link' && part !== first ? { kind: 'text', text: part.text } : part));
}

/** Puts a blank between a mention and a word, a link or another mention that touches it; punctuation stays close. */
function setOff(parts: Segment[]): Segment[] {
  return parts.flatMap((part, at): Segment[] => {
    const next = parts[at + 1];
    if (!next || (part.kind !== 'mention' && next.kind !== 'mention')) return [part];
    const touches =
      WORD.test(part.kind === 'text' ? part.text.slice(-1) : 'a') && WORD.test(next.kind === 'text' ? next.text : 'a');
    return touches ? [part, { kind: 'text', text: ' ' }] : [part];
  });
}
