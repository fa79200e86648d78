import { CLASSIC_WORLDS } from '../../../app/scripts/rules/classic/dos-formats.ts';
import { levelCounts, startLevel, startWorld } from '../disk/campaign.ts';
import { isTestPlay, noteGameStart, reportPortal } from '../disk/reports.ts';
import { PLAYERS, reachDoor, settings } from '../disk/settings.ts';
import {
  beginJourney,
  goToNextLevel,
  goToNextWorld,
  level,
  lives,
  players,
  world,
} from '../rules/journey.ts';
import { addScore } from '../rules/play.ts';
import { playLevel, retireAll } from './level-screen.ts';
import { showChallenge, showDoorOpened, showEnding } from './portals.ts';
import { showScores, signScores } from './scores.ts';

const DOOR_POINTS = 5000;

/** Answers whether the door was opened. */
function playWorld(): boolean {
  if (!isTestPlay) showChallenge(world);
  while (playLevel()) {
    if (level + 1 === levelCounts[world]) return true;
    goToNextLevel();
  }
  return false;
}

/**
 * From START to the table of scores: from the campaign's beginning, or from a later door. A test play is for one, goes
 * straight to its level and records nothing.
 */
export function playGame(door: number): void {
  beginJourney(isTestPlay ? 1 : settings[PLAYERS], door || startWorld, door ? 0 : startLevel);
  noteGameStart();
  while (playWorld()) {
    const wasLast = world + 1 === CLASSIC_WORLDS;
    reportPortal(world);
    for (let player = 0; player < players; player++) if (lives[player] > 0) addScore(player, DOOR_POINTS);
    if (wasLast) retireAll();
    showDoorOpened(world);
    if (wasLast) {
      showEnding();
      break;
    }
    goToNextWorld();
    if (!isTestPlay) reachDoor(world);
  }
  if (isTestPlay) return;
  signScores();
  showScores();
}
