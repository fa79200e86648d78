// Stands in for the game's entry module: the same game, on a clock of its own and without drawing.

import { createQuorravelRuntimeComposition } from '../../app/scripts/app/composition-root';
import type { GamePorts } from '../../app/scripts/app/ports/game-ports';
import { createMusicEngine } from '../../app/scripts/audio/music-engine';
import { seededRandom } from '../../app/scripts/rules/seeded-random';
import type { RuntimeWindow } from '../../app/scripts/runtime/runtime-environment-types';
import { version } from '../../package.json';
import { opened } from './open-bindings';
import { createTrialClock } from './trial-clock';
import { createTrialHand } from './trial-hand';
import { joinSeats, openPartner, PAIR_IDS, type TrialSeat } from './trial-pair';
import { TRIAL_PLAYERS, type TrialPlayerName } from './trial-player';

const FRAME_MS = 1000 / 30;
/** Longer than anything that holds a game that goes on. */
const OVER_AFTER_MS = 8000;
const LONGEST_GAME_MS = 20 * 60_000;

export interface Trial {
  level: number;
  seed: number;
  player: TrialPlayerName;
  /** Two such players on one board. */
  coop: boolean;
}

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

async function open(): Promise<TrialSeat> {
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
  return {
    game,
    window: page,
    seedChance(seed) {
      Math.random = seededRandom(seed);
    },
    frame: () => clock.frame(FRAME_MS),
  };
}

function howItEnded(game: GamePorts): TrialResult['end'] {
  if ((game._runProgress.activeLevelConfig.timeMs ?? 0) > 0 && game._gameplayTiming.timeLeftMs <= 0)
    return 'time';
  return game._gameBoard.grid[1]?.some(Boolean) ? 'full' : 'skull';
}

function start({ game, seedChance }: TrialSeat, index: number, { level, seed, coop }: Trial): void {
  seedChance(seed * 7919 + level + index * 1_000_003);
  const mode = coop
    ? { coop, coopRoster: PAIR_IDS, coopHostId: PAIR_IDS[0], versusSeed: seed }
    : { practice: true, skipIntro: true };
  // The last game may have been won by a link that began a jackpot.
  if (game._jackpotRuntimeState.round) game._cancelJackpotSequenceForExit();
  game.hideStartScreen();
  game.startGame(null, level, { ...mode, silentAudio: true });
  const { renderer } = game._gameplayViewLifecycle;
  if (renderer) renderer.render = () => {};
}

/** Plays one level to its end. */
async function play(trial: Trial): Promise<TrialResult> {
  const seats = [await ready];
  if (trial.coop) {
    partner ??= await openPartner();
    seats.push(partner);
  }
  const deliver = trial.coop ? joinSeats(seats, () => clock.now) : null;
  const whim = seededRandom(trial.seed * 104_729 + trial.level);
  const hands = seats.map(({ game }) => createTrialHand(game, TRIAL_PLAYERS[trial.player], whim));
  for (const [index, seat] of seats.entries()) start(seat, index, trial);

  const [{ game }] = seats;
  const started = clock.now;
  let lastBusy = clock.now;
  let playedMs = 0;
  const missions = () => game._missionState.currentMissions;

  const result = (end: TrialResult['end']): TrialResult => ({
    won: end === 'won',
    end,
    seconds: Math.round(playedMs / 1000),
    pieces: hands.reduce((sum, { pieces }) => sum + pieces, 0),
    open: missions()
      .filter(({ completed, count }) => completed < count)
      .map(({ kind, completed, count }) => `${kind} ${completed}/${count}`),
  });

  for (let frames = 1; clock.now - started < LONGEST_GAME_MS; frames++) {
    deliver?.();
    for (const seat of seats) seat.frame();
    await (frames % 1000 === 0 ? pause() : null);
    if (missions().length && missions().every(({ completed, count }) => completed >= count)) {
      return result('won');
    }
    const asked = hands.filter((hand) => hand.answer(clock.now));
    if (game._runMode.running) playedMs += FRAME_MS;
    if (game._runMode.running || asked.length) lastBusy = clock.now;
    else if (clock.now - lastBusy > OVER_AFTER_MS) return result(howItEnded(game));
    for (const hand of hands) hand.steer(clock.now);
  }
  return result('endless');
}

const ready = open();
let partner: TrialSeat | undefined;
Object.assign(window, { playTrial: play, trialSeat: ready });
