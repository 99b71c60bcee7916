// Declares the files of node-forge that the app loads one by one. The package's own types only describe it as a whole.
declare module 'node-forge/lib/forge.js' {
  import * as forge from 'node-forge';
  export default forge;
}
