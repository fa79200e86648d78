// Gives the servers the game's pictures, recordings and DOS disk, which are made when they are first asked for.
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { project } from './project.ts';

/** Settles when the file of that path stands in app/assets, or can't be had. */
export async function ensureAsset(path: string): Promise<void> {
  try {
    if (path.endsWith('.mp3')) {
      const { ensureRecording } = await import('../art/voices/record.ts');
      await ensureRecording(path);
    } else if (path === 'classic/qx3.zip') {
      const { ensureBundle } = await import('../dos/bundle.ts');
      ensureBundle();
    } else if (!existsSync(join(project, 'app', 'assets', path))) {
      const { drawPicture } = await import('../art/draw.ts');
      await drawPicture(path);
    }
  } catch (error) {
    console.error(`Could not make ${path}:`, error);
  }
}
