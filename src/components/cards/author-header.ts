import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ellipsisHorizontal } from 'ionicons/icons';
import type { FeedItem } from '../../records/card';
import { displayTime } from '../../text/ages.ts';
import { PersonPicture } from '../layout/person-picture';
import { CardActions } from './card-actions';
import type { CardEntry } from './card-list';
import { CardPage } from './card-page';

@Component({
  selector: 'author-header',
  imports: [IonIcon, PersonPicture],
  template: `
    <person-picture [picture]="item().feed.user.profile_image" [size]="54" />
    <span dir="auto">{{ item().feed.user.name }}</span>
    <span class="second">{{ age() }}</span>
    <button type="button" class="icon-button" aria-label="More" (click)="actions.morePopup(entry(), page, $event)">
      <ion-icon [icon]="more" aria-hidden="true" />
    </button>
  `,
})
export class AuthorHeader {
  readonly item = input.required<FeedItem>();
  readonly entry = input.required<CardEntry>();

  protected readonly page = inject(CardPage);
  protected readonly actions = inject(CardActions);
  protected readonly more = ellipsisHorizontal;
  protected readonly age = computed(() => displayTime(this.item().feed.published_at));
}
