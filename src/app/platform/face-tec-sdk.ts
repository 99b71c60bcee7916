/**
 * Settings of the FaceTec SDK. The SDK defines their groups and names, such as `strokeWidth` in `ovalCustomization`.
 */
export type FaceTecCustomization = Record<string, Record<string, unknown> | undefined>;

export interface FaceTecCallback {
  /**
   * Continues the scanning session. The back end's `blob` decides whether the user repeats the scan or goes on to the
   * next one.
   */
  proceedToNextStep(blob: string | undefined): void;
  /** Ends the scanning session. */
  cancel(): void;
  /** Shows how much of a scan has been uploaded. `part` is between 0 and 1. */
  uploadProgress(part: number): void;
}

export interface FaceScan {
  status: number;
  sessionId?: string | null;
  faceScan?: string | null;
  auditTrail?: readonly string[] | null;
  lowQualityAuditTrail?: readonly string[] | null;
}

export interface DocumentScan {
  status: number;
  sessionId?: string | null;
  idScan?: string | null;
  frontImages?: readonly string[] | null;
  backImages?: readonly string[] | null;
}

/**
 * Callbacks of a scanning session. After each scan, the FaceTec SDK waits until `callback` continues or ends the
 * session.
 */
export interface FaceTecProcessor {
  processSessionResultWhileFaceTecSDKWaits(scan: FaceScan, callback: FaceTecCallback & { succeed(): void }): void;
  processIDScanResultWhileFaceTecSDKWaits(scan: DocumentScan, callback: FaceTecCallback): void;
  onFaceTecSDKCompletelyDone(): void;
}

/**
 * Parts of the FaceTec SDK that the app uses. The SDK scans faces and identity documents. Device builds include it. The
 * web build loads it from the address in the setting `faceTecScriptUrl`. In both, `window.FaceTecSDK` is the SDK with
 * its licence already set.
 */
export interface FaceTecSDK {
  /** Prepares the FaceTec SDK. Resolves once it can start scanning sessions. */
  initialize(options: {
    customization: FaceTecCustomization;
    language: 'es';
    /** The twelve texts that the SDK shows while it uploads a document, in the order in which they are shown. */
    uploadTexts: readonly string[];
  }): Promise<void>;
  createFaceTecAPIUserAgentString(sessionId: string): string;
  FaceTecCustomization: new () => FaceTecCustomization;
  /** Starts a scanning session, which covers the whole screen until the SDK calls `onFaceTecSDKCompletelyDone`. */
  FaceTecSession: new (processor: FaceTecProcessor, sessionToken: string) => unknown;
  FaceTecSessionStatus: Record<string, number> & { SessionCompletedSuccessfully: number };
  FaceTecIDScanStatus: Record<string, number> & { Success: number };
  FaceTecCancelButtonLocation: { TopLeft: unknown };
}

declare global {
  interface Window {
    FaceTecSDK?: FaceTecSDK;
  }
}
