/** The photo album that the app keeps on the device. */
export abstract class PhotoAlbum {
  /** Resolves once the image is there; rejects with `PermissionRefused` when the app may not write to the album. */
  abstract save(name: string, image: Blob): Promise<void>;
}
