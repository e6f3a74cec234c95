import { Component } from '@angular/core';

@Component({ selector: 'page-test', template: `<p>Validating...</p>` })
export class TestPage {}
