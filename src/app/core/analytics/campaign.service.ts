import { Injectable, inject } from '@angular/core';
import { CampaignParameters, utmParams } from '../storage/stored-keys';
import { PageService } from '../ui/page.service';

const names = [
  'utm_campaign',
  'utm_source',
  'utm_medium',
  'utm_term',
  'utm_content',
] as const satisfies readonly (keyof CampaignParameters)[];
const sessionMinutes = 30;

/** Part of an analytics call that names the campaign which led the user to the app. Empty if there was none. */
export type CampaignRecord =
  { campaign: Partial<Record<'name' | 'source' | 'medium' | 'term' | 'content', string>> } | { campaign?: undefined };

/** Stores the campaign (UTM) parameters of the link that led the user to the app. */
@Injectable({ providedIn: 'root' })
export class CampaignService {
  private readonly page = inject(PageService);
  private lastActive?: number;

  /** Replaces the stored campaign if the link contains another one. */
  clearUTMParams(query: string): void {
    if (!query.includes('utm')) return;
    utmParams.remove();
    this.setAndfilterUTMParams(query);
  }

  setAndfilterUTMParams(query: string): void {
    const values = this.page.parseParams(query.replace(/^\?/, ''));
    this.storeUTMParams(Object.fromEntries(names.map((name) => [name, values[name]])));
  }

  storeUTMParams(params: CampaignParameters): void {
    const given = Object.entries(params).filter(([, value]) => value);
    if (given.length) utmParams.set(Object.fromEntries(given));
  }

  /** Starts to measure the user's absence when the app goes to the background. */
  setTimerForUTMParams(): void {
    this.lastActive = Date.now();
  }

  /** Forgets the advertising campaign that led the user to the app if they were away for more than 30 minutes. */
  checkUTMParamsSession(): void {
    const now = Date.now();
    const minutes = Math.trunc((now - (this.lastActive ?? now)) / 60_000);
    if (minutes > sessionMinutes) utmParams.remove();
    else this.lastActive = now;
  }

  getUtmParams(): CampaignRecord {
    const stored = utmParams.get();
    if (!stored) return {};
    const { utm_campaign: name, utm_source: source, utm_medium: medium, utm_term: term, utm_content: content } = stored;
    return { campaign: { name, source, medium, term, content } };
  }
}
