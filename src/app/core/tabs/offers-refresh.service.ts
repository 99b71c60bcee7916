import { Injectable, inject } from '@angular/core';
import { DataEventsService } from '../events/data-events.service';
import { COMPRAS_REFRESH_DELAY } from '../names/limits';
import { SessionState } from '../session/session-state';

/** Asks for the offers anew half an hour after they were loaded. */
@Injectable({ providedIn: 'root' })
export class OffersRefreshService {
  private readonly dataEvents = inject(DataEventsService);
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(SessionState).onEnd(() => clearTimeout(this.timer));
  }

  startAvailableOfferLoop(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.dataEvents.setDataEvent('refresh_compras_tab', true), COMPRAS_REFRESH_DELAY);
  }

  stopAvailableOfferLoop(): void {
    clearTimeout(this.timer);
    this.dataEvents.setDataEvent('refresh_compras_tab', false);
  }
}
