/*
 * Spins the reels of a round, moves them frame by frame, stops them one after another and asks for
 * the result once they all rest. Stops come from the player, the time limit, a forced outcome or,
 * for a spectator, the network, and they all end in land(). The state lives in the round object
 * that the ports share, so late timers check that their round is still the current one. A round
 * has to pass through activate() before a reel can stop; that also starts the frame loop, which
 * renews itself while a round is active.
 */
import type { RandomSource } from '../../../rules/seeded-random';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import { forcedOutcomeKeys } from './forced-outcomes';
import { PAUSED_STOP_RETRY_MS } from './jackpot-session-lifecycle';
import { JACKPOT_REEL_COUNT, type JackpotReel, type JackpotRound, type JackpotSymbol } from './jackpot-types';
import { moveReel, nearestOccurrence, setReelMotion, settleReel, wrapIndex } from './reel-physics';
import { readJackpotStop } from './shared-jackpot';

/** How far each reel starts from the one before, in symbols. */
const REEL_OFFSET = 0.73;
/**
 * Counted from the first unpaused frame in which all reels rest.
 */
const RESULT_DELAY_MS = 150;
/** A key that is pressed as the time runs out must not stop the next reel. */
const TIME_UP_GUARD_MS = 180;
const FIRST_FORCED_STOP_MS = 80;
/**
 * With the first stop at 80 ms, the next two follow at 470 and 860 ms.
 */
const FORCED_STOP_STEP_MS = 390;

export interface JackpotMotionControllerPorts
  extends Pick<RuntimeEnvironment, 'requestFrame' | 'startTimeout' | 'cancelTimeout'> {
  state(): JackpotRound | null;
  /** True while a shared round has to wait for the other player. */
  waitForSharedStart(): boolean;
  /** Told after every stop of this player. */
  onStop(round: JackpotRound, reelIndex: number): void;
  now(): number;
  random: RandomSource;
  renderReel(reel: JackpotReel): void;
  renderReelTimer(now: number): void;
  updateInstruction(): void;
  startReelTimer(round: JackpotRound): void;
  clearReelTimer(round: JackpotRound): void;
  scheduleAutoStop(round: JackpotRound): void;
  clearAutoStopTimers(round: JackpotRound): void;
  startReelSounds(): void;
  stopReelSound(index: number): void;
  playReelStopSound(index: number): void;
  /** In symbols. */
  assistWindow(reelIndex: number): number;
  resolveRound(): void;
  canUseTestingShortcuts(): boolean;
  /** The stop as everyone else asks for it: in a co-op game it may refuse. */
  stopNextReel(key?: string | null, allowWithoutInput?: boolean): boolean;
}

/** Spins and stops the reels of the current round. */
export interface JackpotMotionController {
  activate(round: JackpotRound): void;
  tick(now: number): void;
  /** With a key, the reel stops on that symbol; without input, for the time limit. */
  stopNextReel(forcedKey?: string | null, allowWithoutInput?: boolean): boolean;
  /** A stop of the player whose round this one watches, as it came over the network. */
  applyRemoteStop(action: unknown): boolean;
  /** An administrator chooses what comes. */
  forceOutcome(digit: number): boolean;
  nearestOccurrence: typeof nearestOccurrence;
}

