// Plain Node, no packages: this is what runs before anything is installed.
import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('../..', import.meta.url));

export function fail(message) {
  console.error(`\n${message}`);
  process.exit(1);
}

const NEEDED = [20, 12];
const [major, minor] = process.versions.node.split('.').map(Number);
if (major < NEEDED[0] || (major === NEEDED[0] && minor < NEEDED[1])) {
  fail(`This needs Node ${NEEDED.join('.')} or later, and found ${process.versions.node}.`);
}

/** The project's own Node and tools come before the machine's. */
export const toolEnvironment = {
  ...process.env,
  PATH: join(root, 'node_modules/.bin') + delimiter + process.env.PATH,
  EXPO_OFFLINE: '1',
  EXPO_NO_TELEMETRY: '1',
};

/** Our own commands build for the devnet, whatever world a .env file beside them names. */
export const forDevnet = (port = 4600) => ({
  EXPO_PUBLIC_DEVNET: `http://localhost:${port}`,
  EXPO_NO_DOTENV: '1',
});

export function start(command, args, options = {}) {
  return spawn(command, args, {
    cwd: options.cwd ?? root,
    env: { ...toolEnvironment, ...options.env },
    stdio: options.stdio ?? 'inherit',
    shell: process.platform === 'win32',
  });
}

/** Runs a tool to its end and gives its exit code. Whoever stops this process stops the tool first. */
export function run(command, args, options) {
  return new Promise((resolve) => {
    const child = start(command, args, options);
    let isStopped = false;
    const stop = () => {
      isStopped = true;
      child.kill(options?.stopSignal);
    };
    const signals = ['SIGINT', 'SIGTERM'];
    signals.forEach((signal) => process.on(signal, stop));
    const end = (code) => {
      signals.forEach((signal) => process.off(signal, stop));
      if (isStopped) process.exit(130);
      resolve(code);
    };
    child.on('error', (error) => {
      console.error(`Could not start ${command}: ${error.message}`);
      end(1);
    });
    child.on('exit', (code) => end(code ?? 1));
  });
}

/** npm does not pass on a signal that only it received: then this process loses its parent. */
export function whenAbandoned(stop) {
  const parent = process.ppid;
  setInterval(() => process.ppid === parent || stop(), 1000).unref();
}

/** Is there from an installation's beginning to its end. npm believes in packages that it left half written. */
const unfinished = join(root, '.cache/installing');

const changedAt = (path) => statSync(join(root, path)).mtimeMs;
const whatIsInstalled = () => [
  'package-lock.json',
  'patches',
  ...readdirSync(join(root, 'patches')).map((name) => `patches/${name}`),
];

export async function ensureInstalled() {
  const installed = 'node_modules/.package-lock.json';
  const isWhole = existsSync(join(root, installed)) && !existsSync(unfinished);
  if (isWhole && whatIsInstalled().every((path) => changedAt(path) <= changedAt(installed))) return;
  console.log('Installing the packages this project needs (about a minute, only once)…');
  const install = (command) =>
    run('npm', [command, '--no-audit', '--no-fund', '--loglevel=error'], {
      stopSignal: 'SIGKILL', // asked politely, it may go on for a minute; what it leaves is made anew
    });
  const isBegun = existsSync(unfinished);
  mkdirSync(dirname(unfinished), { recursive: true });
  writeFileSync(unfinished, '');
  if (isBegun || (await install('install')) !== 0) {
    // A package that was patched otherwise before takes the new patch only when it is made anew
    console.log('Installing all packages anew…');
    if ((await install('ci')) !== 0) {
      fail(
        'The packages could not be installed. Is the npm registry reachable? See the lines above.',
      );
    }
  }
  rmSync(unfinished);
}
