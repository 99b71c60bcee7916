import { registerPlugin } from '@capacitor/core';
import { SurveySdk } from '../external-sdks';
import { answerOrUndefined, attempt, isBuiltIn } from './answers';

interface SurveyPlugin {
  start(options: { key: string }): Promise<void>;
  setParameter(options: { name: string; value: string }): Promise<void>;
  showForm(options: { id: string }): Promise<void>;
}

/** Returns the plugin of the survey service. No public one exists: a deployment registers its own as "MedalliaSdk". */
export function surveySdk(): SurveySdk {
  const available = isBuiltIn('MedalliaSdk');
  const plugin = available ? registerPlugin<SurveyPlugin>('MedalliaSdk') : undefined;
  return {
    available,
    start: (key) => attempt(plugin?.start({ key })),
    setParameter: (name, value) => attempt(plugin?.setParameter({ name, value })),
    async showForm(id) {
      if (!plugin) throw new Error('The survey plugin is missing');
      await answerOrUndefined(plugin.showForm({ id }));
    },
  };
}
