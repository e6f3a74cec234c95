import { Component } from '@angular/core';

@Component({ selector: 'page-onboarding-03', template: `` })
export class Onboarding03Page {}
