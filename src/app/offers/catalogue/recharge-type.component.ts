/*
 * Shows the offers of a line in sections, with the view state held in signals. Most of it derives
 * from the `offers` signal of `AccountOffersService`: `answer` drops failures, `sections` filters
 * what is left, and `section` picks one by `wanted`. A tap on a tab, a data event or the tab kept
 * in storage sets `wanted`, which may happen before the offers arrive. Load errors, notices and
 * alert events meet in `message`, and an effect passes it on to the alert component.
 */
import { Component, computed, effect, inject, linkedSignal, signal, untracked, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { isError } from '@core/api/error-fields';
import { CountryService } from '@core/accounts/country.service';
import { TrackingService } from '@core/analytics/tracking.service';
import type { BusAlert } from '@core/events/bus-messages';
import { DataEventsService } from '@core/events/data-events.service';
import { EventsService } from '@core/events/events.service';
import { AccountOffersService } from '@core/offers/account-offers.service';
import { sectionCalled } from '@core/offers/offer-section';
import type { AvailableOffers } from '@core/records/offers';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { AppStorageService } from '@core/storage/app-storage.service';
import { LayoutService } from '@core/ui/layout.service';
import { pagePart } from '@core/ui/page-parts';
import { AlertComponent } from '@shared/alert/alert.component';
import { PageOutlineComponent } from '@shared/outline/page-outline.component';
import { ReceiverComponent } from '@shared/receiver/receiver.component';
import { RecargasComponent } from '../recargas/recargas.component';
import { CATALOGUE_CARDS } from './catalogue-outline';
import { FloatingTabCardComponent } from './floating-tab-card.component';
import { FloatingTabsComponent } from './floating-tabs.component';
import { NotificationPlansComponent } from './notification-plans.component';
import { RoamingTabCardComponent } from './roaming-tab-card.component';
import { type ShownSection, shownSections } from './shown-sections';

/**
 * Both names count in every country, whereas `isTopUp` takes its second name from the country's
 * rules.
 */
const topUps: ReadonlySet<string> = new Set(['recharges', 'recargas']);

/** Catalogue of the offers for a line, in sections. One of the sections contains the widget for top-ups. */
@Component({
  selector: 'kelda-recharge-type',
  imports: [
    AlertComponent,
    FloatingTabCardComponent,
    FloatingTabsComponent,
    NotificationPlansComponent,
    PageOutlineComponent,
    ReceiverComponent,
    RecargasComponent,
    RoamingTabCardComponent,
    TranslatePipe,
  ],
  templateUrl: './recharge-type.component.html',
  styleUrl: './recharge-type.component.scss',
})
export class RechargeTypeComponent {
  private readonly accountOffers = inject(AccountOffersService);
  private readonly country = inject(CountryService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly isDesktop = inject(LayoutService).isDesktop;
  private readonly purchase = inject(PurchaseStateService);
  private readonly storage = inject(AppStorageService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly alert = viewChild.required(AlertComponent);

  private readonly offers = this.accountOffers.offers;
  protected readonly outline = CATALOGUE_CARDS;
  /**
   * Gives `pagePart` a way to load the offers: it starts a request, then returns the result of
   * `whenLoaded`. The first effect in the constructor reports the outcome back to it.
   */
  protected readonly part = pagePart(() => {
    this.accountOffers.reload();
    return this.accountOffers.whenLoaded();
  });
  /**
   * With the reason 'connection' the page counts as loading even if `offers` holds a failure.
   * `hasFailed` is then false, so the banner shows no load error.
   */
  protected readonly isLoading = computed(() => !this.offers() || this.part.missingReason() === 'connection');
  private readonly hasFailed = computed(() => isFailure(this.offers()) && !this.isLoading());
  /**
   * Undefined both before the first answer and after a failure, so the signals below needn't tell
   * failures from offers.
   */
  private readonly answer = computed(() => {
    const offers = this.offers();
    return isFailure(offers) ? undefined : offers;
  });
  protected readonly config = computed(() => this.answer()?.config);
  /**
   * New offers create new section objects with new `isOpen` signals, so headings that the customer
   * folded return to their initial state.
   */
  protected readonly sections = computed(() => shownSections(this.answer() ?? {}));

  /**
   * Requested section: its `class` or, if a link requested it, its label. If no section matches, the first one is
   * shown.
   */
  private readonly wanted = signal<string | undefined>(undefined);
  protected readonly section = computed(() => sectionCalled(this.sections(), this.wanted()) ?? this.sections().at(0));
  /**
   * Can be set to false, but returns to true when `section` changes. New offers also cause this,
   * because they bring new section objects.
   */
  protected readonly showInfoBanner = linkedSignal({ source: this.section, computation: () => true });
  protected readonly isTopUp = computed(() => {
    const sectionClass = this.section()?.class;
    return sectionClass === 'recharges' || sectionClass === this.country.rules.sections.topUps;
  });
  /**
   * Top-up sections are excluded because they have no categories even when they work normally.
   * Before an answer arrives the page isn't empty either.
   */
  protected readonly isEmpty = computed(
    () => this.answer() !== undefined && !this.isTopUp() && !this.section()?.categories.length,
  );
  /**
   * On wide screens, categories alternate between two columns: five of them are split into 0, 2, 4
   * and 1, 3, so they read in order from left to right. A single category, or a phone, gets one
   * column.
   */
  protected readonly columns = computed(() => {
    const categories = this.section()?.categories ?? [];
    if (!this.isDesktop() || categories.length < 2) return [categories];
    return [0, 1].map((column) => categories.filter((_, index) => index % 2 === column));
  });

  /** Number of the other line that receives the purchases. Undefined for the customer's own line. */
  protected readonly otherNumber = this.purchase.thirdPartyPaymentNumber;

  /**
   * Message in the banner: an error if the offers could not be loaded. When the offers change, any other message is
   * removed.
   */
  private readonly message = linkedSignal<unknown, BusAlert | undefined>({
    // Reading both signals makes a change of either one recompute the message. If one good answer
    // replaces another, `hasFailed` stays false, but `offers` changes and an old message still
    // goes.
    source: () => [this.offers(), this.hasFailed()],
    computation: () =>
      this.hasFailed()
        ? { type: 'error', message: this.translate.instant('ERROR_MESSAGES.AVAILABLE_OFFERS') }
        : undefined,
  });

  constructor() {
    // The offers may already hold a failure when the page is created, so they are requested again.
    if (isFailure(this.offers())) this.accountOffers.reload();
    // `untracked` keeps signals that `failed` or `loaded` might read from becoming triggers of
    // this effect.
    effect(() => {
      const offers = this.offers();
      if (!offers) return;
      untracked(() => (isFailure(offers) ? this.part.failed(offers.failure) : this.part.loaded()));
    });
    effect(() => {
      if (!this.accountOffers.areRequested()) untracked(() => this.accountOffers.reload());
    });

    // Must be called from the constructor, because `inject` and `takeUntilDestroyed` without an
    // argument need an injection context.
    this.listen();
    void this.restoreTab();
    // Also covers sections that opened without a tap, such as the first one after loading.
    effect(() => {
      const section = this.section();
      if (section) untracked(() => this.name(section));
    });
    effect(() => {
      const message = this.accountOffers.consumeNotice();
      if (message) this.message.set({ type: 'success', message });
    });
    effect(() => {
      const message = this.message();
      const alert = this.alert();
      untracked(() => (message ? alert.show(message.type, message.message, message) : alert.hideAlert()));
    });
  }

  /**
   * `open` must come before `name`, because `name` reads `isTopUp`, which depends on the section
   * that is open. The name is stored here as well as in the effect, since the effect runs later
   * than the tracking call. If storing the tab fails, the tab still opens.
   */
  protected switchTab(section: ShownSection): void {
    this.message.set(undefined);
    this.open(section.class);
    this.name(section);
    this.tracking.productListViewSegment();
    this.storage.setIntoStorage('setActiveFloatingTab', section.class).catch(() => undefined);
  }

  /**
   * Opens a section. If it is for top-ups, the stored number of another line is removed, so that the customer's own
   * line is selected.
   */
  private open(sectionClass: string): void {
    this.wanted.set(sectionClass);
    if (topUps.has(sectionClass)) this.storage.removeFromStorage('phoneNoForRecharge').catch(() => undefined);
  }

  /** Stores the name of the open section for analytics. */
  private name({ class: sectionClass, label }: ShownSection): void {
    // For a top-up section with class "recharges" and label "Recargas", the arguments are
    // "Recargas" and "recharges". Other sections pass their label twice.
    this.purchase.setSection(label, this.isTopUp() ? sectionClass : label);
  }

  private async restoreTab(): Promise<void> {
    const stored = await this.storage.getFromStorage('setActiveFloatingTab');
    // A section requested while the storage was being read takes precedence over the stored one.
    if (stored) this.wanted.update((wanted) => wanted ?? stored);
  }

  private listen(): void {
    this.dataEvents
      .getDataEvent('setActiveFloatingTab')
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe((sectionClass) => {
        // Clears the request so that it isn't handled twice. The null may come back through this
        // stream, where `filter(Boolean)` drops it.
        this.dataEvents.setDataEvent('setActiveFloatingTab', null);
        this.open(sectionClass);
      });

    const events = inject(EventsService);
    events
      .on('show_alert_component')
      .pipe(takeUntilDestroyed())
      .subscribe((alert) => typeof alert === 'object' && this.message.set(alert));
    events
      .on('hide_alert_component')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.message.set(undefined));
  }
}

/** Tells whether the offers could not be loaded: the request failed, or its answer contains an error. */
function isFailure(
  offers: AvailableOffers | { error: string; failure?: unknown } | undefined,
): offers is { error: string; failure?: unknown } {
  // An `error` field alone isn't enough: `isError` must also accept its value, otherwise the
  // answer counts as offers.
  return offers !== undefined && 'error' in offers && isError(offers.error);
}
