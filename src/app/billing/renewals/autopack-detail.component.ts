/*
 * Shows one renewed package with the actions that the back end offers for it. The package and its
 * actions arrive through `renewedPackageHandOver` and are turned into rows and buttons once, on
 * creation. Buying again and removing are both delegated to `RenewedPackagesService`, and their
 * failures appear in the page's own alert. After a removal the page publishes `autopack_delete`,
 * goes back and leaves the success message to the app-wide alert.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { failureText } from '@core/api/failure-text';
import { EventEmitService } from '@core/events/event-emit.service';
import { EventsService } from '@core/events/events.service';
import { HeaderService } from '@core/events/header.service';
import { isOffered } from '@core/format/values';
import type { RenewedPackage } from '@core/records/renewals';
import { TabsService } from '@core/tabs/tabs.service';
import { AlertsService } from '@core/ui/alerts.service';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pageData } from '@core/ui/page-entry';
import { AlertComponent } from '@shared/alert/alert.component';
import { CommonLabelValueComponent } from '@shared/label-value/common-label-value.component';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { renewedPackageHandOver } from './hand-over';
import { RenewedPackagesService } from './renewed-packages.service';

const TITLE = 'AUTOPACK_PURCHASE.TITLE';
/**
 * The rows appear in this order. A name that isn't a key of `RenewedPackage` fails to compile.
 */
const fields = [
  'msisdn',
  'email',
  'amount',
  'nextPayment',
  'frequency',
  'paymentMethod',
  'cardType',
  'maskedCreditCardNumber',
  'cardExpirationDate',
] as const satisfies (keyof RenewedPackage)[];

/** Page of a package that renews itself. The customer can buy it again with another card, or stop its renewal. */
@Component({
  selector: 'kelda-autopack-detail',
  imports: [AlertComponent, CommonLabelValueComponent, IonContent, NavigateWebBackComponent, TranslatePipe],
  templateUrl: './autopack-detail.component.html',
})
export class AutopackDetailComponent implements ViewWillEnter {
  private readonly alerts = inject(AlertsService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly events = inject(EventsService);
  private readonly header = inject(HeaderService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly service = inject(RenewedPackagesService);
  private readonly tabs = inject(TabsService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;
  /**
   * Can be read only after the view has been created. Reading it in a field initializer or the
   * constructor would throw.
   */
  private readonly alert = viewChild.required(AlertComponent);

  protected readonly title = TITLE;
  /**
   * Must stay above `rows` and `actions`, because fields are initialized from top to bottom and
   * both read it.
   */
  protected readonly pageData = pageData(renewedPackageHandOver)();
  /**
   * A field marked `show` keeps its row even without a value, which then becomes an empty text.
   * `String` turns numbers into text for the label component.
   */
  protected readonly rows = fields.flatMap((name) => {
    const { show, label, formattedValue } = this.pageData.autopack[name] ?? {};
    return show ? [{ label, value: String(formattedValue ?? '') }] : [];
  });
  /**
   * Drops the actions that aren't offered and reduces the others to `id`, `take` and `label`. If
   * the removal is offered without a label, for example, its button says "ELIMINAR".
   */
  protected readonly actions = [
    {
      id: 'editAutoPackEnrollment',
      offered: this.pageData.actions.editEnrollment,
      name: 'RENOVAR',
      take: (autopack: RenewedPackage) => this.renewAutoPackEnrollement(autopack),
    },
    {
      id: 'deleteAutoPackEnrollment',
      offered: this.pageData.actions.delete,
      name: 'ELIMINAR',
      take: (autopack: RenewedPackage) => this.deleteAutoPackEnrollement(autopack),
    },
  ].flatMap(({ offered, name, ...action }) =>
    isOffered(offered) ? [{ ...action, label: offered?.label || name }] : [],
  );
  /**
   * Also covers the time while the confirmation is open, when no request is running and `loading`
   * therefore doesn't report this removal.
   */
  private readonly isRemoving = signal(false);
  protected readonly isBusy = computed(() => this.isRemoving() || this.loading.isLoading());

  ionViewWillEnter(): void {
    this.header.showPageTitle(TITLE);
    // Ionic can keep a page alive while another one covers it, so an alert from an earlier visit
    // could still be there.
    this.alert().hideAlert();
  }

  private async renewAutoPackEnrollement(autopack: RenewedPackage): Promise<void> {
    this.alert().hideAlert();
    try {
      await this.service.renewAutoPack(autopack);
    } catch (failure) {
      this.show(failure);
    }
  }

  private async deleteAutoPackEnrollement(autopack: RenewedPackage): Promise<void> {
    // Keeps a second press from opening another confirmation or sending the removal twice.
    if (this.isRemoving()) return;
    this.isRemoving.set(true);
    this.alert().hideAlert();
    try {
      const isSure = await this.alerts.confirms({
        header: 'AUTOPACK_PURCHASE.DELETEAUTOPACK_TITLE',
        message: 'AUTOPACK_PURCHASE.DELETEAUTOPACK_DESCRIPTION',
        no: 'AUTOPACK_PURCHASE.DELETEAUTOPACK_CANCEL_BTN',
        yes: 'AUTOPACK_PURCHASE.DELETEAUTOPACK_CONFIRM_BTN',
        deletes: true,
      });
      if (!isSure) return;
      const text = await this.loading.during('autopack-detail-1', () => this.service.remove(autopack));
      // Compare with `undefined` only. An empty text means that the renewal has stopped but there
      // is no message, as after a lost answer that the list of packages has cleared up. `!text`
      // would treat that success as an ended session.
      if (text === undefined) return;
      // `AutopacksComponent` listens to this event and loads its list again, so the removed
      // package disappears there.
      this.events.publish('autopack_delete', 'autopack_delete');
      // The page is left before the message is shown, and the message uses `eventEmit` because
      // this page's own alert stays behind with the page.
      await this.navigator.backTo(this.tabs.pathUnderTab());
      this.eventEmit.showAlert(text || this.translate.instant('ACTIVESUBS.SUCCESSMSG1'), 'success');
    } catch (failure) {
      // `remove` rejects if the package still renews itself, so the user stays here and can try
      // again.
      this.show(failure);
    } finally {
      this.isRemoving.set(false);
    }
  }

  private show(failure: unknown): void {
    this.alert().show('error', this.translate.instant(failureText(failure)));
  }
}
