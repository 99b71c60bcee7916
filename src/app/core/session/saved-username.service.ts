import { Injectable, inject } from '@angular/core';
import { SecureStore } from '@platform/secure-store';
import { rememberCheck, savedUsername } from '../storage/stored-keys';

/** The user name that the sign-in page fills in: in the secure store of devices, else in browser storage. */
@Injectable({ providedIn: 'root' })
export class SavedUsernameService {
  private readonly secureStore = inject(SecureStore);

  /** Nothing when there is none, or the device's store can't be read. */
  async getStoredUserName(): Promise<string | undefined> {
    if (!this.secureStore.available) return savedUsername.get();
    return this.secureStore.get(savedUsername.key).catch(() => undefined);
  }

  /** A browser keeps it only for who asked to be remembered. */
  async saveUsername(username: string): Promise<void> {
    if (this.secureStore.available) await this.secureStore.set(savedUsername.key, username);
    else savedUsername.set(rememberCheck.get() === 'true' ? username : undefined);
  }

  async removeSavedUsername(): Promise<void> {
    if (this.secureStore.available) await this.secureStore.remove(savedUsername.key);
    else savedUsername.remove();
  }
}
