// npm run bench: measures what the start, the rules and a frame of the game cost, and what the service carries.
// npm run bench <name>: only the *.bench.ts files of that name, in detail.
import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { runnerImport } from 'vite';
import type { FrameCost, FrameCosts } from '../e2e/frame-costs';
import type { StartCost, StartCosts } from '../e2e/start-costs';
import { ensureChromium } from './chromium.ts';
import { programArguments, project, startProgram } from './project.ts';
import { run, type Show, step } from './say.ts';
import { servePage } from './serve.ts';
import { buildTestPage } from './test-build.ts';

/** Games of the computer's that one match may have beside the player's. */
const OPPONENTS = 8;
/**
 * Multiplied with OPPONENTS in printFrames: 8 games of 30 frames each are 240 frames to pay for in
 * every second.
 */
const OPPONENT_FRAMES_PER_SECOND = 30;

/**
 * The script itself, started with the running Node executable, so no shell or package runner has
 * to find it.
 */
const vitest = join(project, 'node_modules', 'vitest', 'vitest.mjs');

/**
 * Just the parts of vitest's JSON report that measureRules reads. hz is how often the benchmark
 * ran in a second.
 */
interface BenchResult {
  files: { groups: { fullName: string; benchmarks: { name: string; hz: number }[] }[] }[];
}

/**
 * Lets vitest write its results to a file and reads that back, so the figures don't have to be
 * picked out of printed text. Groups and files are flattened to one list of rows, in the order of
 * the report.
 */
async function measureRules(show: Show): Promise<[name: string, perSecond: number][]> {
  const result = join(project, '.cache', 'bench-result.json');
  // With recursive set, a folder that exists already is no error.
  mkdirSync(join(project, '.cache'), { recursive: true });
  await run(process.execPath, [vitest, 'bench', '--run', `--outputJson=${result}`], { show, cwd: project });
  const { files }: BenchResult = JSON.parse(readFileSync(result, 'utf8'));
  return files
    .flatMap(({ groups }) => groups)
    .flatMap(({ fullName, benchmarks }) => {
      // The full name is a path: "a.bench.ts > board" gives "board", and the row reads "board:
      // name". A group without a second part gives undefined, and then the benchmark's name stands
      // alone.
      const group = fullName.split(' > ')[1];
      return benchmarks.map(({ name, hz }): [string, number] => [group ? `${group}: ${name}` : name, hz]);
    });
}

/** Not through tsx: what it adds to a function is missing when that function runs in the page. */
async function importPlayer<Module>(name: string): Promise<Module> {
  // The type parameter is taken on trust by the compiler, so a caller must pass the type of the
  // same file that it names. configFile: false keeps the page's own Vite settings out of the
  // import.
  return (await runnerImport<Module>(join(project, 'e2e', name), { configFile: false })).module;
}

/**
 * Builds the page into a folder, serves it and measures the start before the frames, both at the
 * same address. The browser's path goes to measureFrames alone.
 */
async function measurePage(show: Show): Promise<{ start: StartCosts; frames: FrameCosts }> {
  const executablePath = await ensureChromium('The benchmarks need');
  show('building the page');
  const built = await buildTestPage();
  const served = await servePage(built.folder);
  try {
    const { measureStart } = await importPlayer<typeof import('../e2e/start-costs')>('start-costs.ts');
    const { measureFrames } = await importPlayer<typeof import('../e2e/frame-costs')>('frame-costs.ts');
    show('the start');
    const start = await measureStart(served.address);
    // The await holds the finally block back until the frames are measured; without it the server
    // would close under the running page.
    return { start, frames: await measureFrames(served.address, executablePath, show) };
  } finally {
    // The server stops before the folder that it serves is removed.
    await served.close();
    await built.remove();
  }
}

/** Each starts a service of its own and prints its own report. */
const SERVICE_BENCHES = ['server/worlds/catalogue.bench.ts', 'server/realtime/relay.bench.ts'];

async function measureService(): Promise<string> {
  let report = '';
  // Each bench is awaited before the next one starts, so the two don't compete for the processor
  // and spoil each other's figures.
  for (const bench of SERVICE_BENCHES) report += `\n${await run(process.execPath, programArguments(bench))}`;
  return report;
}

/**
 * The first row fixes the number of columns, so each later row needs as many cells. A column is as
 * wide as its longest cell: "script" over "1.25 MB" makes 7. The first column is aligned left, the
 * others right.
 */
function printTable(title: string, rows: string[][]) {
  const widths = rows[0].map((_, column) => Math.max(...rows.map((row) => row[column].length)));
  console.log(`\n${title}`);
  for (const row of rows) {
    console.log(
      `  ${row.map((cell, i) => (i ? cell.padStart(widths[i]) : cell.padEnd(widths[i]))).join('   ')}`,
    );
  }
}

function printStart({ title, menu }: StartCosts) {
  // Decimal megabytes: 2,345,678 bytes print as "2.35 MB". The garbage in printFrames is counted
  // in units of 1024 instead.
  const megabytes = (bytes: number) => `${(bytes / 1e6).toFixed(2)} MB`;
  const row = (name: string, cost: StartCost) => [
    name,
    megabytes(cost.scriptBytes),
    megabytes(cost.servedBytes),
    megabytes(cost.pictureBytes),
    `${(cost.milliseconds / 1000).toFixed(1)} s`,
  ];
  printTable('The start', [
    ['', 'script', 'as it is served', 'pictures', 'a warm start'],
    row('until the title shows', title),
    row('until the menu answers a key pressed at once', menu),
  ]);
}

function printFrames({ menu, page, headless, expertsShare }: FrameCosts) {
  // Draw calls and texture uploads come as totals of the whole measurement and are divided by its
  // frames: 300 calls in 60 frames print as 5. Milliseconds and garbage are printed as they come,
  // and shaders stay a total.
  const row = (name: string, cost: FrameCost) => [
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
  // The share of each second that the opponents use, taken from the costlier case of breaking
  // blocks. At 0.25 ms a frame it is 0.25 × 8 × 30 / 1000 = 0.06, printed as 6 %.
  const load = (headless.busy.milliseconds * OPPONENTS * OPPONENT_FRAMES_PER_SECOND) / 1000;
  console.log(`  ${OPPONENTS} headless games take ${(load * 100).toFixed(0)} % of one core.`);
  console.log(
    `  Three experts, with their decisions, take ${(expertsShare * 100).toFixed(0)} % of the page's thread.`,
  );
}

/**
 * Takes the measurements one after another and prints the tables after the last, so that progress
 * messages don't land between them.
 */
async function measureAll() {
  const rules = await step('Measuring the rules', measureRules);
  const { start, frames } = await step('Measuring the page', measurePage);
  const service = await step('Measuring the service', measureService);
  printStart(start);
  printTable('The rules alone', [
    ['', 'a second'],
    ...rules.map(([name, perSecond]) => [name, Math.round(perSecond).toLocaleString('en')]),
  ]);
  printFrames(frames);
  console.log(service);
}

const names = process.argv.slice(2);
if (names.length === 0) {
  await measureAll();
} else {
  const options = { cwd: project, stdio: 'inherit' } as const;
  const bench = startProgram(process.execPath, [vitest, 'bench', '--run', ...names], options);
  // The code is null when a signal ended the program; that counts as a failure. A code of 0 is
  // kept, because ?? replaces only null and undefined.
  bench.on('close', (code) => process.exit(code ?? 1));
}
