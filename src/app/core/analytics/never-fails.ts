import type { Type } from '@angular/core';

/**
 * For classes that put reports together (for analytics, surveys, engagement): what goes wrong in one is told to the
 * error handler, and never to its caller, who may be about to charge the customer.
 */
export function NeverFails({ prototype }: Type<unknown>): void {
  for (const name of Object.getOwnPropertyNames(prototype)) {
    const method: unknown = Object.getOwnPropertyDescriptor(prototype, name)?.value;
    if (name === 'constructor' || typeof method !== 'function') continue;
    prototype[name] = function (this: unknown, ...given: unknown[]): unknown {
      try {
        return method.apply(this, given);
      } catch (fault) {
        setTimeout(() => {
          throw fault;
        });
        return undefined;
      }
    };
  }
}
