import { Component, inject, type OnInit } from '@angular/core';
import { editionPictures } from '../../editions/app-config';
import { Navigation } from '../../providers/navigation';

/** The ground on which a new member chooses a role; the membership card follows with the fields of that role. */
@Component({
  selector: 'page-onboarding-02',
  template: '',
  host: { '[style.background]': 'background' },
})
export class Onboarding02Page implements OnInit {
  private readonly navigation = inject(Navigation);
  protected readonly background = `url(${editionPictures}login_bg.jpeg) top / cover, var(--box-front)`;

  ngOnInit(): void {
    void this.chooseRole();
  }

  private async chooseRole(): Promise<void> {
    const choice = await this.navigation.popover(
      'IdentityCoicePopupPage',
      {},
      { cssClass: 'custom-popover-identity', mustBeAnswered: true },
    );
    // It closes without one when the session has ended.
    if (choice) await this.navigation.setRoot('Onboarding03Page', choice);
  }
}
