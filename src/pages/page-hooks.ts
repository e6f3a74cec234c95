/** What the stack tells a page, and the tabs page its tabs. */
export interface PageHooks {
  /** The tab has been made and will be shown at once: what it shows first may come before the page has entered. */
  prepare?(): void;
  ionViewWillEnter?(): void;
  ionViewDidEnter?(): void;
  ionViewWillLeave?(): void;
  ionViewDidLeave?(): void;
}
