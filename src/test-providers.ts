import type { Provider } from '@angular/core';
import { NEVER } from 'rxjs';
import { NetworkInfo } from '@platform/device-info';

/** Simulates a device with a connection in all tests, because code that loads data asks whether there is one. */
const providers: Provider[] = [{ provide: NetworkInfo, useValue: { changes: NEVER, isOnline: () => true } }];
export default providers;
