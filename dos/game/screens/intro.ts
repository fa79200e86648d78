/*
 * Plays the opening as one run of 800 frames, in which the frame number alone decides what is seen
 * and heard. The title gives way to a story typed line by line, then five blocks drop and three of
 * them burst as a link. Enter, Space or a click ends it at any frame.
 */
import { BONE, CELL, GOLD, ICE, SCENE_NIGHT } from '../art-layout.ts';
import { play } from '../pc/speaker.ts';
import { centrePen, LARGE, MIDDLE, writeCentred, writeCharacter } from '../pc/text.ts';
import { changeScene, drawTile, showFrame } from '../pc/video.ts';
import { CLEARING_FRAMES } from '../rules/play.ts';
import { LINK, PORTAL_TUNE, THUD } from '../tunes.ts';
import { drawBursting } from './board-view.ts';
import { wantsToGoOn } from './menu.ts';

const STORY_AT = 190;
const BLOCKS_AT = 480;
const END = 800;
const FALL_FRAMES = 30;
const GROUND_Y = 150;
/** They fall one after the other, the outer ones first; the last joins its twins. */
const BLOCK_TILES = new Uint8Array([2, 3, 1, 1, 1]);
const BLOCK_COLUMNS = new Int32Array([-2, 2, -1, 1, 0]);
/**
 * 480 + 5 * 30 = 630, the very frame in which the last block touches the ground.
 */
const LINK_AT = BLOCKS_AT + BLOCK_TILES.length * FALL_FRAMES;

function typeLine(y: number, text: string, age: number, style: number): void {
  // The pen is centred for the full text, so the line doesn't shift while it grows by a character
  // every two frames. A negative age writes nothing, which lets callers pass times before the line
  // is due.
  centrePen(MIDDLE, y, text.length, style);
  for (let at = 0; at < Math.min(text.length, age >> 1); at++) writeCharacter(text.charCodeAt(at));
}

function drawBlocks(time: number): void {
  for (let block = 0; block < BLOCK_TILES.length; block++) {
    const age = time - BLOCKS_AT - block * FALL_FRAMES;
    const fallen = Math.min(FALL_FRAMES, age);
    const x = MIDDLE - 8 + BLOCK_COLUMNS[block] * CELL;
    // After 30 frames the drop is 900 >> 4 = 56, which puts the block exactly on GROUND_Y; a
    // change to FALL_FRAMES needs a new 56.
    const y = GROUND_Y - 56 + ((fallen * fallen) >> 4);
    // The fifth block lands at LINK_AT and so makes no thud: showIntro plays the link there
    // instead.
    if (age === FALL_FRAMES && time < LINK_AT) play(THUD, 2);
    // A block whose turn hasn't come must not be drawn: the square of a negative age would put it
    // on the way down already.
    if (age < 0) continue;
    if (time < LINK_AT || BLOCK_TILES[block] !== 1) drawTile(x, y, BLOCK_TILES[block]);
    else if (time < LINK_AT + CLEARING_FRAMES) drawBursting(x, y, 1, time - LINK_AT);
  }
}

export function showIntro(): void {
  changeScene(SCENE_NIGHT);
  play(PORTAL_TUNE, 9);
  for (let time = 0; time < END && !wantsToGoOn(); time++) {
    if (time < STORY_AT) {
      writeCentred(MIDDLE, 62, 'TWO FRIENDS', GOLD + LARGE);
      typeLine(84, 'AND ONE COMPUTER PRESENT', time - 40, BONE);
    } else {
      typeLine(30, 'FOUR DOORS CLOSE THE ROAD TO QUORRAVEL.', time - STORY_AT, BONE);
      typeLine(44, 'FOUR GUARDIANS HAVE NEVER SLEPT.', time - STORY_AT - 100, BONE);
      typeLine(58, 'NO KEY WILL TURN THEIR LOCKS...', time - STORY_AT - 190, BONE);
      typeLine(78, 'BUT LIKE CALLS TO LIKE.', time - LINK_AT, ICE);
      drawBlocks(time);
    }
    if (time === LINK_AT) play(LINK, 5);
    showFrame();
  }
}
