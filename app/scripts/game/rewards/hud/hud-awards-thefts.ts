/*
 * Takes points from the score for hooks and parasites. A theft first reserves its amount, so two
 * thefts in the air can't claim the same points; the landing of its number then lowers the real
 * score and starts a countdown. `tick` lowers the shown digits step by step and, at the end, lets
 * gains held back meanwhile show. A hook can also have a held number, which follows it until a
 * theft takes the number over or it is cancelled.
 */
import { lostPointsText } from '../../effects/points-text';
import {
  type HeldNumber,
  type HudFlightView,
  scoreEventFontSize,
} from '../../stage/hud/gameplay-hud-flight-view';
import { type ShownScore, wholePoints } from './hud-awards-score';

/**
 * Each step takes up to 5 points, with at least 50 ms between steps, so a theft of 20 needs four.
 */
const STEP_MS = 50;
const STEP_POINTS = 5;
const LOSS_CLASS = 'score-flight-loss';
const PARASITE_FONT_SIZE = 28;
/** A held number keeps its size, whatever it grows to. */
const HELD_FONT_SIZE = scoreEventFontSize(40);

/** A hook's object in the scene. */
export interface HookOwner {
  readonly position: { readonly x: number; readonly y: number };
  /** Null once it has left the scene. */
  readonly parent: unknown;
}

export type HookStealStageKind = 'begin' | 'light' | 'unlight' | 'drain' | 'finish' | 'cancel';

/** The digits on their way down after a theft. */
export interface HookScoreAnim {
  lastMs: number;
  startScore: number;
  targetScore: number;
}

export interface ScoreTheft {
  /** What was there to take. */
  amount: number;
  flight: unknown;
}

export interface ScoreTheftsDeps {
  flights: HudFlightView;
  shown: ShownScore;
  generation(): number;
  now(): number;
  score(): number;
  setScore(value: number): void;
  locale(): string;
  playCountDownTick(progress: number): void;
  showScoreLoss(points: number, worldX: number, worldY: number, onArrive: () => void): unknown;
  playHookStealSound(): void;
  updateRankDisplay(): void;
}

/** Hooks and parasites: their numbers fly to the score, and the points are gone when they land. */
export interface ScoreThefts {
  countdown: HookScoreAnim | null;
  /** Points that thefts in the air have taken already. */
  reserved: number;
  stage(kind: HookStealStageKind, owner: HookOwner | null | undefined, points: number): void;
  stealForHook(
    points: number,
    worldX: number,
    worldY: number,
    owner?: HookOwner | null,
    onComplete?: () => void,
  ): ScoreTheft;
  stealForParasite(points: number, worldX: number, worldY: number): number;
  /** One gameplay frame. */
  tick(at: number): void;
  cancelHeld(): void;
  clear(): void;
}

