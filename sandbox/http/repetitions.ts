import type { MiddlewareHandler } from 'hono';

/**
 * Handles requests with the same "Idempotency-Key" only once, as payment back ends do. A repeated request gets the
 * answer to the first one, even if that is still being handled.
 */
export function answerOnce(): MiddlewareHandler {
  const answers = new Map<string, Promise<Response>>();
  return async (context, next) => {
    const key = context.req.header('idempotency-key');
    if (!key) return next();
    const answered =
      answers.get(key) ??
      next().then(() => {
        // Delete a refusal because of an expired token: the app sends the same request again with a new token.
        if (context.res.status === 401) answers.delete(key);
        return context.res;
      });
    answers.set(key, answered);
    context.res = (await answered).clone();
  };
}
