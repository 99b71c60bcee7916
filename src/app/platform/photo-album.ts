/** The photo album that the app keeps on the device. */
export abstract class PhotoAlbum {
  /** Resolves when the image is saved; rejects with `PermissionRefused` if the app may not write to the album. */
  abstract save(name: string, image: Blob): Promise<void>;
}
