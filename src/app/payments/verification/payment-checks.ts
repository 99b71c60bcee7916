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

/** Services of all checks. The page provides them, because some follow an order while the page is open. */
export const paymentChecks = Object.values(checks);

export const checkOf = ({ by }: Verification): PaymentCheck => inject(checks[by]);
