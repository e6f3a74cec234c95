/*
 * Offers the audiences within one zone and keeps the choice in a two-way model shared with the
 * parent. Each time the zone input changes, the member's roles there are looked up, and the marks
 * follow from them. The #tags come with the zone itself and need no lookup, so they can be chosen
 * while the check is running or after it has failed.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  model,
  signal,
} from '@angular/core';
import { LanguagesProvider } from '../../providers/languages';
import { ProfileService } from '../../providers/profile';
import { ZoneApi } from '../../providers/api/zone-api';
import type { Id } from '../../records/common';
import type { Role, ZoneChoice } from '../../records/zones';

/** Whom the card addresses in its zone, in the order chosen. */
interface ZoneAudience {
  /** Everybody in the zone, or who follows the writing leader there. */
  readonly mark: 'allmembers' | 'allfollowers' | null;
  readonly tags: readonly string[];
}

/**
 * One object serves as the default of every choice, so updates have to build a new audience and
 * never alter this one.
 */
export const NO_AUDIENCE: ZoneAudience = { mark: null, tags: [] };

/** The audiences within a chosen zone: its #tags for everybody, its members and followers for those who lead it. */
@Component({
  selector: 'zone-audience',
  template: `
    <p class="second">{{ zone().zone_type === 'PUBLIC' ? labels()['target'] : labels()['send_to'] }}</p>
    <div class="chips">
      @if (isChecking()) {
        <p class="second">{{ labels()['loading'] }}</p>
      }
      @for (mark of marks(); track mark) {
        <button type="button" class="chip" [attr.aria-pressed]="audience().mark === mark" (click)="chooseType(mark)">
          #{{ labels()[mark] }}
        </button>
      }
      @for (tag of zone().hashtags; track tag) {
        <button
          type="button"
          class="chip"
          [attr.aria-pressed]="audience().tags.includes(tag)"
          (click)="chooseZonehashtags(tag)"
        >
          #{{ tag }}
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
      padding: 10px 16px 12px;
      background: var(--accent-soft);
    }
    .chip {
      background: var(--card);
    }
    .chip[aria-pressed='true'] {
      background: var(--accent);
    }
  `,
})
export class ZoneAudienceChoice {
  readonly zone = input.required<ZoneChoice>();
  readonly audience = model(NO_AUDIENCE);

  private readonly api = inject(ZoneApi);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly me = inject(ProfileService).me;
  protected readonly labels = inject(LanguagesProvider).section('POPUPLISTZONES');
  private readonly roles = signal<ReadonlySet<Role>>(new Set());
  /** Or nobody would read what is meant for followers. */
  private readonly isFollowed = signal(false);
  protected readonly isChecking = signal(false);

  /**
   * A leader with followers gets both marks, a leader without any gets allmembers alone, and so
   * does a founder who is no leader. Other members get none.
   */
  protected readonly marks = computed(() => {
    const roles = this.roles();
    if (roles.has('LEADER') && this.isFollowed()) return ['allmembers', 'allfollowers'] as const;
    return roles.has('LEADER') || roles.has('FOUNDER') ? (['allmembers'] as const) : [];
  });

  constructor() {
    // Only what is read before the first await is tracked. The member is read after it, so a
    // change there does not start another check.
    effect(() => void this.checkRoles(this.zone().id));
    // The last zone of a list opens its choices below the edge.
    afterRenderEffect(() => {
      // Read only to be tracked: the height changes when the loading line gives way to the marks,
      // and the host has to be scrolled again.
      this.isChecking();
      this.host.scrollIntoView({ block: 'nearest' });
    });
  }

  protected chooseType(mark: 'allmembers' | 'allfollowers'): void {
    // At most one mark holds at a time. Choosing the pressed one again clears it, and the tags
    // stay as they are.
    this.audience.update(audience => ({ ...audience, mark: audience.mark === mark ? null : mark }));
  }

  protected chooseZonehashtags(tag: string): void {
    // A tag chosen again goes, and a new one is added at the end: from [a, b], tapping a twice
    // gives first [b], then [b, a].
    this.audience.update(({ mark, tags }) => ({
      mark,
      tags: tags.includes(tag) ? tags.filter(name => name !== tag) : [...tags, tag],
    }));
  }

  /** Without an answer the zone can still be chosen, with its #tags alone. */
  private async checkRoles(zone: Id): Promise<void> {
    // Takes the former zone's marks away at once. The follower flag may stay until the answer, as
    // it counts only together with LEADER.
    this.roles.set(new Set());
    this.isChecking.set(true);
    // Each request catches its own failure, so roles found by one still count when the other
    // fails.
    const [mentors, record] = await Promise.all([
      this.api.mentors(zone).catch(() => []),
      this.api.zone(zone).catch(() => null),
    ]);
    // The answer belongs to a zone no longer shown. The loading line is left on, for the newer
    // check to end.
    if (zone !== this.zone().id) return;
    const me = this.me()?.id;
    // The member may stand among both mentors and admins; the set below merges the roles of both
    // entries.
    const mine = [...mentors.map(({ mentor }) => mentor), ...(record?.admins ?? [])].filter(
      ({ user }) => user.id === me,
    );
    this.roles.set(new Set(mine.flatMap(({ role }) => role)));
    this.isFollowed.set(mentors.some(({ mentor }) => mentor.user.id === me && mentor.followers_count > 0));
    this.isChecking.set(false);
  }
}
