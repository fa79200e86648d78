/*
 * Lists the pictures of the classic look by output path, each with its size and a function that
 * draws it on demand. Cabinet and floppy bring their own SVG, while the editor's tiles and
 * guardians are bitmaps that pixelPicture wraps in a sheet of the same size. The loop at the end
 * fills in the editor pictures for each world.
 */
import { CELL, TILE_KINDS } from '../../dos/game/art-layout';
import { type Bitmap, bitmapMarkup } from '../classic/bitmap';
import { drawCabinet } from '../classic/cabinet';
import { drawFloppy } from '../classic/floppy';
import { drawGuardian } from '../classic/guardians';
import { drawTileSheet } from '../classic/tiles';
import type { Picture } from '../draw';
import { createSheet } from '../kit/svg';

const GUARDIAN_SIZE = 96;

const pixelPicture = (width: number, height: number, draw: () => Bitmap): Picture => ({
  width,
  height,
  svg() {
    const sheet = createSheet(width, height);
    sheet.add(bitmapMarkup(draw()));
    return sheet.toString();
  },
});

export const pictures: Record<string, Picture> = {
  'classic/cabinet.png': { width: 1920, height: 1080, svg: drawCabinet },
  'classic/original-floppy-cutout.png': { width: 1218, height: 1292, svg: drawFloppy },
};

for (const world of [0, 1, 2, 3]) {
  // Worlds count from 0 in the code but from 1 in the file names: world 0 becomes world-1.
  const stem = `classic/editor/world-${world + 1}`;
  // A single row, one cell high, with a cell for each kind of tile.
  pictures[`${stem}-tiles.png`] = pixelPicture(TILE_KINDS * CELL, CELL, () => drawTileSheet(world));
  pictures[`${stem}-guardian.png`] = pixelPicture(GUARDIAN_SIZE, GUARDIAN_SIZE, () =>
    drawGuardian(world, GUARDIAN_SIZE),
  );
}
