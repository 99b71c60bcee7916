import type { Provider } from '@angular/core';
import { NEVER } from 'rxjs';
import { NetworkInfo } from '@platform/device-info';

/**
 * Providers that all tests have by default. Code that loads data always needs to know whether there is a connection.
 */
const providers: Provider[] = [{ provide: NetworkInfo, useValue: { changes: NEVER, isOnline: () => true } }];
export default providers;
