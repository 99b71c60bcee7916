import type { Provider } from '@angular/core';
import { NEVER } from 'rxjs';
import { NetworkInfo } from '@platform/device-info';

/** All tests have this provider by default, because code that loads data always asks whether there is a connection. */
const providers: Provider[] = [{ provide: NetworkInfo, useValue: { changes: NEVER, isOnline: () => true } }];
export default providers;
