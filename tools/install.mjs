// Installs the packages that the other commands need. It needs none itself.
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { run, step } from './say.mjs';

export const project = join(dirname(fileURLToPath(import.meta.url)), '..');

/** @param {string} file */
const packages = (file) => JSON.parse(readFileSync(join(project, file), 'utf8')).packages;

/** Whether every package of the lock file stands in node_modules in its version. */
function isInstalled() {
  // npm keeps this list of what it has installed.
  const kept = 'node_modules/.package-lock.json';
  if (!existsSync(join(project, kept))) return false;
  const installed = packages(kept);
  return Object.entries(packages('package-lock.json')).every(
    ([path, { version, optional, peer }]) =>
      path === '' || (optional ?? peer ?? false) || installed[path]?.version === version,
  );
}

function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major > 20 || (major === 20 && minor >= 19)) return;
  throw new Error(`Quorravel needs Node.js 20.19 or newer; this is ${process.versions.node}.`);
}

export async function ensureInstalled() {
  checkNode();
  if (isInstalled()) return;
  const fresh = !existsSync(join(project, 'node_modules'));
  await step('Installing packages', (show) =>
    run('npm', [fresh ? 'ci' : 'install', '--no-audit', '--no-fund'], { cwd: project, show }),
  );
}
