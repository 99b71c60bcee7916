import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from './app/shell/app.config';
import { RootComponent } from './app/shell/root/root.component';

// If the start fails, the page's error event shows a message with a retry button (see start-page.js).
await bootstrapApplication(RootComponent, await appConfig(await window.keldaStart));
