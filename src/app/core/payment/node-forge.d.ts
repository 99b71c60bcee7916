// Declares the type of a single file of the encryption library node-forge, because the package only has types for the
// whole library.
declare module 'node-forge/lib/forge.js' {
  import * as forge from 'node-forge';
  export default forge;
}
