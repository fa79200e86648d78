/** The screen of a level: boards, figures and notices. */
import { CAUSE_SKULL, CAUSE_TIMEOUT } from '../../../app/scripts/rules/classic/dos-formats.ts';
import {
  BOARD_WIDTH,
  BONE,
  DUEL_BOARD_STEP,
  DUEL_BOARD_X,
  GOLD,
  GREEN,
  ICE,
  PLAQUE_STEP,
  PLAQUE_Y,
  RED,
  SLATE,
  SOLO_BOARD_X,
  SOLO_LEFT_X,
  SOLO_RIGHT_X,
} from '../art-layout.ts';
import { figureOf, SCORE } from '../disk/high-scores.ts';
import {
  centrePen,
  digitsOf,
  LARGE,
  MIDDLE,
  setPen,
  write,
  writeAt,
  writeCentred,
  writeCentredNumber,
  writeNumber,
} from '../pc/text.ts';
import { drawBox, drawOutline, drawTile, frame } from '../pc/video.ts';
import { level, lives, players, world } from '../rules/journey.ts';
import { levelSeconds, levelTarget } from '../rules/level.ts';
import { nextPiece } from '../rules/piece.ts';
import { cause, HURRY_SECONDS, LOST, linksLeft, phase, score, secondsLeft } from '../rules/play.ts';
import { drawBoard } from './board-view.ts';
import { doorName } from './portals.ts';

/** The font has a heart here. */
const HEART = '@';
const NOTICE_Y = 70;

/**
 * A single board has a place of its own; two stand DUEL_BOARD_STEP apart.
 */
function boardLeft(player: number): number {
  return players === 1 ? SOLO_BOARD_X : DUEL_BOARD_X + player * DUEL_BOARD_STEP;
}

export function boardMiddle(player: number): number {
  return boardLeft(player) + (BOARD_WIDTH >> 1);
}

/**
 * x is the middle of the card: 60 pixels to either side and the middle one make 121. The inner
 * outline lies 2 pixels further in, hence 117 and height - 4.
 */
export function drawCard(x: number, y: number, height: number): void {
  drawBox(x - 60, y, 121, height, SLATE + 1);
  drawOutline(x - 60, y, 121, height, GOLD + 9);
  drawOutline(x - 58, y + 2, 117, height - 4, GOLD + 4);
}

/** A card over the player's board. */
export function drawNotice(player: number, headline: string, ramp: number, detail: string): void {
  drawCard(boardMiddle(player), NOTICE_Y, 42);
  writeCentred(boardMiddle(player), NOTICE_Y + 7, headline, ramp + LARGE);
  writeCentred(boardMiddle(player), NOTICE_Y + 27, detail, BONE);
}

/**
 * secondsLeft rounds up, so 0 appears only when no frame is left. From HURRY_SECONDS down the
 * figure changes between red and its usual colour every 16 frames. A level without a time limit
 * shows dashes. size is added to the colour to choose the lettering, as LARGE or 0.
 */
function drawClock(player: number, x: number, y: number, size: number): void {
  const seconds = secondsLeft(player);
  if (levelSeconds() === 0) writeCentred(x, y, '--', BONE + size);
  else writeCentredNumber(x, y, seconds, 2, (seconds <= HURRY_SECONDS && frame & 16 ? RED : BONE) + size);
}

function drawLives(player: number, x: number, y: number, size: number): void {
  // One character for each life, so the row of hearts stays centred as lives are lost.
  centrePen(x, y, lives[player], RED + size);
  for (let life = 0; life < lives[player]; life++) write(HEART);
}

function drawLevelNumber(x: number, y: number, size: number): void {
  // World and level count from 0 but are shown from 1: world 2, level 11 reads 3-12. The 2 stands
  // for the dash and a world number of one digit.
  centrePen(x, y, 2 + digitsOf(level + 1), BONE + size);
  writeNumber(world + 1, 1);
  write('-');
  writeNumber(level + 1, 1);
}

/** Gives the y at which the plaque's content begins. */
function labelPlaque(x: number, row: number, label: string): number {
  writeCentred(x, PLAQUE_Y + row * PLAQUE_STEP + 5, label, GOLD);
  // The content starts 11 pixels below the label, and callers add their own small offsets to that.
  return PLAQUE_Y + row * PLAQUE_STEP + 16;
}

