import type { MiddlewareHandler } from 'hono';
import type { World } from '../world/world';

/**
 * Rewrites the types in answers as some back ends do: digits in a text become a number, numbers and booleans become
 * texts, and lists become records whose keys are the positions.
 */
export function mixTypes(world: World): MiddlewareHandler {
  return async (context, next) => {
    await next();
    const { res } = context;
    if (!world.mixedTypes || !res.headers.get('content-type')?.includes('application/json')) return;
    const answer = withMixedTypes(await res.json());
    context.res = undefined;
    context.res = new Response(JSON.stringify(answer), res);
  };
}

function withMixedTypes(value: unknown): unknown {
  if (typeof value === 'number' || typeof value === 'boolean') return String(value);
  if (typeof value === 'string') return /^\d/.test(value) && String(Number(value)) === value ? Number(value) : value;
  if (Array.isArray(value)) return Object.fromEntries(value.map((part, place) => [place + 1, withMixedTypes(part)]));
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, withMixedTypes(part)]));
}
