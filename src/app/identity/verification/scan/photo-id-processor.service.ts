import { Injectable, inject } from '@angular/core';
import { FaceTecScanner, type ScanAnswer, type Upload } from '@platform/face-tec';
import type { DocumentScan, FaceScan } from '@platform/face-tec-sdk';
import { DocumentCheckService } from '@shared/remote-component/document-check.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { statusOf } from '@core/format/values';
import type { IdentificationDocument, IdentityResponse } from '@core/records/identity';
import { SETTINGS } from '@core/settings';

/**
 * Outcome of scanning the user's face and identity document. "closed" means that the user closed the scanner, or that
 * the FaceTec SDK gave up, before the back end's final answer.
 */
export type ScanOutcome = 'verified' | 'closed' | 'failed';

/** Answer to the FaceTec SDK after a scan, and the outcome of the session if no other scan follows. */
interface Step {
  answer: ScanAnswer;
  outcome: ScanOutcome;
}
const failed: Step = { answer: 'cancel', outcome: 'failed' };
const sessionEnded: Step = { answer: 'cancel', outcome: 'closed' };

type ScanResponse = IdentityResponse<{ scanResultBlob?: string | null }>;

/** Codes of the back end for a face that it already has on record, so that no document has to be scanned. */
const finalFaceCodes = codesOf('EKYC-ENROLL-LIVE-FACE-MAP', ['ERR9', 'ERR21', 'ERR22']);
/** Codes of the back end after which the scan of the document continues. */
const openDocumentCodes = codesOf('EKYC-SCAN-DOCUMENT', ['ERR14', 'ERR15', 'ERR16', 'ERR17', 'ERR22', 'ERR48']);

/** Runs one FaceTec session. The identity back end judges each scan. */
@Injectable({ providedIn: 'root' })
export class PhotoIdProcessorService {
  private readonly api = inject(KeldaApiService);
  private readonly scanner = inject(FaceTecScanner);
  private readonly settings = inject(SETTINGS);
  private readonly documentCheck = inject(DocumentCheckService);

  async initiatePhotoIdVerification(sessionToken: string, document: IdentificationDocument): Promise<ScanOutcome> {
    let outcome: ScanOutcome = 'closed';
    const take = (step: Step) => {
      outcome = step.outcome;
      return step.answer;
    };
    const send = (path: string, errorEvent: string, scan: object, { userAgent, progress }: Upload) => {
      const body = { ...this.getDocumentData(document), ekyc: { sessionToken, ...scan } };
      const endpointLabel = `{IDENTITY_SERVER_URL}${path}`;
      const options = { headers: { 'x-user-agent': userAgent }, progress, errorEvent, endpointLabel };
      return this.api.postFacetecData<ScanResponse>(this.api.identityServer + path, body, options);
    };

    this.track('FaceScan Attempted');
    await this.scanner.scan(sessionToken, {
      examineFace: async (scan, upload) => {
        const sent = send('/users/me/ekyc/live-facemaps', 'facetec-live-facemap', faceOf(scan), upload);
        return take(await this.enrollForFacemap(sent));
      },
      examineDocument: async (scan, upload) => {
        const sent = send('/users/me/ekyc/document-scans', 'facetec-document-scan', documentOf(scan), upload);
        return take(await this.documentScan(sent));
      },
      stopped: (status, kind) => {
        outcome = 'closed';
        this.track('Document Verification Failed', { error_id: status, error_type: kind });
      },
    });
    return outcome;
  }

  private async enrollForFacemap(sent: Promise<ScanResponse | undefined>): Promise<Step> {
    try {
      const answer = judged(await sent);
      if (!answer) return sessionEnded;
      this.track('FaceScan Succeeded');
      const { code, blob } = answer;
      if (finalFaceCodes.includes(code)) return { answer: 'cancel', outcome: 'verified' };
      if (code) return blob ? { answer: { blob }, outcome: 'closed' } : failed;
      this.track('Document Scan Attempted');
      return { answer: 'succeed', outcome: 'closed' };
    } catch (failure) {
      // The back end may answer with a failure status and still ask for another scan.
      const { code, blob } = resultOf(bodyOf(failure));
      if (code && blob) return { answer: { blob }, outcome: 'closed' };
      this.track('FaceScan Failed');
      this.sendSegmentTrackOnVerificationFailed(failure);
      return failed;
    }
  }

  private async documentScan(sent: Promise<ScanResponse | undefined>): Promise<Step> {
    try {
      const answer = judged(await sent);
      if (!answer) return sessionEnded;
      this.track('Document Scan Succeeded');
      const { code, blob } = answer;
      if (code && !openDocumentCodes.includes(code)) return failed;
      return { answer: { blob }, outcome: 'verified' };
    } catch (failure) {
      this.track('Document Scan Failed');
      this.sendSegmentTrackOnVerificationFailed(failure);
      return failed;
    }
  }

  private getDocumentData({ documentType, documentNumber, issuingCountry }: IdentificationDocument) {
    const document = { documentType, documentNumber, ...(issuingCountry && { issuingCountry }) };
    return { country: this.settings.countryCode, document };
  }

  private sendSegmentTrackOnVerificationFailed(failure: unknown): void {
    const { code, errorDetails } = statusOf(bodyOf(failure)) ?? {};
    this.track('Document Verification Failed', { error_id: code, error_message: errorDetails, error_type: 'error' });
  }

  private track(event: string, properties: Record<string, unknown> = {}): void {
    this.documentCheck.track(event, properties);
  }
}

function codesOf(area: string, errors: readonly string[]): readonly string[] {
  return errors.map((error) => `${area}:${error}`);
}

const faceOf = ({ faceScan, auditTrail, lowQualityAuditTrail }: FaceScan) => ({
  faceScan,
  auditTrailImage: auditTrail?.[0],
  lowQualityAuditTrailImage: lowQualityAuditTrail?.[0],
});

const documentOf = ({ idScan, frontImages, backImages }: DocumentScan) => ({
  idScan,
  ...(frontImages?.[0] && { idScanFrontImage: frontImages[0] }),
  ...(backImages?.[0] && { idScanBackImage: backImages[0] }),
});

const bodyOf = (failure: unknown) => (failure as { error?: ScanResponse | null } | null)?.error;

const resultOf = (answer: ScanResponse | null | undefined) => ({
  code: statusOf(answer)?.code || '',
  blob: answer?.body?.scanResultBlob || undefined,
});

/**
 * Returns two parts of the back end's answer to a scan: its status code, which is empty if there was no problem, and
 * the data with which the FaceTec SDK continues (`blob`). Throws if the answer reports a failure without a code.
 */
function judged(answer: ScanResponse | undefined) {
  const result = answer && resultOf(answer);
  if (!result?.code) requireNotRefused(answer);
  return result;
}
