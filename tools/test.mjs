// `npm test`: installs what is missing, then runs every check that a change must pass.
import { spawnSync } from 'node:child_process';
import { installPackages, run } from './setup.mjs';

installPackages();

if (spawnSync('npx', ['tsx', 'tools/find-chromium.ts']).status !== 0) {
  const canInstall = process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0;
  if (!canInstall) {
    console.error('The browser tests need Chromium: install it, or name it in CHROMIUM_PATH.');
    process.exit(1);
  }
  process.env.DEBIAN_FRONTEND = 'noninteractive';
  run('apt-get', 'update', '-qq');
  // Without any font the pages would have no text to see.
  run('apt-get', 'install', '-y', '-qq', '--no-install-recommends', 'chromium', 'fonts-dejavu-core');
}

for (const step of ['texts', 'types', 'lint', 'unit', 'build', 'e2e']) {
  console.log(`\n== ${step}`);
  run('npm', 'run', '--silent', step);
}
