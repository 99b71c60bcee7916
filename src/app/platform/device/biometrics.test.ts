import { expect, test } from 'vitest';

/** The native side, as the plugin's own code finds it. */
const phone = { refusal: '' };
Object.assign(window, {
  androidBridge: {},
  Capacitor: {
    PluginHeaders: [{ name: 'BiometricAuthNative', methods: [{ name: 'internalAuthenticate', rtype: 'promise' }] }],
    nativePromise: async () => {
      const { Exception } = (window as unknown as { Capacitor: { Exception: new (message: string) => Error } })
        .Capacitor;
      throw Object.assign(new Exception('refused'), { code: phone.refusal });
    },
  },
});

test.each([
  ['userCancel', -108],
  ['systemCancel', -108],
  ['userFallback', -109],
  ['authenticationFailed', -102],
  ['biometryNotEnrolled', -106],
  ['biometryLockout', -100],
])('the app knows the refusal %s as %i', async (refusal, code) => {
  const { biometrics } = await import('./biometrics');
  phone.refusal = refusal;
  const texts = { title: '', description: '', fallbackButton: '', cancelButton: '' };
  await expect(biometrics.confirm(texts)).rejects.toMatchObject({ code });
});
