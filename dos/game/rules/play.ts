/** One attempt at a level, for each player, a frame at a time. */
import {
  CAUSE_NONE,
  CAUSE_OVERFLOW,
  CAUSE_SKULL,
  CAUSE_TIMEOUT,
  CLASSIC_COLUMNS,
  CLASSIC_MAX_SCORE,
  TILE_BOMB,
  TILE_GIFT,
  TILE_POTION,
  TILE_RANDOM,
  TILE_SKULL,
  TILE_STONE,
} from '../../../app/scripts/rules/classic/dos-formats.ts';
import {
  bordersOnSkull,
  cellAt,
  countDoomed,
  DOWN,
  doom,
  doomAll,
  doomLinks,
  fallOneRow,
  isPrize,
  LANE,
  put,
  removeDoomed,
  restingCell,
  rowOf,
  setUpBoard,
  tiles,
} from './board.ts';
import { levelSeconds, levelTarget } from './level.ts';
import {
  dealPiece,
  FRAMES_PER_SECOND,
  nextPiece,
  piece,
  pieceCell,
  sinkPiece,
  spawnPiece,
  steerPiece,
} from './piece.ts';
import { CHANCE, random, seedRandom } from './random.ts';

export const FALLING = 0;
export const CLEARING = 1;
export const SETTLING = 2;
export const WON = 3;
export const LOST = 4;

/** What a frame brought, for the speaker: a later one drowns an earlier one. */
export const QUIET = 0;
export const MOVED = 1;
export const HURRY = 2;
export const LANDED = 3;
export const LINKED = 4;
export const BLASTED = 5;
export const REWARDED = 6;

export const CLEARING_FRAMES = 24;
const FRAMES_PER_ROW = 3;
const LINK_POINTS = 50;
const RUBBLE_POINTS = 5;
const GIFT_POINTS = 500;
const POTION_SECONDS = 15;
export const HURRY_SECONDS = 10;
/** So many links from one piece earn a gift, and cost the rival a stone. */
const LINKS_FOR_GIFT = 3;
/** Gifts and stones never fall onto a column that stands higher. */
const HIGHEST_DELIVERY_ROW = 3;

export const phase = new Int32Array(2);
/** Frames since the phase began. */
export const phaseAge = new Int32Array(2);
export const score = new Int32Array(2);
export const linksLeft = new Int32Array(2);
export const framesLeft = new Int32Array(2);
/** Why the attempt was lost. */
export const cause = new Int32Array(2);
/** The waves of links that the last piece has set off, and what the last wave scored. */
export const chain = new Int32Array(2);
export const wavePoints = new Int32Array(2);
const linksOfPiece = new Int32Array(2);
const stonesDue = new Int32Array(2);
let news = QUIET;

function report(event: number): void {
  news = Math.max(news, event);
}

function enter(player: number, next: number): void {
  phase[player] = next;
  phaseAge[player] = 0;
}

export function addScore(player: number, points: number): void {
  score[player] = Math.min(CLASSIC_MAX_SCORE, score[player] + points);
}

export function secondsLeft(player: number): number {
  return Math.trunc((framesLeft[player] + FRAMES_PER_SECOND - 1) / FRAMES_PER_SECOND);
}

/** Equal seeds give both players the same board. */
export function beginAttempt(player: number, seed: number): void {
  seedRandom(player, seed);
  seedRandom(CHANCE, ~seed);
  setUpBoard(player);
  linksLeft[player] = levelTarget();
  framesLeft[player] = levelSeconds() * FRAMES_PER_SECOND;
  cause[player] = CAUSE_NONE;
  stonesDue[player] = 0;
  nextPiece[player] = dealPiece(player);
  spawnPiece(player);
  enter(player, FALLING);
}

function lose(player: number, why: number): void {
  cause[player] = why;
  enter(player, LOST);
}

