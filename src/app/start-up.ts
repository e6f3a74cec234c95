import { inject, Injectable } from '@angular/core';
import { LanguagesProvider } from '../providers/languages';
import { Navigation } from '../providers/navigation';
import { ProfileService } from '../providers/profile';
import { SessionService } from '../providers/session';

/** From the first moment to the first real page. */
@Injectable({ providedIn: 'root' })
export class StartUp {
  private readonly languages = inject(LanguagesProvider);
  private readonly navigation = inject(Navigation);
  private readonly profile = inject(ProfileService);
  private readonly session = inject(SessionService);

  async run(): Promise<void> {
    await this.navigation.setRoot('TestPage');
    await this.languages.restore();
    if (!(await this.session.restore())) return this.navigation.setRoot('Onboarding01Page');
    if ((await this.session.check(AbortSignal.timeout(12_000))) !== 'valid')
      return this.navigation.setRoot('Onboarding01Page');
    const { is_profile_complete, is_first_time } = await this.profile.load();
    return this.navigation.setRoot(is_profile_complete === 1 && is_first_time === 0 ? 'TabsPage' : 'Onboarding03Page');
  }
}
