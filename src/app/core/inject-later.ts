import { Injector, type Type, inject } from '@angular/core';

/** A service that the first screen does not need: its code is fetched at the first call. */
export function injectLater<T>(load: () => Promise<Type<T>>): () => Promise<T> {
  const injector = inject(Injector);
  return async () => injector.get(await load());
}
