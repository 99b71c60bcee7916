import type { Provider } from '@angular/core';
import { NEVER } from 'rxjs';
import { NetworkInfo } from '@platform/device-info';

/** Default providers of all tests. Code that loads data always needs the state of the connection. */
const providers: Provider[] = [{ provide: NetworkInfo, useValue: { changes: NEVER, isOnline: () => true } }];
export default providers;
