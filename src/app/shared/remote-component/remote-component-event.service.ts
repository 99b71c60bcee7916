import { Injectable, inject } from '@angular/core';
import { type Params, Router } from '@angular/router';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import { EventsService } from '@core/events/events.service';
import { RouteNames, decodedPath } from '@core/names/routes';
import { PaymentStartService } from '@core/payment-flow/payment-start.service';
import type { OfferProduct } from '@core/records/offers';
import { AccountLinkingService } from '@core/session/account-linking.service';
import { RefreshTokenHandlerService } from '@core/session/refresh-token-handler.service';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';
import { profileHandOver } from '@core/ui/hand-overs';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { DocumentCheckService } from './document-check.service';
import {
  type ComponentFamily,
  type RemoteComponent,
  type ElementEvent,
  type ComponentEvent,
  remoteComponentOf,
} from './remote-component';

/**
 * Matches the path of a page of the app, with or without a slash at its start. Doesn't match an address that contains a
 * scheme, such as "https:", or a host.
 */
const appPath = /^(\/(?![/\\])|[^/\\:?#]+([/?#]|$))/;

const documents = `/${RouteNames.profile}/${RouteNames.viewDocument}`;

type Emit = (event: ComponentEvent) => void;
type Handler = (event: ElementEvent, component: RemoteComponent, emit: Emit) => void;
type Handlers = Readonly<Record<string, Handler | undefined>>;

/**
 * Converts a value that a remote component has sent to text. Phone numbers, numbers of identity documents and ids
 * sometimes come as numbers.
 */
const textOf = (value: unknown): string => (['string', 'number'].includes(typeof value) ? String(value) : '');
const recordOf = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {};

/**
 * Handles the events of remote components. An event can open a page of the app, open an outside address in the browser,
 * or start the purchase of a package. The data of events can't be trusted, because other servers provide the
 * components.
 */
@Injectable({ providedIn: 'root' })
export class RemoteComponentEventService {
  private readonly accounts = inject(AccountsService);
  private readonly browser = inject(BrowserService);
  private readonly country = inject(CountryService);
  private readonly details = inject(WebComponentDetailsService);
  private readonly documentCheck = inject(DocumentCheckService);
  private readonly events = inject(EventsService);
  private readonly layout = inject(LayoutService);
  private readonly linking = inject(AccountLinkingService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly payments = inject(PaymentStartService);
  private readonly renewal = inject(RefreshTokenHandlerService);
  private readonly router = inject(Router);
  private readonly survey = inject(SurveyService);
  private readonly tracking = inject(TrackingService);

  private association?: Promise<void>;

  /** Event handlers for remote components of the kind "account", by the names of the events. */
  private readonly accountHandlers: Handlers = {
    wcLoading: ({ eventId = '', data }, _, emit) =>
      emit({ kind: 'loading', isLoading: Boolean(data?.['status']), eventId }),
    wcRefreshToken: () => void this.renewal.callRefreshToken({ skipChecks: true, quiet: true }),
    wcOTPFinished: ({ data }, _, emit) => this.otpFinishedEvent(data, emit),
    wcMessage: ({ data }, _, emit) => emitMessage(data?.['type'], data?.['message'], emit),
    wcSegment: ({ data }) => this.segmentTrack(data?.['name'], data?.['properties']),
    wcRedirect: ({ data }, component) => this.redirectEvent(data, component),
    wcVerifyDocument: ({ data }) => this.verifyDocumentEvent(data),
    wcAddDocument: () => void this.navigator.forward(`${documents}/${RouteNames.addDocumentPage}`),
    wcPacketPurchase: ({ data }) => void this.packetPurchaseEvent(data),
    wcSendMedallia: ({ eventType }) => this.survey.sendMedallia({ detail: { eventType } }),
    eventCustom: ({ eventType, data }) => {
      if (eventType === 'route_redirect_web_component') this.redirectWebComponent(data);
    },
    wcAddDocumentFinish: ({ data }, _, emit) => {
      if (data?.['status'] !== 'success') return;
      emit({ kind: 'documentAdded' });
      this.association = this.loading.during('add-document', () => this.linking.updateTokensAfterAssociation());
    },
    wcAddDocumentClose: () => void this.addDocumentClose(),
  };

  /**
   * Event handlers for remote components of the kind "premium", by event type, because all their events have the name
   * "eventCustom".
   */
  private readonly premiumHandlers: Handlers = {
    loading: ({ eventId = '', data }, _, emit) =>
      emit({ kind: 'loading', isLoading: Boolean(data?.['stateLoading']), eventId }),
    message: ({ eventId, data }, _, emit) => emitMessage(eventId, data?.['message'], emit),
    segment: ({ data }) => this.segmentTrack(data?.['text'], data?.['info']),
    click_redirect_blank: ({ data }) =>
      void this.browser.openBrowser(textOf(data?.['url']), textOf(data?.['title']), '_system'),
    click_redirect_self: ({ data }) =>
      void this.browser.openBrowser(textOf(data?.['url']), textOf(data?.['title']), '_self'),
    route_redirect: () => this.openBelow(RouteNames.premium),
    route_redirect_details: ({ data }) => this.openBelow(textOf(data?.['productId'])),
    route_redirect_details2: ({ data }) => this.openBelow(RouteNames.premium, textOf(data?.['productId'])),
    route_redirect2: ({ data }) => this.openPage(textOf(data?.['url'])),
    title_page: ({ data }, _, emit) => emit({ kind: 'title', title: textOf(data?.['title']) }),
    route_redirect_web_component: ({ data }) => this.redirectWebComponent(data),
  };

  private readonly notificationHandlers: Handlers = {
    wcLoading: ({ eventId = '', data }, _, emit) =>
      emit({ kind: 'loading', isLoading: Boolean(data?.['stateLoading']), eventId }),
    wcSegment: ({ data }) => {
      const [name, properties] = [textOf(data?.['name']), data?.['properties']];
      if (name && properties) this.tracking.segmentTrackWithAccountDetails(name, recordOf(properties));
    },
    wcRedirect: ({ data }) => {
      if (data?.['redirectType'] === 'blank') void this.browser.openBrowser(textOf(data['url']), '', '_system');
    },
  };

  /** Event handlers for each kind of remote component, by the names of the events. */
  readonly handlers: Readonly<Record<ComponentFamily, Handlers>> = {
    account: this.accountHandlers,
    premium: {
      eventCustom: (event, component, emit) => this.premiumHandlers[event.eventType ?? '']?.(event, component, emit),
      wcSendMedallia: this.accountHandlers['wcSendMedallia'],
    },
    notifications: this.notificationHandlers,
  };

  private otpFinishedEvent(data: ElementEvent['data'], emit: Emit): void {
    const [status, token] = [textOf(data?.['status']), textOf(data?.['token'])];
    if (status) emit({ kind: 'codeChecked' });
    this.events.publish('OTP_FINISHED', { status, token });
  }

  private segmentTrack(name: unknown, properties: unknown): void {
    if (textOf(name)) this.tracking.segmentTrack(textOf(name), recordOf(properties));
  }

  private redirectEvent(data: ElementEvent['data'], { slug, title }: RemoteComponent): void {
    const url = textOf(data?.['url']);
    const { tagHtml, params, force_update } = recordOf(data?.['data']);
    const base = this.router.url.split('?')[0].replace(`/${RouteNames.masterDetail}`, '');
    switch (data?.['redirectType']) {
      case 'webcomponent': {
        const queryParams: Params = { title, slug, tagHtml, ...recordOf(params) };
        return void this.router.navigate([base, RouteNames.masterDetail].map(decodeURI), { queryParams });
      }
      case 'self':
        return this.openPage(url && url !== '/' ? url : base, force_update ? { tagHtml, force_update } : undefined);
      case 'blank': {
        const isOnDevice = !this.layout.isPlatformBrowser();
        const isPdf = isOnDevice && url.endsWith('.pdf');
        return void this.browser.openBrowser(url, '', isPdf ? undefined : '_system');
      }
    }
  }

  /** Opens a page below the current one. Its address is the current address followed by the segments `words`. */
  private openBelow(...words: string[]): void {
    if (words.every(Boolean)) void this.router.navigate([decodedPath(this.router.url), ...words]);
  }

  /** Opens a page of the app. An address outside the app is ignored. */
  private openPage(path: string, queryParams?: Params): void {
    if (!appPath.test(path)) return;
    const page = this.router.parseUrl(path);
    page.queryParams = { ...page.queryParams, ...queryParams };
    void this.router.navigateByUrl(page);
  }

  private verifyDocumentEvent(data: ElementEvent['data']): void {
    const { documentNumber, documentType, documentCountry, successHtmlTag, failHtmlTag, script, slug, redirectBack } =
      data ?? {};
    if (!textOf(documentNumber) || !textOf(documentType)) return;
    const origin = {
      successHtmlTag: textOf(successHtmlTag),
      failHtmlTag: textOf(failHtmlTag),
      script: textOf(script),
      slug: textOf(slug),
      redirectBack: redirectBack === true,
      journey: textOf(data?.['journey']),
    };
    const document = {
      documentNumber: textOf(documentNumber),
      documentType: textOf(documentType),
      issuingCountry: textOf(documentCountry),
    };
    void this.documentCheck.open(document, { origin });
  }

  /**
   * Leaves the page that links the accounts of an identity document. Waits first until the accounts are linked, because
   * the next page loads them.
   */
  private async addDocumentClose(): Promise<void> {
    const { url } = this.router;
    const isSignUp = url.includes(RouteNames.addDocument);
    await this.association;
    // Don't navigate if the user has opened another page meanwhile.
    if (url !== this.router.url) return;
    if (isSignUp) await this.navigator.backTo(`/${RouteNames.dashboard}`, undefined, { replaceUrl: true });
    else await this.navigator.backTo(`/${RouteNames.profile}`, profileHandOver.of({ goToDashboard: true }));
  }

  private redirectWebComponent(data: ElementEvent['data']): void {
    const component = remoteComponentOf(data);
    if (component) void this.details.showDetailWebComponentBtnClick(component, recordOf(data?.['queryParams']));
  }

  /**
   * Starts the purchase of a package. The event's field `productId` contains the id of the package, or its whole offer.
   */
  private async packetPurchaseEvent(data: ElementEvent['data']): Promise<void> {
    const { productId, targetMsisdn, journey } = data ?? {};
    if (!productId) return;
    const packageInfo =
      typeof productId === 'object'
        ? (productId as OfferProduct)
        : { offerId: { value: productId as string | number } };
    const selectedAccountNumber = this.accounts.selectedAccountNumber();
    const target = textOf(targetMsisdn) && this.country.getDestinationAccountNumber(textOf(targetMsisdn));
    const isOwn = target === this.country.getDestinationAccountNumber(selectedAccountNumber);
    this.survey.set('product_name', String(packageInfo.offerId?.value ?? ''));
    await this.payments.start({
      paymentFlowName: 'compras',
      selectedAccountNumber,
      thirdPartyNumber: isOwn ? undefined : target || undefined,
      packageInfo,
      isFromWcComp: true,
      journey: textOf(journey),
    });
    this.loading.hideLoading();
  }
}

function emitMessage(type: unknown, message: unknown, emit: Emit): void {
  if (type === 'error' || type === 'success') emit({ kind: 'message', type, text: textOf(message) });
}
