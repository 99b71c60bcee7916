/*
 * Wraps native calls so that a missing plugin or a failed call gives a plain fallback value where
 * an answer is expected. The analytics functions share one plugin object, registered only if it is
 * built in, while mail and camera go through plugins of their own and work without it.
 */
import { Camera } from '@capacitor/camera';
import { Capacitor, registerPlugin } from '@capacitor/core';
import { AppLauncher } from '@capacitor/app-launcher';
import { IntentLauncher } from '@capgo/capacitor-intent-launcher';
import { AnalyticsMessage, SegmentNative } from '../external-sdks';
import { answerOrFail, answerOrUndefined, attempt, isBuiltIn } from './answers';

type SegmentPlugin = Record<'track' | 'page' | 'identify' | 'reset', (message: AnalyticsMessage) => Promise<void>> & {
  anonymousId(message: AnalyticsMessage): Promise<{ value?: string }>;
};

const NEW_TASK = 0x10000000;

/**
 * Returns functions of the device that send analytics events, open the mail app and request the camera permission. Only
 * the analytics events need the native plugin `SegmentNative`, which a deployment may leave out.
 */
export function segmentNative(): SegmentNative {
  const available = isBuiltIn('SegmentNative');
  const plugin = available ? registerPlugin<SegmentPlugin>('SegmentNative') : undefined;
  return {
    available,
    track: (message) => attempt(plugin?.track(message)),
    page: (message) => attempt(plugin?.page(message)),
    identify: (message) => attempt(plugin?.identify(message)),
    reset: (message) => attempt(plugin?.reset(message)),
    // Undefined both when the plugin is missing and when its call fails.
    anonymousId: async (message) => (await plugin?.anonymousId(message).catch(() => undefined))?.value,
    coolMethod: () => openMail().catch(() => false),
    async camera() {
      const answer = await answerOrFail(Camera.requestPermissions({ permissions: ['camera'] })).catch(() => undefined);
      // Anything but "granted" counts as denied, including a failed request.
      return answer?.camera === 'granted' ? 'CAMERA PERMISSION GRANTED' : 'CAMERA PERMISSION DENIED';
    },
  };
}

async function openMail(): Promise<boolean> {
  if (Capacitor.getPlatform() === 'ios') {
    // A launcher that gives no answer counts as success. Only an explicit `completed` of false is
    // reported as false.
    return (await answerOrUndefined(AppLauncher.openUrl({ url: 'message://' })))?.completed ?? true;
  }
  const action = 'android.intent.action.MAIN';
  const category = 'android.intent.category.APP_EMAIL';
  // The launcher's answer isn't used, so this branch returns true whatever it says.
  await answerOrUndefined(IntentLauncher.startActivityAsync({ action, category, flags: NEW_TASK }));
  return true;
}
