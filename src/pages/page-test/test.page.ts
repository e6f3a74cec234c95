/*
 * Covers its surroundings with a picture and a loading sign. It takes no input, sends nothing out
 * and checks nothing itself.
 */
import { Component } from '@angular/core';
import { AppConfig } from '../../editions/app-config';
import { LoaderIcon } from '../../components/layout/loader-icon';

/** Stands while the app finds out whether the stored session still holds. */
@Component({
  selector: 'page-test',
  imports: [LoaderIcon],
  template: `
    <img src="assets/images/validating-screen.svg" alt="" />
    <p role="status" [class.in-the-middle]="inTheMiddle">
      Validating...
      <loader-icon />
    </p>
  `,
  styles: `
    :host {
      position: absolute;
      inset: 0;
      z-index: 1;
      background: var(--ground);
    }
    img {
      position: absolute;
      width: 100%;
      height: 100%;
    }
    p {
      position: absolute;
      inset-inline: 0;
      bottom: calc(32px + var(--ion-safe-area-bottom, 0px));
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      font: var(--type-body);
    }
    .in-the-middle {
      top: 0;
      bottom: 0;
      flex-direction: row;
      gap: 12px;
    }
    loader-icon {
      font-size: 48px;
    }
  `,
})
export class TestPage {
  /**
   * Read once, when the page is created. With 'middle' the text and its icon stand side by side in
   * the centre; with another value the icon stands below the text, 32px above the safe area at the
   * bottom.
   */
  protected readonly inTheMiddle = AppConfig.waitingText === 'middle';
}