export function createJackpotMotionController(ports: JackpotMotionControllerPorts): JackpotMotionController {
  const { startTimeout, cancelTimeout } = ports;

  function activeRound(): JackpotRound | null {
    const round = ports.state();
    return round?.active ? round : null;
  }

  function activate(round: JackpotRound): void {
    // A start meant for a round that has since been replaced does nothing.
    if (activeRound() !== round) return;
    // Only the mark is set here. The round does not start until activate() is called again after
    // the wait.
    if (ports.waitForSharedStart()) {
      round.pendingCoopStart = true;
      return;
    }
    round.pendingCoopStart = false;
    round.introPreview = false;
    round.reels.forEach((reel, index) => {
      // A start phase of 2 puts the third of eight-symbol reels at 2 + 1.46 = 3.46. The minimum of
      // 1 keeps a reel without symbols from dividing by zero and getting a phase of NaN.
      reel.phase = (reel.spinStartPhase + REEL_OFFSET * index) % Math.max(1, reel.symbols.length);
      setReelMotion(reel, 'spinning');
      ports.renderReel(reel);
    });
    round.started = true;
    round.inputReady = !round.paused && !round.autoPerfect && !round.spectator;
    round.reelTimerEnabled = !round.autoPerfect;
    // Set before the first frame is asked for, because tick() measures its elapsed time from here.
    round.lastFrame = ports.now();
    ports.updateInstruction();
    if (round.reelTimerEnabled) ports.startReelTimer(round);
    if (!round.paused) ports.startReelSounds();
    round.raf = ports.requestFrame(tick);
    if (round.autoPerfect) ports.scheduleAutoStop(round);
    // Comes last because it takes back what the lines above have set up: the reel timer, the
    // automatic stops and the input.
    if (round.forcedKeys) runForcedStops(round, round.forcedKeys);
  }

  function tick(now: number): void {
    const round = activeRound();
    if (!round) return;
    ports.renderReelTimer(now);
    // In seconds: a frame 16 ms after the last one moves the reels by 0.016 s.
    const elapsed = (now - round.lastFrame) / 1000;
    round.lastFrame = now;
    let resting = 0;
    for (const reel of round.reels) {
      moveReel(reel, now, elapsed);
      ports.renderReel(reel);
      if (reel.stopped) resting += 1;
    }
    // Frames go on during a pause, so a result held back by it is scheduled in the first frame
    // afterwards. The flag keeps later frames from starting a second timeout.
    if (resting === round.reels.length && !round.paused && !round.resultScheduled) {
      round.resultScheduled = true;
      round.resolveTimer = startTimeout(() => {
        round.resolveTimer = 0;
        if (ports.state() === round) ports.resolveRound();
      }, RESULT_DELAY_MS);
    }
    round.raf = ports.requestFrame(tick);
  }

  /** The first reel aims at the target, the others at what the first one shows. */
  function stopPosition(round: JackpotRound, index: number, forcedKey: string | null): number {
    const { phase, symbols } = round.reels[index];
    // Once the first reel rests, its symbol replaces the target even if it missed, so three of a
    // kind stay within reach.
    const wantedKey = forcedKey ?? round.stoppedSymbols[0]?.key ?? round.targetKey;
    const wanted = symbols.findIndex(({ key }) => key === wantedKey);
    if (wanted >= 0) {
      const centred = nearestOccurrence(phase, wanted, symbols.length);
      // A forced key ignores the window. For a player at phase 4.3 with the wanted symbol centred
      // at 5, a window of 0.8 pulls the reel to 5, while one of 0.5 leaves it to be rounded to 4.
      if (forcedKey || Math.abs(centred - phase) <= ports.assistWindow(index)) return centred;
    }
    return Math.round(phase);
  }

  /** Ends the turning of a reel, with its click. */
  function land(round: JackpotRound, index: number, stopTo: number, symbol: JackpotSymbol): void {
    round.stoppedSymbols[index] = symbol;
    settleReel(round.reels[index], stopTo, ports.now());
    ports.stopReelSound(index);
    if (!round.paused) ports.playReelStopSound(index);
    // The callers have already moved nextReel on, so the clock starts again only if another reel
    // is left to stop.
    if (round.reelTimerEnabled && round.nextReel < JACKPOT_REEL_COUNT) ports.startReelTimer(round);
  }

  function stopNextReel(forcedKey: string | null = null, allowWithoutInput = false): boolean {
    const round = activeRound();
    if (!round?.started || round.nextReel >= JACKPOT_REEL_COUNT) return false;
    // A timed stop at 1000 ms refuses key presses until 1180 ms. Forced stops and further timed
    // stops pass the guard.
    if (allowWithoutInput) round.autoStopInputGuardUntil = ports.now() + TIME_UP_GUARD_MS;
    else if (!forcedKey && (!round.inputReady || ports.now() < round.autoStopInputGuardUntil)) return false;

    // Has to precede land(), which may start the timer of the next reel.
    ports.clearReelTimer(round);
    const index = round.nextReel;
    round.nextReel += 1;
    const { symbols } = round.reels[index];
    const stopTo = stopPosition(round, index, forcedKey);
    // Rounding can lead past the end of the list, as 7.6 becomes 8 on a reel of eight symbols, so
    // the index is wrapped for the lookup while the reel keeps the unwrapped position.
    land(round, index, stopTo, symbols[wrapIndex(stopTo, symbols.length)]);
    // Told last, when the symbol is already recorded in the round.
    ports.onStop(round, index);
    return true;
  }

  function applyRemoteStop(action: unknown): boolean {
    const round = activeRound();
    const stop = readJackpotStop(action);
    if (!round?.spectator || !stop || stop.round !== round.sharedRound) return false;
    const reel = round.reels[stop.index];
    const stopTo = Math.round(stop.stopAt);
    const symbol = reel.symbols[wrapIndex(stopTo, reel.symbols.length)];
    // The sender's key must match the symbol at that position on this side's reel. Otherwise the
    // stop is refused before anything in the round has changed.
    if (symbol?.key !== stop.key) return false;
    // A stop can arrive before this side has started. The pending start is cancelled, or it would
    // set the reels spinning again later, and the round starts now; if it still has to wait, the
    // stop is refused.
    if (!round.started) {
      cancelTimeout(round.startTimer);
      round.startTimer = 0;
      activate(round);
      if (!round.started) return false;
    }
    ports.clearReelTimer(round);
    // Stops may arrive out of order: if the second reel's came first, nextReel is 2 and the first
    // reel's does not set it back to 1.
    round.nextReel = Math.max(round.nextReel, stop.index + 1);
    // Takes over the sender's phase first, so that the reel settles from where it was on the other
    // side.
    reel.phase = stop.phase;
    land(round, stop.index, stopTo, symbol);
    if (stop.outcome) round.coopOutcome = stop.outcome;
    return true;
  }

  function scheduleForcedStop(round: JackpotRound, key: string, delay: number): void {
    const timer = startTimeout(() => {
      round.autoStopTimers = round.autoStopTimers.filter((entry) => entry !== timer);
      if (activeRound() !== round || round.resolved) return;
      // A pause does not use up the stop; it is tried again until play goes on. The stop then goes
      // through the port, which may refuse it, and not straight to the local function.
      if (round.paused) scheduleForcedStop(round, key, PAUSED_STOP_RETRY_MS);
      else ports.stopNextReel(key);
    }, delay);
    round.autoStopTimers.push(timer);
  }

  /** Sets all reels spinning again and stops each on its symbol. */
  function runForcedStops(round: JackpotRound, keys: readonly string[]): void {
    ports.clearAutoStopTimers(round);
    // Must be off before the first stop lands, or land() would start the clock for the next reel.
    round.reelTimerEnabled = false;
    ports.clearReelTimer(round);
    round.nextReel = 0;
    round.stoppedSymbols = [];
    // Keeps the player from stopping a reel between the forced ones, which pass because they carry
    // a key.
    round.inputReady = false;
    for (const reel of round.reels) setReelMotion(reel, 'spinning');
    ports.updateInstruction();
    if (!round.paused) ports.startReelSounds();
    keys.forEach((key, index) => {
      scheduleForcedStop(round, key, FIRST_FORCED_STOP_MS + FORCED_STOP_STEP_MS * index);
    });
  }

  return {
    activate,
    tick,
    stopNextReel,
    applyRemoteStop,
    forceOutcome(digit) {
      const round = activeRound();
      if (!ports.canUseTestingShortcuts() || !round || round.autoPerfect || round.spectator) return false;
      // A shared outcome is settled with the last stop, and its prizes are given.
      if (round.resolved || round.resultScheduled || round.coopOutcome) return false;
      const keys = forcedOutcomeKeys(digit, round.reels[0]?.symbols ?? [], round.targetKey, ports.random);
      if (!keys) return false;
      // Before the start, the keys just wait in the round and activate() runs them. In a round
      // already under way, the reels spin again at once, including those that had stopped.
      round.forcedKeys = keys;
      if (round.started) runForcedStops(round, keys);
      return true;
    },
    nearestOccurrence,
  };
}
