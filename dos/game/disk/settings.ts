/**
 * QX3.DAT: eight words. Three scan codes for each player, the number of players, and the sound switch. The high byte
 * of the first is free, and holds the door that was reached.
 */
import {
  CLASSIC_WORLDS,
  SETTINGS_BYTES,
  SETTINGS_CHECK_MASK,
  SETTINGS_MAGIC,
} from '../../../app/scripts/rules/classic/dos-formats.ts';
import { buffer, checkWord, numberAt, putNumber, readFile, writeFile } from '../pc/files.ts';
import { KEY_A, KEY_D, KEY_DOWN, KEY_LEFT, KEY_RIGHT, KEY_S } from '../pc/keyboard.ts';
import { enableSound } from '../pc/speaker.ts';

const FILE = 'QX3.DAT';
const WORDS_AT = 4;
const DOOR_AT = 5;
const CHECK_AT = SETTINGS_BYTES - 2;

export const LEFT = 0;
export const RIGHT = 1;
export const DROP = 2;
export const KEYS_PER_PLAYER = 3;
export const PLAYERS = 6;
export const SOUND = 7;

const DEFAULTS = new Uint16Array([KEY_LEFT, KEY_RIGHT, KEY_DOWN, KEY_A, KEY_D, KEY_S, 1, 1]);
export const settings = new Uint16Array(DEFAULTS.length);
/** The furthest, from 0. A new game may begin at any door up to it. */
export let reachedDoor = 0;

export function keyOf(player: number, action: number): number {
  return settings[player * KEYS_PER_PLAYER + action] & 0xff;
}

/** Whether any of so many players has this key. */
export function isKeyInUse(key: number, players: number): boolean {
  for (let setting = 0; setting < players * KEYS_PER_PLAYER; setting++)
    if ((settings[setting] & 0xff) === key) return true;
  return false;
}

export function resetKeys(): void {
  for (let word = 0; word < PLAYERS; word++) settings[word] = DEFAULTS[word];
}

export function loadSettings(): void {
  const intact =
    readFile(FILE, 0, buffer, SETTINGS_BYTES + 1) === SETTINGS_BYTES &&
    numberAt(0, 4) === SETTINGS_MAGIC &&
    numberAt(CHECK_AT, 2) === checkWord(WORDS_AT, CHECK_AT, SETTINGS_CHECK_MASK);
  for (let word = 0; word < settings.length; word++)
    settings[word] = intact ? numberAt(WORDS_AT + 2 * word, 2) : DEFAULTS[word];
  reachedDoor = intact ? Math.min(CLASSIC_WORLDS - 1, numberAt(DOOR_AT, 1)) : 0;
  if (settings[PLAYERS] !== 2) settings[PLAYERS] = 1;
  enableSound(settings[SOUND] !== 0);
}

export function saveSettings(): void {
  putNumber(0, 4, SETTINGS_MAGIC);
  for (let word = 0; word < settings.length; word++) putNumber(WORDS_AT + 2 * word, 2, settings[word]);
  putNumber(DOOR_AT, 1, reachedDoor);
  putNumber(CHECK_AT, 2, checkWord(WORDS_AT, CHECK_AT, SETTINGS_CHECK_MASK));
  writeFile(FILE, SETTINGS_BYTES);
  enableSound(settings[SOUND] !== 0);
}

export function reachDoor(world: number): void {
  if (world <= reachedDoor) return;
  reachedDoor = world;
  saveSettings();
}
