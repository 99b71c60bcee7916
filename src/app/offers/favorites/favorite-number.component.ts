/*
 * Loads the favourite plans of the line through `widgetLoader` and derives from that answer the
 * title, the plans and the invitation to buy one. For a free slot, `configureNumber` first fetches
 * the form and then hands it over with the plan to the page that registers the number. When that
 * page publishes 'favorite_added', the list is loaded again.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { failureText } from '@core/api/failure-text';
import { EventEmitService } from '@core/events/event-emit.service';
import { EventsService } from '@core/events/events.service';
import { getLabel, listOf } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { FavoritePlan } from '@core/records/offers';
import { TabsService } from '@core/tabs/tabs.service';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { ActivationCardComponent } from './activation-card.component';
import { FavoriteNumberService } from './favorite-number.service';
import { freeSlotHandOver } from './free-slot';

const FAILED = 'En este momento no podemos obtener la información solicitada, por favor, intente de nuevo más tarde.';

/** Lists the line's plans for unlimited calls to favourite numbers, or invites the customer to buy such a plan. */
@Component({
  selector: 'kelda-favorite-number',
  imports: [ActivationCardComponent, TranslatePipe, WidgetCardComponent],
  templateUrl: './favorite-number.component.html',
  styleUrl: './favorite-number.component.scss',
})
export class FavoriteNumberComponent {
  private readonly accounts = inject(AccountsService);
  private readonly country = inject(CountryService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly router = inject(Router);
  private readonly routes = inject(PaymentRoutesService);
  private readonly service = inject(FavoriteNumberService);
  private readonly tabs = inject(TabsService);
  private readonly translate = inject(TranslateService);

  protected readonly favorites = widgetLoader({
    request: () => this.service.getFavoriteNumber(),
    // An answer without plans yields 'hide', and undefined means that there is something to list.
    noData: ({ data }) => (listOf(data?.favoritePlans).length ? undefined : 'hide'),
    failureText: () => FAILED,
  });
  private readonly answer = this.favorites.answer;
  protected readonly title = computed(() => getLabel(this.answer()?.config?.title));
  /**
   * Gives each plan a `numbers` list even if the back end sent none, so the template can loop over
   * it directly.
   */
  protected readonly plans = computed(() =>
    listOf(this.answer()?.data?.favoritePlans).map((plan) => ({ ...plan, numbers: listOf(plan.favoriteNumbers) })),
  );
  /**
   * Needs both an empty list of plans and the back end's explicit value 'empty', so it stays
   * undefined while loading. If `acquirePlan` is missing, the message appears without a button,
   * and an empty label becomes "COMPRAR".
   */
  protected readonly invitation = computed(() => {
    const { data, config } = this.answer() ?? {};
    if (this.plans().length || data?.noData?.value !== 'empty') return undefined;
    const { show, label } = config?.actions?.acquirePlan ?? {};
    return { message: data.message ?? '', show: show === true, label: label || 'COMPRAR' };
  });
  protected readonly canRegister = this.service.canRegister;

  constructor() {
    this.service.report('Favorite Viewed');
    // The subscription lets this list update while the page for adding a number is open on top of
    // it.
    inject(EventsService)
      .on('favorite_added')
      .pipe(takeUntilDestroyed())
      .subscribe(() => void this.favorites.load());
  }

  protected async configureNumber(plan: FavoritePlan): Promise<void> {
    // Remembered so that the check after the request can tell whether the customer has moved to
    // another page meanwhile. In that case the form is dropped and no navigation takes place.
    const page = this.router.url;
    try {
      const form = await this.reading.during(() => this.service.getFavoriteForm());
      if (!form || this.router.url !== page) return;
      this.service.report('Favorite Add Attempted');
      const msisdn = this.accounts.selectedAccountNumber();
      // The query is cut off the route to return to: "/a/b?x=1" becomes "/a/b".
      const handOver = freeSlotHandOver.of({ msisdn, plan, form, previousRoute: page.split('?')[0] });
      await this.navigator.forward(this.tabs.pathUnderTab(RouteNames.thirdParty), handOver);
    } catch (failure) {
      // `failureText` may give a translation key or the finished text in `FAILED`. By default,
      // ngx-translate returns a text without an entry unchanged, so both can go through `instant`.
      this.eventEmit.showAlert(this.translate.instant(failureText(failure, FAILED)), 'error');
    }
  }

  protected browse(): void {
    this.service.report('Favorites Browse Clicked');
    // Opens the shop at the section for minutes, whose name depends on the country.
    void this.routes.navigateToComprar(this.country.rules.sections.minutes);
  }
}
