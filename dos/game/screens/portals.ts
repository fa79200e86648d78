/** The four doors and what their guardians have to say. */
import { BONE, GOLD, GREEN, ICE, SCENE_NIGHT, SCENE_PORTAL } from '../art-layout.ts';
import { play } from '../pc/speaker.ts';
import { LARGE, MIDDLE, writeCentred } from '../pc/text.ts';
import { changeScene, drawTile, showFrame } from '../pc/video.ts';
import { isLifeDue } from '../rules/journey.ts';
import { FRAMES_PER_SECOND } from '../rules/piece.ts';
import { PORTAL_TUNE, VICTORY_TUNE } from '../tunes.ts';
import { drawPrompt, wantsToGoOn } from './menu.ts';

/**
 * Picks one of four texts by the number of the world: 0, 1 and 2 have their own, and anything from
 * 3 up gets the last. The range isn't checked, so callers keep to 0 to 3.
 */
function ofWorld(world: number, golden: string, skull: string, ice: string, brick: string): string {
  if (world < 2) return world === 0 ? golden : skull;
  return world === 2 ? ice : brick;
}

export function doorName(world: number): string {
  return ofWorld(world, 'THE GOLDEN DOOR', 'THE SKULL DOOR', 'THE ICE DOOR', 'THE BRICK DOOR');
}

/**
 * Adds the world to SCENE_PORTAL, so the four portal scenes have to be numbered in a row. The
 * texts are written again for each frame, and it ends after five seconds' worth of frames or as
 * soon as wantsToGoOn says so.
 */
function showGuardian(world: number, words: string, note: string, ramp: number): void {
  changeScene(SCENE_PORTAL + world);
  for (let time = 0; time < 5 * FRAMES_PER_SECOND && !wantsToGoOn(); time++) {
    writeCentred(MIDDLE, 4, doorName(world), GOLD + LARGE);
    writeCentred(MIDDLE, 175, words, BONE);
    writeCentred(MIDDLE, 187, note, ramp);
    showFrame();
  }
}

export function showChallenge(world: number): void {
  play(PORTAL_TUNE, 9);
  const words = ofWorld(
    world,
    'AURUN: "ALL THAT SHINES HAS A TWIN. FIND IT."',
    'MORVATH: "MY CHILDREN MUST NEVER MEET."',
    'ISKRA: "WHAT I FREEZE, ONLY A LINK SETS FREE."',
    'GROM: "I LAID EVERY BRICK. NONE WILL MOVE."',
  );
  const advice = ofWorld(
    world,
    'LAND LIKE BY LIKE, AT A SIDE OR A CORNER.',
    'KEEP THE SKULLS APART. POTIONS BANISH THEM.',
    'BREAK THE ICE, AND WHAT IT HOLDS WILL FALL.',
    'SLIDE UNDER THE LEDGES. SAVE ROOM FOR BOMBS.',
  );
  showGuardian(world, words, advice, ICE);
}

/**
 * Only chooses the words. The last world has no line about a life, so isLifeDue isn't asked there.
 */
function rewardOf(world: number): string {
  if (world === 3) return 'THE LAST DOOR IS OPEN! 5000 POINTS.';
  return isLifeDue() ? 'THE DOOR IS OPEN! 5000 POINTS AND A LIFE.' : 'THE DOOR IS OPEN! 5000 POINTS.';
}

export function showDoorOpened(world: number): void {
  play(VICTORY_TUNE, 7);
  const words = ofWorld(
    world,
    'AURUN: "YOU HAVE AN EYE FOR GOLD. PASS."',
    'MORVATH: "GO, THEN. I CAN WAIT. I ALWAYS DO."',
    'ISKRA: "SO THIS IS WHAT THEY CALL A THAW."',
    'GROM: "A THOUSAND YEARS OF WORK... WELL DONE."',
  );
  // The reward is worked out once, before the first frame, so the line stays the same for as long
  // as it is shown.
  showGuardian(world, words, rewardOf(world), GREEN);
}

export function showEnding(): void {
  changeScene(SCENE_NIGHT);
  play(VICTORY_TUNE, 11);
  // Unlike the guardians' scenes this has no time limit; time only moves the tiles.
  for (let time = 0; !wantsToGoOn(); time++) {
    writeCentred(MIDDLE, 24, 'QUORRAVEL IS FREE', GOLD + LARGE);
    writeCentred(MIDDLE, 52, 'THE FOUR DOORS STAND OPEN,', BONE);
    writeCentred(MIDDLE, 64, 'AND THE GUARDIANS SLEEP AT LAST.', BONE);
    writeCentred(MIDDLE, 84, 'ONE DAY THERE WILL BE MORE WORLDS. WE PROMISE.', ICE);
    for (let tile = 1; tile <= 8; tile++) {
      // Runs from -24 to 23 and starts again, and its square makes the bounce: y is 150 at -24 and
      // 114 at 0. Tile 1 at time 0 has hop -18, so 324 >> 4 = 20 and y = 134. Six frames between
      // neighbours spread the eight tiles over the whole round of 48.
      const hop = ((time + tile * 6) % 48) - 24;
      drawTile(MIDDLE - 98 + tile * 20, 114 + ((hop * hop) >> 4), tile);
    }
    drawPrompt(184);
    showFrame();
  }
}
