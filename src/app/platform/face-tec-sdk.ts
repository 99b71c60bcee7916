/** Groups of settings, each by its name. */
export type FaceTecCustomization = Record<string, Record<string, unknown> | undefined>;

export interface FaceTecCallback {
  /** Another try or the next scan, as the back end's blob says. */
  proceedToNextStep(blob: string | undefined): void;
  /** Ends the session. */
  cancel(): void;
  /** From 0 to 1. */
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

/** What the kit calls during a session. After each scan it waits for its callback. */
export interface FaceTecProcessor {
  processSessionResultWhileFaceTecSDKWaits(scan: FaceScan, callback: FaceTecCallback & { succeed(): void }): void;
  processIDScanResultWhileFaceTecSDKWaits(scan: DocumentScan, callback: FaceTecCallback): void;
  onFaceTecSDKCompletelyDone(): void;
}

/**
 * The kit that scans faces and identity documents, as far as the app uses it. What brings it along, the device's
 * package or the script that a web deployment names, registers it as `window.FaceTecSDK`, with its licence.
 */
export interface FaceTecSDK {
  /** Resolves once sessions can start. */
  initialize(options: {
    customization: FaceTecCustomization;
    language: 'es';
    /** Twelve, in the order in which they are shown. */
    uploadTexts: readonly string[];
  }): Promise<void>;
  createFaceTecAPIUserAgentString(sessionId: string): string;
  FaceTecCustomization: new () => FaceTecCustomization;
  /** Takes the whole screen until it is completely done. */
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