export function createScoreThefts(deps: ScoreTheftsDeps): ScoreThefts {
  const { flights, shown } = deps;
  // One number for each hook. An entry leaves when it is cancelled, when its theft takes it, or
  // when its hook has left the scene.
  const held = new Map<HookOwner, HeldNumber>();

  function cancelHeldOf(owner: HookOwner): void {
    held.get(owner)?.cancel();
    held.delete(owner);
  }

  function cancelHeld(): void {
    for (const number of held.values()) number.cancel();
    held.clear();
  }

  // `begin` replaces an earlier number of the same hook. A `finish` with points keeps the number
  // for `stealForHook`; with zero or NaN it is cancelled, as neither is above 0.
  function stage(kind: HookStealStageKind, owner: HookOwner | null | undefined, points: number): void {
    if (!owner) return;
    if (kind === 'begin') {
      cancelHeldOf(owner);
      const number = flights.hold(owner.position.x, owner.position.y, {
        targetId: 'score-display',
        className: LOSS_CLASS,
        eventFontSize: HELD_FONT_SIZE,
      });
      if (number) held.set(owner, number);
    } else if (kind === 'cancel' || (kind === 'finish' && !(points > 0))) cancelHeldOf(owner);
    // A finished drain waits for its theft.
    else if (kind !== 'finish') void held.get(owner)?.updateAmount(points, deps.locale());
  }

  function startCountdown(stolen: number): void {
    const running = thefts.countdown;
    // Thefts add up: with a countdown heading for 480, another 30 make it 450. The first one
    // starts from the shown target, since the real score may hold gains that have not landed.
    const from = running && Number.isFinite(running.targetScore) ? running.targetScore : shown.target;
    const targetScore = Math.max(0, from - stolen);
    // A running countdown keeps its higher start, so the tick sound spans the whole fall. A new
    // one is dated one step back, so the next `tick` can already move the digits.
    thefts.countdown = running
      ? { ...running, startScore: Math.max(running.startScore || 0, shown.displayed), targetScore }
      : { lastMs: deps.now() - STEP_MS, startScore: shown.displayed, targetScore };
  }

  /** Takes what no other theft has taken, and answers how much and what must happen when it lands. */
  function reserve(points: unknown, onComplete?: () => void) {
    // With a score of 600 and 300 reserved, a request for 500 gets 300.
    const amount = Math.min(wholePoints(points), Math.max(0, deps.score() - thefts.reserved));
    thefts.reserved += amount;
    const generation = deps.generation();
    let landed = false;
    const land = (): void => {
      // A second landing does nothing, and neither does one from before the generation changed.
      if (landed || deps.generation() !== generation) return;
      landed = true;
      thefts.reserved = Math.max(0, thefts.reserved - amount);
      const previous = deps.score();
      deps.setScore(Math.max(0, previous - amount));
      // Read back, as the score may have shrunk in flight: with 20 left of a reserved 300, only 20
      // count as stolen.
      const stolen = previous - deps.score();
      // Runs even when nothing was left to take.
      onComplete?.();
      if (stolen === 0) return;
      deps.updateRankDisplay();
      // A count upward would otherwise go on writing to the digits that the countdown lowers.
      shown.stopCount();
      shown.pulse('score-lost');
      deps.playCountDownTick(0);
      startCountdown(stolen);
    };
    return { amount, land };
  }

  function followOwners(): void {
    // `cancelHeldOf` deletes from the map during this walk, which a Map allows.
    for (const [owner, number] of held) {
      if (owner.parent) number.follow(owner.position.x, owner.position.y);
      else cancelHeldOf(owner);
    }
  }

  /** The digits have reached what the thefts left: held gains may show again. */
  function endCountdown(target: number): void {
    shown.target = target;
    shown.write();
    // Must come before the flush, which does nothing while a countdown exists.
    thefts.countdown = null;
    if (shown.arrivedPoints > 0) shown.pulse('score-arrived');
    shown.flushArrived();
    // A theft can cut a gain's count short: at 100 on the way to 200, a theft of 20 sets the
    // target to 180, and the digits still have to climb there.
    if (!shown.counting && shown.displayed !== shown.target) shown.countTo(shown.target);
  }

  const thefts: ScoreThefts = {
    countdown: null,
    reserved: 0,
    stage,
    cancelHeld,

    stealForHook(points, worldX, worldY, owner, onComplete) {
      const number = owner ? held.get(owner) : undefined;
      // Out of the map before it flies, so following and cancelling held numbers no longer touch
      // it.
      if (owner) held.delete(owner);
      const { amount, land } = reserve(points, onComplete);
      if (amount === 0) {
        number?.cancel();
        return { amount, flight: null };
      }
      deps.playHookStealSound();
      // The balance may cover less than the hook has counted, so the number shows what is really
      // taken.
      void number?.updateAmount(amount, deps.locale());
      const flight = number?.fly(land, () => (owner?.parent ? owner.position : null));
      // A separate loss flight is used when there is no held number or it can't fly.
      return { amount, flight: flight ?? deps.showScoreLoss(amount, worldX, worldY, land) };
    },

    stealForParasite(points, worldX, worldY) {
      const { amount, land } = reserve(points);
      if (amount === 0) return 0;
      flights.show(amount, worldX, worldY, {
        targetId: 'score-display',
        className: `${LOSS_CLASS} parasite-score-flight`,
        text: lostPointsText(amount, deps.locale()),
        eventFontSize: PARASITE_FONT_SIZE,
        copyTargetPaint: false,
        onArrive: land,
      });
      return amount;
    },

    tick(at) {
      if (held.size > 0) followOwners();
      const { countdown } = thefts;
      if (!countdown || at - countdown.lastMs < STEP_MS) return;
      countdown.lastMs = at;
      if (!shown.element()) return;
      // Without a usable target the countdown ends at the lower of the shown and the real score.
      const target = Math.max(
        0,
        Number.isFinite(countdown.targetScore)
          ? countdown.targetScore
          : Math.min(shown.displayed, deps.score()),
      );
      if (shown.displayed > target) {
        shown.displayed = Math.max(target, shown.displayed - STEP_POINTS);
        shown.write();
        const start = Math.max(target + 1, countdown.startScore || shown.displayed + STEP_POINTS);
        // Falling from 500 to 480, the digits at 490 give (500 - 490) / 20 = 0.5.
        deps.playCountDownTick((start - shown.displayed) / Math.max(1, start - target));
      }
      if (shown.displayed <= target) endCountdown(target);
    },

    // Leaves the generation alone, so a theft in the air can still land; the clamp in `land` then
    // keeps `reserved` at 0 or above.
    clear() {
      thefts.countdown = null;
      thefts.reserved = 0;
      cancelHeld();
    },
  };
  return thefts;
}
