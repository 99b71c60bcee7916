import { Injectable, inject } from '@angular/core';
import { PROFILE_JOURNEY } from '@core/analytics/journeys';
import type { Properties } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import { RouteNames } from '@core/names/routes';
import type { IdentificationDocument } from '@core/records/identity';
import type { VerificationMethods } from '@core/records/verification';
import { SessionState } from '@core/state/session-state';
import { verifyDocumentHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';

/**
 * Remote component that started the verification of an identity document, and the components that open after its
 * success or failure.
 */
export interface CheckOrigin {
  readonly successHtmlTag: string;
  readonly failHtmlTag: string;
  readonly script: string;
  readonly slug: string;
  readonly redirectBack: boolean;
  readonly journey: string;
}

const page = `/${RouteNames.profile}/${RouteNames.viewDocument}/${RouteNames.document_verification_method}`;

/** Opens the page that verifies an identity document. Both the app's own pages and remote components use it. */
@Injectable({ providedIn: 'root' })
export class DocumentCheckService {
  private readonly navigator = inject(NavigatorService);
  private readonly tracking = inject(TrackingService);
  private readonly begunBy = inject(SessionState).value<CheckOrigin>();

  readonly origin = this.begunBy.asReadonly();

  open(
    document: IdentificationDocument,
    from: { methods?: VerificationMethods; origin?: CheckOrigin },
  ): Promise<boolean> {
    this.begunBy.set(from.origin);
    return this.navigator.forward(page, verifyDocumentHandOver.of({ document, methods: from.methods }));
  }

  track(event: string, fields: Properties = {}): void {
    const { journey } = this.begunBy() ?? {};
    this.tracking.segmentTrack(event, { ...(journey ? { journey } : PROFILE_JOURNEY), ...fields });
  }
}
