import { InjectionToken, type Type } from '@angular/core';
import type { TemplateItem } from '@core/records/account';

/** Page on which a widget is created, and the time of the refresh that caused it. */
export interface WidgetContext {
  pageName: string;
  /** Time at which the user asked for fresh data, in milliseconds. Undefined if they didn't. */
  refreshedAt?: number;
}

/**
 * Describes a widget that account templates can name. Each feature lists its own widgets, and the shell joins the
 * lists.
 */
export interface WidgetRow {
  load: () => Promise<Type<unknown>>;
  /** Usual height of the widget in pixels. That much space is reserved while it loads. */
  height: number | ((context: WidgetContext) => number);
  /** Height of the widget in pixels after the customer has paid the account's whole bill. */
  settledHeight?: number;
  /** Height of each card in pixels, if the widget consists of several cards. */
  cards?: readonly number[];
  /** Returns the inputs of the widget. Most widgets load everything they show by themselves. */
  inputs?: (item: TemplateItem, context: WidgetContext) => Record<string, unknown>;
}

export type WidgetTable = Readonly<Record<string, WidgetRow>>;

export const WIDGETS = new InjectionToken<WidgetTable>('widgets by name');
