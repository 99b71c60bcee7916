import { provideZonelessChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { SETTINGS, withAbsoluteAddresses } from '@core/settings';
import { RootComponent } from './app/shell/root/root.component';

const settings = await fetch('settings.json').then((answer) => answer.json());

bootstrapApplication(RootComponent, {
  providers: [
    provideZonelessChangeDetection(),
    { provide: SETTINGS, useValue: withAbsoluteAddresses(settings, document.baseURI) },
  ],
}).catch((failure) => console.error(failure));
