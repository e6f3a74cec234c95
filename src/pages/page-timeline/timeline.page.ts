import { Component } from '@angular/core';

@Component({ selector: 'page-timeline', template: `` })
export class TimelinePage {}