function drawSoloFigures(): void {
  writeCentred(MIDDLE, 3, doorName(world), GOLD);
  drawTile(SOLO_LEFT_X - 7, labelPlaque(SOLO_LEFT_X, 0, 'NEXT') + 1, nextPiece[0]);
  const linksY = labelPlaque(SOLO_LEFT_X, 1, 'LINKS');
  writeCentredNumber(SOLO_LEFT_X, linksY - 1, linksLeft[0], 2, GREEN + LARGE);
  drawBox(SOLO_LEFT_X - 30, linksY + 16, 60, 2, SLATE + 4);
  // The green part grows as links are made: with 3 of 8 left it is 60 - 22 = 38 pixels wide, and
  // it fills all 60 at none left. beginWave stops linksLeft at 0, so the bar can't outgrow its
  // groove.
  drawBox(SOLO_LEFT_X - 30, linksY + 16, 60 - Math.trunc((60 * linksLeft[0]) / levelTarget()), 2, GREEN + 11);
  drawClock(0, SOLO_LEFT_X, labelPlaque(SOLO_LEFT_X, 2, 'TIME') + 1, LARGE);
  drawLives(0, SOLO_LEFT_X, labelPlaque(SOLO_LEFT_X, 3, 'LIVES') + 1, LARGE);
  drawLevelNumber(SOLO_RIGHT_X, labelPlaque(SOLO_RIGHT_X, 2, 'LEVEL') + 1, LARGE);
  const scoreY = labelPlaque(SOLO_RIGHT_X, 3, 'SCORE');
  writeCentredNumber(SOLO_RIGHT_X, scoreY, score[0], 7, BONE);
  // The score to beat, which climbs along with the player's own once that is higher.
  writeCentredNumber(SOLO_RIGHT_X, scoreY + 10, Math.max(score[0], figureOf(0, SCORE)), 7, SLATE);
}

function drawDuelFigures(): void {
  drawLevelNumber(MIDDLE, 3, 0);
  writeCentred(MIDDLE, 78, 'NEXT', GOLD);
  writeCentred(MIDDLE, 116, 'LINKS', GOLD);
  writeCentred(MIDDLE, 148, 'TIME', GOLD);
  for (let player = 0; player < 2; player++) {
    // The two players' columns stand 11 pixels to the left and right of the middle, under labels
    // that they share.
    const x = MIDDLE - 11 + 22 * player;
    writeAt(boardLeft(player) + 2, 3, player === 0 ? '1UP ' : '2UP ', ICE);
    setPen(boardLeft(player) + 26, 3, BONE);
    writeNumber(score[player], 7);
    // Who is out of the game keeps the score on show but loses the other figures.
    if (lives[player] === 0) continue;
    drawLives(player, boardLeft(player) + 110, 3, 0);
    drawTile(x - 7, 90, nextPiece[player]);
    writeCentredNumber(x, 128, linksLeft[player], 2, GREEN);
    drawClock(player, x, 160, 0);
  }
}

function drawLoss(player: number): void {
  // advance() takes the life in the same frame in which the attempt is lost, so 0 here means that
  // this was the last one.
  if (lives[player] === 0) drawNotice(player, 'GAME OVER', RED, reasonOf(player));
  else drawNotice(player, 'OUCH!', RED, reasonOf(player));
}

function reasonOf(player: number): string {
  if (cause[player] === CAUSE_TIMEOUT) return 'THE TIME IS UP';
  // Only called for a lost attempt, so what remains after time and skulls is a piece that came to
  // rest in the lane.
  return cause[player] === CAUSE_SKULL ? 'TWO SKULLS MET' : 'NO ROOM IS LEFT';
}

/** All but the boards, which a pause hides. */
export function drawFigures(): void {
  if (players === 1) drawSoloFigures();
  else drawDuelFigures();
}

export function drawPlay(): void {
  // Boards go over the figures, and a loss notice over its board. The caller may still add a
  // notice of its own before it calls showFrame.
  drawFigures();
  for (let player = 0; player < players; player++) {
    drawBoard(player, boardLeft(player));
    if (phase[player] === LOST) drawLoss(player);
  }
}
