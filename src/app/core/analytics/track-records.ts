/** One property of an event. In a list, a later field replaces an earlier one of the same name. */
export interface TrackField {
  field: string;
  value: unknown;
}

export type Properties = Record<string, unknown>;

export interface IdentifyRecord {
  userId: string;
  traits: Properties;
}

export interface TrackRecord {
  event: string;
  properties: Properties;
}

/** A page view: all but the name are its properties. */
export interface PageRecord extends Properties {
  name: string;
}

export function propertiesOf(fields: readonly TrackField[]): Properties {
  return Object.fromEntries(fields.map(({ field, value }) => [field, value]));
}

export function fieldsOf(properties: Properties): TrackField[] {
  return Object.entries(properties).map(([field, value]) => ({ field, value }));
}
