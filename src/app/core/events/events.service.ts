import { Injectable } from '@angular/core';
import { Observable, Subject, Subscription } from 'rxjs';
import type { BusMessages } from './bus-messages';

type Channel = keyof BusMessages;

/** Message that `publish` sends on a channel. It can be left out if the channel allows messages without data. */
type Payload<K extends Channel> = void extends BusMessages[K] ? [value?: BusMessages[K]] : [value: BusMessages[K]];

/**
 * Event bus by which screens and services inform each other. Listeners end only their own subscriptions
 * (`takeUntilDestroyed`), because others may still listen to the same channel.
 */
@Injectable({ providedIn: 'root' })
export class EventsService {
  private readonly channels = new Map<Channel, Subject<unknown>>();

  /** Returns the channel as a stream, for `takeUntilDestroyed` and other operators. */
  on<K extends Channel>(channel: K): Observable<BusMessages[K]> {
    let subject = this.channels.get(channel);
    if (!subject) this.channels.set(channel, (subject = new Subject()));
    return subject.asObservable() as Observable<BusMessages[K]>;
  }

  subscribe<K extends Channel>(channel: K, handler: (value: BusMessages[K]) => void): Subscription {
    return this.on(channel).subscribe(handler);
  }

  publish<K extends Channel>(channel: K, ...[value]: Payload<K>): void {
    this.channels.get(channel)?.next(value);
  }
}
