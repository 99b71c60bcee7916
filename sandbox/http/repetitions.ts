import type { MiddlewareHandler } from 'hono';

/**
 * Carries out once what comes with the same "Idempotency-Key", however often it is sent, as back ends of payments do. A
 * repetition is answered like the first request, also while that is still at work.
 */
export function answerOnce(): MiddlewareHandler {
  const answers = new Map<string, Promise<Response>>();
  return async (context, next) => {
    const key = context.req.header('idempotency-key');
    if (!key) return next();
    const answered =
      answers.get(key) ??
      next().then(() => {
        // With an expired token nothing was done: the same request comes again with a new one.
        if (context.res.status === 401) answers.delete(key);
        return context.res;
      });
    answers.set(key, answered);
    context.res = (await answered).clone();
  };
}
