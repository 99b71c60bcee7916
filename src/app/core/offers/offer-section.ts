import type { OfferSection } from '../records/offers';

/** Names of the section with minutes and messages. Some shops use one of them, some the other. */
const minutesSection: readonly (string | undefined)[] = ['minutes-sms', 'minutos'];

/** Finds a section of the catalogue by its name, or by the label that users see. */
export function sectionCalled<Section extends Pick<OfferSection, 'class' | 'label'>>(
  sections: readonly Section[],
  name: string | undefined,
): Section | undefined {
  if (!name) return undefined;
  const names = minutesSection.includes(name) ? minutesSection : [name];
  return (
    sections.find((section) => section.class === name) ??
    sections.find((section) => names.includes(section.class ?? undefined)) ??
    sections.find((section) => section.label === name)
  );
}
