// npm test: checks types and style, runs the unit tests, then plays the built page in a browser. With words, only
// the test files whose path contains one of them are run.
import { type ChildProcess, spawn } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { ensureChromium } from './chromium.ts';
import { programArguments, project } from './project.ts';
import { run, type Show, step } from './say.ts';
import type { FileResult } from './test-reporter.ts';

const words = process.argv.slice(2);
const broken = new Set<string>();
/** How each test file ended, by its path. */
const results = new Map<string, FileResult>();
/** Files that passed only at the second try. */
const lucky: string[] = [];
/** More broken files are no chance. */
const MOST_SECOND_TRIES = 3;

/** What leads Vitest to the browser tests instead of the unit tests. */
const BROWSER = ['--config', 'e2e/vitest.config.ts'];

async function check(title: string, work: (show: Show) => unknown) {
  try {
    await step(title, work);
  } catch (error) {
    console.error(error instanceof Error ? error.message : error);
    broken.add(title);
  }
}

/** The tests run in a group of their own, so that whoever ends this command ends their browsers, too. */
const running = new Set<ChildProcess>();
function endAll(): never {
  for (const { pid } of running) if (pid) process.kill(process.platform === 'win32' ? pid : -pid);
  process.exit(1);
}
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, endAll);

const bin = (name: string) => join(project, 'node_modules', '.bin', name);
const vitest = join(project, 'node_modules', 'vitest', 'vitest.mjs');

/** Whether any of these tests are asked for. */
async function areWanted(...set: string[]): Promise<boolean> {
  if (words.length === 0) return true;
  const list = [vitest, 'list', '--filesOnly', ...set, ...words];
  const files = await run(process.execPath, list, { cwd: project });
  return /\.test\.ts$/m.test(files);
}

/** Runs tests with their output on the terminal, and gives back the files that failed. */
async function runTests(title: string, args: string[], env = process.env): Promise<string[]> {
  console.log(`\n${title}`);
  const target = join(project, '.cache', `test-result-${process.pid}.json`);
  mkdirSync(join(project, '.cache'), { recursive: true });
  const reporters = ['--reporter=default', '--reporter=./tools/test-reporter.ts', `--outputFile=${target}`];
  const code = await new Promise((done) => {
    const tests = spawn(process.execPath, [vitest, 'run', ...reporters, ...args], {
      cwd: project,
      stdio: ['ignore', 'inherit', 'inherit'],
      env,
      detached: process.platform !== 'win32',
    });
    running.add(tests);
    tests.on('close', (exitCode) => {
      running.delete(tests);
      done(exitCode);
    });
  });
  if (code !== 0) broken.add(title);
  try {
    const files: FileResult[] = JSON.parse(readFileSync(target, 'utf8'));
    for (const file of files) results.set(file.path, file);
    return files.filter(({ hasFailed }) => hasFailed).map(({ path }) => path);
  } catch {
    console.error(`${title} gave no result.`);
    broken.add(title);
    return [];
  } finally {
    rmSync(target, { force: true });
  }
}

/** Plays in the browser. A few files that fail there may have failed by chance, and are played once more. */
async function runBrowserTests(): Promise<void> {
  const title = 'Browser tests';
  const chromium = await ensureChromium('The browser tests need');
  // All of them: a picture that is drawn while a test waits for it makes that test a matter of luck.
  await check('Pictures', (show) => run(process.execPath, programArguments('art/draw.ts'), { show }));
  const env = { ...process.env, QUORRAVEL_CHROMIUM: chromium };
  const failed = await runTests(title, [...BROWSER, ...words], env);
  if (failed.length > 0 && failed.length <= MOST_SECOND_TRIES) {
    await runTests(`${title}, second try`, [...BROWSER, '--no-file-parallelism', ...failed], env);
  }
  for (const path of failed) {
    if (results.get(path)?.hasFailed) broken.add(title);
    else lucky.push(path);
  }
}

try {
  const [wantsUnitTests, wantsBrowserTests] = await Promise.all([areWanted(), areWanted(...BROWSER)]);
  if (!wantsUnitTests && !wantsBrowserTests) {
    throw new Error(`No test file has ${words.join(' or ')} in its path.`);
  }

  await check('Types', () => run(bin('tsc'), ['--noEmit', '-p', project]));
  await check('Style', () => run(bin('biome'), ['check', '--error-on-warnings', project]));
  if (wantsUnitTests && (await runTests('Unit tests', words)).length > 0) broken.add('Unit tests');
  if (wantsBrowserTests) await runBrowserTests();
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  broken.add('The run');
}

if (broken.size > 0) console.log(`\nFailed: ${[...broken].join(', ')}`);
if (lucky.length > 0) console.log(`\nPassed only at the second try: ${lucky.join(', ')}`);
const sum = (count: 'passed' | 'failed' | 'skipped') =>
  [...results.values()].reduce((total, file) => total + file[count], 0);
const skipped = sum('skipped') > 0 ? `, ${sum('skipped')} skipped` : '';
console.log(`\n${sum('passed')} passed, ${sum('failed')} failed${skipped}`);
process.exitCode = broken.size > 0 ? 1 : 0;
