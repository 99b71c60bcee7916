/*
 * Translates plain arguments into the single object that the device plugin takes: the event, page
 * name or user id becomes `_sMessage`, the properties become `data`, and the campaign becomes
 * `utm`, which is null if omitted. `SegmentService` checks `available` first and calls these
 * methods for analytics only if it is true.
 */
import { Injectable, inject } from '@angular/core';
import { SegmentNative } from '@platform/external-sdks';
import type { Properties } from './track-records';

/** Sends messages to the device's analytics plugin in the format that it expects. */
@Injectable({ providedIn: 'root' })
export class SegmentNativeService {
  private readonly plugin = inject(SegmentNative);
  /**
   * Read once, when the service is created.
   */
  readonly available = this.plugin.available;

  track(event: string, properties: Properties, utm: object | null = null): void {
    this.plugin.track({ _sMessage: event, data: properties, utm });
  }

  page(name: string, properties: Properties, utm: object | null = null): void {
    this.plugin.page({ _sMessage: name, data: properties, utm });
  }

  identify(userId: string, traits: Properties, utm: object | null = null): void {
    this.plugin.identify({ _sMessage: userId, data: traits, utm });
  }

  reset(): void {
    this.plugin.reset({ _sMessage: 'Reset' });
  }

  async anonymousId(): Promise<string | undefined> {
    // An empty or null answer becomes undefined, so that callers have a single value for a missing
    // id.
    return (await this.plugin.anonymousId({ _sMessage: 'This is Anonumous event - segment' })) || undefined;
  }

  coolMethod(): Promise<boolean> {
    // `SegmentService.openMail` calls this to open the mail application.
    return this.plugin.coolMethod();
  }

  /** Asks for access to the camera. Returns whether the user allows it. */
  async camera(): Promise<boolean> {
    const answer = await this.plugin.camera({ _sMessage: 'This is camera prompt permission event - segment' });
    // Any answer other than this exact text counts as a refusal.
    return answer === 'CAMERA PERMISSION GRANTED';
  }
}
