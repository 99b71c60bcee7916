/** Photo album that the app keeps on the device. */
export abstract class PhotoAlbum {
  /** Saves an image. Rejects with `PermissionRefused` if the app may not write to the album. */
  abstract save(name: string, image: Blob): Promise<void>;
}
