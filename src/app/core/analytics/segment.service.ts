import { Injectable, inject } from '@angular/core';
import { DeviceInfo, NetworkInfo } from '@platform/device-info';
import {
  agentId,
  connectionType,
  creationChannel,
  creationChannelType,
  intRec,
  segmentAnonymousId,
  userType,
} from '../storage/stored-keys';
import { LayoutService } from '../ui/layout.service';
import { CampaignService } from './campaign.service';
import { NeverFails } from './never-fails';
import { reportableFailure, withoutOneTimeValues } from './secrets';
import { SegmentNativeService } from './segment-native.service';
import type { IdentifyRecord, PageRecord, Properties, TrackRecord } from './track-records';
import { WebAnalytics } from './web-analytics';

/**
 * Sends all analytics calls, and adds the properties of the platform and the session. Callers provide the names and the
 * business properties, mostly through `TrackingService`.
 */
@Injectable({ providedIn: 'root' })
@NeverFails
export class SegmentService {
  private readonly layout = inject(LayoutService);
  private readonly network = inject(NetworkInfo);
  private readonly device = inject(DeviceInfo);
  private readonly campaign = inject(CampaignService);
  private readonly web = inject(WebAnalytics);
  private readonly native = inject(SegmentNativeService);

  /** Platform of the app, which is part of the identify trait `segment_source_name`. */
  readonly userAgent = this.layout.getPlatform();

  /** Loads the web library, unless the device has an analytics plugin. Called once the first screen can be used. */
  start(): Promise<void> {
    return this.native.available ? Promise.resolve() : this.web.start();
  }

  isPlatformBrowser(): boolean {
    return this.userAgent === 'web';
  }

  getNetworkType(): string {
    return this.isPlatformBrowser() ? '' : (this.network.connectionType() ?? '');
  }

  getDeviceType(): 'app' | 'web' | 'mobile web' {
    if (!this.isPlatformBrowser()) return 'app';
    return this.layout.isPlatformDesktop() ? 'web' : 'mobile web';
  }

  setIdentify({ userId, traits }: IdentifyRecord): void {
    const known = withoutOneTimeValues({
      ...traits,
      ...oneTimeTokenFields(),
      ...present({ creationChannel: creationChannel.get(), creationChannelType: creationChannelType.get() }),
    });
    if (this.native.available) return this.native.identify(userId, known);
    const all = { ...known, ...(this.isPlatformBrowser() ? this.deviceProperties() : {}) };
    this.web.call((library, waited) => library.identify(userId, all, waited));
  }

  setTracking({ event, properties }: TrackRecord): void {
    const known = withoutOneTimeValues({ ...withReportableFailure(properties), ...oneTimeTokenFields() });
    const campaign = this.campaign.getUtmParams();
    if (this.native.available) return this.native.track(event, known, campaign);
    const ofBrowser = { ...this.deviceProperties(), device_type: this.getDeviceType() };
    const all = { ...known, ...(this.isPlatformBrowser() ? ofBrowser : {}) };
    this.web.call((library, waited) => library.track(event, all, { ...campaign, ...waited }));
  }

  setPage(record: PageRecord): void {
    const page: PageRecord = withoutOneTimeValues({
      ...record,
      ...oneTimeTokenFields(),
      ...(this.isPlatformBrowser() ? {} : this.deviceProperties()),
      device_type: this.getDeviceType(),
    });
    const campaign = this.campaign.getUtmParams();
    if (this.native.available) return this.native.page(page.name, page, campaign);
    this.web.call((library, waited) => library.page(page.name, page, { ...campaign, ...waited }));
  }

  /** Removes the user's identity and the visitor's anonymous id from analytics. */
  clearIdentify(): void {
    if (this.native.available) this.native.reset();
    else this.web.reset();
    segmentAnonymousId.remove();
  }

  /** Returns the anonymous id of the visitor. If the app doesn't have it yet, requests it and returns undefined. */
  getAnonymousId(): string | undefined {
    const known = segmentAnonymousId.get();
    if (!known) void this.configureAnonymousid();
    return known;
  }

  async configureAnonymousid(): Promise<void> {
    if (this.native.available) return keepAnonymousId(await this.native.anonymousId());
    this.web.anonymousId(keepAnonymousId, segmentAnonymousId.get());
  }

  /** Opens the device's mail application. Returns false if there is none. */
  openMail(): Promise<boolean> {
    return this.native.coolMethod();
  }

  private deviceProperties(): Properties {
    const device = this.device.describe();
    if (!device?.model) return {};
    return {
      device_model: device.model,
      device_manufacturer: device.manufacturer,
      device_version: device.version,
      device_platform: device.platform,
    };
  }
}

/** Event properties from which secrets are removed, because a back end's text may repeat data of the request. */
const backEndTexts = ['error_message', 'message', 'order_status'];

function keepAnonymousId(id: string | null | undefined): void {
  if (id) segmentAnonymousId.set(id);
}

/**
 * Returns details of the sign-in if the user followed a link with a one-time token: the service that signed them in,
 * the operator's agent who sent the link, and the link's recipient. Empty after other sign-ins.
 */
function oneTimeTokenFields(): Properties {
  if (userType.get() !== 'ott') return {};
  return {
    authentication_provider: connectionType.get() === 'magic-link-authentication' ? 'Auth0' : 'norvoId',
    ...present({ agent_id: agentId.get(), recepient: intRec.get() }),
  };
}

function withReportableFailure({ raw_response, ...properties }: Properties): Properties {
  const neverArrived = (raw_response as { status?: unknown } | undefined)?.status === 0;
  const entries = backEndTexts.filter((name) => name in properties).map((name) => [name, properties[name]]);
  if (raw_response && !neverArrived) entries.push(['raw_response', raw_response]);
  return { ...properties, ...Object.fromEntries(entries.map(([name, value]) => [name, reportableFailure(value)])) };
}

function present(properties: Properties): Properties {
  return Object.fromEntries(Object.entries(properties).filter(([, value]) => value !== undefined));
}
