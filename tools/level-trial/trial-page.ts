// Stands in for the game's entry module: the same game, on a clock of its own and without drawing.

import { createQuorravelRuntimeComposition } from '../../app/scripts/app/composition-root';
import type { GamePorts } from '../../app/scripts/app/ports/game-ports';
import { createMusicEngine } from '../../app/scripts/audio/music-engine';
import { seededRandom } from '../../app/scripts/rules/seeded-random';
import type { RuntimeWindow } from '../../app/scripts/runtime/runtime-environment-types';
import { version } from '../../package.json';
import { opened } from './open-bindings';
import { createTrialClock } from './trial-clock';
import { TRIAL_PLAYERS, type TrialPlayerName } from './trial-player';

const FRAME_MS = 1000 / 30;
/** Longer than anything that holds a game that goes on. */
const OVER_AFTER_MS = 8000;
/** How long the player watches a reel of the jackpot. */
const REEL_MS = 500;
const LONGEST_GAME_MS = 20 * 60_000;

export interface TrialResult {
  won: boolean;
  /** What ended it. */
  end: 'won' | 'time' | 'full' | 'skull' | 'endless';
  seconds: number;
  pieces: number;
  /** Goals that were left, as "kind done/count". */
  open: string[];
}

const clock = createTrialClock();
const page = window as RuntimeWindow;
page.ZUZeziz = createMusicEngine({
  startTimeout: (callback, delayMs) => page.setTimeout(callback, delayMs),
  cancelTimeout: (handle) => page.clearTimeout(handle ?? undefined),
});
const pause = () => new Promise((resolve) => setTimeout(resolve, 0));

async function open(): Promise<GamePorts> {
  let ready = false;
  const built = createQuorravelRuntimeComposition(clock.environment, () => Promise.reject(), version);
  void built.then(() => {
    ready = true;
  });
  while (!ready) {
    clock.frame(FRAME_MS);
    await pause();
  }
  await built;
  const game = opened.game!;
  game._languagePreferences.tipsEnabled = false;
  return game;
}

function howItEnded(game: GamePorts): TrialResult['end'] {
  if ((game._runProgress.activeLevelConfig.timeMs ?? 0) > 0 && game._gameplayTiming.timeLeftMs <= 0)
    return 'time';
  return game._gameBoard.grid[1]?.some(Boolean) ? 'full' : 'skull';
}

/** Plays one level to its end. */
async function play(level: number, seed: number, name: TrialPlayerName): Promise<TrialResult> {
  const game = await ready;
  const player = TRIAL_PLAYERS[name];
  Math.random = seededRandom(seed * 7919 + level);
  const whim = seededRandom(seed * 104_729 + level);
  game.hideStartScreen();
  game.startGame(null, level, { practice: true, skipIntro: true, silentAudio: true });
  const { renderer } = game._gameplayViewLifecycle;
  if (renderer) renderer.render = () => {};

  const started = clock.now;
  let piece: unknown = null;
  let target = { col: 0, turns: 0 };
  let actAt = 0;
  let pieces = 0;
  let lastRunning = clock.now;
  let playedMs = 0;
  const missions = () => game._missionState.currentMissions;

  const result = (end: TrialResult['end']): TrialResult => ({
    won: end === 'won',
    end,
    seconds: Math.round(playedMs / 1000),
    pieces,
    open: missions()
      .filter(({ completed, count }) => completed < count)
      .map(({ kind, completed, count }) => `${kind} ${completed}/${count}`),
  });

  while (clock.now - started < LONGEST_GAME_MS) {
    clock.frame(FRAME_MS);
    await null;
    if (missions().length && missions().every(({ completed, count }) => completed >= count)) {
      return result('won');
    }
    if (game._runMode.running) {
      lastRunning = clock.now;
      playedMs += FRAME_MS;
    } else if (clock.now - lastRunning > OVER_AFTER_MS) return result(howItEnded(game));
    if (game._jackpotRuntimeState.round) {
      if (clock.now >= actAt) {
        actAt = clock.now + REEL_MS;
        game._jackpotStopNextReel();
      }
      lastRunning = clock.now;
    }
    if (game._xpState.dialogOpen && clock.now >= actAt) {
      actAt = clock.now + REEL_MS;
      game._closeExperienceDialog();
      lastRunning = clock.now;
    }
    // Cards would make the level easier than it is.
    game._xpState.value = 0;

    const { current } = game._gameBoard;
    if (!current || !game._runMode.running) continue;
    if (current !== piece) {
      piece = current;
      pieces++;
      target = player.choose(
        {
          grid: game._gameBoard.grid,
          piece: { type: current.type, col: current.col, rotation: current._rotation ?? 0 },
          next: game._nextPieceChoices.type,
          missions: missions(),
          typeCount: game._runProgress.activeLevelConfig.maxTypes,
          mayTurn: game._canRotateCurrentBlock(),
        },
        whim,
      );
      if (whim() < player.slips) {
        const beside = target.col + (whim() < 0.5 ? -1 : 1);
        target.col = Math.max(0, Math.min(game._boardDimensions.cols - 1, beside));
      }
      actAt = clock.now + player.thinkMs;
      if (pieces % 20 === 0) await pause();
    }
    if (clock.now < actAt) continue;
    actAt = clock.now + player.moveMs;
    if (target.turns > 0) {
      target.turns--;
      game._rotateCurrentBlockClockwise();
    } else if (current.col > target.col) game.moveLeft();
    else if (current.col < target.col) game.moveRight();
    else if (player.dropsFast) game.hardDrop();
  }
  return result('endless');
}

const ready = open();
Object.assign(window, { playTrial: play, trialReady: ready.then(() => true) });
