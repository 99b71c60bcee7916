/**
 * Value in the browser's storage. Each value is declared once, in stored-keys.ts, with its key and whether it outlives
 * a sign-out.
 */
export interface StoredValue<T> {
  readonly key: string;
  get(): T | undefined;
  /** Stores a value. An empty value removes the entry from the storage. */
  set(value: T | undefined): void;
  remove(): void;
}

interface StorageOptions {
  survivesSignOut?: boolean;
  /** Limits the value to this browser tab: other tabs don't see it, and it is lost when the tab closes. */
  inTabOnly?: boolean;
}

const survivors: StoredValue<string>[] = [];

/** Values that the browser can't keep because its storage is full or forbidden. They last as long as the page. */
const unsaved = new Map<string, string>();

function attempt<T>(work: () => T): T | undefined {
  try {
    return work();
  } catch {
    return undefined;
  }
}

/** Declares a stored text. An empty text counts as missing. */
export function storedText<T extends string = string>(key: string, options: StorageOptions = {}): StoredValue<T> {
  // Browsers that forbid storage throw at each access, so storage is accessed only within `attempt` or `try`.
  const storage = () => (options.inTabOnly ? sessionStorage : localStorage);
  const remove = () => {
    unsaved.delete(key);
    attempt(() => storage().removeItem(key));
  };
  const write = (value: string) => {
    unsaved.delete(key);
    try {
      storage().setItem(key, value);
    } catch {
      // Remove the old value if the new one can't be stored, because the app would otherwise read the old one at its
      // next start.
      remove();
      unsaved.set(key, value);
    }
  };
  const stored: StoredValue<T> = {
    key,
    get: () => ((unsaved.get(key) ?? attempt(() => storage().getItem(key))) as T | null) || undefined,
    set: (value) => (value ? write(value) : remove()),
    remove,
  };
  if (options.survivesSignOut) survivors.push(stored as unknown as StoredValue<string>);
  return stored;
}

interface RecordOptions<T> extends StorageOptions {
  /**
   * Converts a record from the shape in which an earlier version of the app stored it, or returns `undefined` to drop
   * it. It is needed once the shape of a record changes. If it is missing, the record is used as it was stored.
   */
  read?: (stored: unknown) => T | undefined;
}

/** Declares a record that is stored as JSON text. Invalid JSON counts as missing. */
export function storedRecord<T>(key: string, { read, ...options }: RecordOptions<T> = {}): StoredValue<T> {
  const text = storedText(key, options);
  return {
    key,
    get: () => {
      try {
        const stored = JSON.parse(text.get() ?? 'null') ?? undefined;
        return read && stored !== undefined ? read(stored) : stored;
      } catch {
        return undefined;
      }
    },
    set: (value) => text.set(value === undefined ? undefined : JSON.stringify(value)),
    remove: text.remove,
  };
}

/** Returns the keys of all stored values, including those that other scripts stored. */
export function storedKeys(): string[] {
  return [...unsaved.keys(), ...(attempt(() => Object.keys(localStorage)) ?? [])];
}

/** Removes everything but the values that outlive a sign-out. */
export function clearStoredValues(): void {
  const kept = survivors.map((stored) => [stored, stored.get()] as const);
  unsaved.clear();
  attempt(() => localStorage.clear());
  for (const [stored, value] of kept) stored.set(value);
}
