/*
 * Draws the table of best scores and lets players write their initials straight into its names.
 * signScores takes the rows that takenRow holds, so these must be set before it is called; for
 * each one askForInitials runs a loop that reads a key or click, changes the names, saves them and
 * draws the table again. Holding a key is followed from frame to frame in two variables of the
 * module. showScores draws the same table without input, until the player wants to go on.
 */
import { HIGH_SCORE_ROWS } from '../../../app/scripts/rules/classic/dos-formats.ts';
import { BONE, GOLD, ICE, SCENE_PANEL, SLATE } from '../art-layout.ts';
import {
  figureOf,
  INITIALS,
  LEVEL,
  NO_ROW,
  names,
  PORTAL,
  SCORE,
  saveHighScores,
  takenRow,
} from '../disk/high-scores.ts';
import { reportRecord } from '../disk/reports.ts';
import {
  characterOf,
  isKeyDown,
  KEY_DOWN,
  KEY_ENTER,
  KEY_LEFT,
  KEY_RIGHT,
  KEY_UP,
  NO_KEY,
  takeKey,
} from '../pc/keyboard.ts';
import { mouseClicked, mouseX, mouseY } from '../pc/mouse.ts';
import { play } from '../pc/speaker.ts';
import {
  centrePen,
  digitsOf,
  LARGE,
  MIDDLE,
  setPen,
  write,
  writeCentred,
  writeCharacter,
  writeNumber,
} from '../pc/text.ts';
import { changeScene, drawBox, drawTile, frame, showFrame } from '../pc/video.ts';
import { CLICK, PRIZE, WON_TUNE } from '../tunes.ts';
import { drawPrompt, wantsToGoOn } from './menu.ts';

/** No blank among them: in the file, a blank ends the name. */
const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789.-';
const NAME_X = 62;
/** In frames. */
const TURN_DELAY = 30;
/**
 * TURN_DELAY has to stay a multiple of this, or the first repeat would come later than the delay
 * says.
 */
const TURN_EVERY = 6;

/**
 * The up or down key that may still be held, and for how many frames. Both outlive a call of
 * takeTurningKey, which has to be asked once a frame for the delays to hold.
 */
let turningKey = NO_KEY;
let turningFrames = 0;

function yOf(row: number): number {
  return 46 + row * 22;
}

function drawTable(litRow: number): void {
  writeCentred(MIDDLE, 15, 'BEST SCORES', GOLD + LARGE);
  for (let row = 0; row < HIGH_SCORE_ROWS; row++) {
    const style = (row === litRow ? GOLD : BONE) + LARGE;
    const points = figureOf(row, SCORE);
    drawTile(36, yOf(row), row + 1);
    setPen(NAME_X, yOf(row), style);
    for (let at = 0; at < INITIALS; at++) writeCharacter(names[row * INITIALS + at]);
    // Sets the points flush right at x = 210, with 12 pixels to a large digit: five digits start
    // at 150.
    setPen(210 - 12 * digitsOf(points), yOf(row), style);
    writeNumber(points, 1);
    setPen(228, yOf(row) + 4, SLATE);
    write('DOOR ');
    writeNumber(figureOf(row, PORTAL), 1);
    write('-');
    writeNumber(figureOf(row, LEVEL), 1);
  }
}

/** -1 for a character that can't be an initial. */
function letterIndex(character: number): number {
  let index = LETTERS.length - 1;
  while (index >= 0 && LETTERS.charCodeAt(index) !== character) index--;
  return index;
}

function turnLetter(at: number, by: number): void {
  // Adding the length keeps the sum from going below zero: down from A is (0 - 1 + 38) % 38 = 37,
  // the hyphen. A character that isn't in LETTERS has index -1, so up leads from it to A.
  names[at] = LETTERS.charCodeAt((letterIndex(names[at]) + by + LETTERS.length) % LETTERS.length);
}

