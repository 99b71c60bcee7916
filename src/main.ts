import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from './app/shell/app.config';
import { RootComponent } from './app/shell/root/root.component';

// If the app fails to start, the page shows a message with a button to try again (see start-page.js).
await bootstrapApplication(RootComponent, await appConfig(await window.keldaStart));
