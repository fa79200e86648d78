/*
 * Checks that a command run through the start script still finishes its own shutdown after npm is
 * killed or the terminal closes, with a small Node process in npm's place.
 */
import { spawn } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { expect, onTestFinished, test } from 'vitest';

const { scripts } = JSON.parse(readFileSync('package.json', 'utf8'));
const script = scripts.start.replace(' start ', ' launch.fixture ');
/** Starts the script as npm does, and hears nothing of signals as npm does. */
const npm = `require('node:child_process').spawn('sh', ['-c', ${JSON.stringify(script)}], { stdio: 'inherit' })`;

test.skipIf(process.platform === 'win32').each([
  { end: 'npm is killed', signal: 'SIGKILL', isGroup: false },
  { end: 'the terminal closes', signal: 'SIGHUP', isGroup: true },
] as const)('a command ends in order when $end', async ({ signal, isGroup }) => {
  // Detached, the child leads its own process group, so a signal to -pid also reaches the shell
  // and the command.
  const child = spawn(process.execPath, ['-e', npm], {
    detached: true,
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const pid = child.pid as number;
  onTestFinished(() => {
    if (!output.includes('ended')) process.kill(-pid, 'SIGKILL');
  });
  let output = '';
  // Ends only once every process holding the pipe has closed it, the command included.
  for await (const data of child.stdout) {
    output += data;
    if (output === 'running\n') process.kill(isGroup ? -pid : pid, signal);
  }
  expect(output).toBe('running\nended\n');
});
