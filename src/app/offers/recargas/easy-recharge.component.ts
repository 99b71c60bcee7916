/*
 * Takes the code of a printed card, typed or scanned, and opens the verification step with it.
 * Both ways of entry end in `barcodeInput`, from which `moveToVerificationScreen` reads the code.
 * The component doesn't carry out the top-up itself, but hands over the code together with the
 * paying and the receiving line.
 */
import { Component, inject, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { verificationHandOver } from '@core/payment-flow/hand-overs';
import { PaymentStepsService } from '@core/payment-flow/payment-steps.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { DeviceFailuresService } from '@core/ui/device-failures.service';
import { LayoutService } from '@core/ui/layout.service';
import { BarcodeScanner } from '@platform/pickers';
import { KeldaOnlyNumberDirective } from '@shared/forms/only-number.directive';
import { ReceivingLine } from './receiving-line';
import { TopUpReports } from './top-up-reports.service';

/** Tops up a line with the code of a printed top-up card. */
@Component({
  selector: 'kelda-easy-recharge',
  imports: [FormsModule, IonButton, KeldaOnlyNumberDirective, TranslatePipe],
  templateUrl: './easy-recharge.component.html',
  styleUrl: './recargas.component.scss',
})
export class EasyRechargeComponent {
  private readonly failures = inject(DeviceFailuresService);
  private readonly line = inject(ReceivingLine);
  private readonly purchase = inject(PurchaseStateService);
  private readonly reports = inject(TopUpReports);
  private readonly steps = inject(PaymentStepsService);
  private readonly scanner = inject(BarcodeScanner);

  protected readonly hasCamera = !inject(LayoutService).isPlatformBrowser();
  /** Code of the printed top-up card. It is a text, because it may begin with zeros. */
  protected readonly barcodeInput = signal('');

  /**
   * Reports the attempt first, and then whether it succeeded, was cancelled or failed.
   */
  protected async openBarCodeReader(): Promise<void> {
    this.reports.scanned('Attempted');
    try {
      const code = await this.scanner.scan();
      this.reports.scanned(code ? 'Succeeded ' : 'Cancelled ');
      // Keeps only the digits, so `12-34 5` becomes `12345`. A cancelled scan leaves a code that
      // was already typed unchanged.
      if (code) this.barcodeInput.set(code.replace(/\D/g, ''));
    } catch (failure) {
      this.reports.scanned('Failed');
      await this.failures.showFailure(
        failure,
        'barcode',
        'No pudimos abrir el escáner. Escribe el código de la tarjeta.',
      );
    }
  }

  protected async moveToVerificationScreen(): Promise<void> {
    const barCodeInput = this.barcodeInput();
    if (!barCodeInput) return;
    this.reports.codeEntered();
    this.purchase.setPaymentFlow('recargas');
    // `as const` keeps the type of the flow name as the literal `recargas` instead of widening it
    // to any string.
    const payment = {
      paymentFlowName: 'recargas',
      selectedAccountNumber: this.line.payer,
      thirdPartyNumber: this.line.other(),
    } as const;
    await this.steps.open('recargas', verificationHandOver.of({ by: 'scratchCard', payment, barCodeInput }));
    // Cleared only after the next step has opened. If `open` rejects, the code stays in the field
    // and needn't be entered again.
    this.barcodeInput.set('');
  }
}
