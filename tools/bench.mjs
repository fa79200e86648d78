// npm run bench: measures what the rules and a frame of the game cost.
// npm run bench <name>: only the *.bench.ts files of that name, in detail.
import { spawn } from 'node:child_process';
import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { buildPage } from './build.mjs';
import { ensureChromium } from './chromium.mjs';
import { ensureInstalled, project } from './install.mjs';
import { fail, run, step } from './say.mjs';
import { servePage } from './serve.mjs';

/** Games of the computer's that one match may have beside the player's. */
const OPPONENTS = 8;
const OPPONENT_FRAMES_PER_SECOND = 30;

const vitest = join(project, 'node_modules', 'vitest', 'vitest.mjs');

/** @returns {Promise<[name: string, perSecond: number][]>} */
async function measureRules(/** @type {(state: string) => void} */ show) {
  const result = join(project, '.cache', 'bench-result.json');
  mkdirSync(join(project, '.cache'), { recursive: true });
  await run(process.execPath, [vitest, 'bench', '--run', `--outputJson=${result}`], { show, cwd: project });
  /** @type {{ files: { groups: { fullName: string, benchmarks: { name: string, hz: number }[] }[] }[] }} */
  const { files } = JSON.parse(readFileSync(result, 'utf8'));
  return files
    .flatMap(({ groups }) => groups)
    .flatMap(({ fullName, benchmarks }) => {
      const group = fullName.split(' > ')[1];
      return benchmarks.map(
        ({ name, hz }) => /** @type {[string, number]} */ ([group ? `${group}: ${name}` : name, hz]),
      );
    });
}

/** @returns {Promise<import('../e2e/frame-costs').FrameCosts>} */
async function measurePage(/** @type {(state: string) => void} */ show) {
  const executablePath = await ensureChromium();
  show('building the page');
  // Lets the bench look into the game.
  process.env.QUORRAVEL_TEST_BUILD = '1';
  const served = await servePage(await buildPage(join(project, '.cache', 'measured-page')));
  const { runnerImport } = await import('vite');
  const { module } = await runnerImport(join(project, 'e2e', 'frame-costs.ts'), { configFile: false });
  const { measureFrames } = /** @type {typeof import('../e2e/frame-costs')} */ (module);
  try {
    return await measureFrames(served.address, executablePath, show);
  } finally {
    await served.close();
  }
}

function printTable(/** @type {string} */ title, /** @type {string[][]} */ rows) {
  const widths = rows[0].map((_, column) => Math.max(...rows.map((row) => row[column].length)));
  console.log(`\n${title}`);
  for (const row of rows) {
    console.log(
      `  ${row.map((cell, i) => (i ? cell.padStart(widths[i]) : cell.padEnd(widths[i]))).join('   ')}`,
    );
  }
}

function printFrames(/** @type {import('../e2e/frame-costs').FrameCosts} */ { menu, page, headless }) {
  const row = (/** @type {string} */ name, /** @type {import('../e2e/frame-costs').FrameCost} */ cost) => [
    name,
    `${cost.milliseconds.toFixed(2)} ms`,
    `${(cost.bytesPerFrame / 1024).toFixed(1)} KB`,
    (cost.drawCalls / cost.frames).toFixed(0),
    (cost.textureUploads / cost.frames).toFixed(2),
    String(cost.shaders),
  ];
  printTable('One frame; the games have a full board of 12 × 14', [
    ['', 'script', 'garbage', 'draw calls', 'texture uploads', 'shaders compiled'],
    row('headless game, at rest', headless.idle),
    row('headless game, blocks breaking', headless.busy),
    row('game in the page, at rest', page.idle),
    row('game in the page, blocks breaking', page.busy),
    row('main menu', menu),
  ]);
  const load = (headless.busy.milliseconds * OPPONENTS * OPPONENT_FRAMES_PER_SECOND) / 1000;
  console.log(`  ${OPPONENTS} headless games take ${(load * 100).toFixed(0)} % of one core.`);
}

async function measureAll() {
  const rules = await step('Measuring the rules', measureRules);
  const frames = await step('Measuring frames', measurePage);
  printTable('The rules alone', [
    ['', 'a second'],
    ...rules.map(([name, perSecond]) => [name, Math.round(perSecond).toLocaleString('en')]),
  ]);
  printFrames(frames);
}

try {
  await ensureInstalled();
  const names = process.argv.slice(2);
  if (names.length === 0) {
    await measureAll();
  } else {
    spawn(process.execPath, [vitest, 'bench', '--run', ...names], { cwd: project, stdio: 'inherit' }).on(
      'close',
      (code) => process.exit(code ?? 1),
    );
  }
} catch (error) {
  fail(error);
}
