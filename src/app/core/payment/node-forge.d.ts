// The types describe the package as a whole, but the app loads only the files that it needs.
declare module 'node-forge/lib/forge.js' {
  import * as forge from 'node-forge';
  export default forge;
}
