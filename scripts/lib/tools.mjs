// Must not import any packages, as it runs before they are installed.
import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('../..', import.meta.url));

export function fail(message) {
  console.error(`\n${message}`);
  process.exit(1);
}

const REQUIRED_NODE = [20, 12];
const [major, minor] = process.versions.node.split('.').map(Number);
if (major < REQUIRED_NODE[0] || (major === REQUIRED_NODE[0] && minor < REQUIRED_NODE[1])) {
  fail(`This needs Node ${REQUIRED_NODE.join('.')} or later, and found ${process.versions.node}.`);
}

/** Prefers the project's own Node and tools. */
export const toolEnvironment = {
  ...process.env,
  PATH: join(root, 'node_modules/.bin') + delimiter + process.env.PATH,
  EXPO_OFFLINE: '1',
  EXPO_NO_TELEMETRY: '1',
};

/** Settings for the devnet, which override any .env file. */
export const devnetSettings = (port = 4600) => ({
  EXPO_PUBLIC_DEVNET: `http://localhost:${port}`,
  EXPO_NO_DOTENV: '1',
});

/** Tests expect English amounts and dates. Node formats them in the language that is set when it starts. */
export const testSettings = { LC_ALL: 'en_US.UTF-8' };

export function start(command, args, options = {}) {
  return spawn(command, args, {
    cwd: options.cwd ?? root,
    env: { ...toolEnvironment, ...options.env },
    stdio: options.stdio ?? 'inherit',
    shell: process.platform === 'win32',
  });
}

/** Runs a command and resolves to its exit code. A signal that stops this process stops the command first. */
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

/** npm doesn't pass on a signal that only it received, so this watches whether the parent process is gone. */
export function onParentExit(stop) {
  const parent = process.ppid;
  setInterval(() => process.ppid === parent || stop(), 1000).unref();
}

/** Exists during an installation. npm doesn't notice packages that an interrupted installation left incomplete. */
const installingMarker = join(root, '.cache/installing');

const changedAt = (path) => statSync(join(root, path)).mtimeMs;
const installationInputs = () => [
  'package-lock.json',
  'patches',
  ...readdirSync(join(root, 'patches')).map((name) => `patches/${name}`),
];

export async function ensureInstalled() {
  const installed = 'node_modules/.package-lock.json';
  const wasInterrupted = existsSync(installingMarker);
  const isInstalled = existsSync(join(root, installed)) && !wasInterrupted;
  const changed = isInstalled
    ? installationInputs().filter((path) => changedAt(path) > changedAt(installed))
    : [];
  if (isInstalled && changed.length === 0) return;
  console.log('Installing the packages this project needs (about a minute, only once)…');
  const install = (command) =>
    // The tools are also needed where NODE_ENV is "production", as in a build
    run('npm', [command, '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'], {
      stopSignal: 'SIGKILL', // other signals may take a minute; incomplete packages are reinstalled next time
    });
  mkdirSync(dirname(installingMarker), { recursive: true });
  writeFileSync(installingMarker, '');
  // A changed patch can only be applied to a freshly installed package
  const needsAll = wasInterrupted || changed.some((path) => path.startsWith('patches'));
  if (needsAll || (await install('install')) !== 0) {
    console.log('Reinstalling all packages…');
    if ((await install('ci')) !== 0) {
      fail(
        'The packages could not be installed. Is the npm registry reachable? See the lines above.',
      );
    }
  }
  rmSync(installingMarker);
}
