import { Camera } from '@capacitor/camera';
import { Capacitor, registerPlugin } from '@capacitor/core';
import { AppLauncher } from '@capacitor/app-launcher';
import { IntentLauncher } from '@capgo/capacitor-intent-launcher';
import { AnalyticsMessage, SegmentNative } from '../outside-kits';
import { inTime, soon } from './answers';

type Kit = Pick<SegmentNative, 'track' | 'page' | 'identify' | 'reset'> & {
  anonymousId(message: AnalyticsMessage): Promise<{ value?: string }>;
};

const NEW_TASK = 0x10000000;

/** Reports through the kit that a deployment registers; mail and camera need none. */
export function segmentNative(): SegmentNative {
  const available = Capacitor.isPluginAvailable('SegmentNative');
  const kit = available ? registerPlugin<Kit>('SegmentNative') : undefined;
  return {
    available,
    track: (message) => void kit?.track(message),
    page: (message) => void kit?.page(message),
    identify: (message) => void kit?.identify(message),
    reset: (message) => void kit?.reset(message),
    anonymousId: async (message) => (await kit?.anonymousId(message))?.value,
    coolMethod: () => openMail().catch(() => false),
    async camera() {
      const answer = await inTime(Camera.requestPermissions({ permissions: ['camera'] })).catch(() => undefined);
      return answer?.camera === 'granted' ? 'CAMERA PERMISSION GRANTED' : 'CAMERA PERMISSION DENIED';
    },
  };
}

async function openMail(): Promise<boolean> {
  if (Capacitor.getPlatform() === 'ios') {
    return (await soon(AppLauncher.openUrl({ url: 'message://' })))?.completed ?? true;
  }
  const action = 'android.intent.action.MAIN';
  const category = 'android.intent.category.APP_EMAIL';
  await soon(IntentLauncher.startActivityAsync({ action, category, flags: NEW_TASK }));
  return true;
}
