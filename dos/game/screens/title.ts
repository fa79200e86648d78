import { SCENE_TITLE, SLATE } from '../art-layout.ts';
import { reportMenu } from '../disk/reports.ts';
import { PLAYERS, saveSettings, settings } from '../disk/settings.ts';
import { forgetKeys, KEY_ENTER, KEY_LEFT, KEY_RIGHT } from '../pc/keyboard.ts';
import { play } from '../pc/speaker.ts';
import { MIDDLE, writeCentred } from '../pc/text.ts';
import { changeScene, showFrame, useTilesOf } from '../pc/video.ts';
import { CLICK, THEME } from '../tunes.ts';
import { showHelp } from './help.ts';
import { choice, drawMenuRow, openMenu, runMenu } from './menu.ts';
import { showOptions } from './options.ts';
import { showScores } from './scores.ts';

const START = 0;
const PLAYER_COUNT = 1;
const OPTIONS = 2;
const HELP = 3;
const SCORES = 4;

/** Gives the row that was taken. */
function chooseFromTitle(first: number): number {
  forgetKeys();
  changeScene(SCENE_TITLE);
  openMenu(112, SCORES + 1, first);
  reportMenu();
  for (;;) {
    const key = runMenu();
    if (choice !== PLAYER_COUNT && key === KEY_ENTER) return choice;
    if (choice === PLAYER_COUNT && (key === KEY_ENTER || key === KEY_LEFT || key === KEY_RIGHT)) {
      settings[PLAYERS] = 3 - settings[PLAYERS];
      saveSettings();
      play(CLICK, 2);
    }
    drawMenuRow(START, 'START');
    drawMenuRow(PLAYER_COUNT, settings[PLAYERS] === 1 ? 'ONE PLAYER' : 'TWO PLAYERS');
    drawMenuRow(OPTIONS, 'OPTIONS');
    drawMenuRow(HELP, 'HOW TO PLAY');
    drawMenuRow(SCORES, 'BEST SCORES');
    writeCentred(MIDDLE, 189, '(C) 1993 TWO FRIENDS', SLATE);
    showFrame();
  }
}

/** Returns when a game is to start. */
export function showTitle(): void {
  useTilesOf(0);
  play(THEME, 11);
  for (let row = chooseFromTitle(START); row !== START; row = chooseFromTitle(row)) {
    if (row === OPTIONS) showOptions();
    else if (row === HELP) showHelp();
    else showScores();
  }
}
