import { vi } from 'vitest';

type Answers = Record<string, () => Promise<unknown>>;

interface Native {
  PluginHeaders: { name: string; methods: { name: string; rtype: string }[] }[];
  nativePromise(plugin: string, method: string): Promise<unknown>;
}

/**
 * Loads plugins as on a phone that answers their calls, "Share.share" and the like. Their own code runs up to there.
 * Test files share one page, and the plugins in it, so none can have a phone of its own.
 */
export function onPhone<T>(answers: Answers, load: () => Promise<T>): Promise<T> {
  // Until the end of the test.
  vi.stubGlobal('androidBridge', {});
  const page = globalThis as { Capacitor?: Partial<Native> };
  const native = (page.Capacitor ??= {});
  const calls = Object.keys(answers).map((call) => call.split('.'));
  const headers = [...new Set(calls.map(([plugin]) => plugin))].map((name) => ({
    name,
    methods: calls.filter(([plugin]) => plugin === name).map(([, method]) => ({ name: method, rtype: 'promise' })),
  }));
  native.PluginHeaders = [...(native.PluginHeaders ?? []), ...headers];
  native.nativePromise = (plugin, method) => answers[`${plugin}.${method}`]();
  return load();
}
