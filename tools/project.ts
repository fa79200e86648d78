import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

/** The folder that holds package.json. */
export const project = join(dirname(fileURLToPath(import.meta.url)), '..');

/** The arguments with which Node.js runs one of the project's programs, given by its path from the root. */
export function programArguments(path: string, ...args: string[]): string[] {
  const tsx = createRequire(join(project, 'package.json')).resolve('tsx');
  return ['--import', pathToFileURL(tsx).href, join(project, path), ...args];
}

/** Starts a program that ends with this one. */
export function startProgram(program: string, args: string[], options: SpawnOptions): ChildProcess {
  const child = spawn(program, args, options);
  const end = () => void child.kill();
  process.on('exit', end);
  return child.on('exit', () => process.off('exit', end));
}
