/*
 * Plays whole scan sessions against the photo ID processor, with a fake scanner in
 * `window.FaceTecSDK` and a test back end. `setUp` has to come first, because the processor that
 * `play` drives is captured when the service constructs the fake session. Each event delivers a
 * scan, answers the request it causes and waits for one call on the callback. `leave` then ends
 * the session, after which the outcome is compared.
 */
import type { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { afterEach, describe, expect, test, vi } from 'vitest';
import type { FaceTecProcessor, FaceTecSDK } from '@platform/face-tec-sdk';
import { testApi } from '@core/api/testing/test-api';
import { PhotoIdProcessorService } from './photo-id-processor.service';

const document = { documentType: 'CI', documentNumber: '8-123', issuingCountry: 'NI' };
const addresses = {
  face: 'https://identity/users/me/ekyc/live-facemaps',
  document: 'https://identity/users/me/ekyc/document-scans',
};

/**
 * Event of a FaceTec session: a scan with the back end's reply ("lost" if none arrives), or "closed" if the user closes
 * the scanner.
 */
type Event = [scan: 'face' | 'document', reply: 'closed' | 'lost' | { status?: number; body: object | null }];

/**
 * Without a code the reply is a success with an empty status list; with one, `success` is false.
 * So `face('ERR2', 'r', 400)` gives HTTP status 400, the code `EKYC-ENROLL-LIVE-FACE-MAP:ERR2` and
 * the blob "r".
 */
const judged = (code: string | undefined, scanResultBlob?: string, status = 200): Event[1] => ({
  status,
  body: { success: !code, status: code ? [{ code }] : [], body: { scanResultBlob } },
});
/**
 * `code &&` passes a missing code on as undefined. With the prefix alone, the text would be truthy
 * and the reply a refusal.
 */
const face = (code?: string, blob?: string, status?: number): Event => [
  'face',
  judged(code && `EKYC-ENROLL-LIVE-FACE-MAP:${code}`, blob, status),
];
const paper = (code?: string, blob?: string, status?: number): Event => [
  'document',
  judged(code && `EKYC-SCAN-DOCUMENT:${code}`, blob, status),
];

function setUp() {
  const api = testApi();
  const answers: string[] = [];
  let processor: FaceTecProcessor | undefined;
  // One table serves both the face and the document scan. Its numbers must agree with the `status`
  // that `play` sends: 0 for a finished scan, 3 for a cancelled one.
  const statuses = { SessionCompletedSuccessfully: 0, Success: 0, UserCancelled: 3 };
  window.FaceTecSDK = {
    FaceTecSessionStatus: statuses,
    FaceTecIDScanStatus: statuses,
    FaceTecSession: function (given: FaceTecProcessor) {
      processor = given;
    } as unknown as FaceTecSDK['FaceTecSession'],
    createFaceTecAPIUserAgentString: (id: string) => `kit ${id}`,
  } as unknown as FaceTecSDK;
  // Records the calls in order, for instance "on with b" for a next step with blob "b".
  // `uploadProgress` leaves no record, since `play` counts the entries.
  const callback = {
    proceedToNextStep: (blob: string | undefined) => answers.push(`on with ${blob}`),
    succeed: () => answers.push('succeed'),
    cancel: () => answers.push('cancel'),
    uploadProgress: () => undefined,
  };
  const play = async ([scan, reply]: Event, http: HttpTestingController) => {
    const count = answers.length;
    const result = { status: reply === 'closed' ? 3 : 0, sessionId: 's', faceScan: 'F', idScan: 'D' };
    if (scan === 'face') processor?.processSessionResultWhileFaceTecSDKWaits(result, callback);
    else processor?.processIDScanResultWhileFaceTecSDKWaits(result, callback);
    // For "closed" neither branch runs, as no upload is expected from a cancelled scan.
    if (reply === 'lost') http.expectOne(addresses[scan]).error(new ProgressEvent('error'));
    else if (reply !== 'closed') {
      const { status = 200, body } = reply;
      http.expectOne(addresses[scan]).flush(body, { status, statusText: 'x' });
    }
    // Waits for exactly one more entry than before the event, so the next event can't overtake the
    // processor. An event without a reaction fails here.
    await vi.waitFor(() => expect(answers).toHaveLength(count + 1));
  };
  return { ...api, answers, play, leave: () => processor?.onFaceTecSDKCompletelyDone() };
}

// The fake is global, so it is removed before another test can find it.
afterEach(() => {
  delete window.FaceTecSDK;
});

describe('a scan of face and document', () => {
  test.each<[string, Event[], answers: string[], outcome: string]>([
    ['is verified', [face(), paper(undefined, 'b')], ['succeed', 'on with b'], 'verified'],
    ['needs no document if the face is already known', [face('ERR21')], ['cancel'], 'verified'],
    [
      'is repeated when the back end asks for that',
      [face('ERR2', 'r'), face(), paper('ERR48', 'r')],
      ['on with r', 'succeed', 'on with r'],
      'verified',
    ],
    [
      'is repeated after a refusal that asks for that',
      [face('ERR2', 'r', 400), ['face', 'closed']],
      ['on with r', 'cancel'],
      'closed',
    ],
    ['fails with a face that is refused', [face('ERR5')], ['cancel'], 'failed'],
    ['fails with a document that is refused', [face(), paper('ERR1', 'b')], ['succeed', 'cancel'], 'failed'],
    ['fails without an answer', [face(), ['document', 'lost']], ['succeed', 'cancel'], 'failed'],
    ['fails with an empty answer', [['face', { body: null }]], ['cancel'], 'failed'],
    [
      'fails if the back end refuses without a reason',
      [face(), ['document', { body: { success: false } }]],
      ['succeed', 'cancel'],
      'failed',
    ],
    ['ends as closed when the user closes the scanner', [['face', 'closed']], ['cancel'], 'closed'],
    [
      "ends as closed between the document's two sides",
      [face(), paper(undefined, 'b'), ['document', 'closed']],
      ['succeed', 'on with b', 'cancel'],
      'closed',
    ],
  ])('%s', async (_, events, expected, outcome) => {
    const { http, answers, play, leave } = setUp();
    const end = TestBed.inject(PhotoIdProcessorService).initiatePhotoIdVerification('token', document);
    for (const event of events) await play(event, http);
    // Reports that the scanner is done, which has to happen before the outcome is awaited.
    leave();
    await expect(end).resolves.toBe(outcome);
    expect(answers).toEqual(expected);
  });
});

test('excludes data of the scan from the report of a failed upload', async () => {
  const { http, play, reports } = setUp();
  // The promise is left alone, because this test never ends the session and looks only at the
  // report of the upload.
  void TestBed.inject(PhotoIdProcessorService).initiatePhotoIdVerification('token', document);
  await play(face('ERR5', 'the-blob', 400), http);
  // Without this check, the next expectation would also pass if nothing had been reported.
  expect(reports()).toHaveLength(1);
  expect(JSON.stringify(reports())).not.toContain('the-blob');
});
