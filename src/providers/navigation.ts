import {
  type DestroyRef,
  ElementRef,
  inject,
  Injectable,
  InjectionToken,
  type InputSignal,
  type Type,
} from '@angular/core';
import type { IonNav } from '@ionic/angular/ion-nav';
import { loadPart } from '../device/app-parts';
import type { PAGES } from '../pages/pages';
import { later } from './later';
import { Opened } from './opened';
import { Overlays, present } from './overlays';

export type PageTable = typeof PAGES;
export type PageName = keyof PageTable;

/** Shorter than Ionic's: the member knows the page below. */
const POP_DURATION_MS = 120;

/** Every page by name. Handed in from above, so that no provider imports a page. */
export const PAGE_TABLE = new InjectionToken<PageTable>('pages');

type PageOf<K extends PageName> = InstanceType<Awaited<ReturnType<PageTable[K]>>>;
declare const needed: unique symbol;
/** The type of an `input.required()` of a page, so that nobody can open the page without it. */
export type Needed<T> = InputSignal<T> & { readonly [needed]?: true };

type InputsOf<Page> = {
  [P in keyof Page as Page[P] extends InputSignal<infer _> ? P : never]: Page[P] extends InputSignal<infer T>
    ? T
    : never;
};
type NeededBy<Page> = { [P in keyof Page]: typeof needed extends keyof Page[P] ? P : never }[keyof Page];
type ParamsFor<Page> = [keyof InputsOf<Page>] extends [never]
  ? Record<string, never>
  : Partial<InputsOf<Page>> & Pick<InputsOf<Page>, NeededBy<Page> & keyof InputsOf<Page>>;
/** What a page declares with `input()`. */
export type ParamsOf<K extends PageName> = ParamsFor<PageOf<K>>;
/** The parameters of a page, which may be left out as a whole when it needs none, and what comes behind them. */
type Params<K extends PageName, Options> =
  Record<never, never> extends ParamsOf<K>
    ? [params?: ParamsOf<K>, options?: Options]
    : [params: ParamsOf<K>, options?: Options];

/** Closes the page or popover that declared it, with a result for whoever opened it. */
export type Close<Result> = (result?: Result) => Promise<void>;
/** What a page hands back when it closes: what its field `close` takes. */
export type ResultOf<K extends PageName> = PageOf<K> extends { readonly close: Close<infer R> } ? R : undefined;

type TransitionDone = NonNullable<Parameters<IonNav['push']>[3]>;

interface PushOptions {
  /** The page is opened from the side menu, and the tabs below begin afresh afterwards. */
  fromMenu?: boolean;
  /** All that was open is done with: the way back leads to this tab. */
  overTab?: number;
}

interface OverlayOptions {
  cssClass?: string;
  /** A tap outside closes it. */
  closesOutside?: boolean;
  /** Neither a tap outside nor the back key closes it. */
  mustBeAnswered?: boolean;
  /** No tap beside it closes it by mistake, but nothing is lost when the member wants to see something else. */
  givesWay?: boolean;
  /** Means nothing without the page that opened it, and closes with it. */
  closesWith?: DestroyRef;
  /** Places a popover at the tapped control instead of the middle. */
  event?: Event;
  /** So much room it needs there, in rem. */
  height?: number;
}

/** On a phone held sideways there may be none above or below the tapped control; it may also have gone out of sight since. */
function hasRoom({ target }: Event, height = 6): boolean {
  const { top, bottom } = (target as Element).getBoundingClientRect();
  const rem = parseFloat(getComputedStyle(document.documentElement).fontSize);
  return top >= 0 && bottom <= innerHeight && Math.max(top, innerHeight - bottom) > height * rem;
}

const openOverlays = () => [...document.querySelectorAll<HTMLIonPopoverElement>('ion-popover, ion-modal, ion-alert')];

/** Screen readers announce a dialog by its heading; one without is short enough to be read as a whole. */
function nameDialog(overlay: HTMLElement): void {
  const name = (overlay.querySelector('h2') ?? overlay).textContent?.trim().replace(/\s+/g, ' ');
  const dialog = overlay.shadowRoot?.querySelector('[role=dialog]') ?? overlay;
  if (name) dialog.setAttribute('aria-label', name);
}

/** In a page, popover or modal: `readonly close = closing<'yes' | 'no'>()` says what it hands back, and closes it. */
export function closing<Result = undefined>(): Close<Result> {
  const navigation = inject(Navigation);
  const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
  return result => navigation.close(nativeElement, result);
}

