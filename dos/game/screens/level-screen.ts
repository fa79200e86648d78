/** One level, from "get ready" until somebody has won it or nobody is left. */
import { CAUSE_NONE } from '../../../app/scripts/rules/classic/dos-formats.ts';
import { GOLD, GREEN, SCENE_DUEL, SCENE_SOLO } from '../art-layout.ts';
import { loadLevel } from '../disk/campaign.ts';
import { reportGameEnd } from '../disk/reports.ts';
import { DROP, isKeyInUse, keyOf, LEFT, RIGHT } from '../disk/settings.ts';
import { biosTicks } from '../pc/files.ts';
import { forgetKeys, isKeyDown, KEY_DOWN, KEY_ENTER, KEY_LEFT, KEY_RIGHT, takeKey } from '../pc/keyboard.ts';
import { pollMouse } from '../pc/mouse.ts';
import { isPlaying, play, playTransposed } from '../pc/speaker.ts';
import { LARGE, MIDDLE, writeCentred } from '../pc/text.ts';
import { changeScene, frame, showFrame, useTilesOf } from '../pc/video.ts';
import { columnOf } from '../rules/board.ts';
import { isAnyoneLeft, level, lives, players, world } from '../rules/journey.ts';
import { FRAMES_PER_SECOND, pieceCell } from '../rules/piece.ts';
import {
  addScore,
  BLASTED,
  beginAttempt,
  cause,
  chain,
  FALLING,
  framesLeft,
  HURRY,
  LANDED,
  LINKED,
  LOST,
  linksLeft,
  MOVED,
  phase,
  phaseAge,
  playFrame,
  REWARDED,
  WON,
} from '../rules/play.ts';
import {
  BLAST,
  GAME_OVER_TUNE,
  LINK,
  LOST_TUNE,
  PRIZE,
  READY_TUNE,
  STEP,
  THUD,
  TICK,
  WON_TUNE,
} from '../tunes.ts';
import { choice, drawMenuRow, openMenu, runMenu } from './menu.ts';
import { drawCard, drawFigures, drawNotice, drawPlay } from './play-view.ts';
import { clickedBesideBoards, columnsToGoal, forgetGoal, isPressedAtGoal } from './pointing.ts';

const READY_FRAMES = 80;
const MOURNING_FRAMES = 150;
/** For so long, the other player's fingers go on as if there were no pause. */
const SURPRISE_FRAMES = 24;
const LEVEL_POINTS = 250;
const SECOND_POINTS = 10;
const GO_ON = 0;
const GIVE_UP = 1;

/** The first player also has each arrow that no key setting uses: a controller sends nothing else. */
function isHeld(player: number, action: number, arrow: number): boolean {
  return (
    isKeyDown(keyOf(player, action)) || (player === 0 && !isKeyInUse(arrow, players) && isKeyDown(arrow))
  );
}

function soundOut(player: number, event: number): void {
  if (event === REWARDED) play(PRIZE, 3);
  else if (event === BLASTED) play(BLAST, 2);
  else if (event === LINKED) playTransposed(LINK, 3, Math.min(12, 2 * chain[player]));
  else if (isPlaying()) return;
  else if (event === LANDED) play(THUD, 2);
  else if (event === HURRY) play(TICK, 2);
  else if (event === MOVED) play(STEP, 1);
}

function freshSeed(): number {
  return (biosTicks() << 10) ^ frame;
}

/** Ends the game of everybody who is still in it, though nothing has beaten them. */
export function retireAll(): void {
  for (let player = 0; player < players; player++) {
    if (lives[player] > 0) reportGameEnd(player, world, level, CAUSE_NONE);
    lives[player] = 0;
  }
}

function showPause(): void {
  drawFigures();
  drawCard(MIDDLE, 68, 58);
  writeCentred(MIDDLE, 76, 'PAUSE', GOLD + LARGE);
  drawMenuRow(GO_ON, 'GO ON');
  drawMenuRow(GIVE_UP, 'GIVE UP');
  showFrame();
}

