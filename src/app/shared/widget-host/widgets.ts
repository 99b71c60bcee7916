import { InjectionToken, type Type } from '@angular/core';
import type { TemplateItem } from '@core/records/account';

/** Where and why a widget is created. */
export interface WidgetPlace {
  pageName: string;
  /** Milliseconds; only when the user asked for fresh data. */
  refreshedAt?: number;
}

/** A widget that account templates name. A feature lists its own; the shell joins the lists. */
export interface WidgetRow {
  load: () => Promise<Type<unknown>>;
  /** The card's usual height in pixels: so much room is kept while it loads. */
  height: number | ((place: WidgetPlace) => number);
  /** The same once nothing is owed any more. */
  settledHeight?: number;
  /** The same of each card, where the widget fills a page with several. */
  cards?: readonly number[];
  /** What the widget is handed. Most load all that they show by themselves. */
  inputs?: (item: TemplateItem, place: WidgetPlace) => Record<string, unknown>;
}

export type WidgetTable = Readonly<Record<string, WidgetRow>>;

export const WIDGETS = new InjectionToken<WidgetTable>('widgets by name');
