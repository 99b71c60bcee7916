import type { Page } from '@playwright/test';
import type { CountryCode } from '@core/names/countries';

/** Answer in a form that the sandbox never sends by itself, and what the customer then reads. */
export interface AnswerFormRow {
  /** Says what is special about the answer, such as "no amount". Part of the test's title. */
  readonly form: string;
  /** Panama by default. */
  readonly country?: CountryCode;
  /** Simulated device. By default the page runs in the web build. */
  readonly device?: 'android' | 'ios';
  /** Undefined if nobody is signed in. */
  readonly user?: string;
  /** Tab that shows the answer, such as "Facturación", or the address of another page, such as "/perfil". */
  readonly page: string;
  /**
   * Content of each changed answer, by its request: a part of the address, such as "/balances", or the method with such
   * a part, such as "POST /balances". The app has to send each of these requests.
   */
  readonly answers: Readonly<Record<string, object>>;
  /** Actions of the customer before they read the text, such as pressing a button. */
  readonly steps?: (page: Page) => Promise<void>;
  /** Selector of the widget or part of the page whose text is compared. */
  readonly where: string;
  /**
   * Whole text of that part, as customers and screen readers read it, or a pattern for a section of it. An empty text
   * means that the part isn't shown.
   */
  readonly reads: string | RegExp;
}
