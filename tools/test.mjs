// `npm test`: installs what is missing, then runs every check that a change must pass.
import { spawnSync } from 'node:child_process';
import { installPackages, run } from './setup.mjs';

installPackages();
installBrowser();

for (const step of ['texts', 'types', 'lint', 'unit', 'build', 'e2e']) {
  console.log(`\n== ${step}`);
  run('npm', 'run', '--silent', step);
}

/** The quick one, if the system has it; any Chromium will do. */
function installBrowser() {
  const find = () => spawnSync('npx', ['tsx', 'tools/find-chromium.ts'], { encoding: 'utf8' }).stdout.trim();
  const found = find();
  if (process.env.CHROMIUM_PATH === found || found.endsWith('headless-shell')) return;

  const apt = (...words) =>
    spawnSync('apt-get', ['-qq', ...words], { stdio: ['ignore', 'ignore', 'inherit'] }).status === 0;
  // Without any font the pages would have no text to see.
  const install = (name) => apt('install', '-y', '--no-install-recommends', name, 'fonts-dejavu-core');
  if (process.getuid?.() === 0 && apt('--version')) {
    process.env.DEBIAN_FRONTEND = 'noninteractive';
    apt('update');
    if (!install('chromium-headless-shell') && !found) install('chromium');
  }
  if (find()) return;
  console.error('The browser tests need Chromium: install it, or name it in CHROMIUM_PATH.');
  process.exit(1);
}
