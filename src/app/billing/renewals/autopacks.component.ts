/*
 * Loads the renewed packages of the line and derives the title, the list and the label of the
 * renewal button from the loader's latest answer. From a package the user can go to its detail
 * page, which receives the package and the configured actions by hand-over, or buy it again
 * directly. When that page publishes `autopack_delete`, the list is loaded again. Purchases and
 * analytics events go through `RenewedPackagesService`.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import { failureText } from '@core/api/failure-text';
import { RenewalsApiService } from '@core/api/renewals-api.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { EventsService } from '@core/events/events.service';
import { listOf } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import { RouteNames } from '@core/names/routes';
import type { RenewedPackage, RenewedPackages } from '@core/records/renewals';
import { SETTINGS } from '@core/settings';
import { TabsService } from '@core/tabs/tabs.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { NO_INFORMATION } from '@shared/error-card/api-error-card-data';
import { noDataCard } from '@shared/error-card/no-data-card';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader, withData } from '@shared/widget-host/widget-loader';
import { renewedPackageHandOver } from './hand-over';
import { RenewedPackagesService } from './renewed-packages.service';

const icon = { src: 'assets/icon/autopacks-nodata.png', width: 30, height: 31 };

/** Lists the packages of the line that renew themselves when they end. */
@Component({
  selector: 'kelda-autopacks',
  imports: [WidgetCardComponent],
  templateUrl: './autopacks.component.html',
  styleUrl: './autopacks.component.scss',
})
export class AutopacksComponent {
  private readonly api = inject(RenewalsApiService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly navigator = inject(NavigatorService);
  private readonly service = inject(RenewedPackagesService);
  private readonly tabs = inject(TabsService);
  private readonly translate = inject(TranslateService);
  private readonly section = countryRules[inject(SETTINGS).countryCode].sections.renewals;

  /**
   * Each load, including one after a removal, ends in one of the two reports below. The failure
   * report also carries fields derived from the error.
   */
  protected readonly packages = widgetLoader({
    request: async () => withData(await this.api.getRenewedPackages()),
    noData: (answer) => this.noDataNotice(answer),
    failureText: () => NO_INFORMATION,
    // Write the names of these two analytics events with no-break spaces, because the operator expects these names.
    onAnswer: () => this.service.report('Recurring\u00a0Purchases\u00a0Status\u00a0Loaded'),
    onFailure: (failure) =>
      this.service.report('Recurring\u00a0Purchases\u00a0Status\u00a0Failed', getErrorSegmentObject(failure)),
  });

  /**
   * The signals below depend on this one or on `packages.answer()`, so a new load updates them
   * without further code.
   */
  private readonly config = computed(() => this.packages.answer()?.config);
  /**
   * Gives an empty string if the title is hidden, has no value or hasn't been loaded.
   */
  protected readonly title = computed(() => (this.config()?.title?.show && this.config()?.title?.value) || '');
  protected readonly list = computed(() => listOf(this.packages.answer()?.data?.enrollments));
  /**
   * `undefined` means that the back end doesn't offer the renewal. If it is offered without a
   * label, the text is "RENOVAR".
   */
  protected readonly renewal = computed(() => {
    const action = this.config()?.actions?.editEnrollment;
    return action?.show ? action.label || 'RENOVAR' : undefined;
  });

  constructor() {
    // `takeUntilDestroyed()` without an argument works only in an injection context, so the
    // subscription has to be made in the constructor. It ends with the component, which otherwise
    // would go on loading after its removal.
    inject(EventsService)
      .on('autopack_delete')
      .pipe(takeUntilDestroyed())
      .subscribe(() => void this.packages.load());
  }

  protected async redirectToAutoPackEnrollementDetails(autopack: RenewedPackage): Promise<void> {
    this.service.report('Recurring Purchase Details Loaded');
    // The detail page builds its buttons from these actions. An empty object stands in for missing
    // ones, so that page can read its properties without a check.
    const handOver = renewedPackageHandOver.of({ autopack, actions: this.config()?.actions ?? {} });
    await this.navigator.forward(this.tabs.pathUnderTab(RouteNames.autopackDetail), handOver);
  }

  protected async renewAutoPack(autopack: RenewedPackage): Promise<void> {
    try {
      // Only a failure needs handling here, because the service starts the purchase itself.
      await this.service.renewAutoPack(autopack);
    } catch (failure) {
      this.eventEmit.showAlert(this.translate.instant(failureText(failure)), 'error');
    }
  }

  private noDataNotice(answer: RenewedPackages) {
    const { show, label: name } = answer.config?.actions?.addEnrollment ?? {};
    const button = { show, name, value: this.section };
    // An answer without data or enrollments counts as empty, just like one with an empty list.
    const isEmpty = !listOf(answer.data?.enrollments).length;
    return noDataCard(answer, { icon, message: 'Aún no tienes paquetes que se renuevan solos.', button }, isEmpty);
  }
}
