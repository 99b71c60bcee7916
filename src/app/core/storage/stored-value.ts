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
}

const survivors: StoredValue<string>[] = [];

/** An empty text counts as none. */
export function storedText<T extends string = string>(key: string, fate: Fate = {}): StoredValue<T> {
  const stored: StoredValue<T> = {
    key,
    get: () => (localStorage.getItem(key) as T | null) || undefined,
    set: (value) => (value ? localStorage.setItem(key, value) : localStorage.removeItem(key)),
    remove: () => localStorage.removeItem(key),
  };
  if (fate.survivesSignOut) survivors.push(stored as unknown as StoredValue<string>);
  return stored;
}

/** A record kept as JSON text. A text that is no JSON counts as none. */
export function storedRecord<T>(key: string, fate: Fate = {}): StoredValue<T> {
  const text = storedText(key, fate);
  return {
    key,
    get: () => {
      try {
        return JSON.parse(text.get() ?? 'null') ?? undefined;
      } catch {
        return undefined;
      }
    },
    set: (value) => text.set(value === undefined ? undefined : JSON.stringify(value)),
    remove: text.remove,
  };
}

/** Removes everything but the values that outlive a sign-out. */
export function clearStoredValues(): void {
  const kept = survivors.map((stored) => [stored, stored.get()] as const);
  localStorage.clear();
  for (const [stored, value] of kept) stored.set(value);
}
