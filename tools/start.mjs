// npm start: builds the game, serves it and opens it.
import { spawn } from 'node:child_process';
import { setPriority } from 'node:os';
import { join } from 'node:path';
import { buildPage } from './build.mjs';
import { ensureInstalled, project } from './install.mjs';
import { fail, run, step } from './say.mjs';
import { servePage } from './serve.mjs';

const draw = join(project, 'art', 'draw.mjs');

function openBrowser(/** @type {string} */ address) {
  if (process.env.CI || process.argv.includes('--no-open')) return;
  const { platform, env } = process;
  const [program, ...args] =
    platform === 'darwin' ? ['open'] : platform === 'win32' ? ['cmd', '/c', 'start', ''] : ['xdg-open'];
  if (program === 'xdg-open' && !env.DISPLAY && !env.WAYLAND_DISPLAY) return;
  spawn(program, [...args, address], { stdio: 'ignore', detached: true })
    .on('error', () => {})
    .unref();
}

/** Draws what is left at low priority, while the player plays. */
function drawTheRest() {
  const child = spawn(process.execPath, [draw], { stdio: 'ignore' });
  if (child.pid) setPriority(child.pid, 15);
  child.on('close', (code) => {
    if (code === 0) console.log('All pictures are drawn.');
  });
  process.on('exit', () => child.kill());
}

try {
  await ensureInstalled();
  const page = await step('Building the page', () => buildPage());
  // A picture that fails now is tried again when the game asks for it.
  await step('Drawing the first pictures', (show) =>
    run(process.execPath, [draw, '--first'], { show }),
  ).catch((error) => console.error(error.message));
  const { address } = await servePage(page, 8765);
  console.log(`\nQuorravel is at ${address}\nCtrl+C ends it.\n`);
  openBrowser(address);
  drawTheRest();
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(0));
} catch (error) {
  fail(error);
}
