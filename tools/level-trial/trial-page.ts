// Stands in for the game's entry module: the same game, on a clock of its own and without drawing.

import { createQuorravelRuntimeComposition } from '../../app/scripts/app/composition-root';
import type { GamePorts } from '../../app/scripts/app/ports/game-ports';
import { createMusicEngine } from '../../app/scripts/audio/music-engine';
import { seededRandom } from '../../app/scripts/rules/seeded-random';
import { NON_DROPPABLE_SPECIAL_IDS, SPECIAL_SPAWN_WEIGHTS } from '../../app/scripts/rules/special-spawn-odds';
import type { RuntimeWindow } from '../../app/scripts/runtime/runtime-environment-types';
import { version } from '../../package.json';
import { opened } from './open-bindings';
import { takeOverChance } from './seeded-chance';
import { createTrialClock } from './trial-clock';
import { createTrialHand } from './trial-hand';
import { joinSeats, openPartner, PAIR_IDS, type TrialSeat } from './trial-pair';
import { takeOverPictures } from './trial-pictures';
import { TRIAL_PLAYERS, type TrialPlayerName } from './trial-player';
import { createTrialWatch } from './trial-watch';

const DELAY_MS = 60;
/** Of a slow wire, between two packets. */
const SLOW_DELAY_MS = { least: 20, spread: 400 };
/** After so many pieces two players who are being watched wait for a rest; between, their landings cross. */
const PIECES_BETWEEN_RESTS = 4;
/** Longer than anything that holds a game that goes on. */
const OVER_AFTER_MS = 8000;
const HOUR_MS = 3_600_000;
const LONGEST_GAME_MS = 20 * 60_000;

export interface Trial {
  level: number;
  seed: number;
  player: TrialPlayerName;
  /** Two such players on one board. */
  coop: boolean;
  fps: number;
  /** Looks for what no game may show, while the players try everything that there is. */
  check: boolean;
}

export interface TrialResult {
  won: boolean;
  /** What ended it. */
  end: 'won' | 'time' | 'full' | 'skull' | 'endless' | 'fault';
  seconds: number;
  pieces: number;
  /** Goals that were left, as "kind done/count". */
  open: string[];
  /** What no game may show, with the boards. */
  fault?: string;
}

const clock = createTrialClock();
const seedChance = takeOverChance();
const page = window as RuntimeWindow;
const startRealTimeout = page.setTimeout.bind(page);
const pause = () => new Promise((resolve) => startRealTimeout(resolve, 0));
takeOverPictures(page, clock.environment);
// Whether a sound is ready depends on the machine, and its noise takes from the same chance.
Object.assign(page, { AudioContext: undefined });
page.ZUZeziz = createMusicEngine({
  startTimeout: (callback, delayMs) => page.setTimeout(callback, delayMs),
  cancelTimeout: (handle) => page.clearTimeout(handle ?? undefined),
});

async function open(): Promise<TrialSeat> {
  let ready = false;
  const built = createQuorravelRuntimeComposition(clock.environment, () => Promise.reject(), version);
  void built.then(() => {
    ready = true;
  });
  while (!ready) {
    clock.frame(1000 / 30);
    await pause();
  }
  await built;
  // No answer, which would come at another moment each time.
  page.fetch = () => Promise.reject(new Error('There is no service.'));
  const game = opened.game!;
  game._languagePreferences.tipsEnabled = false;
  return {
    game,
    window: page,
    seedChance,
    clock,
  };
}

function howItEnded(game: GamePorts): TrialResult['end'] {
  if ((game._runProgress.activeLevelConfig.timeMs ?? 0) > 0 && game._gameplayTiming.timeLeftMs <= 0)
    return 'time';
  return game._gameBoard.grid[1]?.some(Boolean) ? 'full' : 'skull';
}

/** Lets a few special blocks fall all the time, whatever the level has: things go wrong where two of them meet. */
function mixSpecials({ _runProgress }: GamePorts, seed: number): void {
  const chance = seededRandom(seed * 104_729);
  const ids = SPECIAL_SPAWN_WEIGHTS.map(({ id }) => id).filter((id) => !NON_DROPPABLE_SPECIAL_IDS.has(id));
  const few = Array.from({ length: 4 }, () => ids[Math.floor(chance() * ids.length)]);
  Object.assign(_runProgress.activeLevelConfig, {
    allowedSpecials: Object.fromEntries(few.map((id) => [id, true])),
    specialSpawnPercents: Object.fromEntries(few.map((id) => [id, 12])),
  });
}

