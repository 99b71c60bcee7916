import { vi } from 'vitest';

type Answers = Record<string, () => Promise<unknown>>;

interface Native {
  PluginHeaders: { name: string; methods: { name: string; rtype: string }[] }[];
  nativePromise(plugin: string, method: string): Promise<unknown>;
}

/**
 * Loads plugins as if the app ran on a phone. `answers` contains the phone's answer to each call, such as
 * "Share.share", while the plugins' scripts run unchanged. Test files share the loaded plugins, and therefore also this
 * simulated phone.
 */
export function onPhone<T>(answers: Answers, load: () => Promise<T>): Promise<T> {
  // This global makes the plugins believe that they run on Android. `test-setup.ts` removes it after each test.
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
