// npm test: checks types and style, runs the unit tests, then plays the built page in a browser.
import { type ChildProcess, spawn } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { ensureChromium } from './chromium.ts';
import { programArguments, project } from './project.ts';
import { run, type Show, step } from './say.ts';

const broken: string[] = [];
const total = { passed: 0, failed: 0, skipped: 0 };

async function check(title: string, work: (show: Show) => unknown) {
  try {
    await step(title, work);
  } catch (error) {
    console.error(error instanceof Error ? error.message : error);
    broken.push(title);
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

/** Runs one set of tests with its output on the terminal, and adds up its result. */
async function runTests(title: string, args: string[], env = process.env) {
  console.log(`\n${title}`);
  const result = join(project, '.cache', `test-result-${process.pid}.json`);
  mkdirSync(join(project, '.cache'), { recursive: true });
  const vitest = join(project, 'node_modules', 'vitest', 'vitest.mjs');
  const code = await new Promise((done) => {
    const tests = spawn(
      process.execPath,
      [vitest, 'run', '--reporter=default', '--reporter=json', `--outputFile.json=${result}`, ...args],
      { cwd: project, stdio: ['ignore', 'inherit', 'inherit'], env, detached: process.platform !== 'win32' },
    );
    running.add(tests);
    tests.on('close', (exitCode) => {
      running.delete(tests);
      done(exitCode);
    });
  });
  if (code !== 0) broken.push(title);
  try {
    const tests = JSON.parse(readFileSync(result, 'utf8'));
    total.passed += tests.numPassedTests;
    total.failed += tests.numFailedTests;
    total.skipped += tests.numPendingTests + tests.numTodoTests;
  } catch {
    console.error(`${title} gave no result.`);
  } finally {
    rmSync(result, { force: true });
  }
}

try {
  await check('Types', () => run(bin('tsc'), ['--noEmit', '-p', project]));
  await check('Style', () => run(bin('biome'), ['check', '--error-on-warnings', project]));
  await runTests('Unit tests', []);

  const chromium = await ensureChromium('The browser tests need');
  // All of them: a picture that is drawn while a test waits for it makes that test a matter of luck.
  await check('Pictures', (show) => run(process.execPath, programArguments('art/draw.ts'), { show }));
  await runTests('Browser tests', ['--config', 'e2e/vitest.config.ts'], {
    ...process.env,
    QUORRAVEL_CHROMIUM: chromium,
  });
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  broken.push('The run');
}

if (broken.length > 0) console.log(`\nFailed: ${broken.join(', ')}`);
const skipped = total.skipped > 0 ? `, ${total.skipped} skipped` : '';
console.log(`\n${total.passed} passed, ${total.failed} failed${skipped}`);
process.exitCode = broken.length > 0 ? 1 : 0;