function start({ game, seedChance }: TrialSeat, index: number, { level, seed, coop, check }: Trial): void {
  seedChance(seed * 7919 + level + index * 1_000_003);
  const mode = coop
    ? { coop, coopRoster: PAIR_IDS, coopHostId: PAIR_IDS[0], versusSeed: seed }
    : { practice: true, skipIntro: true };
  // The last game may have been won by a link that began a jackpot.
  if (game._jackpotRuntimeState.round) game._cancelJackpotSequenceForExit();
  game.hideStartScreen();
  game.startGame(null, level, { ...mode, silentAudio: true });
  // Every other game is played as its designer wants it.
  if (check && seed % 2 === 0) mixSpecials(game, seed);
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
  const { level, seed, coop, check } = trial;
  const frameMs = 1000 / trial.fps;
  const whim = seededRandom(seed * 104_729 + level);
  const delayMs = () => (check ? SLOW_DELAY_MS.least + whim() * SLOW_DELAY_MS.spread : DELAY_MS);
  const wire = coop ? joinSeats(seats, () => clock.now, delayMs) : null;
  const hands = seats.map(({ game }) => createTrialHand(game, TRIAL_PLAYERS[trial.player], whim, check));
  // The same to the last digit, or a timer of the same game would fall into another frame.
  for (const { clock } of seats) clock.frame(HOUR_MS - (clock.now % HOUR_MS));
  for (const [index, seat] of seats.entries()) start(seat, index, trial);

  const games = seats.map(({ game }) => game);
  const [game] = games;
  const watch = check
    ? createTrialWatch(
        games,
        () => clock.now,
        () => wire?.isQuiet() ?? true,
      )
    : null;
  const started = clock.now;
  let lastBusy = clock.now;
  let playedMs = 0;
  let isAsked = false;
  let restAfter = PIECES_BETWEEN_RESTS;
  let rests = 0;
  const missions = () => game._missionState.currentMissions;
  const pieces = () => hands.reduce((sum, hand) => sum + hand.pieces, 0);

  const result = (end: TrialResult['end'], fault?: string): TrialResult => ({
    won: end === 'won',
    end,
    seconds: Math.round(playedMs / 1000),
    pieces: pieces(),
    open: missions()
      .filter(({ completed, count }) => completed < count)
      .map(({ kind, completed, count }) => `${kind} ${completed}/${count}`),
    fault,
  });

  /** Two who always play never let the board rest. */
  function waitForRest(): boolean {
    if (!watch || !coop || pieces() < restAfter) return false;
    if (watch.rests === rests) return true;
    restAfter = pieces() + PIECES_BETWEEN_RESTS;
    return false;
  }

  for (let frames = 1; clock.now - started < LONGEST_GAME_MS; frames++) {
    wire?.deliver();
    for (const seat of seats) seat.clock.frame(frameMs);
    // A dialog may wait for a picture, which takes time of the machine's.
    await (isAsked || frames % 1000 === 0 ? pause() : null);
    const fault = watch?.look();
    if (fault) return result('fault', fault);
    if (missions().length && missions().every(({ completed, count }) => completed >= count)) {
      // Its end must still come.
      if (!watch || games.every(({ _playGate }) => _playGate.isHeldBy('level won'))) return result('won');
    }
    isAsked = hands.filter((hand) => hand.answer(clock.now)).length > 0;
    if (game._runMode.running) playedMs += frameMs;
    if (game._runMode.running || isAsked) lastBusy = clock.now;
    else if (clock.now - lastBusy > OVER_AFTER_MS) {
      const isOver = games.every(({ _playGate }) => _playGate.isHeldBy('game over'));
      if (check && !isOver) return result('fault', 'play stands still while nothing is open');
      return result(howItEnded(game));
    }
    if (waitForRest()) continue;
    rests = watch?.rests ?? 0;
    for (const hand of hands) hand.steer(clock.now);
  }
  return result('endless');
}

const ready = open();
let partner: TrialSeat | undefined;
Object.assign(window, { playTrial: play, trialSeat: ready });
