import { InjectionToken, type Type } from '@angular/core';
import type { TemplateItem } from '@core/records/account';

/** Data about the page that shows a widget. The widget's height and inputs may depend on them. */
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
  /** Usual height of the widget in pixels. The page reserves this space while the widget loads. */
  height: number | ((context: WidgetContext) => number);
  /** Height of the widget in pixels after the customer has paid the whole bill of the account. */
  settledHeight?: number;
  /** Height of each card in pixels, if the widget consists of several cards. */
  cards?: readonly number[];
  /** Returns the inputs of the widget. Most widgets need none, because they load their content themselves. */
  inputs?: (item: TemplateItem, context: WidgetContext) => Record<string, unknown>;
}

export type WidgetTable = Readonly<Record<string, WidgetRow>>;

export const WIDGETS = new InjectionToken<WidgetTable>('widgets by name');