function pause(): void {
  openMenu(98, 2, GO_ON);
  for (let time = 0; time < SURPRISE_FRAMES; time++) showPause();
  // Whoever was surprised in the middle of a press didn't mean the menu, nor did the click that brought it up.
  forgetKeys();
  pollMouse();
  while (runMenu() !== KEY_ENTER) showPause();
  if (choice === GIVE_UP) retireAll();
  forgetKeys();
  // Nor is the click on the menu meant for the board behind it.
  pollMouse();
}

function advance(player: number): void {
  let direction = (isHeld(player, RIGHT, KEY_RIGHT) ? 1 : 0) - (isHeld(player, LEFT, KEY_LEFT) ? 1 : 0);
  let drop = isHeld(player, DROP, KEY_DOWN);
  if (direction !== 0 || phase[player] !== FALLING) forgetGoal(player);
  else {
    const column = columnOf(pieceCell[player]);
    direction = Math.max(-1, Math.min(1, columnsToGoal(player, column)));
    if (isPressedAtGoal(player, column)) drop = true;
  }
  soundOut(player, playFrame(player, direction, drop));
  if (phaseAge[player] === 0) forgetGoal(player);
  if (phase[player] !== LOST) return;
  if (phaseAge[player] === MOURNING_FRAMES) beginAttempt(player, freshSeed());
  else if (phaseAge[player] === 0) {
    lives[player]--;
    if (lives[player] === 0) reportGameEnd(player, world, level, cause[player]);
    play(isAnyoneLeft() ? LOST_TUNE : GAME_OVER_TUNE, isAnyoneLeft() ? 6 : 11);
  }
}

/** Their last blocks may still have to burst and fall. */
function hasMadeLinks(player: number): boolean {
  return lives[player] > 0 && linksLeft[player] === 0;
}

function getReady(): void {
  play(READY_TUNE, 8);
  for (let time = 0; time < READY_FRAMES; time++) {
    drawPlay();
    for (let player = 0; player < players; player++)
      if (lives[player] > 0)
        drawNotice(player, 'READY?', GOLD, lives[1 - player] > 0 ? 'BE THE FIRST' : 'MAKE THE LINKS');
    showFrame();
  }
  forgetKeys();
}

/** The seconds that are left run into the score. */
function celebrate(player: number): void {
  play(WON_TUNE, 6);
  addScore(player, LEVEL_POINTS * (world + 1));
  for (let time = 0; time < 110 || framesLeft[player] > 0; time++) {
    if (time > 50 && framesLeft[player] > 0) {
      framesLeft[player] = Math.max(0, framesLeft[player] - FRAMES_PER_SECOND);
      addScore(player, SECOND_POINTS);
      if (!isPlaying()) play(TICK, 1);
    }
    drawPlay();
    drawNotice(player, 'CLEAR!', GREEN, 'TIME BONUS');
    showFrame();
  }
}

/** Answers whether the level was won. The first to make the links wins it for both. */
export function playLevel(): boolean {
  changeScene((players === 1 ? SCENE_SOLO : SCENE_DUEL) + world);
  useTilesOf(world);
  loadLevel(world, level);
  const seed = freshSeed();
  for (let player = 0; player < players; player++) if (lives[player] > 0) beginAttempt(player, seed);
  getReady();
  while (isAnyoneLeft()) {
    for (let player = 0; player < players; player++) {
      // A rival who is too late stands still.
      if (lives[player] > 0 && !hasMadeLinks(1 - player)) advance(player);
      if (phase[player] !== WON) continue;
      celebrate(player);
      return true;
    }
    drawPlay();
    showFrame();
    const wantsPause = takeKey() === KEY_ENTER || clickedBesideBoards();
    if (wantsPause && isAnyoneLeft()) pause();
  }
  // The last notice stays for as long as its tune; who gave up has neither.
  while (isPlaying()) {
    drawPlay();
    showFrame();
  }
  return false;
}
