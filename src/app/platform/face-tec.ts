import { Injectable } from '@angular/core';
import { FaceTecUploadTexts, getCustomization } from './face-tec-look';
import type { DocumentScan, FaceScan, FaceTecCallback, FaceTecProcessor, FaceTecSDK } from './face-tec-sdk';

/**
 * Tells the FaceTec SDK what to do after a scan: continue with the back end's data (`blob`), accept the face, or end
 * the session.
 */
export type ScanAnswer = { blob: string | undefined } | 'succeed' | 'cancel';
export type ScanKind = 'Face Scan' | 'Document Scan';

export interface Upload {
  /** User agent that the FaceTec SDK requires in the upload's headers. */
  userAgent: string;
  progress(part: number): void;
}

/**
 * Decides whether the scans of a user's face and document are accepted. Its promises must never reject, because the
 * FaceTec SDK waits for them.
 */
export interface ScanExaminer {
  examineFace(scan: FaceScan, upload: Upload): Promise<ScanAnswer>;
  examineDocument(scan: DocumentScan, upload: Upload): Promise<ScanAnswer>;
  /** Called when the user has closed the scanner, or when the FaceTec SDK has given up. */
  stopped(status: string | undefined, kind: ScanKind): void;
}

/**
 * Runs the FaceTec SDK, which scans faces and identity documents. The SDK must be available as `window.FaceTecSDK`. It
 * then works in the same way on every platform.
 */
@Injectable({ providedIn: 'root' })
export class FaceTecScanner {
  isRegistered(): boolean {
    return window.FaceTecSDK !== undefined;
  }

  async init(): Promise<void> {
    const sdk = registered();
    const uploadTexts = Object.values(FaceTecUploadTexts);
    await sdk.initialize({ customization: getCustomization(sdk), language: 'es', uploadTexts });
  }

  /** Scans the face, then the document. Resolves when the scanner has left the screen. */
  scan(sessionToken: string, examiner: ScanExaminer): Promise<void> {
    const sdk = registered();
    const { FaceTecSessionStatus, FaceTecIDScanStatus } = sdk;

    const stop = (callback: FaceTecCallback, kind: ScanKind, statuses: Record<string, number>, status: number) => {
      const name = Object.keys(statuses).find((name) => statuses[name] === status);
      examiner.stopped(name, kind);
      callback.cancel();
    };
    const examine = async (
      { sessionId }: FaceScan | DocumentScan,
      callback: FaceTecCallback & { succeed?: () => void },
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
  if (!window.FaceTecSDK) throw new Error('The FaceTec SDK is missing');
  return window.FaceTecSDK;
}
