// Tells on the terminal what a command is doing.
import { startProgram } from './project.ts';

/** Says how far a piece of work is. */
export type Show = (state: string) => void;

const seconds = (since: number) => `${((Date.now() - since) / 1000).toFixed(1)} s`;

/** Does a piece of work under a title, showing how far it is when it takes longer than a moment. */
export async function step<Result>(
  title: string,
  work: (show: Show) => Promise<Result> | Result,
): Promise<Result> {
  const start = Date.now();
  const live = process.stdout.isTTY;
  let state = '';
  const line = () => `${title} … ${state ? `${state}, ` : ''}${seconds(start)}`;
  if (!live) console.log(`${title} …`);
  const timer = setInterval(
    () => (live ? process.stdout.write(`\r\x1b[K${line()}`) : console.log(`  ${line()}`)),
    live ? 200 : 10_000,
  );
  const end = (mark: string) => {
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

/** Runs a program to its end. What it prints is kept for the error, and its last line shown as the state. */
export function run(
  program: string,
  args: string[],
  { show, cwd, env }: { show?: Show; cwd?: string; env?: NodeJS.ProcessEnv } = {},
): Promise<string> {
  return new Promise((resolve, reject) => {
    const child = startProgram(program, args, {
      cwd,
      env: env ?? process.env,
      stdio: ['ignore', 'pipe', 'pipe'],
      // Packages' commands are batch files there.
      shell: process.platform === 'win32' && program !== process.execPath,
    });
    let output = '';
    const take = (data: Buffer) => {
      output += data;
      const last = output
        .trimEnd()
        .split(/[\r\n]+/)
        .pop();
      if (last) show?.(last.slice(0, 70));
    };
    child.stdout?.on('data', take);
    child.stderr?.on('data', take);
    child.on('error', reject);
    child.on('close', (code) => {
      if (code === 0) resolve(output);
      else reject(new Error(output.trim() || `${program} ended with ${code}`));
    });
  });
}
