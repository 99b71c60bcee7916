import { Injectable, inject } from '@angular/core';
import { SecureStore } from '@platform/secure-store';
import { savedUsername } from '../storage/stored-keys';

/** The user name that the sign-in page fills in: in the secure store of devices, else in browser storage. */
@Injectable({ providedIn: 'root' })
export class SavedUsernameService {
  private readonly secureStore = inject(SecureStore);

  async removeSavedUsername(): Promise<void> {
    if (this.secureStore.available) await this.secureStore.remove(savedUsername.key);
    else savedUsername.remove();
  }
}
