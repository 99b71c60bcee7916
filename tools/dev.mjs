// `npm run dev`: serves the app with its sandbox. When a source file is saved, the browser soon shows the change.
import { spawn } from 'node:child_process';
import { installPackages, run } from './setup.mjs';

installPackages();
run('npm', 'run', '--silent', 'texts');

const port = Number(process.env.PORT ?? 4200);
const children = [];
function start(command, args, env) {
  const child = spawn(command, args, { stdio: 'inherit', env: { ...process.env, ...env } });
  // If the sandbox or the app's server ends, end the other, too, because neither is useful alone.
  child.on('exit', (code) => {
    for (const other of children) other.kill();
    process.exitCode = code ?? 0;
  });
  children.push(child);
}

const behind = { PORT: String(port + 1) };
start('npx', ['tsx', 'sandbox/main.ts'], { ...behind, DEV_PORT: String(port) });
start('npx', ['ng', 'serve', '--port', String(port)], { SANDBOX_PORT: behind.PORT });
