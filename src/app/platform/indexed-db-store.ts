import { Injectable } from '@angular/core';
import { type UseStore, clear, createStore, del, get, set } from 'idb-keyval';
import { KeyValueStore } from './key-value-store';

/**
 * Stores the app's records in the browser's database, on all platforms. In device builds, the web view keeps this
 * database as long as the app is installed.
 */
@Injectable()
export class IndexedDbStore implements KeyValueStore {
  private readonly database = createStore('keyval-store', 'keyval');
  private hasOpened = false;
  private readonly store: UseStore = async (mode, work) =>
    this.database(mode, (records) => {
      this.hasOpened = true;
      return work(records);
    });

  get(key: string): Promise<unknown> {
    return get(key, this.store);
  }

  set(key: string, value: unknown): Promise<void> {
    return set(key, value, this.store);
  }

  remove(key: string): Promise<void> {
    return del(key, this.store);
  }

  /**
   * Deletes all records. If the database has never opened, as in the private windows of some browsers, the failure is
   * ignored, because there is nothing to delete.
   */
  async clear(): Promise<void> {
    try {
      await clear(this.store);
    } catch (failure) {
      if (this.hasOpened) throw failure;
    }
  }
}
