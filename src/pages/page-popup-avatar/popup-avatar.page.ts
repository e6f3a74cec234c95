/*
 * Lets the member choose a mask's picture and name, starting from those passed in. The choices
 * live in two local signals, and the popup hands them back together only when both are filled in.
 */
import { Component, computed, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { checkmark } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { painted } from '../../device/waiting';
import { AppConfig } from '../../editions/app-config';
import { serverAddress } from '../../providers/api/api';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { closing } from '../../providers/navigation';
import { isBlank } from '../../text/blank';

/** The member picks a name and one of the pictures on offer for the mask. A photo could tell who wears it. */
@Component({
  selector: 'page-popup-avatar',
  imports: [Icon],
  templateUrl: './popup-avatar.page.html',
  styleUrl: './popup-avatar.page.css',
  host: { '(document:ionPopoverWillPresent)': 'showChosen()' },
})
export class PopupAvatarPage {
  readonly image = input('');
  readonly avatarName = input('');
  readonly close = closing<{ image: string; avatarName: string }>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('POPUPAVATAR');
  protected readonly checkmark = checkmark;
  protected readonly images = AppConfig.maskPictures.map(serverAddress);
  /**
   * Starts with the input and can be overwritten by a choice; a new value of the input replaces
   * that choice.
   */
  protected readonly selectedImage = linkedSignal(this.image);
  protected readonly streetName = linkedSignal(this.avatarName);
  /**
   * A name of blanks alone doesn't count.
   */
  protected readonly canFinish = computed(() => !!this.selectedImage() && !isBlank(this.streetName()));

  /** The mask that is worn may stand far down. */
  protected async showChosen(): Promise<void> {
    // Waits for painting, because the pressed picture must be laid out before it can be scrolled
    // to. If none is pressed, nothing happens.
    await painted();
    this.host.querySelector('[aria-pressed=true]')?.scrollIntoView({ block: 'nearest' });
  }

  /**
   * Checks again for itself, however it is called. The name goes back trimmed: ' Owl ' becomes
   * 'Owl'.
   */
  protected next(): void {
    if (this.canFinish()) void this.close({ image: this.selectedImage(), avatarName: this.streetName().trim() });
  }
}
