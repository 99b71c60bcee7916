/*
 * Asks the native plugin for the current moment; a failed call gives undefined.
 */
import { registerPlugin } from '@capacitor/core';
import type { Uptime, UptimeMoment } from '../uptime';
import { answerOrUndefined } from './answers';

/** Plugin of this project, in `plugins/uptime/`. */
const plugin = registerPlugin<{ now(): Promise<UptimeMoment> }>('Uptime');

export const uptime: Uptime = {
  async now() {
    const moment = await answerOrUndefined(plugin.now()).catch(() => undefined);
    // A moment with a falsy `start` counts as no answer.
    return moment?.start ? moment : undefined;
  },
};
