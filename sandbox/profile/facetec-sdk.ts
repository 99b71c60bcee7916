/**
 * Script that simulates the FaceTec SDK, which scans faces and documents. Its buttons determine what the camera sees,
 * and the blobs in the back end's answers determine the next step.
 */
export const faceTecSdk = `(() => {
const FaceTecSessionStatus = { SessionCompletedSuccessfully: 0, UserCancelled: 3 };
const FaceTecIDScanStatus = { Success: 0, UserCancelled: 2 };
let look, texts;

const face = {
  title: 'Mira a la cámara',
  scans: { 'Mi rostro': 'clear', 'Rostro borroso': 'blurred', 'Otra persona': 'stranger', 'Rostro ya conocido': 'known' },
  result: (seen) => ({ faceScan: seen, auditTrail: ['picture'], lowQualityAuditTrail: ['small picture'] }),
  operation: 'processSessionResultWhileFaceTecSDKWaits',
  statuses: FaceTecSessionStatus,
};
const idCard = {
  title: 'Muestra tu documento',
  scans: { 'Mi documento': 'clear', 'Documento borroso': 'blurred', 'Otro documento': 'stranger' },
  result: (seen) => ({ idScan: seen, frontImages: ['front'], backImages: [] }),
  operation: 'processIDScanResultWhileFaceTecSDKWaits',
  statuses: FaceTecIDScanStatus,
};

class FaceTecSession {
  constructor(processor, sessionToken) {
    if (!look || !sessionToken) throw new Error('The SDK is not ready');
    this.processor = processor;
    this.screen = document.createElement('dialog');
    this.screen.id = 'faceTecSdk';
    const { backgroundColor, textFont } = look.guidanceCustomization;
    this.screen.style = 'width:100vw;height:100dvh;max-width:none;max-height:none;border:0;text-align:center;color:white;' +
      'background:' + backgroundColor + ';font-family:' + textFont;
    // The Escape key must not close the scan, because the scan has a button for that, like the real SDK.
    this.screen.oncancel = (event) => event.preventDefault();
    document.body.append(this.screen);
    this.screen.showModal();
    new Audio(look.vocalGuidanceCustomization.pleaseFrameYourFaceInTheOvalSoundFile).play().catch(() => undefined);
    this.ask(face);
  }
  show(title, buttons) {
    this.screen.innerHTML = '<h2 style="color:white;margin-top:20vh"></h2><progress hidden max="1"></progress>';
    this.screen.firstChild.textContent = title;
    for (const [label, press] of buttons) {
      const button = document.createElement('button');
      Object.assign(button, { textContent: label, onclick: press });
      button.style = 'display:block;margin:16px auto;padding:12px 24px;border:1px solid;border-radius:24px;color:white';
      this.screen.append(button);
    }
  }
  ask(step) {
    const scanned = Object.entries(step.scans).map(([label, seen]) => [label, () => this.hand(step, 0, step.result(seen))]);
    const closed = step.statuses.UserCancelled;
    this.show(step.title, [...scanned, ['Cerrar', () => this.hand(step, closed, {})]]);
  }
  hand(step, status, result) {
    this.show(texts[0].replace('<br/>', ' '), []);
    const progress = this.screen.querySelector('progress');
    const end = () => {
      this.screen.remove();
      this.processor.onFaceTecSDKCompletelyDone();
    };
    this.processor[step.operation]({ status, sessionId: 'session', ...result }, {
      uploadProgress: (part) => Object.assign(progress, { hidden: false, value: part }),
      succeed: () => this.ask(idCard),
      cancel: end,
      proceedToNextStep: (blob) => (blob === 'again' ? this.ask(step) : end()),
    });
  }
}

window.FaceTecSDK = {
  FaceTecSessionStatus,
  FaceTecIDScanStatus,
  FaceTecSession,
  FaceTecCancelButtonLocation: { TopLeft: 1 },
  FaceTecCustomization: class {
    guidanceCustomization = { backgroundColor: '', textFont: '' };
    vocalGuidanceCustomization = { mode: 0 };
  },
  createFaceTecAPIUserAgentString: (sessionId) => 'facetec-sdk ' + sessionId,
  async initialize({ customization, uploadTexts }) {
    await new Promise((ready) => setTimeout(ready, 300));
    [look, texts] = [customization, uploadTexts];
  },
};
})();`;
