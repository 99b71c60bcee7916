/*
 * Builds the settings object with which the FaceTec SDK is initialized, and holds the upload
 * texts. The settings pass through three steps on one object: name patterns restyle the SDK's
 * defaults, fixed groups of settings are laid over them, and the sound files come last. Because
 * later steps overwrite earlier ones, their order decides which value stays.
 */
import type { FaceTecCustomization, FaceTecSDK } from './face-tec-sdk';

/** Texts that the FaceTec SDK shows while it uploads a document's pictures and data. */
export const FaceTecUploadTexts = {
  frontSideUploadStarted: 'Enviando el frente<br/>de tu documento',
  frontSideStillUploading: 'Seguimos enviando…<br/>Tu conexión es lenta',
  frontSideUploadCompleteAwaitingResponse: 'Imagen enviada',
  frontSideUploadCompleteAwaitingProcessing: 'Revisando el frente<br/>de tu documento',
  backSideUploadStarted: 'Enviando el reverso<br/>de tu documento',
  backSideStillUploading: 'Seguimos enviando…<br/>Tu conexión es lenta',
  backSideUploadCompleteAwaitingResponse: 'Imagen enviada',
  backSideUploadCompleteAwaitingProcessing: 'Revisando el reverso<br/>de tu documento',
  userConfirmedInfoUploadStarted: 'Enviando tus datos',
  userConfirmedInfoStillUploading: 'Seguimos enviando…<br/>Tu conexión es lenta',
  userConfirmedInfoUploadCompleteAwaitingResponse: 'Datos enviados',
  userConfirmedInfoUploadCompleteAwaitingProcessing: 'Revisando tus datos',
} as const;

const [blue, white] = ['#1B2F5B', '#FFFFFF'];

/**
 * Values for the string settings of the FaceTec SDK, such as fonts and colours. Each pattern selects settings by name,
 * and the first pattern that matches counts.
 */
const looks: [name: RegExp, value: string][] = [
  [/font$/i, "'robotoregular', Helvetica, sans-serif"],
  [/shadow$/i, 'none'],
  [/cornerRadius$/i, '10px'],
  [/background\w*colou?rs?$/i, blue],
  [/colou?r$/i, white],
];

/**
 * Returns the settings of the FaceTec SDK: its defaults in the app's colours, the app's changes to its behaviour, and
 * spoken guidance.
 */
export function getCustomization(sdk: FaceTecSDK): FaceTecCustomization {
  // A new object on each call, so the changes below stay out of any object returned earlier.
  const customization = new sdk.FaceTecCustomization();
  for (const group of Object.values(customization)) {
    for (const [name, former] of Object.entries(group ?? {})) {
      // The order of `looks` matters here: a name such as `backgroundColor` fits both colour
      // patterns and gets blue, because the background pattern stands first. `borderColor` fits
      // only the last one and gets white.
      const look = looks.find(([pattern]) => pattern.test(name));
      // Replaces strings only. A numeric corner radius or an undefined setting keeps its default,
      // even if its name matches.
      if (group && look && typeof former === 'string') group[name] = look[1];
    }
  }
  // Must follow the loop above, so that these explicit values win over the patterns.
  for (const [name, settings] of Object.entries(behaviour(sdk))) {
    // Merges into the group, which keeps its other settings. A group that the SDK's defaults lack
    // is created first.
    Object.assign((customization[name] ??= {}), settings);
  }
  return setVocalGuidanceSoundFiles(customization);
}

/**
 * A function rather than a constant, because the button location is a value of the loaded SDK.
 */
const behaviour = (sdk: FaceTecSDK): FaceTecCustomization => ({
  overlayCustomization: { showBrandingImage: false, brandingImage: '' },
  cancelButtonCustomization: { location: sdk.FaceTecCancelButtonLocation.TopLeft },
  idScanCustomization: { showSelectionScreenDocumentImage: true },
  ovalCustomization: {
    strokeWidth: 1,
    progressColor1: 'transparent',
    progressColor2: 'transparent',
    progressStrokeWidth: 0,
  },
  resultScreenCustomization: { customActivityIndicatorImage: '', customActivityIndicatorRotationInterval: '1s' },
  guidanceCustomization: {
    retryScreenSlideshowImages: [],
    retryScreenSlideshowInterval: '1500ms',
    enableRetryScreenSlideshowShuffle: true,
  },
  initialLoadingAnimationCustomization: { animationRelativeScale: 1 },
});

function setVocalGuidanceSoundFiles(customization: FaceTecCustomization): FaceTecCustomization {
  // For example, `uploading` becomes
  // `/assets/facetec/core-sdk/Vocal_Guidance_Audio_Files/uploading_sound_file.mp3`.
  const file = (name: string) => `/assets/facetec/core-sdk/Vocal_Guidance_Audio_Files/${name}_sound_file.mp3`;
  Object.assign((customization['vocalGuidanceCustomization'] ??= {}), {
    mode: 1,
    pleaseFrameYourFaceInTheOvalSoundFile: file('please_frame_your_face'),
    pleaseMoveCloserSoundFile: file('please_move_closer'),
    pleaseRetrySoundFile: file('please_retry'),
    uploadingSoundFile: file('uploading'),
    facescanSuccessfulSoundFile: file('facescan_successful'),
    pleasePressTheButtonToStartSoundFile: file('please_press_button'),
  });
  // The same object that came in, changed in place.
  return customization;
}
