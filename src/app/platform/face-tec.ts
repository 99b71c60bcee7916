import { Injectable } from '@angular/core';
import { FaceTecUploadTexts, getCustomization } from './face-tec-look';

/** Groups of settings, each by its name. */
export type FaceTecCustomization = Record<string, Record<string, unknown> | undefined>;

interface Callback {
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
  processSessionResultWhileFaceTecSDKWaits(scan: FaceScan, callback: Callback & { succeed(): void }): void;
  processIDScanResultWhileFaceTecSDKWaits(scan: DocumentScan, callback: Callback): void;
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

/** What comes after a scan: the kit goes on with a blob, is done with the face, or ends. */
export type ScanAnswer = { blob: string | undefined } | 'succeed' | 'cancel';
export type ScanKind = 'Face Scan' | 'Document Scan';

export interface Upload {
  /** How the kit wants to be named in the upload's headers. */
  userAgent: string;
  progress(part: number): void;
}

/** Judges what was scanned. Its promises never reject: the kit waits for them. */
export interface ScanExaminer {
  examineFace(scan: FaceScan, upload: Upload): Promise<ScanAnswer>;
  examineDocument(scan: DocumentScan, upload: Upload): Promise<ScanAnswer>;
  /** The user closed the kit, or it gave up. */
  stopped(status: string | undefined, kind: ScanKind): void;
}

/** The same on every platform, once it is there. */
@Injectable({ providedIn: 'root' })
export class FaceTecKit {
  isRegistered(): boolean {
    return window.FaceTecSDK !== undefined;
  }

  async init(): Promise<void> {
    const sdk = registered();
    const uploadTexts = Object.values(FaceTecUploadTexts);
    await sdk.initialize({ customization: getCustomization(sdk), language: 'es', uploadTexts });
  }

  /** Face first, then the document. Resolves when the kit has left the screen. */
  scan(sessionToken: string, examiner: ScanExaminer): Promise<void> {
    const sdk = registered();
    const { FaceTecSessionStatus, FaceTecIDScanStatus } = sdk;

    const stop = (callback: Callback, kind: ScanKind, statuses: Record<string, number>, status: number) => {
      const name = Object.keys(statuses).find((name) => statuses[name] === status);
      examiner.stopped(name, kind);
      callback.cancel();
    };
    const examine = async (
      { sessionId }: FaceScan | DocumentScan,
      callback: Callback & { succeed?: () => void },
      judge: (upload: Upload) => Promise<ScanAnswer>,
    ) => {
      const userAgent = sdk.createFaceTecAPIUserAgentString(sessionId ?? '');
      const answer = await judge({ userAgent, progress: (part) => callback.uploadProgress(part) });
      if (typeof answer === 'object') callback.proceedToNextStep(answer.blob);
      else callback[answer]?.();
    };

    return new Promise((done) => {
      const processor: FaceTecProcessor = {
        processSessionResultWhileFaceTecSDKWaits(scan, callback) {
          const isComplete = scan.status === FaceTecSessionStatus.SessionCompletedSuccessfully;
          if (isComplete) void examine(scan, callback, (upload) => examiner.examineFace(scan, upload));
          else stop(callback, 'Face Scan', FaceTecSessionStatus, scan.status);
        },
        processIDScanResultWhileFaceTecSDKWaits(scan, callback) {
          const isComplete = scan.status === FaceTecIDScanStatus.Success;
          if (isComplete) void examine(scan, callback, (upload) => examiner.examineDocument(scan, upload));
          else stop(callback, 'Document Scan', FaceTecIDScanStatus, scan.status);
        },
        onFaceTecSDKCompletelyDone: done,
      };
      new sdk.FaceTecSession(processor, sessionToken);
    });
  }
}

function registered(): FaceTecSDK {
  if (!window.FaceTecSDK) throw new Error('The kit for scans is not there');
  return window.FaceTecSDK;
}
