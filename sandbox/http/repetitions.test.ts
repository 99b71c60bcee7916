import { Hono } from 'hono';
import { expect, test } from 'vitest';
import { answerOnce } from './repetitions';

test('handles a request with the same idempotency key once, and repeats the first answer', async () => {
  const answers = [401, 200, 200] as const;
  let done = 0;
  const app = new Hono().use(answerOnce()).post('/', async (context) => {
    await new Promise((resolve) => setTimeout(resolve, 10));
    return context.json({ time: done }, answers[done++]);
  });
  const send = async (key: string) => {
    const answer = await app.request('/', { method: 'POST', headers: { 'Idempotency-Key': key } });
    return [answer.status, await answer.json()];
  };
  // The first request is refused with the status 401, as for an expired token. A repeated request with the same key
  // must still be handled.
  expect(await send('a')).toEqual([401, { time: 0 }]);
  const first = [200, { time: 1 }];
  expect(await Promise.all([send('a'), send('a')])).toEqual([first, first]);
  expect(await send('b')).toEqual([200, { time: 2 }]);
  expect(await send('a')).toEqual(first);
});
