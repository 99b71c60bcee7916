/** Settings of the kit by group and name. */
export type FaceTecCustomization = Record<string, Record<string, unknown> | undefined>;

export interface FaceTecCallback {
  /** Continues with another try or with the next scan, as the back end's blob says. */
  proceedToNextStep(blob: string | undefined): void;
  /** Ends the session. */
  cancel(): void;
  /** Shows the progress of the upload. `part` is between 0 and 1. */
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

/** Functions that the kit calls during a session. After each scan it waits until its callback is used. */
export interface FaceTecProcessor {
  processSessionResultWhileFaceTecSDKWaits(scan: FaceScan, callback: FaceTecCallback & { succeed(): void }): void;
  processIDScanResultWhileFaceTecSDKWaits(scan: DocumentScan, callback: FaceTecCallback): void;
  onFaceTecSDKCompletelyDone(): void;
}

/**
 * The parts of the FaceTec kit, which scans faces and identity documents, that the app uses. The device's package, or
 * the script that a web deployment names, registers the kit as `window.FaceTecSDK`, with its licence.
 */
export interface FaceTecSDK {
  /** Resolves once sessions can start. */
  initialize(options: {
    customization: FaceTecCustomization;
    language: 'es';
    /** Twelve texts, in the order in which they are shown. */
    uploadTexts: readonly string[];
  }): Promise<void>;
  createFaceTecAPIUserAgentString(sessionId: string): string;
  FaceTecCustomization: new () => FaceTecCustomization;
  /** Starts a session, which covers the whole screen until the kit calls `onFaceTecSDKCompletelyDone`. */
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
