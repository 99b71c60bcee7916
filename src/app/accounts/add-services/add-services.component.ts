import { NgTemplateOutlet } from '@angular/common';
import { Component, DestroyRef, afterNextRender, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { IonContent } from '@ionic/angular/ion-content';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { Subscription } from 'rxjs';
import { AccountsApiService } from '@core/api/accounts-api.service';
import { EventsService } from '@core/events/events.service';
import { listOf } from '@core/format/values';
import { DiallingCode, countryOfDiallingCode, countryRules } from '@core/names/countries';
import { RouteNames } from '@core/names/routes';
import type { LinkChoice } from '@core/records/linking';
import { SETTINGS } from '@core/settings';
import { userUUID } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { addServicesHandOver, dashboardHandOver } from '@core/ui/hand-overs';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { connectionNotice } from '@shared/alert/page-alerts';
import { pageContent } from '@shared/alert/page-content';
import { FooterComponent } from '@shared/footer/footer.component';
import { HeaderComponent } from '@shared/header/header.component';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { OutlineComponent } from '@shared/outline/outline.component';
import { TitleBarComponent } from '@shared/page-frame/title-bar.component';
import type { AddServiceErrorEvent } from './add-service-error-event';
import { FixedServiceFormComponent } from './fixed-service-form/fixed-service-form.component';
import { hasFields } from './fixed-service-form/home-fields';
import { MobileServiceFormComponent } from './mobile-service-form/mobile-service-form.component';
import { SelectDropdownComponent } from './select-dropdown/select-dropdown.component';

type Kind = 'mobile' | 'home';

const pictures = { mobile: 'movil-icon', home: 'fijio-icon' };
const names = { mobile: 'Móvil', home: 'Hogar' };
const list = `/${RouteNames.dashboard}`;

/** Page that links another line or home account to the user. The back end describes the forms for both. */
@Component({
  selector: 'kelda-add-services',
  imports: [
    AlertComponent,
    FixedServiceFormComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    MobileServiceFormComponent,
    NavigateWebBackComponent,
    NgTemplateOutlet,
    OutlineComponent,
    SelectDropdownComponent,
    TitleBarComponent,
    TranslatePipe,
  ],
  templateUrl: './add-services.component.html',
  styleUrl: './add-services.component.scss',
})
export class AddServicesComponent implements ViewWillEnter, ViewWillLeave {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(AccountsApiService);
  private readonly appCountry = inject(SETTINGS).countryCode;
  private readonly layout = inject(LayoutService);
  private readonly navigator = inject(NavigatorService);
  private readonly page = inject(PageService);
  private readonly platform = inject(Platform);
  private readonly translate = inject(TranslateService);
  private readonly keldaAlertComponent = viewChild.required(AlertComponent);
  protected readonly isDesktop = this.layout.isDesktop;

  private readonly accountType = this.navigator.received(addServicesHandOver)?.accountType;
  /**
   * True if the user came from the page of an account, to which the back button then returns. Otherwise it opens the
   * list of accounts anew, because this page has replaced the list in the browser's history.
   */
  private readonly isOpenedFromAccount = ![list, '/'].includes(this.page.getPreviousScreen());
  private backButton?: Subscription;

  protected readonly reading = pageContent(
    this.keldaAlertComponent,
    () => this.api.getAddServiceTemplateData(userUUID.get() ?? ''),
    () => {
      const hasForm = this.choices().some(({ kind }) => this.isReady()[kind]);
      if (!hasForm) throw new Error('The template leaves nothing to fill in');
    },
  );
  protected readonly templateData = this.reading.content;
  protected readonly config = computed(() => this.templateData()?.config ?? {});
  protected readonly mobileForm = computed(() => listOf(this.config().forms)[0]?.mobileForm);
  protected readonly homeForm = computed(() => listOf(this.config().forms)[0]?.homeForm);
  /** Tells for each kind of account whether the back end has sent a form that the user can fill in. */
  protected readonly isReady = computed(() => ({
    mobile: this.mobileForm()?.msisdn?.show === true,
    home: hasFields(this.homeForm()),
  }));
  protected readonly title = computed(() => {
    const { title } = this.config();
    return title?.show ? (title.value ?? '') : '';
  });

  protected readonly openKind = signal<Kind | undefined>(undefined);
  protected readonly choices = computed(() => {
    const { mobile, home } = this.config().actions ?? {};
    return [
      { kind: 'mobile' as const, id: 'onMovilClickBtn', action: mobile },
      { kind: 'home' as const, id: 'onFijoClickBtn', action: home },
    ]
      .filter(({ action }) => action?.show)
      .map((choice) => ({
        ...choice,
        isOpen: this.openKind() === choice.kind,
        label: choice.action?.label || names[choice.kind],
      }))
      .map((choice) => ({ ...choice, picture: pictureOf(choice.kind, choice.action, choice.isOpen) }));
  });

  /**
   * Dialling code that the user has chosen. Until then, the default of the back end's form or of the app's country
   * applies.
   */
  protected readonly chosenCode = signal<string | undefined>(undefined);
  protected readonly diallingCode = computed(() =>
    String(this.chosenCode() ?? this.mobileForm()?.countryCode?.defaultValue ?? DiallingCode[this.appCountry]),
  );
  protected readonly country = computed(() => countryOfDiallingCode(this.diallingCode()) ?? this.appCountry);

  constructor() {
    connectionNotice(this.keldaAlertComponent);
    inject(EventsService)
      .on('hide_alert_component')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.closeMessage());
    inject(DestroyRef).onDestroy(() => this.backButton?.unsubscribe());
    // Wait until the banner has been drawn, because loading the forms or opening one may show a message in it.
    afterNextRender(() => {
      void this.reading.load();
      if (this.accountType) void this.activate(this.accountType);
    });
  }

  ionViewWillEnter(): void {
    if (this.layout.getPlatform() !== 'android') return;
    // Handle the back button of Android devices here, because the framework can't return to the list of accounts: this
    // page has replaced the list in the browser's history.
    this.backButton = this.platform.backButton.subscribeWithPriority(1, () => this.onBackPress());
  }

  ionViewWillLeave(): void {
    this.backButton?.unsubscribe();
  }

  protected async activate(kind: Kind): Promise<void> {
    if (kind === 'mobile' && !countryRules[this.appCountry].hasLines) {
      const message = this.translate.instant('ADD_SERVICES.MOBILE_ACCOUNT_LINKING.MESSAGE');
      const text = this.translate.instant('ADD_SERVICES.MOBILE_ACCOUNT_LINKING.BUTTON_TEXT');
      await this.alerts.presentCustomAlert('', message, [{ text }]);
      return;
    }
    this.closeMessage();
    this.openKind.set(kind);
  }

  protected reciveError({ alertType, message, switchToMobile }: AddServiceErrorEvent): void {
    const text = message || this.translate.instant('ADD_SERVICES.DEFAULT_LINKING_ERROR');
    this.keldaAlertComponent().show(alertType, text);
    if (switchToMobile) this.openKind.set('mobile');
  }

  protected retry(): void {
    this.closeMessage();
    void this.reading.load();
  }

  protected onBackPress(): void {
    if (this.isOpenedFromAccount) this.page.navigateBack();
    else void this.navigator.backTo(list, dashboardHandOver.of({ isFromMoreOptions: true }), { replaceUrl: true });
  }

  private closeMessage(): void {
    this.keldaAlertComponent().hideAlert();
  }
}

function pictureOf(kind: Kind, action: LinkChoice | null | undefined, isOpen: boolean): string {
  const own = isOpen ? action?.['selected-icon'] : action?.icon;
  return own || `assets/imgs/${pictures[kind]}${isOpen ? '-selected' : ''}.svg`;
}
