/*
 * Shows the calls or messages of the line as a list that can be filtered; a query parameter
 * decides which of the two. One loaded answer feeds a chain of computed values: its configuration
 * gives the title and the filter fields, its data gives the records, and the user's choices narrow
 * these before a growing slice becomes the rows. Choices are merged in one method, which the
 * calendar dialog calls too, and whatever depends on them updates by itself. An observer on an
 * element of the template lengthens the slice when that element scrolls into view.
 */
import { Component, ElementRef, computed, effect, inject, linkedSignal, signal, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { listOf } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import type { DateFilter, UsageDetails } from '@core/records/consumption';
import { AlertsService } from '@core/ui/alerts.service';
import { LayoutService } from '@core/ui/layout.service';
import { ModalsService } from '@core/ui/modals.service';
import { PageTitles } from '@core/ui/page-titles';
import { AlertComponent } from '@shared/alert/alert.component';
import { pageAlerts } from '@shared/alert/page-alerts';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { detailPage } from '../detail-page';
import { type UsageFilter, dayOf, filterData, shortDay } from './usage-filter';

/**
 * The two keys are also the values with which the usage is requested, so they can't be renamed for
 * this table alone.
 */
const kinds = {
  callData: {
    windowTitle: PageTitles.callConsumptionDetail,
    title: 'USAGEDETAILS.TITLECALL',
    failure: 'USAGEDETAILS.ERROR.CALLDETAILS',
    empty: 'USAGEDETAILS.EMPTY_TEXT_CALL',
    emptyIcon: { src: 'assets/imgs/call-empty.png', width: 29, height: 30 },
    noMatch: 'CALL_SMS_DETAIL.NO_DATA_CALL',
    outgoingIcon: 'assets/imgs/call-outgoing.png',
  },
  messageData: {
    windowTitle: PageTitles.msgConsumptionDetail,
    title: 'USAGEDETAILS.TITLESMS',
    failure: 'USAGEDETAILS.ERROR.SMSDETAILS',
    empty: 'USAGEDETAILS.EMPTY_TEXT_MESSAGE',
    emptyIcon: { src: 'assets/imgs/message.png', width: 28, height: 21 },
    noMatch: 'CALL_SMS_DETAIL.NO_DATA_SMS',
    outgoingIcon: 'assets/imgs/sms-outgoing.png',
  },
} as const;

/**
 * Number of entries drawn at first, and added each time the user scrolls to the end. Thousands of entries at once would
 * block a cheap phone for seconds.
 */
const ROWS = 100;

/** Lists the latest calls or messages of the line. */
@Component({
  selector: 'kelda-usage-details',
  imports: [AlertComponent, IonContent, NavigateWebBackComponent, TranslatePipe, WidgetCardComponent],
  templateUrl: './usage-details.component.html',
  styleUrl: './usage-details.component.scss',
})
export class UsageDetailsComponent {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(ConsumptionApiService);
  private readonly modals = inject(ModalsService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;
  private readonly alert = viewChild.required(AlertComponent);

  /**
   * The snapshot is read once, so a later change of the query parameter doesn't switch a page that
   * already exists. A missing or unknown value means calls.
   */
  private readonly isFor =
    inject(ActivatedRoute).snapshot.queryParams['data'] === RouteNames.msgConsumptionDetail
      ? 'messageData'
      : 'callData';
  protected readonly kind = kinds[this.isFor];

  /**
   * The failure text is handed over as a translation key, whereas `noDataCard` translates its
   * message itself.
   */
  protected readonly usage = widgetLoader({
    request: () => this.api.getUsageDetails(this.isFor),
    noData: (answer) => this.noDataCard(answer),
    failureText: () => this.kind.failure,
  });

  private readonly config = computed(() => this.usage.answer()?.config);
  private readonly filters = computed(() => this.config()?.form?.filters);
  /**
   * An empty title in the configuration also falls back to the translated one, hence `||`.
   */
  protected readonly title = computed(() => this.config()?.title?.value || this.translate.instant(this.kind.title));
  protected readonly information = computed(() => this.config()?.description);

  /**
   * Filters that the user has set. While there are none, the whole list is shown, even if the filter fields contain
   * default days.
   */
  protected readonly chosen = signal<UsageFilter>({});
  protected readonly eventTypes = computed(() => {
    const { show, options } = this.filters()?.evenType ?? {};
    return show ? listOf(options).filter((option) => option.show) : [];
  });
  /**
   * Fields for the first and the last day of the list. The day chosen in one of them limits the calendar of the other.
   */
  protected readonly dates = computed(() => {
    const { startDate, endDate } = this.filters() ?? {};
    const { start, end } = this.chosen();
    // With a chosen first day of 2026-03-05, the calendar for the last day starts at 2026-03-05,
    // while its upper limit still comes from the configuration.
    return [...dateField('start', startDate, start, { max: end }), ...dateField('end', endDate, end, { min: start })];
  });

  protected readonly records = computed(() => {
    const { callsList, smsList } = this.usage.answer()?.data ?? {};
    const records = listOf(this.isFor === 'callData' ? callsList : smsList);
    // As soon as one key is set, even just the event type, the days shown in the fields count too,
    // including defaults that the user never touched. A key set to null also counts as set.
    if (!Object.keys(this.chosen()).length) return records;
    // Gives an object such as { start: '2026-03-01', end: '2026-03-05' }. It is spread last below,
    // so the days shown in the fields win. A field that isn't shown adds no key.
    const days = Object.fromEntries(this.dates().map(({ bound, value }) => [bound, value]));
    return filterData(records, { ...this.chosen(), ...days });
  });

  /**
   * Goes back to 100 whenever the records change, for example after a new filter, and can be
   * raised in between. 250 records are drawn as 100, then 200, then 250, because `slice` stops at
   * the end of the list.
   */
  private readonly length = linkedSignal<unknown, number>({ source: this.records, computation: () => ROWS });
  protected readonly rows = computed(() => this.records().slice(0, this.length()));
  private readonly end = viewChild<ElementRef<Element>>('end');

  constructor() {
    // The signals themselves are passed on, not their values: the alert can't be read yet in the
    // constructor, and the title can change when the answer arrives.
    pageAlerts(this.alert);
    detailPage(this.kind.windowTitle, this.title);
    effect((onCleanup) => {
      // Reading the query here runs the effect again when the element appears or goes away. The
      // cleanup disconnects the old observer first, and also runs when the page is destroyed.
      const end = this.end()?.nativeElement;
      if (!end) return;
      // Several moves can arrive in one call, and only the last one tells whether the element is
      // in view now.
      const scrolling = new IntersectionObserver(
        (moves) => moves.at(-1)?.isIntersecting && this.length.update((length) => length + ROWS),
      );
      scrolling.observe(end);
      onCleanup(() => scrolling.disconnect());
    });
  }

  protected choose(choice: UsageFilter): void {
    // Keeps the earlier choices, so picking a day doesn't drop the event type. The object must be
    // a new one, because a signal ignores an update that returns the same object.
    this.chosen.update((chosen) => ({ ...chosen, ...choice }));
  }

  protected async openCalendar({ bound, label, value, min, max }: DateField): Promise<void> {
    // One dialog serves both fields: with the bound 'end', the day 2026-03-05 becomes { end:
    // '2026-03-05' }. The day arrives through this callback, not as a result of `ask`.
    const onChosen = (day: string) => this.choose({ [bound]: day });
    // The calendar is imported when it is first opened, so the page itself loads without it.
    await this.modals.ask({
      component: import('./calendar.component').then(({ CalendarComponent }) => CalendarComponent),
      cssClass: 'auto-height',
      componentProps: { value, min, max, onChosen },
      htmlAttributes: { 'aria-label': label },
    });
  }

  protected durationOf(record: { duration?: { formattedValue?: string | null } | null }): string {
    return (this.isFor === 'callData' && record.duration?.formattedValue) || '';
  }

  protected showInfoMsg(): void {
    void this.alerts.presentCustomAlert(this.information() ?? '', '', [{ text: 'CERRAR', role: 'cancel' }]);
  }

  /**
   * Goes by the marker `noData` in the answer, not by the length of the list. Undefined means that
   * the marker is absent.
   */
  private noDataCard({ data }: UsageDetails) {
    if (!data?.noData) return undefined;
    return {
      type: data.noData.value || 'empty',
      message: this.translate.instant(this.kind.empty),
      icon: this.kind.emptyIcon,
    };
  }
}

interface DateField {
  bound: 'start' | 'end';
  label: string;
  value: string;
  text: string;
  min: string;
  max: string;
}

/**
 * Returns a list of one field or none, so that the caller can spread it and a hidden field drops
 * out.
 */
function dateField(
  bound: DateField['bound'],
  filter: DateFilter | null | undefined,
  chosen: string | undefined,
  bounds: { min?: string; max?: string },
): DateField[] {
  if (!filter?.show) return [];
  const { minDate, maxDate } = filter.validations ?? {};
  // A day chosen in the other field takes the place of the configured limit. An undefined or empty
  // day falls through to the configuration.
  const [min, max] = [bounds.min || dayOf(minDate), bounds.max || dayOf(maxDate)];
  // With `??`, a chosen empty text stays empty instead of turning back into the default day.
  const value = chosen ?? dayOf(filter.value);
  return [
    { bound, label: filter.label || (bound === 'start' ? 'Desde' : 'Hasta'), value, text: shortDay(value), min, max },
  ];
}
