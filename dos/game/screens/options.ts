/*
 * Lets the players switch the sound and choose their keys. showOptions runs the menu and draws the
 * page; for new keys it hands over to askForKeys, which keeps a loop of its own until that
 * player's actions have all been answered. Everything is changed directly in the shared settings
 * array and saved after each choice, so BACK has nothing left to save.
 */
import { BONE, GOLD, ICE, SCENE_PANEL } from '../art-layout.ts';
import {
  DROP,
  KEYS_PER_PLAYER,
  keyOf,
  LEFT,
  PLAYERS,
  RIGHT,
  resetKeys,
  SOUND,
  saveSettings,
  settings,
} from '../disk/settings.ts';
import {
  characterOf,
  KEY_DOWN,
  KEY_ENTER,
  KEY_LEFT,
  KEY_RIGHT,
  KEY_SPACE,
  KEY_UP,
  NO_KEY,
  takeKey,
} from '../pc/keyboard.ts';
import { mouseClicked } from '../pc/mouse.ts';
import { play } from '../pc/speaker.ts';
import {
  centrePen,
  LARGE,
  MIDDLE,
  write,
  writeAt,
  writeCentred,
  writeCharacter,
  writeNumber,
} from '../pc/text.ts';
import { changeScene, frame, showFrame } from '../pc/video.ts';
import { LINK } from '../tunes.ts';
import { choice, drawMenuRow, openMenu, runMenu } from './menu.ts';

/**
 * These are menu rows as well as values of choice. BACK has to stay last, since BACK + 1 is the
 * number of rows, and SECOND_KEYS has to follow FIRST_KEYS, since the difference gives the player.
 */
const SOUND_SWITCH = 0;
const FIRST_KEYS = 1;
const SECOND_KEYS = 2;
const USUAL_KEYS = 3;
const BACK = 4;
/**
 * Key settings count from 0, so this matches none of them and no question mark is drawn.
 */
const NOT_ASKING = -1;

function nameOf(key: number): string {
  if (key === KEY_LEFT) return 'LEFT';
  if (key === KEY_RIGHT) return 'RIGHT';
  if (key === KEY_UP) return 'UP';
  if (key === KEY_DOWN) return 'DOWN';
  return key === KEY_SPACE ? 'SPACE' : '';
}

function drawKey(x: number, y: number, key: number): void {
  // A name comes first, then a printable character, and a bare number for the rest. Space has to
  // be caught by its name, because a blank from characterOf means that there is nothing to print.
  if (nameOf(key).length > 0) writeCentred(x, y, nameOf(key), BONE);
  else if (characterOf(key) !== ' '.charCodeAt(0)) {
    centrePen(x, y, 1, BONE);
    writeCharacter(characterOf(key));
  } else {
    centrePen(x, y, 6, BONE);
    write('KEY ');
    writeNumber(key, 2);
  }
}

/** `asked` is the setting that waits for its key. */
function drawOptions(asked: number): void {
  writeCentred(MIDDLE, 15, 'OPTIONS', GOLD + LARGE);
  drawMenuRow(SOUND_SWITCH, settings[SOUND] ? 'SOUND ON' : 'SOUND OFF');
  drawMenuRow(FIRST_KEYS, 'KEYS OF PLAYER 1');
  drawMenuRow(SECOND_KEYS, 'KEYS OF PLAYER 2');
  drawMenuRow(USUAL_KEYS, 'THE USUAL KEYS');
  drawMenuRow(BACK, 'BACK');
  writeCentred(140 + 50 * LEFT, 124, 'LEFT', ICE);
  writeCentred(140 + 50 * RIGHT, 124, 'RIGHT', ICE);
  writeCentred(140 + 50 * DROP, 124, 'DROP', ICE);
  for (let player = 0; player < 2; player++) {
    const y = 138 + 12 * player;
    writeAt(56, y, 'PLAYER ', ICE);
    writeNumber(player + 1, 1);
    for (let action = 0; action < KEYS_PER_PLAYER; action++) {
      // A key's setting is player * KEYS_PER_PLAYER + action, the same numbering that askForKeys
      // steps through.
      if (player * KEYS_PER_PLAYER + action !== asked) drawKey(140 + 50 * action, y, keyOf(player, action));
      else if (frame & 16) writeCentred(140 + 50 * action, y, '?', GOLD);
    }
  }
  if (asked !== NOT_ASKING) writeCentred(MIDDLE, 172, 'PRESS THE NEW KEY, OR ENTER TO KEEP IT', GOLD);
}

/** A key that is already in use changes places with the old one, so that no key does two things. */
function assignKey(setting: number, key: number): void {
  // The key settings lie below PLAYERS in the array. If LEFT is A and RIGHT is B, pressing B for
  // LEFT gives A to RIGHT; pressing the key that the setting has already changes nothing.
  for (let other = 0; other < PLAYERS; other++)
    if ((settings[other] & 0xff) === key) settings[other] = settings[setting] & 0xff;
  settings[setting] = key;
}

function askForKeys(player: number): void {
  for (let asked = player * KEYS_PER_PLAYER; asked < (player + 1) * KEYS_PER_PLAYER; asked++) {
    let key = NO_KEY;
    // The keys and the mouse are read after the body, so the question is on screen before an
    // answer counts. A click stands for Enter and keeps the old key.
    for (; key === NO_KEY; key = mouseClicked ? KEY_ENTER : takeKey()) {
      drawOptions(asked);
      showFrame();
    }
    if (key !== KEY_ENTER) assignKey(asked, key);
  }
}

export function showOptions(): void {
  changeScene(SCENE_PANEL);
  openMenu(48, BACK + 1, SOUND_SWITCH);
  for (;;) {
    // runMenu may move choice, so it has to come before choice is read and before the rows are
    // drawn.
    if (runMenu() === KEY_ENTER) {
      if (choice === BACK) return;
      if (choice === SOUND_SWITCH) settings[SOUND] = settings[SOUND] ? 0 : 1;
      else if (choice === USUAL_KEYS) resetKeys();
      else askForKeys(choice - FIRST_KEYS);
      saveSettings();
      play(LINK, 3);
    }
    drawOptions(NOT_ASKING);
    showFrame();
  }
}
