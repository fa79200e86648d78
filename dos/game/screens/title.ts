/*
 * Runs the title menu until the player starts a game, and gives the door to begin at. showTitle
 * sets the door to the furthest one and then calls chooseFromTitle again after each side screen.
 * Within the menu each frame turns a key or click into a change of door, a change of the number of
 * players or a choice of row. The door is kept in the module, so a choice outlasts a visit to the
 * options, the help or the scores.
 */
import { SCENE_TITLE, SLATE } from '../art-layout.ts';
import { isTestPlay, reportMenu } from '../disk/reports.ts';
import { PLAYERS, reachedDoor, saveSettings, settings } from '../disk/settings.ts';
import { KEY_ENTER, KEY_LEFT, KEY_RIGHT } from '../pc/keyboard.ts';
import { mouseClicked, mouseX } from '../pc/mouse.ts';
import { play } from '../pc/speaker.ts';
import { MIDDLE, writeCentred } from '../pc/text.ts';
import { changeScene, showFrame, useTilesOf } from '../pc/video.ts';
import { CLICK, THEME } from '../tunes.ts';
import { showHelp } from './help.ts';
import { choice, drawMenuRow, openMenu, runMenu } from './menu.ts';
import { showOptions } from './options.ts';
import { showScores } from './scores.ts';

/**
 * These number the rows from the top. SCORES must stay the last, as the menu is opened with SCORES
 * + 1 rows.
 */
const START = 0;
const PLAYER_COUNT = 1;
const OPTIONS = 2;
const HELP = 3;
const SCORES = 4;

/** At which the game is to start. */
let door = 0;

function lastDoor(): number {
  return isTestPlay ? 0 : reachedDoor;
}

function startText(): string {
  if (door === 0) return 'START';
  if (door === 1) return 'START: DOOR 2';
  return door === 2 ? 'START: DOOR 3' : 'START: DOOR 4';
}

/** -1 or 1 for a key that chooses the next door, or a click on that side of the words; else 0. */
function doorTurn(key: number): number {
  if (choice !== START || lastDoor() === 0) return 0;
  // A click arrives as Enter with mouseClicked set; a real Enter counts as the middle and turns
  // nothing.
  const aside = key === KEY_ENTER && mouseClicked ? mouseX - MIDDLE : 0;
  // Half the width of the words at six pixels to a character: 15 for START, 39 for START: DOOR 2.
  const reach = startText().length * 3;
  if (key === KEY_LEFT || aside < -reach) return -1;
  return key === KEY_RIGHT || aside > reach ? 1 : 0;
}

/** Gives the row that was taken. */
function chooseFromTitle(first: number): number {
  changeScene(SCENE_TITLE);
  openMenu(112, SCORES + 1, first);
  reportMenu();
  for (;;) {
    const key = runMenu();
    const turn = doorTurn(key);
    if (turn !== 0) {
      // Goes round at both ends. With lastDoor() 2, left from door 0 gives (0 - 1 + 3) % 3 = 2.
      // The turn also uses up the Enter of a click beside the words, which would otherwise start
      // the game.
      door = (door + turn + lastDoor() + 1) % (lastDoor() + 1);
      play(CLICK, 2);
    } else if (choice !== PLAYER_COUNT && key === KEY_ENTER) return choice;
    if (choice === PLAYER_COUNT && (key === KEY_LEFT || key === KEY_RIGHT || key === KEY_ENTER)) {
      // Swaps 1 and 2. Enter on this row changes the number too and doesn't leave the menu.
      settings[PLAYERS] = 3 - settings[PLAYERS];
      saveSettings();
      play(CLICK, 2);
    }
    drawMenuRow(START, startText());
    drawMenuRow(PLAYER_COUNT, settings[PLAYERS] === 1 ? 'ONE PLAYER' : 'TWO PLAYERS');
    drawMenuRow(OPTIONS, 'OPTIONS');
    drawMenuRow(HELP, 'HOW TO PLAY');
    drawMenuRow(SCORES, 'BEST SCORES');
    if (choice === START && lastDoor() > 0)
      writeCentred(MIDDLE, 189, 'LEFT AND RIGHT CHOOSE THE DOOR', SLATE);
    else writeCentred(MIDDLE, 189, '(C) 1993 TWO FRIENDS', SLATE);
    showFrame();
  }
}

/** Gives the door at which a game is to start: the furthest, unless the player chooses another. */
export function showTitle(): number {
  useTilesOf(0);
  door = lastDoor();
  play(THEME, 11);
  // The row just visited is passed back in, so the menu opens again where the player left it.
  for (let row = chooseFromTitle(START); row !== START; row = chooseFromTitle(row)) {
    if (row === OPTIONS) showOptions();
    else if (row === HELP) showHelp();
    else showScores();
  }
  return door;
}
