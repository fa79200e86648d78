/*
 * Holds the compiler to Node's behaviour: the same TypeScript runs here directly and, compiled and
 * packed on a disk, in an emulated PC. The DOS side hands its numbers back through OUT.DAT, which
 * `runInDos` waits for and decodes. The last two tests start no PC and look only at the errors for
 * programs that have to be refused.
 */
import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, onTestFinished, test, vi } from 'vitest';
import { encodeClassicLevels } from '../../app/scripts/rules/classic/campaign-file.ts';
import { packProgram } from '../bundle.ts';
import { startPc } from '../emulator.fixture.ts';
import { autoplay } from '../game/rules/autoplayer.fixture.ts';
import { levelEntry } from '../game/rules/level.ts';
import { framesLeft, score } from '../game/rules/play.ts';
import { firstCampaign } from '../levels/first-campaign.ts';
import { compile } from './compile.ts';
import { exercise, results } from './language.fixture.ts';

const ENTRY = join(dirname(fileURLToPath(import.meta.url)), 'trial.ts');
/**
 * The entry exists only as text, but its path lies in this folder, so its relative imports lead to
 * real files, which are read from disk.
 */
const compileText = (text: string) =>
  compile(ENTRY, (file) => (file === ENTRY ? text : readFileSync(file, 'utf8')));

/** Runs a program that writes so many numbers of four bytes to OUT.DAT. */
async function runInDos(text: string, count: number, files = {}): Promise<number[]> {
  // This stays on one line with the start of the program, so a program brings along only its other
  // imports.
  const imports = "import { putNumber, readFile, writeFile } from '../game/pc/files.ts';";
  const pc = await startPc(packProgram(compileText(imports + text), files));
  onTestFinished(() => pc.instance.exit());
  const read = async () => {
    const bytes = await pc.read('OUT.DAT');
    // A missing or unfinished file fails this check, and `waitFor` then reads again until the
    // length is right or the time is up.
    expect(bytes).toHaveLength(4 * count);
    return [...new Int32Array(bytes!.buffer)];
  };
  return vi.waitFor(read, { timeout: 100_000 });
}

test('every part of the language means in DOS what it means in Node', async () => {
  // Fills `results` in Node first: its length tells how many numbers to expect, and its content is
  // what DOS has to match.
  exercise();
  const program = `
    import { exercise, results } from './language.fixture.ts';
    export function main(): void {
      exercise();
      for (let at = 0; at < results.length; at++) putNumber(4 * at, 4, results[at]);
      writeFile('OUT.DAT', 4 * results.length);
    }`;
  expect(await runInDos(program, results.length)).toEqual([...results]);
});

test('every fourth level, self-played, ends with the same score and clock in DOS as in Node', async () => {
  const file = encodeClassicLevels(firstCampaign());
  const inNode = Array.from({ length: 10 }, (_, turn) => {
    // Skips 20 bytes, then four entries of 168 bytes for each turn: turn 3 begins at 20 + 2016 =
    // 2036. The program below has to use the same offsets, or the two sides play different levels.
    levelEntry.set(file.subarray(20 + 4 * turn * 168).subarray(0, 168));
    autoplay(turn);
    // The numbers are copied out at once, because the next turn plays with the same arrays.
    return [score[0], framesLeft[0]];
  });
  const program = `
    import { autoplay } from '../game/rules/autoplayer.fixture.ts';
    import { levelEntry } from '../game/rules/level.ts';
    import { framesLeft, score } from '../game/rules/play.ts';
    export function main(): void {
      for (let turn = 0; turn < 10; turn++) {
        readFile('LEVELS.DAT', 20 + 4 * turn * 168, levelEntry, 168);
        autoplay(turn);
        putNumber(8 * turn, 4, score[0]);
        putNumber(8 * turn + 4, 4, framesLeft[0]);
      }
      writeFile('OUT.DAT', 80);
    }`;
  // Guards against an empty agreement: two sides that both scored nothing would match as well. It
  // sees the score of the last turn.
  expect(score[0]).toBeGreaterThan(10_000);
  expect(await runInDos(program, 20, { 'LEVELS.DAT': file })).toEqual(inNode.flat());
});

test.each([
  ['const x = 1.5;', 'whole numbers only'],
  ['const x = a / 2;', 'the operator / is not supported'],
  ['const x = [1];', 'ArrayExpression is not supported'],
  ['const x = (a = 2);', 'AssignmentExpression is not supported'],
  ['missing();', 'unknown name missing'],
  ['main(1);', '0 arguments are needed'],
  ['a[0] = 1;', 'not a typed array'],
  ['{ const x = 1; } a = x;', 'unknown name x'],
])('%s is refused with its line', (statement, why) => {
  expect(() => compileText(`let a = 1;\nexport function main() {\n${statement}\n}`)).toThrow(
    `trial.ts:3: ${why}`,
  );
});

test('data that would run into the stack is refused', () => {
  // 16,000 numbers of 4 bytes take 64,000 of the 65,536 bytes in a segment, which leaves 1,536 for
  // the stack and everything else.
  expect(() => compileText('const a = new Int32Array(16000); export function main() {}')).toThrow(
    'too large',
  );
});
