import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, ElementRef, inject, input } from '@angular/core';
import { ownTexts } from '../../providers/own-texts';
import { ProfileService } from '../../providers/profile';
import type { FeedItem } from '../../records/card';
import { sameMember } from '../../text/ids';
import { focusNext } from '../layout/focus-next';
import { CardPage } from './card-page';

/** A card's tags: those that the member follows, and on demand the others. On one's own cards all stand there at once. */
@Component({
  selector: 'card-topics',
  imports: [NgTemplateOutlet],
  templateUrl: './topics.html',
  styleUrl: './topics.css',
})
export class Topics {
  readonly item = input.required<FeedItem>();

  protected readonly page = inject(CardPage);
  protected readonly label = this.page.label;
  private readonly texts = ownTexts();
  private readonly focusNext = focusNext();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly me = inject(ProfileService).me;
  protected readonly isOpen = computed(() => this.page.state.of(this.item().feed.id).topicsOpen());
  protected readonly isMine = computed(() => sameMember(this.item().feed.user?.id, this.me()?.id));

  /** The word for so many of them. */
  protected topics(count: number): string {
    return count === 1 ? this.texts().topic : this.texts().topics;
  }

  protected viewAllTopics(): void {
    this.page.state.of(this.item().feed.id).topicsOpen.set(true);
    this.focusNext(() => this.host.querySelector('.further > *'));
  }
}
