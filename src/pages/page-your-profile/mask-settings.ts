/*
 * Shows the picture and name of the mask and lets the member change them. Both buttons call the
 * same editAvatar of OwnEditing, which opens the chooser and keeps the choice unsaved. The mask
 * shown is the saved one with that choice laid over it, so a new name or picture appears here
 * before it is stored.
 */
import { Component, inject } from '@angular/core';
import { createOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { PersonPicture } from '../../components/layout/person-picture';
import { LanguagesProvider } from '../../providers/languages';
import { OwnEditing } from './own-editing';

/** Who the member is behind the mask, and the way to change that. */
@Component({
  selector: 'mask-settings',
  imports: [Icon, PersonPicture],
  host: { class: 'card' },
  template: `
    <h2 class="caps">{{ labels()['mask_settings'] }}</h2>
    <person-picture [picture]="{ url: editing.mask().image }" [size]="110" />
    <button type="button" class="name" (click)="editing.editAvatar()">
      <span class="two-lines" dir="auto">{{ editing.mask().avatarName || labels()['add_mask'] }}</span>
    </button>
    <p>
      {{ labels()['your_mask_allows_you'] }}<br />{{ labels()['anonymously'] }}<br />
      {{ labels()['to_keep_your_identity'] }}<br />{{ labels()['avoid_using_a_name'] }}<br />
      {{ labels()['can_use_to_guess'] }}
    </p>
    <button type="button" class="button text" (click)="editing.editAvatar()">
      <app-icon [icon]="createOutline" aria-hidden="true" />
      {{ labels()['change_pic'] }}
    </button>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      text-align: center;
    }
    person-picture {
      margin: 12px 0 4px;
    }
    .name {
      min-height: 44px;
      font: var(--type-name);
    }
    p {
      padding: 4px 0 8px;
    }
  `,
})
export class MaskSettings {
  /**
   * OwnEditing isn't provided in root, so a component above this one has to provide it. The
   * profile page does, and its edit form shares that instance.
   */
  protected readonly editing = inject(OwnEditing);
  protected readonly labels = inject(LanguagesProvider).section('YOURPROFILE');
  /**
   * Templates reach members of the class, not imports, so the icon needs a field.
   */
  protected readonly createOutline = createOutline;
}
