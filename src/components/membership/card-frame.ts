import { Component, inject, input, output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { checkmark } from 'ionicons/icons';
import { AppConfig, editionPictures } from '../../editions/app-config';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { ProfileService } from '../../providers/profile';
import { Icon } from '../layout/icon';
import { CardPicture } from './card-picture';

/** The membership card as a page: what it is for, the picture beside the rows put inside, and the way on. */
@Component({
  selector: 'card-frame',
  imports: [CardPicture, IonContent, Icon, SafeHtmlPipe],
  templateUrl: './card-frame.html',
  styleUrl: './card-frame.css',
})
export class CardFrame {
  readonly complete = input(false);
  /** Left out where a card can't be finished. */
  readonly canFinish = input<boolean>();
  readonly finished = output<void>();

  protected readonly names = controlNames();
  protected readonly me = inject(ProfileService).me;
  protected readonly labels = inject(LanguagesProvider).section('MEMBERSHIP');
  protected readonly checkmark = checkmark;

  protected readonly background = AppConfig.membershipOnPicture
    ? `url(${editionPictures}login_bg.jpeg) top / cover`
    : null;
}
