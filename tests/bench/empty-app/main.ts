import { Component } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { IonApp } from '@ionic/angular/ion-app';
import { IonContent } from '@ionic/angular/ion-content';
import { IonNav } from '@ionic/angular/ion-nav';
import { provideIonicAngular } from '@ionic/angular/provide';

@Component({
  selector: 'only-page',
  imports: [IonContent],
  template: `<ion-content><p>Hello</p></ion-content>`,
})
class OnlyPage {}

/** The least that an app with this framework can be: what it takes is the measure for the real one. */
@Component({
  selector: 'app-root',
  imports: [IonApp, IonNav],
  template: `<ion-app><ion-nav [root]="page" /></ion-app>`,
})
class EmptyApp {
  protected readonly page = OnlyPage;
}

void bootstrapApplication(EmptyApp, { providers: [provideIonicAngular({ mode: 'md' })] });
