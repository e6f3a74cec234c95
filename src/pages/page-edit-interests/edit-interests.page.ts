import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { globeOutline, lockClosedOutline } from 'ionicons/icons';
import { TagChoice } from '../../components/hashtags/tag-choice';
import { TagField } from '../../components/hashtags/tag-field';
import { DoneButton } from '../../components/layout/done-button';
import { Icon } from '../../components/layout/icon';
import { ListState } from '../../components/layout/list-state';
import { PageHeader } from '../../components/layout/page-header';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { MembershipApi } from '../../providers/api/membership-api';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import { Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { PagedList } from '../../providers/paged-list';
import { ProfileService } from '../../providers/profile';
import type { InterestCategory } from '../../records/hashtags';
import type { PageHooks } from '../page-hooks';

/** The tags about which a member wants to hear everything, and the interests that others may know of. */
@Component({
  selector: 'page-edit-interests',
  imports: [DoneButton, Icon, IonContent, ListState, PageHeader, SafeHtmlPipe, TagField],
  templateUrl: './edit-interests.page.html',
  styleUrl: './edit-interests.page.css',
})
export class EditInterestsPage implements PageHooks {
  private readonly api = inject(MembershipApi);
  private readonly menu = inject(Menu);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);

  protected readonly labels = inject(LanguagesProvider).section('EDITINTEREST');
  protected readonly icons = { globeOutline, lockClosedOutline };

  /** What the member has typed stands first, and the others turn round with each new one. */
  protected readonly alerts = new TagChoice(signal<readonly string[]>([]), {
    clean: text => text.trim(),
    bare: text => (text.startsWith('#') ? (text.split('#').at(-1) ?? '') : text),
    arrange: tags => tags.toReversed(),
    after: null,
  });
  protected readonly chosen = signal<readonly string[]>([]);
  protected readonly interests = new PagedList<InterestCategory>(() => this.read());
  /** Not before they have come: the few just typed would replace all others. */
  protected readonly canFinish = computed(() => this.interests.items().length > 0 || this.interests.isNone());

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
    if (this.canFinish()) return;
    // What keeps them away stands in their place.
    this.overlays.unlessQuick(this.labels()['getting_your_interests'], this.interests.first()).catch(() => undefined);
  }

  private async read(): Promise<InterestCategory[]> {
    const [{ hashtags, category_hashtags }, interests] = await Promise.all([this.profile.read(), this.api.interests()]);
    this.alerts.chosen.update(typed => [...new Set([...typed, ...hashtags])]);
    this.chosen.set(category_hashtags);
    return interests;
  }

  protected categorySelection(name: string): void {
    this.chosen.update(names => (names.includes(name) ? names.filter(other => other !== name) : [...names, name]));
  }

  protected readonly done = once(async (): Promise<void> => {
    if (!this.canFinish()) return;
    // What stands in the field is meant, too. One that is too long stays there, and the member has been told why.
    this.alerts.enterTag();
    if (this.alerts.typed().trim()) return;
    const isHere = this.navigation.here();
    try {
      await this.overlays.during(this.labels()['updating_your_interests'], async () => {
        await this.api.saveInterests(this.chosen(), this.alerts.chosen());
        await this.profile.load();
      });
    } catch (error) {
      await this.overlays.tellFailure(error);
      return;
    }
    if (await isHere()) await this.navigation.setRoot('TabsPage');
  });
}
