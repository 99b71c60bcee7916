/*
 * Plays the part of a balance widget and counts its loads while two payments are left one after
 * the other. The registry is the real one, since the test is about the state it keeps between the
 * two refreshes.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { ComponentName } from '@core/names/components';
import { DataEventsService } from '@core/events/data-events.service';
import { WidgetRegistryService } from '@core/session/widget-registry.service';
import { AlertsService } from '@core/ui/alerts.service';
import { expect, test } from 'vitest';
import { LeftPaymentService } from './left-payment.service';

test('the balance loads again after each payment that was left, not after the first alone', () => {
  TestBed.configureTestingModule({
    providers: [
      { provide: AlertsService, useValue: { showToast: async () => undefined } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
  const balance = ComponentName.BalanceComp;
  const registry = TestBed.inject(WidgetRegistryService);
  registry.componentLoadedInInit(balance);
  let loads = 0;
  // As widgets do: once for each refresh.
  TestBed.inject(DataEventsService)
    .getDataEvent('update_cards_data')
    .subscribe((name) => {
      // A widget that is already registered ignores the refresh. If `tell` didn't reset the
      // registry first, the second call would stop here and `loads` would stay at 1.
      if (name !== balance || registry.isUpdateCallRegistered(name)) return;
      registry.registerUpdateCall(name);
      loads++;
    });

  const left = TestBed.inject(LeftPaymentService);
  left.tell({ paymentFlowName: 'recargas' }, 'warning');
  left.tell({ paymentFlowName: 'recargas' }, 'warning');
  expect(loads).toBe(2);
});
