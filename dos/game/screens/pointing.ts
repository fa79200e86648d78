/** Play by mouse or finger: a block goes to the column that is pressed, and drops there while the press lasts. */
import { CLASSIC_COLUMNS } from '../../../app/scripts/rules/classic/dos-formats.ts';
import { CELL } from '../art-layout.ts';
import { mouseClicked, mouseHeld, mouseX } from '../pc/mouse.ts';
import { players } from '../rules/journey.ts';
import { boardMiddle } from './play-view.ts';

const NOWHERE = -1;
/** Where each player's block has been sent. */
const goals = new Int32Array([NOWHERE, NOWHERE]);

function pointedColumn(player: number): number {
  const x = mouseX - boardMiddle(player) + (CLASSIC_COLUMNS >> 1) * CELL;
  return x < 0 || x >= CLASSIC_COLUMNS * CELL ? NOWHERE : Math.trunc(x / CELL);
}

export function clickedBesideBoards(): boolean {
  let beside = mouseClicked;
  for (let player = 0; player < players; player++) if (pointedColumn(player) !== NOWHERE) beside = false;
  return beside;
}

/** Every press is meant for one block. */
export function forgetGoal(player: number): void {
  goals[player] = NOWHERE;
}

/** To be asked once a frame, with the block's column. Gives how many columns it has yet to go. */
export function columnsToGoal(player: number, column: number): number {
  const pointed = pointedColumn(player);
  const isFollowed = mouseClicked || (mouseHeld && goals[player] !== NOWHERE);
  if (isFollowed && pointed !== NOWHERE) goals[player] = pointed;
  return goals[player] === NOWHERE ? 0 : goals[player] - column;
}

export function isPressedAtGoal(player: number, column: number): boolean {
  return mouseHeld && goals[player] === column;
}
