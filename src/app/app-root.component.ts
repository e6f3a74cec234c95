import { type AfterViewInit, Component, effect, ElementRef, inject, viewChild } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonNav } from '@ionic/angular/ion-nav';
import { closeOutline } from 'ionicons/icons';
import { Icon } from '../components/layout/icon';
import { LostPart } from '../components/layout/lost-part';
import { isPhone } from '../device/platform';
import { whenIdle } from '../device/waiting';
import { TestPage } from '../pages/page-test/test.page';
import { BackKey } from '../providers/back-key';
import { BrowserBack } from '../providers/browser-back';
import { controlNames } from '../providers/control-names';
import { GlobalStore } from '../providers/global-store';
import { latePart } from '../providers/late-part';
import { Menu } from '../providers/menu';
import { Navigation } from '../providers/navigation';
import { SideMenu } from './side-menu/side-menu';
import { StartUp } from './start-up';
import { meetOnePlace, moveOneThing } from './touches';

/** The one navigation stack of the app with the side menu over it. */
@Component({
  selector: 'app-root',
  imports: [Icon, IonApp, IonMenu, IonNav, LostPart, SideMenu, TestPage],
  template: `
    <ion-app>
      <ion-nav id="ion-view-container-root" />
      @if (started()) {
        @defer (when menuPart.isThere()) {
          <ion-menu #sideMenu menuId="menu1" contentId="ion-view-container-root" [swipeGesture]="menu.swipes()">
            <side-menu />
          </ion-menu>
        } @placeholder {
          @if (menu.wanted() && menuPart.isLost()) {
            <div class="no-menu">
              <button type="button" class="icon-button" [attr.aria-label]="names().close" (click)="menu.close()">
                <app-icon [icon]="closeOutline" aria-hidden="true" />
              </button>
              <lost-part />
            </div>
          }
        }
      }
      @if (startUp.waiting()) {
        <page-test />
      }
    </ion-app>
  `,
  styles: `
    .no-menu {
      position: absolute;
      inset: 0;
      z-index: 1;
      padding: calc(6px + var(--ion-safe-area-top, 0px)) 6px;
      background: var(--ground);
    }
  `,
})
export class AppRootComponent implements AfterViewInit {
  private readonly backKey = inject(BackKey);
  private readonly browserBack = inject(BrowserBack);
  private readonly navigation = inject(Navigation);
  protected readonly names = controlNames();
  protected readonly startUp = inject(StartUp);
  protected readonly menu = inject(Menu);
  protected readonly started = inject(GlobalStore).started;
  protected readonly closeOutline = closeOutline;
  protected readonly menuPart = latePart(() =>
    Promise.all([import('@ionic/angular/ion-menu'), import('./side-menu/side-menu')]),
  );
  private readonly nav = viewChild.required(IonNav);
  private readonly navElement = viewChild.required(IonNav, { read: ElementRef<HTMLElement> });
  private readonly sideMenu = viewChild('sideMenu', { read: ElementRef<HTMLIonMenuElement> });

  constructor() {
    effect(() => {
      if (this.menu.wanted()) this.menuPart.fetch();
      if (this.started()) void whenIdle().then(() => this.menuPart.fetch());
    });
    effect(() => {
      const menu = this.sideMenu();
      if (menu) this.menu.stands(menu.nativeElement);
    });
  }

  ngAfterViewInit(): void {
    this.leaveOnce(this.navElement().nativeElement);
    this.returnToLastControl(this.navElement().nativeElement);
    this.forgetCursor(this.navElement().nativeElement);
    moveOneThing(this.navElement().nativeElement);
    meetOnePlace();
    this.navigation.useStack(this.nav());
    this.backKey.listen();
    if (!isPhone()) this.browserBack.listen();
    void this.startUp.run();
  }

  /**
   * Each page that comes to the front leaves it once. Ionic tells those below the top a second time when a new root comes, and both
   * pages of a swipe back that they change places as soon as it begins, but not when the finger takes it back.
   */
  private leaveOnce(nav: HTMLElement): void {
    const inFront = new Set<EventTarget>();
    nav.addEventListener('ionViewWillEnter', ({ target }) => inFront.add(target!), true);
    for (const event of ['ionViewWillLeave', 'ionViewDidLeave']) {
      const onceOnly = (left: Event) => {
        if (!inFront.has(left.target!)) left.stopImmediatePropagation();
        else if (event === 'ionViewDidLeave') inFront.delete(left.target!);
      };
      nav.addEventListener(event, onceOnly, true);
    }
    nav.addEventListener('ionNavDidChange', () => {
      const [top, below] = inFront;
      if (!below) return;
      below.dispatchEvent(new Event('ionViewWillLeave'));
      top.dispatchEvent(new Event('ionViewWillEnter'));
      top.dispatchEvent(new Event('ionViewDidEnter'));
      below.dispatchEvent(new Event('ionViewDidLeave'));
    });
  }

  /**
   * The browser keeps a cursor where somebody wrote last, also once that page has gone. With each frame it looks for the place to
   * draw it, through all that is hidden: half of what a frame costs, and more with every page that lies below.
   */
  private forgetCursor(nav: HTMLElement): void {
    const forget = () => {
      if (!document.activeElement?.matches('input, textarea, [contenteditable]')) getSelection()?.removeAllRanges();
    };
    nav.addEventListener('ionViewDidEnter', () => setTimeout(forget), true);
  }

  /**
   * Ionic marks the control that opened a page, gives it the focus when the member comes back, and leaves it marked: the next
   * return would go to the first control ever used, wherever it stands by now.
   */
  private returnToLastControl(nav: HTMLElement): void {
    const forget = ({ target }: Event) => {
      for (const control of (target as Element).querySelectorAll('[ion-last-focus]')) {
        control.removeAttribute('ion-last-focus');
        control.removeAttribute('tabindex');
      }
    };
    // The focus moves right after this event.
    nav.addEventListener('ionViewDidEnter', entered => setTimeout(forget, 0, entered), true);
  }
}
