import { Injectable, inject } from '@angular/core';
import { listOf } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import type { IdentificationDocument } from '@core/records/identity';
import { UserInfoService } from '@core/session/user-info.service';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';
import { profileHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { DocumentCheckService } from '@shared/remote-component/document-check.service';

/** Where a verification leads when it is over. */
@Injectable({ providedIn: 'root' })
export class VerificationEndService {
  private readonly details = inject(WebComponentDetailsService);
  private readonly documentCheck = inject(DocumentCheckService);
  private readonly navigator = inject(NavigatorService);
  private readonly user = inject(UserInfoService);

  /** The profile tells how it went, reads the user anew, and has their services looked up. `text` may be a key. */
  async toProfile(type: 'success' | 'error', text: string): Promise<void> {
    await this.navigator.root(
      `/${RouteNames.profile}`,
      profileHandOver.of({ alert: { type, text }, synchronise: true }),
    );
  }

  /** Back to the remote component that began it, if there is one that wants the user back. */
  async toComponent(isVerified: boolean): Promise<boolean> {
    const { redirectBack, successHtmlTag, failHtmlTag, script, slug } = this.documentCheck.origin() ?? {};
    const tagHtml = isVerified ? successHtmlTag : failHtmlTag;
    if (!redirectBack || !tagHtml || !script || !slug) return false;
    return this.details.showProfileWebComponent({ title: '', tagHtml, slug, scriptUrl: script });
  }

  /** Asks who knows: an answer may have been lost on its way. */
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
