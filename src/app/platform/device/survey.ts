import { registerPlugin } from '@capacitor/core';
import { SurveyKit } from '../outside-kits';
import { answerOrUndefined, attempt, isBuiltIn } from './answers';

interface Kit {
  start(options: { key: string }): Promise<void>;
  setParameter(options: { name: string; value: string }): Promise<void>;
  showForm(options: { id: string }): Promise<void>;
}

/** Returns the plugin of the survey service. No public one exists: a deployment registers its own as "MedalliaSdk". */
export function surveyKit(): SurveyKit {
  const available = isBuiltIn('MedalliaSdk');
  const kit = available ? registerPlugin<Kit>('MedalliaSdk') : undefined;
  return {
    available,
    start: (key) => attempt(kit?.start({ key })),
    setParameter: (name, value) => attempt(kit?.setParameter({ name, value })),
    async showForm(id) {
      if (!kit) throw new Error('There is no survey kit');
      await answerOrUndefined(kit.showForm({ id }));
    },
  };
}
