import { Component } from '@angular/core';
import type { ChosenPlace } from '../../providers/places';

@Component({ selector: 'page-popup-location', template: '' })
export class PopupLocationPage {
  declare readonly result: ChosenPlace;
}
