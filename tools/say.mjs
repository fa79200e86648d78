// Tells on the terminal what a command is doing.
import { spawn } from 'node:child_process';

const seconds = (since) => `${((Date.now() - since) / 1000).toFixed(1)} s`;

/**
 * Does a piece of work under a title, showing how far it is when it takes longer than a moment.
 * @template Result
 * @param {string} title
 * @param {(show: (state: string) => void) => Promise<Result> | Result} work `show` says how far it is
 * @returns {Promise<Result>}
 */
export async function step(title, work) {
  const start = Date.now();
  const live = process.stdout.isTTY;
  let state = '';
  const line = () => `${title} … ${state ? `${state}, ` : ''}${seconds(start)}`;
  if (!live) console.log(`${title} …`);
  const timer = setInterval(
    () => (live ? process.stdout.write(`\r\x1b[K${line()}`) : console.log(`  ${line()}`)),
    live ? 200 : 10_000,
  );
  const end = (mark) => {
    clearInterval(timer);
    if (live) process.stdout.write('\r\x1b[K');
    console.log(`${mark} ${title} (${seconds(start)})`);
  };
  try {
    const result = await work((next) => {
      state = next;
    });
    end('✓');
    return result;
  } catch (error) {
    end('✗');
    throw error;
  }
}

/**
 * Runs a program to its end. What it prints is kept for the error, and its last line shown as the state.
 * @param {string} program
 * @param {string[]} args
 * @param {{ show?: (state: string) => void, cwd?: string, env?: NodeJS.ProcessEnv }} [options]
 * @returns {Promise<string>} what it printed
 */
export function run(program, args, { show, cwd, env } = {}) {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, {
      cwd,
      env: env ?? process.env,
      stdio: ['ignore', 'pipe', 'pipe'],
      shell: process.platform === 'win32',
    });
    let output = '';
    const take = (/** @type {Buffer} */ data) => {
      output += data;
      const last = output
        .trimEnd()
        .split(/[\r\n]+/)
        .pop();
      if (last) show?.(last.slice(0, 70));
    };
    child.stdout.on('data', take);
    child.stderr.on('data', take);
    child.on('error', reject);
    child.on('close', (code) => {
      if (code === 0) resolve(output);
      else reject(new Error(output.trim() || `${program} ended with ${code}`));
    });
  });
}

/** Ends the command with a message instead of a stack. @param {unknown} error */
export function fail(error) {
  console.error(`\n${error instanceof Error ? error.message : error}`);
  process.exit(1);
}
