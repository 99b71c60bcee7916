import { vi } from 'vitest';

type Answers = Record<string, () => Promise<unknown>>;

interface Native {
  PluginHeaders: { name: string; methods: { name: string; rtype: string }[] }[];
  nativePromise(plugin: string, method: string): Promise<unknown>;
}

/**
 * Loads plugins as if on a phone. `answers` has the native side's answer to each call, such as "Share.share"; the
 * plugins' own scripts run unchanged. Test files share one page with its loaded plugins, and therefore also this
 * simulated phone.
 */
export function onPhone<T>(answers: Answers, load: () => Promise<T>): Promise<T> {
  // `test-setup.ts` removes this global after each test.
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
