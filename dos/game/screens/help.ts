/*
 * Shows the rules of the game on one panel until Enter, Space or a click. The whole page is drawn
 * anew for each frame, and any other key pressed meanwhile is taken and dropped.
 */
import {
  TILE_BOMB,
  TILE_BRICK,
  TILE_GIFT,
  TILE_ICE,
  TILE_POTION,
  TILE_SKULL,
  TILE_STONE,
} from '../../../app/scripts/rules/classic/dos-formats.ts';
import { BONE, GOLD, ICE, SCENE_PANEL } from '../art-layout.ts';
import { LARGE, MIDDLE, writeAt, writeCentred } from '../pc/text.ts';
import { changeScene, drawTile, showFrame } from '../pc/video.ts';
import { wantsToGoOn } from './menu.ts';

function explain(row: number, tile: number, text: string): void {
  // Rows are 17 pixels apart, so row 6 has its tile at y 170 and its text 4 pixels lower.
  drawTile(30, 68 + row * 17, tile);
  writeAt(52, 72 + row * 17, text, BONE);
}

export function showHelp(): void {
  changeScene(SCENE_PANEL);
  while (!wantsToGoOn()) {
    writeCentred(MIDDLE, 15, 'HOW TO PLAY', GOLD + LARGE);
    writeCentred(MIDDLE, 35, 'LAND A BLOCK BY ITS TWIN, AT A SIDE OR CORNER.', ICE);
    writeCentred(MIDDLE, 45, 'MAKE THE LINKS BEFORE THE TIME RUNS OUT.', ICE);
    writeCentred(MIDDLE, 55, 'ARROWS OR A CLICK MOVE AND DROP. ENTER PAUSES.', ICE);
    explain(0, TILE_SKULL, 'NEVER LAND ONE ON OR BESIDE ANOTHER!');
    explain(1, TILE_BOMB, 'BLOWS UP ALL THAT IS AROUND IT.');
    explain(2, TILE_POTION, 'LAND ON IT: MORE TIME, NO MORE SKULLS.');
    // The 3 is LINKS_FOR_GIFT in the rules, counted over all waves of one piece: one link and then
    // two in a chain earn the gift as well.
    explain(3, TILE_GIFT, 'FOR 3 LINKS AT ONCE. LAND ON IT: A BOMB.');
    explain(4, TILE_ICE, 'HANGS IN THE AIR. A LINK BREAKS IT.');
    explain(5, TILE_STONE, 'FALLS, BUT NEVER LINKS.');
    explain(6, TILE_BRICK, 'STAYS WHERE IT IS.');
    showFrame();
  }
}
