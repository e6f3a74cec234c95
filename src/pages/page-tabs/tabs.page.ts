import {
  type AfterViewInit,
  ChangeDetectorRef,
  Component,
  computed,
  effect,
  inject,
  input,
  type OnInit,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { home, homeOutline, people, peopleOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { ListLoader } from '../../components/layout/list-loader';
import { LostPart } from '../../components/layout/lost-part';
import { peopleSearch, peopleSearchFilled, tagBox, tagBoxFilled } from '../../components/layout/icons';
import type { TagFilter } from '../../components/hashtags/tag-filter';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { latePart } from '../../providers/late-part';
import { Menu } from '../../providers/menu';
import { Navigation } from '../../providers/navigation';
import type { FeedItem } from '../../records/card';
import type { TagGroup } from '../../records/hashtags';
import type { PageHooks } from '../page-hooks';
import { PeoplePage } from '../page-people/people.page';
import { TagsPage } from '../page-tags/tags.page';
import { TimelinePage } from '../page-timeline/timeline.page';
import { ZonesPage } from '../page-zones/zones.page';

/**
 * The four tabs of a signed-in member. All but the first are loaded after it. Each is created when it is first shown and then
 * kept, so that it comes back as it was left; it gets its enter and leave hooks from here.
 */
@Component({
  selector: 'page-tabs',
  imports: [Icon, ListLoader, LostPart, PeoplePage, TagsPage, TimelinePage, ZonesPage],
  templateUrl: './tabs.page.html',
  styleUrl: './tabs.page.css',
})
export class TabsPage implements OnInit, AfterViewInit, PageHooks {
  readonly selectedTab = input(0);
  /** The home tab shows this card alone. */
  readonly storyId = input('');
  /** The home tab shows the cards of this tag; closing them leads back to the page that opened the tabs. */
  readonly tagFilter = input<TagFilter | null>(null);
  /** A card of another page that the member shares again. */
  readonly sharedCard = input<FeedItem | null>(null);
  /** With which of its lists the tags tab opens. */
  readonly tagsSegment = input<TagGroup>('WORK');

  private readonly changes = inject(ChangeDetectorRef);
  private readonly menu = inject(Menu);
  private readonly navigation = inject(Navigation);
  private readonly labels = inject(LanguagesProvider).section('TABS');
  protected readonly names = controlNames();

  /** By the number of the tab. */
  protected readonly parts = [
    undefined,
    latePart(() => import('../page-zones/zones.page')),
    latePart(() => import('../page-tags/tags.page')),
    latePart(() => import('../page-people/people.page')),
  ] as const;
  private readonly timeline = viewChild<PageHooks>('timeline');
  private readonly zones = viewChild<PageHooks>('zones');
  private readonly tags = viewChild<PageHooks>('tags');
  private readonly people = viewChild<PageHooks>('people');
  private readonly roots = [this.timeline, this.zones, this.tags, this.people];
  /** A return from a page of the side menu selects the wanted tab again; any other return keeps the current one. */
  private selectAgain = true;
  /** Hooks for a tab that is still being loaded. */
  private waiting: ((root: PageHooks) => void)[] = [];

  protected readonly tab = signal(0);
  /** The files of the selected tab, as long as they haven't come. */
  protected readonly awaited = computed(() => {
    const part = this.parts[this.tab()];
    return part?.isThere() ? undefined : part;
  });
  protected readonly seen = signal<ReadonlySet<number>>(new Set([0]));
  protected readonly tabs = computed(() => {
    const labels = this.labels();
    return [
      { label: labels['home'], icon: homeOutline, chosen: home },
      { label: labels['zones'], icon: peopleOutline, chosen: people },
      { label: labels['tags'], icon: tagBox, chosen: tagBoxFilled },
      { label: labels['people'], icon: peopleSearch, chosen: peopleSearchFilled },
    ];
  });

  constructor() {
    effect(() => {
      const root = this.root();
      if (root) untracked(() => this.waiting.splice(0).forEach(hook => hook(root)));
    });
  }

  ngOnInit(): void {
    this.show(this.wanted());
    for (const part of this.parts) part?.fetchSoon();
  }

  ngAfterViewInit(): void {
    this.root()?.prepare?.();
  }

  protected select(index: number): void {
    if (index === this.tab()) return;
    const left = this.root();
    left?.ionViewWillLeave?.();
    this.waiting = [];
    this.show(index);
    this.changes.detectChanges();
    this.tell(root => {
      root.ionViewWillEnter?.();
      root.ionViewDidEnter?.();
    });
    left?.ionViewDidLeave?.();
  }

  ionViewWillEnter(): void {
    if (this.selectAgain && this.wanted()) {
      this.show(this.wanted());
      this.changes.detectChanges();
    }
    this.selectAgain = false;
    this.tell(root => root.ionViewWillEnter?.());
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(true);
    this.tell(root => root.ionViewDidEnter?.());
  }

  ionViewWillLeave(): void {
    this.selectAgain = this.navigation.fromMenu;
    this.waiting = [];
    this.root()?.ionViewWillLeave?.();
  }

  ionViewDidLeave(): void {
    this.root()?.ionViewDidLeave?.();
  }

  private root(): PageHooks | undefined {
    return this.roots[this.tab()]?.();
  }

  private tell(hook: (root: PageHooks) => void): void {
    const root = this.root();
    if (root) hook(root);
    else this.waiting.push(hook);
  }

  private wanted(): number {
    return [1, 2, 3].includes(this.selectedTab()) ? this.selectedTab() : 0;
  }

  private show(index: number): void {
    this.parts[index]?.fetch();
    this.seen.update(seen => new Set(seen).add(index));
    this.tab.set(index);
  }
}
