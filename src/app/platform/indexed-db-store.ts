import { Injectable } from '@angular/core';
import { clear, del, get, set } from 'idb-keyval';
import { KeyValueStore } from './key-value-store';

/** Serves every platform: the web view keeps its database as long as the app is installed. */
@Injectable()
export class IndexedDbStore implements KeyValueStore {
  get(key: string): Promise<unknown> {
    return get(key);
  }

  set(key: string, value: unknown): Promise<void> {
    return set(key, value);
  }

  remove(key: string): Promise<void> {
    return del(key);
  }

  clear(): Promise<void> {
    return clear();
  }
}
