import { Injectable, inject } from '@angular/core';
import { type Params, Router } from '@angular/router';
import { PaymentFlow } from '../names/payments';
import { paymentStepRoute } from '../names/payment-steps';
import { RouteNames, decodedPath } from '../names/routes';
import type { BackendAction } from '../records/backend';
import { SETTINGS } from '../settings';
import { HandOver } from '../ui/navigator.service';
import { TabsService } from './tabs.service';
import { checkSupportedVersions } from './versions';

type RemoteComponent = Pick<BackendAction, 'scriptUrl' | 'title' | 'tagHtml' | 'slug'>;

/**
 * Data for the page that shows a remote component. The address of the component's script is passed in memory, so that
 * no link can make the app load another script.
 */
export const componentHandOver = new HandOver<Pick<RemoteComponent, 'scriptUrl'>>();

const orderCheck = paymentStepRoute(PaymentFlow.Compras, 'verification');

/** Opens the page that shows one remote web component. */
@Injectable({ providedIn: 'root' })
export class WebComponentDetailsService {
  private readonly settings = inject(SETTINGS);
  private readonly router = inject(Router);
  private readonly tabs = inject(TabsService);

  /**
   * Tells whether the app may offer a remote component: the back end must have enabled it, and it must support this
   * version of the app.
   */
  isShowDetailWebComponent(action: BackendAction | null | undefined): boolean {
    return Boolean(action?.show) && checkSupportedVersions(action?.supportedVersions, this.settings.appVersion);
  }

  /**
   * Opens the page that shows a remote component. It opens on top of the check (the last step before paying) if that is
   * open, otherwise on top of the open tab.
   */
  showDetailWebComponentBtnClick(component: RemoteComponent, parameters: Params = {}): Promise<boolean> {
    const path = decodedPath(this.router.url);
    const parent = path.endsWith(`/${orderCheck}`) ? path : this.tabs.pathUnderTab();
    return this.open(parent, component, { ...parameters, isFromBtn: 'true' });
  }

  /** Opens a remote component for identity verification, on a route below the profile page. */
  showProfileWebComponent(component: RemoteComponent, parameters: Params = {}): Promise<boolean> {
    return this.open(`/${RouteNames.profile}`, component, { ...parameters, isForProfile: 'true' });
  }

  private open(
    parent: string,
    { title, tagHtml, slug, scriptUrl }: RemoteComponent,
    parameters: Params,
  ): Promise<boolean> {
    return this.router.navigate([parent, RouteNames.masterDetail], {
      queryParams: { ...parameters, title, tagHtml, slug },
      info: componentHandOver.of({ scriptUrl }),
    });
  }
}
