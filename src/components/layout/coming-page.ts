/*
 * Puts a title and a text into one of two frames. With `tab` set, the header is that of a tab and
 * the title becomes a heading in the content; otherwise the title goes to the page header and
 * isn't repeated below.
 */
import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { EmptyList } from './empty-list';
import { PageHeader } from './page-header';
import { TabHeader } from './tab-header';

/** Stands in for a page until it is built. */
@Component({
  selector: 'coming-page',
  imports: [EmptyList, IonContent, PageHeader, TabHeader],
  template: `
    @if (tab()) {
      <tab-header />
    } @else {
      <page-header [title]="title()" />
    }
    <ion-content>
      @if (tab()) {
        <h1>{{ title() }}</h1>
      }
      <empty-list [text]="text()" />
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    h1 {
      padding: 16px 16px 0;
    }
  `,
})
export class ComingPage {
  readonly title = input('');
  readonly text = input('');
  readonly tab = input(false);
}