/** Lets a tile fall from the top into a column that has room, if there is one. */
function deliver(player: number, tile: number): void {
  const start = random(CHANCE, CLASSIC_COLUMNS);
  for (let step = 0; step < CLASSIC_COLUMNS; step++) {
    const column = (start + step) % CLASSIC_COLUMNS;
    if (rowOf(restingCell(player, column)) < HIGHEST_DELIVERY_ROW) continue;
    put(cellAt(player, column, 0), tile);
    break;
  }
  enter(player, SETTLING);
}

function endTurn(player: number): void {
  if (linksLeft[player] === 0) enter(player, WON);
  else if (linksOfPiece[player] >= LINKS_FOR_GIFT) {
    linksOfPiece[player] = 0;
    stonesDue[1 - player]++;
    deliver(player, TILE_GIFT);
  } else if (stonesDue[player] > 0) {
    stonesDue[player]--;
    deliver(player, TILE_STONE);
  } else {
    spawnPiece(player);
    enter(player, FALLING);
  }
}

/** A potion adds time and banishes the skulls; a gift is worth points and holds a bomb. Gives the points. */
function collectPrizes(player: number): number {
  const potions = countDoomed(player, TILE_POTION);
  const gifts = countDoomed(player, TILE_GIFT);
  if (potions > 0) doomAll(player, TILE_SKULL);
  if (levelSeconds() > 0) framesLeft[player] += potions * POTION_SECONDS * FRAMES_PER_SECOND;
  if (gifts > 0) nextPiece[player] = TILE_BOMB;
  if (potions + gifts > 0) report(REWARDED);
  return gifts * GIFT_POINTS;
}

/** Scores what the board at rest has to clear, or else ends the turn. */
function beginWave(player: number, links: number): void {
  if (countDoomed(player, TILE_RANDOM) === 0) {
    endTurn(player);
    return;
  }
  if (links > 0) chain[player]++;
  linksOfPiece[player] += links;
  linksLeft[player] = Math.max(0, linksLeft[player] - links);
  report(countDoomed(player, TILE_BOMB) > 0 ? BLASTED : LINKED);
  const prizes = collectPrizes(player);
  const rubble = countDoomed(player, TILE_RANDOM) * RUBBLE_POINTS;
  wavePoints[player] = links * links * chain[player] * LINK_POINTS + rubble + prizes;
  addScore(player, wavePoints[player]);
  enter(player, CLEARING);
}

function land(player: number): void {
  const cell = pieceCell[player];
  report(LANDED);
  put(cell, piece[player]);
  chain[player] = 0;
  linksOfPiece[player] = 0;
  if (rowOf(cell) === LANE) lose(player, CAUSE_OVERFLOW);
  else if (piece[player] === TILE_SKULL && bordersOnSkull(cell)) lose(player, CAUSE_SKULL);
  else {
    const links = doomLinks(player);
    if (piece[player] === TILE_BOMB) doom(cell);
    if (isPrize(tiles[cell + DOWN])) doom(cell + DOWN);
    beginWave(player, links);
  }
}

/** The clock runs only while the player has a piece in hand. Answers whether the time is up. */
function runClock(player: number): boolean {
  if (levelSeconds() === 0) return false;
  framesLeft[player]--;
  if (framesLeft[player] % FRAMES_PER_SECOND === 0 && secondsLeft(player) <= HURRY_SECONDS) report(HURRY);
  return framesLeft[player] === 0;
}

/** One frame, with the keys held in it. Gives the most notable thing that happened. */
export function playFrame(player: number, direction: number, drop: boolean): number {
  news = QUIET;
  phaseAge[player]++;
  if (phase[player] === FALLING) {
    if (steerPiece(player, direction)) report(MOVED);
    if (runClock(player)) lose(player, CAUSE_TIMEOUT);
    else if (sinkPiece(player, drop)) land(player);
  } else if (phase[player] === CLEARING && phaseAge[player] === CLEARING_FRAMES) {
    removeDoomed(player);
    enter(player, SETTLING);
  } else if (phase[player] === SETTLING && phaseAge[player] % FRAMES_PER_ROW === 0 && !fallOneRow(player)) {
    beginWave(player, doomLinks(player));
  }
  return news;
}
