import { effect, inject, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { isSameAccount } from '@core/accounts/account-rules';
import { type CardLink, type CardLinkEvent, DataEventsService } from '@core/events/data-events.service';
import { DataService } from '@core/state/data.service';

/**
 * Lets a widget handle the deep link that opened its tab. The link is handled once, as soon as the widget is ready, and
 * only for the account for which the widget was created.
 */
export function followCardLink(
  event: CardLinkEvent,
  follow: (asked: CardLink['state']) => void,
  isReady = () => true,
): void {
  const data = inject(DataService);
  const dataEvents = inject(DataEventsService);
  const account = data.selectedAccount();
  const link = toSignal(dataEvents.getDataEvent(event));
  effect(() => {
    const asked = link();
    const isOurs = isSameAccount(asked?.account, account) && isSameAccount(account, data.selectedAccount());
    if (!asked || !isOurs || !isReady()) return;
    dataEvents.setDataEvent(event, null);
    untracked(() => follow(asked.state));
  });
}
