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
        // Don't keep an answer that refuses an expired token. The app then repeats the request with a new token, and
        // with the same key, by which this function recognises repeated requests.
        if (context.res.status === 401) answers.delete(key);
        return context.res;
      });
    answers.set(key, answered);
    context.res = (await answered).clone();
  };
}
