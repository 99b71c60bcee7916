import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { listOf } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import type { IdentificationDocument } from '@core/records/identity';
import { UserInfoService } from '@core/session/user-info.service';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';
import { profileHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { DocumentCheckService } from '@shared/remote-component/document-check.service';

/** Opens the next page after a verification. */
@Injectable({ providedIn: 'root' })
export class VerificationEndService {
  private readonly details = inject(WebComponentDetailsService);
  private readonly documentCheck = inject(DocumentCheckService);
  private readonly navigation = inject(NavController);
  private readonly navigator = inject(NavigatorService);
  private readonly user = inject(UserInfoService);

  /**
   * Opens the profile page, and shows `text` there, which may be a translation key. The profile page then loads the
   * user's data again and synchronises their accounts.
   */
  async openProfile(type: 'success' | 'error', text: string): Promise<void> {
    await this.navigator.root(
      `/${RouteNames.profile}`,
      profileHandOver.of({ alert: { type, text }, synchronise: true }),
    );
  }

  /**
   * Returns to the remote component that requested the verification. Resolves with false if there is none to return to.
   */
  async returnToComponent(isVerified: boolean): Promise<boolean> {
    const { redirectBack, successHtmlTag, failHtmlTag, script, slug } = this.documentCheck.origin() ?? {};
    const tagHtml = isVerified ? successHtmlTag : failHtmlTag;
    if (!redirectBack || !tagHtml || !script || !slug) return false;
    // Close the pages of the verification, so that no back button opens them again.
    this.navigation.setDirection('root');
    return this.details.showProfileWebComponent({ title: '', tagHtml, slug, scriptUrl: script });
  }

  /**
   * Loads the user again to find out whether the document is verified, because the answer to a verification may have
   * been lost.
   */
  async isVerified({ documentType, documentNumber }: IdentificationDocument): Promise<boolean> {
    if (!(await this.user.fetchUserInfo())) return false;
    return listOf(this.user.userInfo()?.digitalIdentity.identificationList).some(
      (document) =>
        document.documentType === documentType &&
        document.documentNumber === documentNumber &&
        document.documentVerified === true,
    );
  }
}
