/** Photo album of the device, in which the app saves images such as the QR code of a payment. */
export abstract class PhotoAlbum {
  /** Saves an image. Rejects with `PermissionRefused` if the app may not write to the album. */
  abstract save(name: string, image: Blob): Promise<void>;
}
