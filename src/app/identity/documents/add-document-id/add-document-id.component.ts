import { Component, inject, viewChild } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { RouteNames } from '@core/names/routes';
import { addDocumentHandOver } from '@core/ui/hand-overs';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { pageAlerts } from '@shared/alert/page-alerts';
import { AuthHeaderComponent } from '@shared/auth-header/auth-header.component';
import { FooterComponent } from '@shared/footer/footer.component';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { TitleBarComponent } from '@shared/page-frame/title-bar.component';
import { DocumentAssociationComponent } from '../association/document-association.component';

/**
 * Links all accounts of an identity document. Opens as the last step of a sign-up, and for users whose list of accounts
 * is empty.
 */
@Component({
  selector: 'kelda-add-document-id',
  imports: [
    AlertComponent,
    AuthHeaderComponent,
    DocumentAssociationComponent,
    FooterComponent,
    IonContent,
    NavigateWebBackComponent,
    TitleBarComponent,
    TranslatePipe,
  ],
  templateUrl: './add-document-id.component.html',
})
export class AddDocumentIdComponent implements ViewWillEnter, ViewWillLeave {
  private readonly navigator = inject(NavigatorService);
  private readonly page = inject(PageService);
  private readonly alert = viewChild.required(AlertComponent);
  private readonly association = viewChild.required(DocumentAssociationComponent);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /**
   * Options with which the previous page opened this one, such as whether the user can skip it. Don't read them with
   * `pageData`: it would keep them, and the back button could open this page again.
   */
  private readonly receivedData = this.navigator.received(addDocumentHandOver);
  /** True if the user came from their empty list of accounts, so that the page needs a back button. */
  protected readonly isEmptyState = this.receivedData?.isEmptyState ?? false;
  protected readonly associationOptions = {
    isAutoLink: true,
    isEmptyState: this.isEmptyState,
    showSkip: this.receivedData?.showSkip ?? true,
  };

  constructor() {
    pageAlerts(this.alert);
  }

  ionViewWillEnter(): void {
    this.association().enter();
  }

  ionViewWillLeave(): void {
    this.association().leave();
  }

  protected goBack(): void {
    this.page.navigateBack();
  }

  protected openServices(): Promise<boolean> {
    return this.navigator.backTo(`/${RouteNames.dashboard}`, undefined, { replaceUrl: true });
  }
}
