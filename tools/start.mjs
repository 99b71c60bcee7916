// `npm start`: installs what is missing, builds the app and serves it with its sandbox.
import { installPackages, run } from './setup.mjs';

installPackages();
run('npm', 'run', '--silent', 'build');
run('npm', 'run', '--silent', 'sandbox');
