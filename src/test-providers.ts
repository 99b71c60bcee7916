import type { Provider } from '@angular/core';
import { NEVER } from 'rxjs';
import { NetworkInfo } from '@platform/device-info';

/** What tests find where they say nothing else: all that loads something asks for the connection. */
const providers: Provider[] = [{ provide: NetworkInfo, useValue: { changes: NEVER, isOnline: () => true } }];
export default providers;