/** Opens pages and popovers by name: one stack holds every page, whoever opens it. */
@Injectable({ providedIn: 'root' })
export class Navigation {
  private readonly popovers = later(() => import('@ionic/angular/popover-controller').then(m => m.PopoverController));
  private readonly modals = later(() => import('@ionic/angular/modal-controller').then(m => m.ModalController));
  private readonly opened = inject(Opened);
  private readonly overlays = inject(Overlays);
  private readonly pages = inject(PAGE_TABLE);
  private nav!: IonNav;
  private readonly opening = new Set<PageName>();
  private readonly results = new WeakMap<Element, unknown>();
  private readonly answered = new WeakSet<Element>();
  private readonly givingWay = new WeakSet<Element>();

  /** The page being opened comes from the side menu; the tabs page asks for it when it is left. */
  fromMenu = false;

  useStack(nav: IonNav): void {
    this.nav = nav;
  }

  /** Once the first page stands: then the first popover opens at once, also without a connection, and `page` in it. */
  async prepareOverlays(page?: PageName): Promise<void> {
    await Promise.all([this.popovers(), this.modals(), page && this.load(page)]);
  }

  /** Resolves when the page has gone: with its result, or with nothing after the back button or a new root. */
  push<K extends PageName>(page: K, ...[params, options]: Params<K, PushOptions>): Promise<ResultOf<K> | undefined> {
    return this.opened.until(this.pushed(page, params, options));
  }

  private async pushed<K extends PageName>(
    page: K,
    params: ParamsOf<K> | undefined,
    { fromMenu = false, overTab }: PushOptions = {},
  ): Promise<ResultOf<K> | undefined> {
    if (this.opening.has(page)) return undefined;
    this.opening.add(page);
    let opened: HTMLElement | undefined;
    try {
      const component = await this.load(page);
      this.fromMenu = fromMenu;
      const done: TransitionDone = (isDone, _, view) => {
        if (isDone) opened = (view as unknown as { element: HTMLElement }).element;
      };
      if (overTab === undefined) {
        await this.nav.push(component as never, params, undefined, done);
      } else {
        const tabs = { component: await this.load('TabsPage'), componentProps: { selectedTab: overTab } };
        await this.nav.setPages([tabs, { component, componentProps: params }] as never, undefined, done);
      }
    } finally {
      this.opening.delete(page);
      this.fromMenu = false;
    }
    const element = opened;
    if (!element) return undefined;
    return new Promise(resolve => {
      const gone = () => resolve(this.results.get(element) as ResultOf<K> | undefined);
      element.addEventListener('ionViewWillUnload', gone, { once: true });
    });
  }

  /** Closes the page on top. False when it is the only one. A page that hands something back declares `closing()`. */
  pop(): Promise<boolean> {
    return this.popWith(undefined);
  }

  private async popWith(result: unknown): Promise<boolean> {
    const top = (await this.nav.getActive())?.element;
    if (!top || !(await this.nav.canGoBack())) return false;
    // A second tap while the page is already closing has nothing left to do.
    if (!this.results.has(top)) {
      this.results.set(top, result);
      await this.nav.pop({ duration: POP_DURATION_MS });
      // A page that was just being opened over this one has gone in its place.
      if (top.isConnected) this.results.delete(top);
    }
    return true;
  }

  /** Whether the page on top is this one, opened for the same thing. */
  async isOnTop<K extends PageName>(page: K, params: Partial<ParamsOf<K>>): Promise<boolean> {
    const top = await this.nav.getActive();
    if (top?.component !== (await this.load(page))) return false;
    return Object.entries(params).every(([name, value]) => top.params?.[name] === value);
  }

  /**
   * For a page that opens only after an answer: tells then whether the member still waits for it. It would come over whatever they do
   * once they have given up, or gone on to another page.
   */
  awaited(): () => Promise<boolean> {
    const isHere = this.here();
    const { signsGivenUp } = this.overlays;
    return async () => signsGivenUp === this.overlays.signsGivenUp && (await isHere());
  }

  /** For a page that ends once it has saved something, with or without a sign: tells then whether the member is still there. */
  here(): () => Promise<boolean> {
    const top = this.nav.getActive();
    return async () => (await this.nav.getActive()) === (await top);
  }

