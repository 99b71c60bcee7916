import { Injector, type Type, inject } from '@angular/core';

/** Returns a function that loads the code of a service at its first call, so that the first screen needn't load it. */
export function injectLater<T>(load: () => Promise<Type<T>>): () => Promise<T> {
  const injector = inject(Injector);
  return async () => injector.get(await load());
}
