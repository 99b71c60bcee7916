import { Capacitor, registerPlugin } from '@capacitor/core';
import { SurveyKit } from '../outside-kits';

interface Kit {
  start(options: { key: string }): Promise<void>;
  setParameter(options: { name: string; value: string }): Promise<void>;
  showForm(options: { id: string }): Promise<void>;
}

/** The survey service has no public plugin: a deployment registers its own as "MedalliaSdk". */
export function surveyKit(): SurveyKit {
  const available = Capacitor.isPluginAvailable('MedalliaSdk');
  const kit = available ? registerPlugin<Kit>('MedalliaSdk') : undefined;
  const ignore = (call?: Promise<void>) =>
    void call?.catch((failure) => console.warn('The survey kit refused', failure));
  return {
    available,
    start: (key) => ignore(kit?.start({ key })),
    setParameter: (name, value) => ignore(kit?.setParameter({ name, value })),
    showForm: (id) => ignore(kit?.showForm({ id })),
  };
}
