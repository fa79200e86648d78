/*
 * Connects the world shift session to the running game by handing it small functions over the
 * shared dependencies. Most read the game's state at the moment of the call, so the session sees
 * the current level, mode and match. A shift calls installLevel while play is stopped, and
 * resumeLevel once the stage is back.
 */
import { activeChallenge, lobbyChallenges } from '../../../runtime/lobby-window';
import type { VersusWorldShiftDeps, VersusWorldShiftSession } from '../../card-attack-types';
import { createVersusWorldShiftSession } from './world-shift-session';

/** Binds the shifts to the run. Score, experience, cards and inventory go along to the other level. */
export function createVersusWorldShiftRuntime(deps: VersusWorldShiftDeps): VersusWorldShiftSession {
  const { runMode, progress } = deps;

  return createVersusWorldShiftSession({
    level: () => progress.level,
    levelCount: () => deps.levelCount(),
    random: () => deps.random(),
    canStart: () => runMode.versus && deps.rules.missionsMode === 'campaign' && deps.boardCanStart(),
    mayPlay() {
      const id = activeChallenge(deps.window)?.id;
      return runMode.versus && Boolean(id && lobbyChallenges(deps.window)?.match?.canPlay(id));
    },
    canvas: () => deps.document.getElementById('game-canvas'),
    stage: () => deps.document.getElementById('stage'),
    requestFrame: (callback) => deps.requestFrame(callback),
    reportError: (error) => deps.reportError(error),
    setRunning: deps.setRunning,

    installLevel(level) {
      progress.level = level;
      deps.completion.reset();
      deps.applyLevelConfig({ resetBoard: true });
      deps.resetMissionProgress();
      // Read only after the level is set and its configuration applied; a level without a time
      // gets 0.
      deps.timing.timeLeftMs = progress.activeLevelConfig.timeMs ?? 0;
      deps._resetLevelOvertime();
      deps.resetTimeWarningState();
      deps._setNextChoice(deps.randomNextType());
      deps.refreshNextDisplay();
      deps.updateUI();
      deps.playActiveLevelMusicTheme();
    },

    resumeLevel() {
      // Cards take effect before the game runs and the first block appears, so that block already
      // falls under them.
      deps.activatePendingCards();
      deps.applyLevelStartCardEffects();
      deps.updateUI();
      deps.setRunning(true);
      deps.spawnBlock();
    },
  });
}