/** The next press. Up and down press themselves again for as long as they are held. */
function takeTurningKey(): number {
  const key = takeKey();
  if (key !== NO_KEY) {
    // Any new press ends the repeating of the one before, and only up and down start their own.
    turningKey = key === KEY_UP || key === KEY_DOWN ? key : NO_KEY;
    turningFrames = 0;
    return key;
  }
  if (turningKey === NO_KEY || !isKeyDown(turningKey)) {
    turningKey = NO_KEY;
    return NO_KEY;
  }
  turningFrames++;
  // Held down, a key comes again at frame 30, then at 36, 42 and so on.
  return turningFrames >= TURN_DELAY && turningFrames % TURN_EVERY === 0 ? turningKey : NO_KEY;
}

/** The initial of this row at which the mouse points, or -1. */
function pointedInitial(row: number): number {
  const x = mouseX - NAME_X;
  // The band is 22 pixels high, as much as the distance between rows, and 12 wide for each
  // initial.
  const isNear = x >= 0 && x < 12 * INITIALS && mouseY >= yOf(row) - 3 && mouseY < yOf(row) + 19;
  return isNear ? Math.trunc(x / 12) : -1;
}

/** Letters are typed, or turned with up and down or a click; Enter moves on, and on the last one it ends. */
function askForInitials(player: number, row: number): void {
  let place = 0;
  while (place < INITIALS) {
    const pointed = mouseClicked ? pointedInitial(row) : -1;
    if (pointed >= 0) place = pointed;
    // A click beside the initials counts as Enter. On an initial, the upper half of the band turns
    // it up and the lower half down.
    const clickKey = pointed < 0 ? KEY_ENTER : mouseY < yOf(row) + 8 ? KEY_UP : KEY_DOWN;
    const key = mouseClicked ? clickKey : takeTurningKey();
    // Has to come after a click has moved the place, so that the clicked initial is the one that
    // turns.
    const at = row * INITIALS + place;
    const typed = letterIndex(characterOf(key)) >= 0;
    if (key !== NO_KEY) play(CLICK, 1);
    if (typed) names[at] = characterOf(key);
    // Typing or going right stops at the last initial. Only Enter can take place up to INITIALS,
    // which ends the loop.
    if (typed || key === KEY_RIGHT) place = Math.min(INITIALS - 1, place + 1);
    else if (key === KEY_LEFT) place = Math.max(0, place - 1);
    else if (key === KEY_UP || key === KEY_DOWN) turnLetter(at, key === KEY_UP ? 1 : -1);
    else if (key === KEY_ENTER) place++;
    // Saved at each press, not at the end, so initials that are half done are kept as well.
    if (key !== NO_KEY) saveHighScores();

    drawTable(row);
    // The bar under the initial blinks, 16 frames on and 16 off.
    if (frame & 16) drawBox(NAME_X + 12 * place, yOf(row) + 17, 11, 2, GOLD + 13);
    centrePen(MIDDLE, 163, 24, GOLD);
    write('PLAYER ');
    writeNumber(player + 1, 1);
    write(', YOUR INITIALS!');
    writeCentred(MIDDLE, 175, 'TYPE, CLICK OR USE THE ARROWS. THEN ENTER.', ICE);
    showFrame();
  }
}

function sign(player: number): void {
  if (takenRow[player] === NO_ROW) return;
  changeScene(SCENE_PANEL);
  play(WON_TUNE, 6);
  askForInitials(player, takenRow[player]);
  reportRecord(player);
  play(PRIZE, 3);
}

/** Has the scores signed that are in the table, the better one first. */
export function signScores(): void {
  // A smaller row is a better score. If just one player has a row the order doesn't matter, since
  // sign returns at once for the other.
  const first = takenRow[1] !== NO_ROW && takenRow[1] < takenRow[0] ? 1 : 0;
  sign(first);
  sign(1 - first);
}

export function showScores(): void {
  changeScene(SCENE_PANEL);
  while (!wantsToGoOn()) {
    drawTable(NO_ROW);
    drawPrompt(170);
    showFrame();
  }
}
