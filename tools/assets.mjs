// Gives the servers the game's pictures and recordings, which are made when they are first asked for.
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { project } from './install.mjs';

/** Settles when the file stands in app/assets, or can't be had. @param {string} path under app/assets */
export async function ensureAsset(path) {
  try {
    if (path.endsWith('.mp3')) {
      const { ensureRecording } = await import('../art/voices/record.mjs');
      await ensureRecording(path);
    } else if (!existsSync(join(project, 'app', 'assets', path))) {
      const { drawPicture } = await import('../art/draw.mjs');
      await drawPicture(path);
    }
  } catch (error) {
    console.error(`Could not make ${path}:`, error);
  }
}
