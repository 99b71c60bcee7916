import { registerPlugin } from '@capacitor/core';
import type { Uptime, UptimeMoment } from '../uptime';
import { soon } from './answers';

/** Plugin of this project, in `plugins/uptime/`. */
const plugin = registerPlugin<{ now(): Promise<UptimeMoment> }>('Uptime');

export const uptime: Uptime = {
  async now() {
    const moment = await soon(plugin.now()).catch(() => undefined);
    return moment?.start ? moment : undefined;
  },
};
