/*
 * Draws fonts, tiles and scenes and joins their raw pixels behind the palette in a fixed order,
 * without sizes or separators.
 */
import { drawFont } from './font';
import { vgaPalette } from './palette';
import { drawScenes } from './scenes';
import { drawTiles } from './tiles';

/** QX3.ART, laid out as `dos/game/art-layout.ts` says. */
export function drawArtFile(): Uint8Array {
  const bitmaps = [...drawFont(1), ...drawFont(2), ...[0, 1, 2, 3].flatMap(drawTiles), ...drawScenes()];
  return Buffer.concat([vgaPalette(), ...bitmaps.map(({ pixels }) => pixels)]);
}
