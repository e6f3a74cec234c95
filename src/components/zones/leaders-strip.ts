/*
 * Lists the leaders held by OpenZone, one card each, and renders neither heading nor list while
 * there are none, as before the first answer.
 */
import { Component, inject } from '@angular/core';
import { LanguagesProvider } from '../../providers/languages';
import { LeaderCard } from './leader-card';
import { OpenZone } from './open-zone';

/** Who leads the zone. */
@Component({
  selector: 'leaders-strip',
  imports: [LeaderCard],
  template: `
    @if (leaders().length) {
      <h2>{{ labels()['leaders'] }}</h2>
      <ul>
        @for (leader of leaders(); track leader.mentor.user.id) {
          <li><leader-card [leader]="leader" /></li>
        }
      </ul>
    }
  `,
  styles: `
    h2 {
      padding: 4px 16px 8px;
    }
    ul {
      display: flex;
      gap: 8px;
      padding: 0 8px 12px;
      overflow-x: auto;
      scrollbar-width: none;
    }
    li {
      display: grid;
      flex: none;
    }
  `,
})
export class LeadersStrip {
  /**
   * This is the zone's own signal. Following replaces one entry by a new object; as entries are
   * tracked by user id, its card stays and merely gets a new input.
   */
  protected readonly leaders = inject(OpenZone).leaders;
  protected readonly labels = inject(LanguagesProvider).section('ZONETIMELINE');
}
