/*
 * Turns the addresses that open the app into a stream, with a separate plugin listener for each
 * subscriber.
 */
import { App } from '@capacitor/app';
import { Observable } from 'rxjs';
import { IncomingLinks } from '../incoming-links';

export const incomingLinks: IncomingLinks = {
  opened: new Observable((listener) => {
    const listening = App.addListener('appUrlOpen', ({ url }) => listener.next(url));
    // The handle arrives asynchronously, so waiting for it also removes the listener after a very
    // early unsubscribe.
    return () => void listening.then((handle) => handle.remove());
  }),
};
