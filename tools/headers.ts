// `npm run headers`: prints the HTTP headers that a web server must send with the app's files. They depend on the
// settings of the deployment.
import { readFileSync } from 'node:fs';
import { siteHeaders } from './site-headers';

const settings = JSON.parse(readFileSync(process.argv[2] ?? 'dist/settings.json', 'utf8'));
for (const [name, value] of Object.entries(siteHeaders(settings))) console.log(`${name}: ${value}`);
