import { readFileSync } from 'node:fs';

/** Read the package id from the build, because each country and platform has a build of its own. */
const { PACKAGE_ID } = JSON.parse(readFileSync('dist/settings.json', 'utf8')) as { PACKAGE_ID: string };

export default {
  appId: PACKAGE_ID,
  appName: 'Kelda',
  webDir: 'dist',
  plugins: {
    // The app hides the splash screen once its first page is open. If the app can't start, the splash screen disappears
    // after five seconds and reveals the error message of the start page.
    SplashScreen: { launchShowDuration: 5000, backgroundColor: '#1b2f5b' },
  },
};
