/**
 * Values in the web view's own storage. Each is declared once (in stored-keys.ts), with whether it
 * outlives a sign-out; nothing else spells its key.
 */
export interface StoredValue<T> {
  readonly key: string;
  get(): T | undefined;
  /** Storing nothing removes the entry. */
  set(value: T | undefined): void;
  remove(): void;
}

interface Fate {
  survivesSignOut?: boolean;
  /** Other tabs don't see it, and it is gone with this one. */
  ofTab?: boolean;
}

const survivors: StoredValue<string>[] = [];

/** What the browser doesn't keep, because its storage is full or forbidden: it lasts as long as the page. */
const unsaved = new Map<string, string>();

function attempt<T>(work: () => T): T | undefined {
  try {
    return work();
  } catch {
    return undefined;
  }
}

/** An empty text counts as none. */
export function storedText<T extends string = string>(key: string, fate: Fate = {}): StoredValue<T> {
  // A browser that forbids them does so at each look.
  const storage = () => (fate.ofTab ? sessionStorage : localStorage);
  const remove = () => {
    unsaved.delete(key);
    attempt(() => storage().removeItem(key));
  };
  const write = (value: string) => {
    unsaved.delete(key);
    try {
      storage().setItem(key, value);
    } catch {
      // The next start must not find an older value in its place.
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
  if (fate.survivesSignOut) survivors.push(stored as unknown as StoredValue<string>);
  return stored;
}

interface RecordFate<T> extends Fate {
  /**
   * Devices keep records in the shape of the version that stored them. This makes today's record of one, or nothing,
   * which drops it; whoever changes the shape gives it. Without it a record is taken as it is.
   */
  read?: (stored: unknown) => T | undefined;
}

/** A record kept as JSON text. A text that is no JSON counts as none. */
export function storedRecord<T>(key: string, { read, ...fate }: RecordFate<T> = {}): StoredValue<T> {
  const text = storedText(key, fate);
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

/** The keys of all that is stored, whoever did it. */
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
