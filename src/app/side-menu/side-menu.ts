import { Component } from '@angular/core';

@Component({ selector: 'side-menu', template: `` })
export class SideMenu {}
