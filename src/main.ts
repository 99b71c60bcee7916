import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from './app/shell/app.config';
import { RootComponent } from './app/shell/root/root.component';

// A failure reaches the page's error event, which shows the line with the retry (see start-page.js).
await bootstrapApplication(RootComponent, await appConfig(await window.keldaStart));
