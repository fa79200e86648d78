/*
 * Runs the real test command as a child process on small projects written for each case, then
 * compares its exit code and the end of its output. A case's files are laid over a common set in a
 * temporary folder, next to a copy of the tools and a link to the installed packages. Since the
 * common set holds one passing unit test, that test counts in the totals of each case that chooses
 * no files by words.
 */
import { execFile } from 'node:child_process';
import { cp, mkdir, symlink, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { project } from './project.ts';
import { makeTemporaryFolder } from './temporary-folder.ts';

const holds = "test('holds', () => {});";
const fails = "test('fails', () => expect(1).toBe(2));";
/** Its second test fails when it is played for the first time. */
const byChance = `${holds}
  import { existsSync, writeFileSync } from 'node:fs';
  test('fails by chance', () => {
    const mark = import.meta.filename + '.played';
    const isSecondTry = existsSync(mark);
    writeFileSync(mark, '');
    expect(isSecondTry).toBe(true);
  });`;
/**
 * The test itself passes, because void discards the promise. The rejection nobody handles becomes
 * an error of the run, outside any test.
 */
const strays = "test('leaves an error behind', () => void Promise.reject(new Error('stray')));";

/** What stands around the tests of a small project. */
const AROUND = {
  'package.json': '{ "type": "module" }',
  'tsconfig.json': '{ "files": ["art/draw.ts"], "compilerOptions": { "noEmit": true, "types": [] } }',
  'biome.json': '{ "files": { "includes": ["art/*"] }, "formatter": { "enabled": false } }',
  'vite.config.ts': "export default { test: { globals: true, include: ['app/*'] }, cacheDir: '.cache' };",
  'e2e/vitest.config.ts':
    "export default { test: { globals: true, include: ['e2e/*.test.ts'] }, cacheDir: '.cache' };",
  'art/draw.ts': '',
  'app/a.test.ts': holds,
};

/** Runs the test command on a small project with these test files, and gives back how it ended. */
async function runCommand(files: Record<string, string>, words: string[]) {
  const { folder, remove } = await makeTemporaryFolder();
  // Registered before anything is written, so the folder also goes when the preparation fails.
  onTestFinished(remove);
  await Promise.all(
    Object.entries({ ...AROUND, ...files }).map(async ([path, content]) => {
      // Files of one folder are written at the same time, and the recursive form doesn't mind that
      // the folder exists already.
      await mkdir(join(folder, dirname(path)), { recursive: true });
      await writeFile(join(folder, path), content);
    }),
  );
  // Copied, not linked: project.ts derives the root from its own location, and through a link
  // Node.js would find the real project instead of this one.
  await cp(join(project, 'tools'), join(folder, 'tools'), { recursive: true });
  // The link type matters on Windows alone, where a junction needs no special rights.
  await symlink(join(project, 'node_modules'), join(folder, 'node_modules'), 'junction');
  // Any program passes for a browser here, and none is installed.
  const env = { ...process.env, QUORRAVEL_CHROMIUM: process.execPath };
  const args = ['--import', 'tsx', 'tools/test.ts', ...words];
  // Resolves for a failed command too, since failing is what many cases expect. The error's code
  // is then the exit code.
  return new Promise<{ code: unknown; output: string }>((done) => {
    execFile(process.execPath, args, { cwd: folder, env }, (error, output) =>
      done({ code: error?.code ?? 0, output }),
    );
  });
}

// The totals take a file's second try in place of its first. In the first case a.test.ts ends with
// two passes, and b.test.ts and the common unit test add one each, which makes 4. In the third,
// four failing files are too many to repeat, so their four sure tests and the common one give 5
// passed, beside 4 failed.
test.each([
  [
    'a browser test that fails by chance passes at its second try',
    { 'e2e/a.test.ts': byChance, 'e2e/b.test.ts': holds },
    [],
    'Passed only at the second try: e2e/a.test.ts\n\n4 passed, 0 failed',
  ],
  [
    'a browser test that fails twice fails the run',
    { 'e2e/a.test.ts': byChance, 'e2e/b.test.ts': fails, 'e2e/c.test.ts': fails },
    [],
    'Failed: Browser tests\n\nPassed only at the second try: e2e/a.test.ts\n\n3 passed, 2 failed',
  ],
  [
    'more than three files that fail get no second try',
    Object.fromEntries(['a', 'b', 'c', 'd'].map((name) => [`e2e/${name}.test.ts`, byChance])),
    [],
    'Failed: Browser tests\n\n5 passed, 4 failed',
  ],
  [
    'an error outside the tests fails the run, whatever comes of the second try',
    { 'e2e/a.test.ts': byChance, 'e2e/b.test.ts': strays },
    [],
    'Failed: Browser tests\n\nPassed only at the second try: e2e/a.test.ts\n\n4 passed, 0 failed',
  ],
  [
    'a unit test gets no second try',
    { 'app/b.test.ts': byChance, 'e2e/a.test.ts': holds },
    [],
    'Failed: Unit tests\n\n3 passed, 1 failed',
  ],
  [
    'words choose the files',
    { 'app/red-apple.test.ts': holds, 'app/pear.test.ts': holds, 'e2e/a.test.ts': fails },
    ['apple', 'pear'],
    '2 passed, 0 failed',
  ],
  [
    'a word chooses among the browser tests',
    { 'e2e/jackpot.test.ts': holds, 'e2e/a.test.ts': fails },
    ['jackpot'],
    '1 passed, 0 failed',
  ],
  [
    'words that no path contains fail the run',
    { 'e2e/a.test.ts': holds },
    ['apple', 'pear'],
    'Failed: The run\n\n0 passed, 0 failed',
  ],
])('%s', async (_, files, words, ending) => {
  const { code, output } = await runCommand(files, words);
  // Only the tail is compared, as the progress lines before it contain times that vary.
  expect(output.trimEnd().slice(-ending.length)).toBe(ending);
  expect(code).toBe(ending.includes('Failed') ? 1 : 0);
  // They are drawn for browser tests alone.
  expect(output.includes('Pictures')).toBe(output.includes('Browser tests'));
});
