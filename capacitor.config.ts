import { readFileSync } from 'node:fs';

/** Each country and platform has a build of its own: `dist/settings.json` says which. */
const { PACKAGE_ID } = JSON.parse(readFileSync('dist/settings.json', 'utf8')) as { PACKAGE_ID: string };

export default {
  appId: PACKAGE_ID,
  appName: 'Kelda',
  webDir: 'dist',
  plugins: {
    // The app hides it when its first page is open. If it can't start, the page beneath says so.
    SplashScreen: { launchShowDuration: 5000, backgroundColor: '#1b2f5b' },
  },
};
