/*
 * Simulates the proof that an identity document belongs to a customer. Both ways end by setting
 * "documentVerified" on the customer's own document object, after which further attempts for it
 * are refused. The questions take one answer. The scan takes a session token first, then a face
 * and then a document, each sent with that token. Wrong answers and session tokens are kept in
 * memory for as long as these routes exist.
 */
import { randomUUID } from 'node:crypto';
import type { IdentificationDocument, IdentityResponse } from '@core/records/identity';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { refusal, requireTrace, requireWord, unsuccessful, success } from '../back-ends/identity-answers';
import { button, link } from '../back-ends/values';
import { Refusal, refuse } from '../http/endpoints';
import { CODE } from '../world/messages';
import { faceTecSdk } from './facetec-sdk';

/** Number of wrong answers after which the security questions for a document are locked. */
const TRIES = 3;

/**
 * Declares the endpoints that verify that an identity document belongs to the customer, with security questions or a
 * scan of face and document.
 */
export function identityVerificationRoutes({ app, content, identity, outside, world }: BackEnds): void {
  const path = '/api/v2.0/user/document/:country/:type/:number';
  // The key is the document object itself, so the count holds only while the customer's list keeps
  // the same objects.
  const wrongAnswers = new Map<IdentificationDocument, number>();

  app.get(`${path}/verificationmethods?_format=json`, (call) => {
    // Called only for its refusals: an unknown or verified document gets an error instead of a
    // choice of methods.
    unverified(call, call.path['type'], call.path['number']);
    return {
      config: {
        title: { value: 'Verifica tu documento', show: true },
        description: '<p>Elige cómo quieres demostrar que el documento <b>es tuyo</b>.</p>',
        actions: {
          photoId: link('Con una foto de tu documento y de tu rostro'),
          securityQuestions: link('Con preguntas sobre tus servicios'),
        },
      },
    };
  });

  content.get(`${path}/verification?_format=json`, (call) => {
    const document = unverified(call, call.path['type'], call.path['number']);
    // The count starts at 0, so the third wrong answer makes this true and the page shows the
    // message instead of an empty text.
    const isOver = (wrongAnswers.get(document) ?? 0) >= TRIES;
    const formattedValue = isOver ? 'Ya usaste tus intentos de hoy. Vuelve mañana o elige otro método.' : '';
    return {
      data: { result: { value: isOver, formattedValue } },
      config: {
        title: { value: 'Preguntas de seguridad', show: true },
        forms: {
          description: { value: 'Responde sobre los servicios que están a nombre de este documento.', show: true },
          billingType: {
            label: '¿Cómo pagas tu servicio?',
            show: true,
            options: ['Prepago', 'Postpago', 'Hogar'].map((label) => ({ value: label.toLowerCase(), label })),
          },
          idType: { label: '¿A qué número está tu servicio?', placeholder: 'Línea o contrato', show: true },
          invoiceId: { label: '¿Qué número tiene tu última factura?', placeholder: 'Seis dígitos', show: true },
        },
        actions: { continue: button('Verificar') },
      },
    };
  });

  content.put(`${path}/verification?_format=json`, (call) => {
    const document = unverified(call, call.path['type'], call.path['number']);
    // All three answers must be filled in, but only the invoice number decides the result.
    const { billingType, invoiceId } = call.requireFields('billingType', 'idType', 'invoiceId');
    if (!['prepago', 'postpago', 'hogar'].includes(billingType)) throw refuse(400, 'Elige una de las respuestas.');
    const isRight = invoiceId === CODE;
    // A wrong answer is no error: the call succeeds with the value false, and the count for this
    // document rises by one.
    if (isRight) document.documentVerified = true;
    else wrongAnswers.set(document, (wrongAnswers.get(document) ?? 0) + 1);
    const formattedValue = isRight ? 'Tu documento fue verificado.' : 'Tus respuestas no coinciden con nuestros datos.';
    return { data: { result: { value: isRight, formattedValue } } };
  });

  // Tokens are never removed, because the face scan, its repetitions and the document scan all use
  // the same one.
  const sessions = new Set<unknown>();

  identity.post('/users/me/ekyc/session-tokens', (call) => {
    requireWord(call, 'country', world.country);
    requireTrace(call);
    const sessionToken = randomUUID();
    sessions.add(sessionToken);
    return success({ sessionToken });
  });

  /**
   * Returns the document to verify and the pictures of the scan. Each picture is only a word, which depends on the
   * button that was pressed in the simulated FaceTec SDK.
   */
  const scanOf = (call: CustomerCall, ...pictures: string[]) => {
    // The simulated SDK builds its user agent string with this prefix, so the header shows that
    // the client asked the SDK for it.
    if (!call.header('x-user-agent')?.startsWith('facetec-sdk'))
      throw refuse(400, 'The header "x-user-agent" is not the SDK\'s');
    requireWord(call, 'country', world.country);
    requireTrace(call);
    const { documentType, documentNumber } = call.within('document').requireFields('documentType', 'documentNumber');
    const ekyc = call.within('ekyc').requireFields('sessionToken', ...pictures);
    // The session is checked before the document is looked up, so a call with an unknown token
    // gets 403 even if the document doesn't exist.
    if (!sessions.has(ekyc.sessionToken)) throw refusal(403, 'EKYC:ERR1', 'La sesión no existe');
    return { document: unverified(call, documentType, documentNumber), ekyc };
  };
  // The blob "again" makes the simulated SDK repeat the current step when the client hands it
  // over. Any other blob given to proceedToNextStep closes the scan.
  const scanAgainAnswer = (code: string) => ({
    success: false,
    status: [{ code, errorDetails: 'La imagen es borrosa' }],
    body: { scanResultBlob: 'again' },
  });

  identity.post('/users/me/ekyc/live-facemaps', (call): IdentityResponse => {
    const { document, ekyc } = scanOf(call, 'faceScan', 'auditTrailImage', 'lowQualityAuditTrailImage');
    // The word comes from the button pressed in the SDK: "Rostro borroso" sends "blurred", for
    // example. "Mi rostro" sends "clear", which has no case of its own and reaches the default.
    switch (ekyc.faceScan) {
      case 'blurred':
        // Ask for another scan with an error status, as the real back end sometimes does.
        throw new Refusal(400, scanAgainAnswer('EKYC-ENROLL-LIVE-FACE-MAP:ERR2'));
      case 'stranger':
        throw refusal(400, 'EKYC-ENROLL-LIVE-FACE-MAP:ERR5', 'El rostro no coincide');
      // A known face verifies the document at once, without a document scan, although the answer
      // is marked as unsuccessful.
      case 'known':
        document.documentVerified = true;
        return unsuccessful('EKYC-ENROLL-LIVE-FACE-MAP:ERR21', 'El rostro ya está registrado');
      // The face alone doesn't verify anything yet; the document scan has to follow.
      default:
        return success({ scanResultBlob: 'next' });
    }
  });

  identity.post('/users/me/ekyc/document-scans', (call): IdentityResponse => {
    const { document, ekyc } = scanOf(call, 'idScan', 'idScanFrontImage');
    // The same answer as for a blurred face, but returned normally instead of thrown with status
    // 400, so clients meet both forms.
    if (ekyc.idScan === 'blurred') return scanAgainAnswer('EKYC-SCAN-DOCUMENT:ERR48');
    if (ekyc.idScan === 'stranger') throw refusal(400, 'EKYC-SCAN-DOCUMENT:ERR1', 'El documento no coincide');
    // From here on, another scan of this document is refused with 409, even with the same session
    // token.
    document.documentVerified = true;
    return success({ scanResultBlob: 'done' });
  });

  outside.get('/backend/facetec-sdk.js', () => {
    return new Response(faceTecSdk, { headers: { 'content-type': 'text/javascript; charset=utf-8' } });
  });
}

/**
 * The path must stay equal to that of the route above, or the app can't load the script.
 */
export const identityVerificationSettings = (origin: string) => ({
  faceTecScriptUrl: `${origin}/backend/facetec-sdk.js`,
});

/** Returns the customer's document. Refuses an unknown one, and one that is already verified. */
function unverified({ customer }: CustomerCall, type: string, number: string): IdentificationDocument {
  // Type and number must both match exactly, and only the caller's own documents are searched. A
  // document of another customer thus looks the same as one that doesn't exist.
  const document = customer.documents.find(
    ({ documentType, documentNumber }) => documentType === type && documentNumber === number,
  );
  if (!document) throw refuse(404, 'Este documento no está asociado a tu usuario.');
  if (document.documentVerified) throw refuse(409, 'Este documento ya está verificado.');
  return document;
}
