import { Component } from '@angular/core';

@Component({ selector: 'page-onboarding-01', template: `` })
export class Onboarding01Page {}
