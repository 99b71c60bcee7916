import type { Type } from '@angular/core';

/**
 * Decorator for classes that send reports to analytics, surveys or the engagement service. If a method throws, the
 * error goes to the global error handler. The caller, which may be about to charge the customer, is not disturbed.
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
