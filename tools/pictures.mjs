// Gives the servers the game's pictures, which are drawn when they are first asked for.
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { project } from './install.mjs';

/** Settles when the picture stands in app/assets, or can't be had. @param {string} path under app/assets */
export async function ensurePicture(path) {
  if (existsSync(join(project, 'app', 'assets', path))) return;
  try {
    const { drawPicture } = await import('../art/draw.mjs');
    await drawPicture(path);
  } catch (error) {
    console.error(`Could not draw ${path}:`, error);
  }
}
