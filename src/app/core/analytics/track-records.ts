export type Properties = Record<string, unknown>;

export interface IdentifyRecord {
  userId: string;
  traits: Properties;
}

export interface TrackRecord {
  event: string;
  properties: Properties;
}

/** Page view. All fields except the name are its properties. */
export interface PageRecord extends Properties {
  name: string;
}