  /** Takes the page of `element` out of the stack; those opened since stay. */
  async remove(element: Element): Promise<void> {
    for (let index = 1, page; (page = await this.nav.getByIndex(index)); index++) {
      if (page.element?.contains(element)) return void (await this.nav.removeIndex(index));
    }
  }

  /** Closes every dialog: whoever opened them is no longer signed in. */
  async closeDialogs(): Promise<void> {
    await Promise.all(openOverlays().map(overlay => overlay.dismiss()));
  }

  /** The member wants to see something else now: closes what can go without loss, and waits for the answer to whatever else is open. */
  async uncovered(): Promise<void> {
    const closing = openOverlays().filter(overlay => overlay.backdropDismiss || this.givingWay.has(overlay));
    await Promise.all(closing.map(overlay => overlay.dismiss()));
    const [question] = openOverlays();
    if (!question) return;
    await question.onDidDismiss();
    await this.uncovered();
  }

  /** Closes the popover or modal in which `element` stands, or else the page on top. */
  async close(element: Element, result: unknown): Promise<void> {
    const overlay = element.closest<HTMLIonPopoverElement | HTMLIonModalElement>('ion-popover, ion-modal');
    if (overlay) return void (await overlay.dismiss(result));
    // What has gone already, or lies below another page, takes nothing else along.
    const top = await this.nav.getActive();
    if (top?.element?.contains(element)) await this.popWith(result);
  }

  mustBeAnswered(overlay: Element): boolean {
    return this.answered.has(overlay);
  }

  async setRoot<K extends PageName>(page: K, ...[params]: Params<K, never>): Promise<void> {
    await this.nav.setRoot((await this.load(page)) as never, params);
  }

  popover<K extends PageName>(
    page: K,
    ...[params, options = {}]: Params<K, OverlayOptions>
  ): Promise<ResultOf<K> | undefined> {
    const create = async () => {
      const popovers = await this.popovers();
      const event = options.event && hasRoom(options.event, options.height) ? options.event : undefined;
      const { cssClass = event && 'at-control' } = options;
      return popovers.create({
        ...(await this.overlay(page, params, { ...options, cssClass })),
        event,
        htmlAttributes: { role: 'dialog' },
      });
    };
    return this.opened.until(this.answerOf(page, options, create));
  }

  modal<K extends PageName>(
    page: K,
    ...[params, options = {}]: Params<K, OverlayOptions>
  ): Promise<ResultOf<K> | undefined> {
    const create = async () => {
      const modals = await this.modals();
      return modals.create(await this.overlay(page, params, options));
    };
    return this.opened.until(this.answerOf(page, options, create));
  }

  /** A double tap opens one overlay. */
  private async answerOf<K extends PageName>(
    page: K,
    { mustBeAnswered, givesWay, closesWith }: OverlayOptions,
    create: () => Promise<HTMLIonPopoverElement | HTMLIonModalElement>,
  ): Promise<ResultOf<K> | undefined> {
    if (this.opening.has(page) || closesWith?.destroyed) return undefined;
    this.opening.add(page);
    let overlay: HTMLIonPopoverElement | HTMLIonModalElement;
    try {
      overlay = await create();
      if (mustBeAnswered) this.answered.add(overlay);
      if (givesWay) this.givingWay.add(overlay);
      overlay.addEventListener('didPresent', () => nameDialog(overlay), { once: true });
      await present(overlay);
      const close = () => void overlay.dismiss();
      if (closesWith?.destroyed) close();
      else closesWith?.onDestroy(close);
    } finally {
      this.opening.delete(page);
    }
    return (await overlay.onDidDismiss<ResultOf<K>>()).data;
  }

  private async overlay<K extends PageName>(
    page: K,
    params: ParamsOf<K> | undefined,
    { cssClass, mustBeAnswered, closesOutside = !mustBeAnswered }: OverlayOptions,
  ) {
    return {
      component: (await this.load(page)) as never,
      componentProps: params as Record<string, unknown>,
      cssClass,
      backdropDismiss: closesOutside,
    };
  }

  /** In a browser a page's file comes with its first use, and without a connection not at all. */
  private async load(page: PageName): Promise<Type<unknown>> {
    try {
      return await loadPart<Type<unknown>>(this.pages[page]);
    } catch (error) {
      void this.overlays.toastFailure(error);
      throw error;
    }
  }
}
