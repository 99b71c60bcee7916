// `npm run headers`: prints the HTTP headers that a web server must send with a deployment's files. They depend on its
// settings.
import { readFileSync } from 'node:fs';
import { siteHeaders } from './site-headers';

const settings = JSON.parse(readFileSync(process.argv[2] ?? 'dist/settings.json', 'utf8'));
for (const [name, value] of Object.entries(siteHeaders(settings))) console.log(`${name}: ${value}`);
