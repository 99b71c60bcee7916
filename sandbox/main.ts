/*
 * Starts a sandbox with settings from environment variables, then prints its address and the
 * customers who can sign in. A wrong COUNTRY or DEVICE ends the process with the code 1 before a
 * sandbox is created. The printed country comes from the sandbox's state, so it is also right if
 * COUNTRY is unset.
 */
import { fileURLToPath } from 'node:url';
import type { CountryCode } from '@core/names/countries';
import { countryRules, DiallingCode } from '../src/app/core/names/countries';
import { createSandbox } from './server';
import { PASSWORD } from './world/customers';

const country = process.env['COUNTRY']?.toUpperCase();
if (country && !(country in countryRules)) {
  console.error(`COUNTRY is one of ${Object.keys(countryRules).join(', ')}, not ${country}.`);
  process.exit(1);
}

const wanted = process.env['DEVICE']?.toLowerCase();
/**
 * Searching the list of literals also narrows the type, which `createSandbox` receives without a
 * cast.
 */
const device = (['android', 'ios'] as const).find((name) => name === wanted);
if (wanted && !device) {
  console.error(`DEVICE is android or ios, not ${wanted}.`);
  process.exit(1);
}

const auth0 = process.env['AUTH0'] === 'true';
// `npm run dev` serves the app from its sources, so the sandbox only needs the files in public/.
const devPort = process.env['DEV_PORT'];
const dist = devPort && fileURLToPath(new URL('../public', import.meta.url));
const sandbox = createSandbox({ country: country as CountryCode | undefined, auth0, device, dist });
const port = Number(process.env['PORT'] ?? 4200);
/**
 * The handler ends the process, so the lines below run only with a sandbox that has started.
 */
const address = await sandbox.start(port).catch((error: NodeJS.ErrnoException) => {
  console.error(error.code === 'EADDRINUSE' ? `Port ${port} is taken: name another in PORT.` : error);
  process.exit(1);
});
const { state } = sandbox;
const prefix = DiallingCode[state.country];
/**
 * A customer without an email is listed by their user name.
 */
const customers = state.customers.map(({ user, email = user, phone = '', password, lines }) => {
  const labels = lines.map(({ account }) => account.displayLabel).join(', ');
  // Cuts the dialling code off by its length: with the prefix "502", "50212345678" is printed as
  // "12345678".
  return `  ${email.padEnd(26)}${phone.slice(prefix.length).padEnd(12)}${labels || 'no accounts'}${password ? '' : ' (no password)'}`;
});
const facts = [`country: ${state.country}`, auth0 && 'signs in through Auth0', device && `on ${device}`].filter(
  Boolean,
);
console.log(`
Kelda runs at ${devPort ? `http://localhost:${devPort}` : address} (${facts.join(', ')})

Sign in with the password ${PASSWORD} as
${customers.join('\n')}
`);
