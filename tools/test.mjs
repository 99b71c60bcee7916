// `npm test`: installs what is missing, then runs every check that a change must pass.
import { spawnSync } from 'node:child_process';
import { stripVTControlCharacters } from 'node:util';
import { installPackages, run } from './setup.mjs';

installPackages();
installBrowsers();

for (const step of ['texts', 'types', 'lint', 'unit', 'build']) runQuietly(step);
console.log('== e2e');
run('npm', 'run', '--silent', 'e2e');

/**
 * Runs a script of package.json. Prints its whole output if it fails. If it passes, prints only its duration, totals
 * and warnings.
 */
function runQuietly(script) {
  console.log(`== ${script}`);
  const start = Date.now();
  const { status, stdout } = spawnSync(`npm run --silent ${script} 2>&1`, {
    shell: true,
    encoding: 'utf8',
    maxBuffer: Infinity,
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  if (status !== 0) {
    console.log(stdout);
    process.exit(status ?? 1);
  }
  const lines = stripVTControlCharacters(stdout).split('\n');
  for (const line of lines.filter((text) => /^ *(Test Files|Tests|First load)\b|\[WARNING\]/.test(text)))
    console.log(line);
  console.log(`Passed in ${Math.round((Date.now() - start) / 1000)} s\n`);
}

/**
 * Installs the browsers for the e2e tests if they are missing and the system allows it. Most tests run in the headless
 * shell, which is faster. A complete Chromium can run all of them. The tests in e2e/webkit are left out if the system has
 * no WebKit, except in CI.
 */
function installBrowsers() {
  const find = () => spawnSync('npx', ['tsx', 'tools/missing-browsers.ts'], { encoding: 'utf8' }).stdout.split('\n');
  const missing = find().filter(Boolean);
  if (!missing.length) return;

  const apt = (...words) =>
    spawnSync('apt-get', ['-qq', ...words], { stdio: ['ignore', 'ignore', 'inherit'] }).status === 0;
  if (process.getuid?.() === 0 && apt('--version')) {
    process.env.DEBIAN_FRONTEND = 'noninteractive';
    apt('update');
    // Also install a font, because browsers show no text on a machine that has none.
    for (const name of missing) apt('install', '-y', '--no-install-recommends', name, 'fonts-dejavu-core');
  }
  const stillMissing = find().filter((name) => name && name !== 'chromium-headless-shell');
  if (stillMissing.includes('chromium')) {
    console.error('The browser tests need Chromium: install it, or name it in CHROMIUM_PATH.');
    process.exit(1);
  }
  if (!stillMissing.length) return;
  console.error(`The tests in WebKit need the packages ${stillMissing.join(' and ')}.`);
  if (process.env.CI) process.exit(1);
  console.error('They are left out.');
}
