/*
 * Loads the line's packages and shows one of them at a time, with its summary and the share of
 * each app. The loader's answer feeds a chain of computed signals: the answer gives the visible
 * options, these give the selected position, and the position gives the package that the texts and
 * bars come from. A new answer or a choice by the user therefore updates the page without further
 * calls. Each of the two also sends a report about the package shown.
 */
import { Component, computed, inject, linkedSignal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { businessProperties } from '@core/analytics/account-properties';
import { SegmentService } from '@core/analytics/segment.service';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { getLabel, listOf } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import type { DataTransparency, PackageHistoryEntry } from '@core/records/consumption';
import { DataService } from '@core/state/data.service';
import { SETTINGS } from '@core/settings';
import { LayoutService } from '@core/ui/layout.service';
import { PageTitles } from '@core/ui/page-titles';
import { AlertComponent } from '@shared/alert/alert.component';
import { pageAlerts } from '@shared/alert/page-alerts';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { NO_INFORMATION } from '@shared/error-card/api-error-card-data';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { detailPage } from '../detail-page';
import { screenText } from '../field-texts';

/**
 * Number of `app_…` properties in each report, whatever the number of apps in the package.
 */
const REPORTED_APPS = 10;

/** Shows which apps used the data of each package of the line. Only Guatemala's back end has this data. */
@Component({
  selector: 'kelda-consumption-details',
  imports: [AlertComponent, IonContent, NavigateWebBackComponent, TranslatePipe, WidgetCardComponent],
  templateUrl: './consumption-details.component.html',
  styleUrl: './consumption-details.component.scss',
})
export class ConsumptionDetailsComponent {
  private readonly api = inject(ConsumptionApiService);
  private readonly data = inject(DataService);
  private readonly segment = inject(SegmentService);
  private readonly translate = inject(TranslateService);
  private readonly alert = viewChild.required(AlertComponent);
  protected readonly isDesktop = inject(LayoutService).isDesktop;
  protected readonly isKnown = countryRules[inject(SETTINGS).countryCode].features.includes('usageByApp');

  protected readonly usage = widgetLoader({
    // Without the country feature `usageByApp` the API isn't called at all.
    request: () => (this.isKnown ? this.api.getDataTransparency() : undefined),
    noData: (answer) => this.noDataCard(answer),
    failureText: () => NO_INFORMATION,
    // The report reads the answer through `selected`, so it relies on the loader having stored the
    // answer before this callback runs.
    onAnswer: () => this.trackApps(),
  });

  private readonly config = computed(() => this.usage.answer()?.config);
  private readonly pageTitle = this.translate.instant('INTERNET_DETAIL.TITLE');
  protected readonly heading = computed(() => getLabel(this.config()?.title, this.pageTitle));

  protected readonly selector = computed(() => {
    const { show, label, options } = this.config()?.form?.filters ?? {};
    // Hidden options are dropped here, but the others keep their `value`. The index in this
    // filtered list must therefore not be used to find a package.
    return { show, label, options: listOf(options).filter((option) => option.show) };
  });
  /**
   * Starts at the first visible option and returns to it whenever `selector` changes, for example
   * after a new answer. Until then it keeps what `selectPaquete` has set. Without visible options
   * it is 0.
   */
  protected readonly selectedIndex = linkedSignal(() => Number(this.selector().options[0]?.value ?? 0));
  /**
   * Package that the user has selected. Empty entries of `packageHistory` are counted, too, because the value of an
   * option is the position of its package in that list.
   */
  private readonly selected = computed<PackageHistoryEntry | undefined>(() => {
    const history = this.usage.answer()?.data?.packageHistory;
    // `Object.values` accepts a list as well as an object with a key for each package. A null
    // history, a position outside the list and an empty entry all end as undefined, which the
    // signals below turn into empty texts and an empty list.
    return (typeof history === 'object' && Object.values(history ?? {})[this.selectedIndex()]) || undefined;
  });

  protected readonly summary = computed(() => {
    const { usedData, quota, endDate } = this.selected()?.summaryConsumption ?? {};
    return {
      used: screenText(usedData, 'formattedValue'),
      usedLabel: screenText(usedData, 'label'),
      quota: screenText(quota, 'label', 'formattedValue'),
      end: screenText(endDate, 'label', 'formattedValue'),
    };
  });
  protected readonly message = computed(() => this.selected()?.message ?? '');
  /**
   * Prepares each app for the template. `share` is the bar's width and stays between 0 and 100: a
   * value of 300 becomes 100, and a missing or non-numeric one becomes 0. `shareText` is the back
   * end's own text and isn't limited. The icon is empty unless the back end both shows and names
   * it.
   */
  protected readonly apps = computed(() =>
    listOf(this.selected()?.appConsumption).map(({ appIcon, appName, usedDataPercentage, usedData }) => ({
      icon: appIcon?.show && appIcon.imageName ? `${this.config()?.imagePath ?? ''}${appIcon.imageName}` : '',
      name: screenText(appName, 'formattedValue'),
      share: Math.min(Math.max(Number(usedDataPercentage?.value) || 0, 0), 100),
      shareText: screenText(usedDataPercentage, 'formattedValue'),
      used: screenText(usedData, 'formattedValue'),
    })),
  );

  constructor() {
    pageAlerts(this.alert);
    // The header's title is passed as a function, because the configured title is known only after
    // the answer has arrived. The translated title stands in until then.
    detailPage(PageTitles.dataConsumptionDetail, () => this.config()?.title?.value || this.pageTitle);
  }

  protected isSelected(index: number | string | null | undefined): boolean {
    // The value of an option can be text, so "2" must be converted before it is compared with the
    // position 2.
    return Number(index) === this.selectedIndex();
  }

  protected selectPaquete(index: string): void {
    // The position has to be set first, since `trackApps` reports the package that is selected
    // when it runs.
    this.selectedIndex.set(Number(index));
    this.trackApps();
  }

  /**
   * Returns undefined if there are packages to show, and otherwise the contents of the card that
   * replaces them. A `noData` entry from the back end wins even if packages came with it.
   */
  private noDataCard({ data, config }: DataTransparency) {
    if (!data?.noData && listOf(data?.packageHistory).length) return undefined;
    return {
      type: data?.noData?.value || 'empty',
      message: config?.message || this.translate.instant('INTERNET_DETAIL.EMPTY_TEXT'),
      icon: { src: 'assets/imgs/internet-empty.png', width: 28, height: 31 },
    };
  }

  /**
   * Reports the names of the selected package's apps. Sends nothing if the card for missing data
   * is shown or the package has no list of apps.
   */
  private trackApps(): void {
    const selected = this.selected();
    if (this.usage.noData() || !selected?.appConsumption) return;
    const apps = listOf(selected.appConsumption);
    // Builds pairs from `app_1` to `app_10`. Missing apps get an empty name, so the set of keys is
    // the same in each report. With 12 apps the last two names are left out, but `used_apps` is
    // still 12.
    const names = Array.from({ length: REPORTED_APPS }, (_, index) => [
      `app_${index + 1}`,
      apps[index]?.appName?.formattedValue ?? '',
    ]);
    this.segment.setTracking({
      event: 'Internet Details Loaded',
      properties: {
        ...Object.fromEntries(names),
        used_apps: apps.length,
        mb_consumed: selected.summaryConsumption?.usedData?.formattedValue,
        journey: 'internet details',
        ...businessProperties(this.data.selectedAccount()),
      },
    });
  }
}
