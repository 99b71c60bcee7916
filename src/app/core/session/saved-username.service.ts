import { Injectable, inject } from '@angular/core';
import { SecureStore } from '@platform/secure-store';
import { rememberCheck, savedUsername } from '../storage/stored-keys';

/**
 * Stores the user name that the sign-in page fills in: in device builds in the secure store, otherwise in browser
 * storage.
 */
@Injectable({ providedIn: 'root' })
export class SavedUsernameService {
  private readonly secureStore = inject(SecureStore);

  /** Returns the stored user name. Undefined if there is none, or if the device's store can't be read. */
  async getStoredUserName(): Promise<string | undefined> {
    if (!this.secureStore.available) return savedUsername.get();
    return this.secureStore.get(savedUsername.key).catch(() => undefined);
  }

  /** Stores the user name. Browsers keep it only if the user asked to be remembered. */
  async saveUsername(username: string): Promise<void> {
    if (this.secureStore.available) await this.secureStore.set(savedUsername.key, username);
    else savedUsername.set(rememberCheck.get() === 'true' ? username : undefined);
  }

  async removeSavedUsername(): Promise<void> {
    if (this.secureStore.available) await this.secureStore.remove(savedUsername.key);
    else savedUsername.remove();
  }
}
