/** A whole game: who plays, how far they have come, and the lives they have left. */
import { score } from './play.ts';

const FIRST_LIVES = 3;
const MOST_LIVES = 5;

export let players = 1;
export let world = 0;
export let level = 0;
/** 0 for a player who is out, or was never in. */
export const lives = new Int32Array(2);

export function beginJourney(count: number, firstWorld: number, firstLevel: number): void {
  players = count;
  world = firstWorld;
  level = firstLevel;
  for (let player = 0; player < 2; player++) {
    lives[player] = player < count ? FIRST_LIVES : 0;
    score[player] = 0;
  }
}

export function isAnyoneLeft(): boolean {
  return lives[0] + lives[1] > 0;
}

export function goToNextLevel(): void {
  level++;
}

function gainsLife(player: number): boolean {
  return lives[player] > 0 && lives[player] < MOST_LIVES;
}

/** Whether the next world brings anybody a life. */
export function isLifeDue(): boolean {
  return gainsLife(0) || gainsLife(1);
}

/** Each who passes a door gains a life, as long as there is room for it. */
export function goToNextWorld(): void {
  world++;
  level = 0;
  for (let player = 0; player < 2; player++) if (gainsLife(player)) lives[player]++;
}
