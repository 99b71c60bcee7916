// `npm run headers`: prints what a web server sends along with a deployment's files, by its settings.
import { readFileSync } from 'node:fs';
import { siteHeaders } from './site-headers';

const settings = JSON.parse(readFileSync(process.argv[2] ?? 'dist/settings.json', 'utf8'));
for (const [name, value] of Object.entries(siteHeaders(settings))) console.log(`${name}: ${value}`);
