import { type Type, inject } from '@angular/core';
import type { Verification } from '@core/payment-flow/hand-overs';
import { CardCheck } from './card-check.service';
import { LineCheck } from './line-check.service';
import { LoanCheck } from './loan-check.service';
import type { PaymentCheck } from './payment-check';
import { PaypalCheck } from './paypal-check.service';
import { QrCheck } from './qr-check.service';
import { ScratchCardCheck } from './scratch-card-check.service';
import { TransferCheck } from './transfer-check.service';
import { WalletCheck } from './wallet-check.service';

const checks: Record<Verification['by'], Type<PaymentCheck>> = {
  card: CardCheck,
  line: LineCheck,
  loan: LoanCheck,
  scratchCard: ScratchCardCheck,
  transfer: TransferCheck,
  paypal: PaypalCheck,
  wallet: WalletCheck,
  qr: QrCheck,
};

/**
 * Services that describe and make the payment, one for each way to pay. The page of the check provides them, because
 * some of them poll the back end only while this page is open.
 */
export const paymentChecks = Object.values(checks);

export const checkOf = ({ by }: Verification): PaymentCheck => inject(checks[by]);
