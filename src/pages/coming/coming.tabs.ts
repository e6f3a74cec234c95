import { Component } from '@angular/core';
import { ComingPage } from '../../components/layout/coming-page';

@Component({
  selector: 'page-zones',
  imports: [ComingPage],
  template: `<coming-page title="Zones" text="Your zones and the public ones will stand here." [tab]="true" />`,
})
export class ZonesPage {}

@Component({
  selector: 'page-tags',
  imports: [ComingPage],
  template: `<coming-page title="#Tags" text="The #tags of your work and life will stand here." [tab]="true" />`,
})
export class TagsPage {}

@Component({
  selector: 'page-people',
  imports: [ComingPage],
  template: `<coming-page title="People" text="You will find the members of your community here." [tab]="true" />`,
})
export class PeoplePage {}
