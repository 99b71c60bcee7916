import { Component, inject, viewChild } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { RouteNames } from '@core/names/routes';
import { profileHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { pageAlerts } from '@shared/alert/page-alerts';
import { FooterComponent } from '@shared/footer/footer.component';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { DocumentAssociationComponent } from '../association/document-association.component';

/** Page of the profile on which the user adds another identity document. */
@Component({
  selector: 'kelda-add-document',
  imports: [DocumentAssociationComponent, FooterComponent, PageFrameComponent],
  template: `
    <kelda-page-frame #frame title="PROFILE.ADD_DOCUMENT_MAIN_TITLE" [back]="onBackPress">
      <kelda-document-association [banner]="frame" (skipped)="onBackPress()" />
      <kelda-footer below />
    </kelda-page-frame>
  `,
})
export class AddDocumentComponent implements ViewWillEnter, ViewWillLeave {
  private readonly navigator = inject(NavigatorService);
  private readonly association = viewChild.required(DocumentAssociationComponent);
  private readonly frame = viewChild.required(PageFrameComponent);

  /**
   * Opens the profile. Its back button then leads to the list of accounts, because the profile may have no previous
   * page.
   */
  protected readonly onBackPress = () =>
    this.navigator.backTo(`/${RouteNames.profile}`, profileHandOver.of({ goToDashboard: true }));

  constructor() {
    pageAlerts(this.frame);
  }

  ionViewWillEnter(): void {
    this.association().enter();
  }

  ionViewWillLeave(): void {
    this.association().leave();
  }
}
