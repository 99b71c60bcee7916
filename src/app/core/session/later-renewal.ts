import { ErrorHandler, inject } from '@angular/core';
import { injectLater } from '../inject-later';
import type { RenewalEnd } from './renewal-ends';

/** Renews the session's tokens, for who is there from the start: most visits need none, and so not its code. */
export function laterRenewal(): (options?: { asked?: boolean; expired?: string }) => Promise<RenewalEnd> {
  const errors = inject(ErrorHandler);
  const handler = injectLater(async () => {
    const { RefreshTokenHandlerService } = await import('./refresh-token-handler.service');
    return RefreshTokenHandlerService;
  });
  return async (options) => {
    try {
      return await (await handler()).callRefreshToken(options);
    } catch (failure) {
      // Its code could not be fetched.
      errors.handleError(failure);
      return 'unanswered';
    }
  };
}
