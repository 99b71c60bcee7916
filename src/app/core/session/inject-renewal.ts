import { ErrorHandler, inject } from '@angular/core';
import { injectLater } from '../inject-later';
import type { RenewalResult } from './renewal-results';

/**
 * Returns a function that renews the session's tokens. It loads the code of the renewal at first use, because most
 * visits need none.
 */
export function injectRenewal(): (options?: { skipChecks?: boolean; expired?: string }) => Promise<RenewalResult> {
  const errors = inject(ErrorHandler);
  const handler = injectLater(async () => {
    const { RefreshTokenHandlerService } = await import('./refresh-token-handler.service');
    return RefreshTokenHandlerService;
  });
  return async (options) => {
    try {
      return await (await handler()).callRefreshToken(options);
    } catch (failure) {
      // Tell the error handler that the script that renews the tokens could not be loaded.
      errors.handleError(failure);
      return 'unanswered';
    }
  };
}
