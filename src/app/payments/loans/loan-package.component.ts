/*
 * Shows the loans from the handed-over data and passes the chosen one on to the verification step.
 * Offers, icons and headings are worked out once, when the component is created, with fixed texts
 * where the configuration has none. If the data carries a warning, an alert opens over the page
 * after the first render. Topping up is the other way out and leaves the loan data unused.
 */
import { Component, afterNextRender, inject, viewChild } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { HeaderService } from '@core/events/header.service';
import { listOf } from '@core/format/values';
import { loansHandOver, verificationHandOver } from '@core/payment-flow/hand-overs';
import { PaymentStepsService } from '@core/payment-flow/payment-steps.service';
import type { AvailableLoans, LoanOffer } from '@core/records/loans';
import { pageData } from '@core/ui/page-entry';
import { PageService } from '@core/ui/page.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { MoneyPipe } from '@shared/money/money.pipe';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { BeforePayingService } from '../choice/before-paying.service';
import { loanOf } from '../choice/methods/loan';

/**
 * Page with the loans that a line can take. It opens if the balance is too small for a purchase, or if the customer
 * asked for a loan.
 */
@Component({
  selector: 'kelda-loan-package',
  imports: [AlertComponent, MoneyPipe, PaymentStepComponent, TranslatePipe],
  templateUrl: './loan-package.component.html',
  styleUrl: '../../shared/offer-list.scss',
})
export class LoanPackageComponent implements ViewWillEnter {
  private readonly beforePaying = inject(BeforePayingService);
  private readonly header = inject(HeaderService);
  private readonly steps = inject(PaymentStepsService);
  protected readonly page = inject(PageService);

  private readonly alert = viewChild.required(AlertComponent);

  /**
   * The fields below read this while the class is being initialized, so it has to come before
   * them; likewise `config` before `offers`, and `title` before `heading`.
   */
  protected readonly pageData = pageData(loansHandOver)();
  /**
   * Part of the payment that the head of the page shows: only the line that receives the loan, because the customer
   * chooses the loan on this page.
   */
  protected readonly receiver = {
    paymentFlowName: this.pageData.payment.paymentFlowName,
    thirdPartyNumber: this.pageData.payment.thirdPartyNumber,
  };
  protected readonly isInsteadOfBalance = this.pageData.warning !== undefined;
  private readonly config = this.pageData.loans.config;
  protected readonly offers = listOf(this.pageData.loans.data?.products).map((loan) => ({
    loan,
    icons: iconsOf(loan, this.config),
  }));
  private readonly title = this.pageData.method === 'emergencyLoan' ? 'LOAN.TITLE_EMERGENCY' : 'SALDO_PURCHASE.TITLE';
  /**
   * The configured title wins only if it is marked as shown and not empty. The app header uses
   * `title` in either case.
   */
  protected readonly heading = (this.config?.title?.show && this.config.title.value) || this.title;
  /**
   * There are three cases: without a configured label the default text is used, a shown label
   * replaces it, and a hidden label gives false, so there is no heading text.
   */
  protected readonly cardHeading = this.config?.loanLabel
    ? this.config.loanLabel.show && this.config.loanLabel.label
    : 'SALDO_PURCHASE.CARD_HEADING_TEXT';

  constructor() {
    // The alert is a required view child, and reading it before the view exists throws an error.
    // The callback runs once, so the warning doesn't open again when the user returns to this page
    // instance.
    afterNextRender(() => {
      const { warning } = this.pageData;
      if (!warning) return;
      this.alert().show('warning', warning, {
        seconderyButton: { text: 'RECARGAR' },
        primaryButton: { text: 'CAMBIAR MÉTODO' },
      });
    });
  }

  /**
   * Ionic calls this at each entry, also when the user comes back to a page that was kept, so the
   * title is set again then.
   */
  ionViewWillEnter(): void {
    this.header.showPageTitle(this.title);
  }

  /**
   * `loanOf` combines the page's data with the chosen loan, and the result is handed to the next
   * step of the same payment flow.
   */
  protected async buyPackage({ loan }: { loan: LoanOffer }): Promise<void> {
    await this.steps.open(this.pageData.payment.paymentFlowName, verificationHandOver.of(loanOf(this.pageData, loan)));
  }

  protected async goToRecargas(): Promise<void> {
    await this.beforePaying.topUp(undefined);
  }
}

/**
 * Hidden or missing tags give no icons. With the image path "img", the name "a.svg" becomes
 * "img/a.svg".
 */
function iconsOf({ tags }: LoanOffer, config: AvailableLoans['config']): string[] {
  return tags?.show ? listOf(tags.imageName).map((name) => `${config?.imagePath ?? ''}/${name}`) : [];
}
