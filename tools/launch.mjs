// Starts every command: `node tools/launch.mjs test` runs tools/test.ts. It installs the packages first, the one
// that runs TypeScript among them, and so is the only program here that isn't written in it.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const at = (path) => fileURLToPath(new URL(`../${path}`, import.meta.url));
const packages = (file) => JSON.parse(readFileSync(at(file), 'utf8')).packages;

function fail(message) {
  console.error(`\n${message}`);
  process.exit(1);
}

/** Whether every package of the lock file stands in node_modules in its version. */
function isInstalled() {
  // npm keeps this list of what it has installed.
  const kept = 'node_modules/.package-lock.json';
  if (!existsSync(at(kept))) return false;
  const installed = packages(kept);
  return Object.entries(packages('package-lock.json')).every(
    ([path, { version, optional, peer }]) =>
      path === '' || optional || peer || installed[path]?.version === version,
  );
}

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  fail(`Quorravel needs Node.js 20.19 or newer; this is ${process.versions.node}.`);
}

if (!isInstalled()) {
  console.log('Installing packages …');
  const how = existsSync(at('node_modules')) ? 'install' : 'ci';
  const { status } = spawnSync('npm', [how, '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: at(''),
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) fail('The packages could not be installed.');
}

// npm and its shell die of a signal without passing it on, so their end is the command's SIGTERM. A terminal that
// closes ends them, too, and its own signal, which may come twice, would cut the command short.
const NPM = '--npm=';
const npm = Number(process.argv.find((argument) => argument.startsWith(NPM))?.slice(NPM.length));
const shell = process.ppid;

function isNpmRunning() {
  try {
    return process.ppid === shell && process.kill(npm, 0);
  } catch (error) {
    return error.code === 'EPERM';
  }
}

if (npm) {
  process.on('SIGHUP', () => {});
  const watch = setInterval(() => {
    if (isNpmRunning()) return;
    clearInterval(watch);
    if (!process.emit('SIGTERM', 'SIGTERM')) process.exit(1);
  }, 250).unref();
}

// The command finds its arguments as if it had been started by itself.
process.argv = process.argv.filter((argument) => !argument.startsWith(NPM));
const [command] = process.argv.splice(2, 1);
const program = new URL(`${command}.ts`, import.meta.url);
process.argv[1] = fileURLToPath(program);

(await import('tsx/esm/api')).register();
await import(program.href).catch((error) => fail(error instanceof Error ? error.message : error));
