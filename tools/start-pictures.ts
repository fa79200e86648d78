// The pictures for a game that is about to start: those of its first screens now, the others while it runs.
import { setPriority } from 'node:os';
import { programArguments, startProgram } from './project.ts';
import { run, step } from './say.ts';

export async function drawFirstPictures(): Promise<void> {
  // A picture that fails now is tried again when the game asks for it.
  await step('Drawing the first pictures', (show) =>
    run(process.execPath, programArguments('art/draw.ts', '--first'), { show }),
  ).catch((error) => console.error(error.message));
}

/** Draws what is left at low priority, while the player plays. */
export function drawTheRest(): void {
  const child = startProgram(process.execPath, programArguments('art/draw.ts'), { stdio: 'ignore' });
  if (child.pid) setPriority(child.pid, 15);
  // An ended service doesn't wait for them.
  child.unref();
  child.on('close', (code) => {
    if (code === 0) console.log('All pictures are drawn.');
  });
}
