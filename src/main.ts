import { provideBrowserGlobalErrorListeners } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { arrowBack } from 'ionicons/icons';
import { AppRootComponent } from './app/app-root.component';
import { AppConfig } from './app/config/app-config';
import { PAGES } from './pages/pages';
import { LabelsTranslateLoader } from './providers/label-loader';
import { PAGE_TABLE } from './providers/navigation';
import { paintEdition } from './theme/edition';

paintEdition(AppConfig);

await bootstrapApplication(AppRootComponent, {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideIonicAngular({
      useSetInputAPI: true,
      mode: 'md',
      backButtonText: '',
      backButtonIcon: arrowBack,
      scrollAssist: true,
      scrollPadding: false,
    }),
    provideTranslateService({ loader: provideTranslateLoader(LabelsTranslateLoader) }),
    { provide: PAGE_TABLE, useValue: PAGES },
  ],
});
