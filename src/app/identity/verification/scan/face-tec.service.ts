import { Injectable, inject } from '@angular/core';
import { FaceTecScanner } from '@platform/face-tec';
import { DocumentCheckService } from '@shared/remote-component/document-check.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { loadScripts } from '@core/browser/dynamic-script-loader.service';
import type { IdentificationDocument, IdentityResponse } from '@core/records/identity';
import { decodeIdToken } from '@core/state/id-token';
import { SETTINGS } from '@core/settings';
import { idToken } from '@core/storage/stored-keys';
import { LoadingService } from '@core/ui/loading.service';
import { PhotoIdProcessorService, type ScanOutcome } from './photo-id-processor.service';

type SessionTokenAnswer = IdentityResponse<{ sessionToken?: string | null }>;

/** Milliseconds to wait until the FaceTec SDK is ready. If it loads later, the next attempt uses it. */
const LONGEST_WAIT = 30_000;

/** Scans the user's face and then their identity document. The identity back end compares the two. */
@Injectable({ providedIn: 'root' })
export class FaceTecService {
  private readonly api = inject(KeldaApiService);
  private readonly scanner = inject(FaceTecScanner);
  private readonly loading = inject(LoadingService);
  private readonly processor = inject(PhotoIdProcessorService);
  private readonly settings = inject(SETTINGS);
  private readonly documentCheck = inject(DocumentCheckService);

  private ready?: Promise<void>;

  /** Prepares the FaceTec SDK once. Rejects if the SDK is missing or takes too long. */
  async init(): Promise<void> {
    this.ready ??= this.prepare().catch((failure) => {
      this.ready = undefined;
      throw failure;
    });
    let timer: ReturnType<typeof setTimeout> | undefined;
    const patience = new Promise<never>((_, reject) => {
      timer = setTimeout(() => reject(new Error('The FaceTec SDK takes too long')), LONGEST_WAIT);
    });
    await Promise.race([this.ready, patience]).finally(() => clearTimeout(timer));
  }

  /**
   * Starts the scan of the user's face and identity document. Rejects if no session with the identity back end could be
   * opened.
   */
  async onPhotoIDMatchPressed(document: IdentificationDocument): Promise<ScanOutcome> {
    const sessionToken = await this.loading.during('facetec-1', () => this.getSessionToken());
    if (!sessionToken) return 'closed';
    const outcome = await this.processor.initiatePhotoIdVerification(sessionToken, document);
    if (outcome === 'verified') this.track('Document Verification Succeeded');
    return outcome;
  }

  private async prepare(): Promise<void> {
    const { faceTecScriptUrl } = this.settings;
    if (!this.scanner.isRegistered() && faceTecScriptUrl) await loadScripts([faceTecScriptUrl]);
    await this.scanner.init();
  }

  /** Requests a token for a FaceTec session. Undefined if the user's session has ended. */
  private async getSessionToken(): Promise<string | undefined> {
    this.track('Session Creation Attempted');
    const path = '/users/me/ekyc/session-tokens';
    const agentId = decodeIdToken(idToken.get())?.agentId;
    const body = { country: this.settings.countryCode, ...(agentId && { trace: { agentId } }) };
    try {
      const url = this.api.identityServer + path;
      const options = { errorEvent: 'facetec-get-session-tokens', endpointLabel: `{IDENTITY_SERVER_URL}${path}` };
      const answer = requireNotRefused(await this.api.postData<SessionTokenAnswer>(url, body, options));
      if (!answer) return undefined;
      if (!answer.body?.sessionToken) throw new Error('The answer has no session token');
      this.track('Session Creation Succeeded');
      return answer.body.sessionToken;
    } catch (failure) {
      this.track('Session Created Failed');
      throw failure;
    }
  }

  private track(event: string): void {
    this.documentCheck.track(event);
  }
}
