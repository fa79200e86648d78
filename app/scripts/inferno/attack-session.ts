/*
 * Moves the boss through its visits: it waits, approaches, winds up, plays the attack, strikes,
 * holds and retreats, then waits again. tick spends the given seconds phase by phase, and endPhase
 * picks what follows, drawing a new attack when a wait ends. A blow breaks off the visit and leads
 * through damage and damage_hold to a retreat, or straight back to waiting. The closures share the
 * phase, the timers and the planned attacks, so the order of writes around calls into the view and
 * deps matters. Nothing moves until start or restore has run.
 */
import type { RandomSource } from '../rules/seeded-random';
import { ATTACKS, attackOfKind, type InfernoAttack, type InfernoAttackKind } from './attack-table';
import type { BossAnimation, BossAttackCard, InfernoBossView } from './boss-view-types';
import { drawOne, drawShare } from './chance';

/**
 * Also the length of a full retreat; a shorter way back takes its share of this.
 */
const APPROACH_SECONDS = 0.6;
const WINDUP_SECONDS = 2;
const ENRAGED_WINDUP_SECONDS = 1;
const SUMMON_HOLD_SECONDS = 2;
/**
 * Applies when nothing follows the physical attack.
 */
const PHYSICAL_HOLD_SECONDS = 4;
/** Between the two attacks of a combination. */
const LINKED_HOLD_SECONDS = 1;
const DAMAGE_HOLD_SECONDS = 1;
/** Until the boss looks again for an attack that can hit. */
const RETRY_SECONDS = 1;
const DELAY_SECONDS = 20;
const ENRAGED_DELAY_SECONDS = 10;
/**
 * Bounds the loop in tick, since phases may have no length. Time still left after this many phases
 * is dropped.
 */
const MOST_PHASES_PER_TICK = 16;
/**
 * Sums of fractions rarely meet a phase's end exactly, so a remainder this small counts as none.
 */
const EPSILON_SECONDS = 1e-9;
const EPSILON_FOCUS = 1e-6;

/** Where the view doesn't know the length of an animation. */
const ANIMATION_SECONDS: Partial<Record<BossAnimation, number>> = { attack: 1.125, summon: 1, damage: 1.125 };

/**
 * Kept as an array so that restore can check a saved phase at run time. A saved 'stopped' is not
 * found in it and leads to a fresh start.
 */
const RUNNING_PHASES = [
  'waiting',
  'approach',
  'windup',
  'action',
  'hold',
  'retreat',
  'damage',
  'damage_hold',
] as const;

export type InfernoAttackPhase = 'stopped' | (typeof RUNNING_PHASES)[number];

/**
 * Holds plain values, with attacks as their kinds, so that restore can look them up in the table
 * again.
 */
export interface InfernoAttackSnapshot {
  phase: InfernoAttackPhase;
  elapsed: number;
  remaining: number;
  current: InfernoAttackKind | null;
  sequence: InfernoAttackKind[];
  focus: number;
  retreatFrom: number;
  enraged: boolean;
  /**
   * Null asks for a freshly drawn wait, 0 for an attack at once, and any other number is the rest
   * of the interrupted wait.
   */
  resumeRemaining: number | null;
  queuedAttack: boolean;
}

export interface InfernoAttackSessionDeps {
  random?: RandomSource;
  view: Pick<InfernoBossView, 'play' | 'tick' | 'setFocus' | 'showAttackCard' | 'clearAttackCard'> &
    Partial<Pick<InfernoBossView, 'setFloating' | 'animationDuration'>>;
  /** Whether the attack can hit now. */
  available(kind: InfernoAttackKind): boolean;
  presentation(kind: InfernoAttackKind): BossAttackCard | null;
  /** May interrupt or stop the session before it returns. */
  apply(kind: InfernoAttackKind): unknown;
}

/** When the boss attacks, with what, and how it comes and goes. */
export interface InfernoAttackSession {
  start(): void;
  stop(): void;
  tick(seconds: number): void;
  /** The boss is hurt: whatever it was doing ends. */
  interruptForDamage(): void;
  /** An attack now, or right after the one under way. False when neither comes. */
  triggerAttack(): boolean;
  /** The same with a physical attack and a summoned one, where both can hit. */
  triggerCombo(): boolean;
  /** Shorter waits, and two attacks at once. */
  setEnraged(enraged: boolean): void;
  capture(): InfernoAttackSnapshot;
  restore(saved: Partial<InfernoAttackSnapshot> | null | undefined): void;
  readonly phase: InfernoAttackPhase;
  /** Seconds until the next attack. */
  readonly remaining: number;
  readonly kind: InfernoAttackKind | null;
}

/**
 * Missing, unreadable and negative values become 0, so damaged records and odd tick lengths can't
 * turn the clocks back.
 */
const atLeastZero = (value: unknown): number => Math.max(0, Number(value) || 0);

export function createInfernoAttackSession(deps: InfernoAttackSessionDeps): InfernoAttackSession {
  const { view, random = Math.random } = deps;
  // The approach, windup, action and hold phases need a current attack; the others do without.
  let phase: InfernoAttackPhase = 'stopped';
  // Counts up in every running phase but waiting, which counts remaining down instead.
  let elapsed = 0;
  let remaining = 0;
  let current: InfernoAttack | null = null;
  /** What follows the present attack in the same visit. */
  let sequence: InfernoAttack[] = [];
  // 0 is far away and 1 is right in front. Kept here because a blow and a snapshot need the last
  // value given to the view.
  let focus = 0;
  /** How close the boss stands when it begins to retreat. */
  let retreatFrom = 1;
  let enraged = false;
  /** The wait that a blow has cut short. */
  let resumeRemaining: number | null = null;
  let queuedAttack = false;

  // A call into the deps may change the phase, which the compiler doesn't expect of a plain variable.
  const is = (expected: InfernoAttackPhase): boolean => phase === expected;
  const setFloating = (enabled: boolean): void => view.setFloating?.(enabled);

  function setFocus(value: number): void {
    focus = value;
    view.setFocus(value);
  }

  // Adds a drawn share of the shortest wait to itself: a share of 0.5 gives 30 seconds, or 15 when
  // enraged.
  function freshDelay(): number {
    const shortest = enraged ? ENRAGED_DELAY_SECONDS : DELAY_SECONDS;
    return shortest + shortest * drawShare(random);
  }

  const animationSeconds = (animation: BossAnimation): number =>
    view.animationDuration?.(animation) || (ANIMATION_SECONDS[animation] ?? 1);

  // In a combination the physical attack comes first, so a planned follower shortens its hold from
  // 4 seconds to 1. A summon holds for 2 either way.
  function holdSeconds(): number {
    if (current?.animation !== 'attack') return SUMMON_HOLD_SECONDS;
    return sequence.length > 0 ? LINKED_HOLD_SECONDS : PHYSICAL_HOLD_SECONDS;
  }

  // Read anew on each step, so a change of enraged alters a windup already under way. Waiting is
  // left out, as its length lives in remaining.
  function phaseSeconds(): number {
    switch (phase) {
      case 'approach':
        return APPROACH_SECONDS;
      case 'windup':
        return enraged ? ENRAGED_WINDUP_SECONDS : WINDUP_SECONDS;
      case 'action':
        return animationSeconds(current!.animation);
      case 'hold':
        return holdSeconds();
      case 'retreat':
        // Keeps the pace of a full retreat: from a focus of 0.5 the way back takes 0.3 seconds.
        return APPROACH_SECONDS * retreatFrom;
      case 'damage':
        return animationSeconds('damage');
      default:
        return DAMAGE_HOLD_SECONDS;
    }
  }

  // Falls evenly from retreatFrom to 0: from 0.5, after 0.15 of 0.3 seconds, it is 0.25. A retreat
  // of no length gives 0 instead of a division by zero.
  const retreatFocus = (): number => {
    const seconds = phaseSeconds();
    return seconds > 0 ? retreatFrom * Math.max(0, 1 - elapsed / seconds) : 0;
  };

  // Plans one visit from the attacks that can hit now; an empty plan means none can. A calm boss
  // gets one attack whatever forceCombo says.
  function drawCycle(forceCombo: boolean): InfernoAttack[] {
    const candidates = ATTACKS.filter(({ kind }) => deps.available(kind));
    const one = (choices: readonly InfernoAttack[]): InfernoAttack[] =>
      choices.length > 0 ? [drawOne(random, choices)!] : [];
    if (!enraged) return one(candidates);

    // Stays an array of at most one entry, so it can serve as a whole plan or be spread before a
    // summon.
    const physical = candidates.filter(({ animation }) => animation === 'attack').slice(0, 1);
    const summons = candidates.filter(({ animation }) => animation === 'summon');
    if (physical.length === 0) return one(summons);
    if (summons.length === 0) return physical;
    // Reached only when both sorts can hit. A forced combination skips this draw.
    const plan = forceCombo ? 'both' : drawOne(random, ['physical', 'summon', 'both'] as const);
    if (plan === 'physical') return physical;
    return plan === 'summon' ? one(summons) : [...physical, ...one(summons)];
  }

  function wait(seconds: number): void {
    phase = 'waiting';
    elapsed = 0;
    remaining = seconds;
    setFloating(true);
  }

  /** Ends the wait. True when the boss is on its way. */
  function beginCycle(forceCombo = false): boolean {
    // Without an attack the boss stays in waiting for another second, and a queued request is kept
    // for the next attempt.
    const [first, ...following] = drawCycle(forceCombo);
    if (!first) {
      wait(RETRY_SECONDS);
      return false;
    }
    current = first;
    sequence = following;
    phase = 'approach';
    elapsed = 0;
    remaining = 0;
    resumeRemaining = null;
    queuedAttack = false;
    setFloating(false);
    setFocus(0);
    return true;
  }

  // A queued attack takes precedence over the wait. Otherwise the rest of an interrupted wait is
  // used once, then forgotten.
  function resumeWait(): void {
    current = null;
    sequence = [];
    if (queuedAttack) {
      beginCycle();
      return;
    }
    // The test is for null alone, because 0 is a valid rest and means that the boss comes back at
    // once.
    wait(resumeRemaining ?? freshDelay());
    resumeRemaining = null;
  }

  function strike(): void {
    const { kind, animation } = current!;
    view.play('idle');
    if (animation === 'summon') view.showAttackCard(deps.presentation(kind));
    // Must precede apply, which may interrupt or stop the session; set afterwards, it would
    // overwrite the phase chosen there.
    phase = 'hold';
    deps.apply(kind);
  }

  // A linked attack starts with its animation straight away, as the boss is already close.
  function goOnOrRetreat(): void {
    view.clearAttackCard();
    const next = sequence.shift();
    if (next) {
      current = next;
      view.play(next.animation);
      phase = 'action';
    } else {
      phase = 'retreat';
      retreatFrom = 1;
    }
  }

  function endPhase(): void {
    elapsed = 0;
    switch (phase) {
      case 'waiting':
        beginCycle();
        break;
      case 'approach':
        setFocus(1);
        phase = 'windup';
        break;
      case 'windup':
        view.play(current!.animation);
        phase = 'action';
        break;
      case 'action':
        strike();
        break;
      case 'hold':
        goOnOrRetreat();
        break;
      case 'damage':
        view.play('idle');
        phase = 'damage_hold';
        break;
      case 'damage_hold':
        // A boss hurt while waiting stands at 0 and has no way to go back, so the wait resumes
        // directly.
        if (retreatFrom > EPSILON_FOCUS) phase = 'retreat';
        else resumeWait();
        break;
      case 'retreat':
        setFocus(0);
        view.clearAttackCard();
        resumeWait();
        break;
    }
  }

  /** Forgets the attack under way and everything planned after it. */
  function clearCycle(): void {
    elapsed = 0;
    remaining = 0;
    current = null;
    sequence = [];
    view.clearAttackCard();
  }

  // Leaves enraged alone, so it outlasts both start and stop.
  function reset(): void {
    clearCycle();
    retreatFrom = 1;
    resumeRemaining = null;
    queuedAttack = false;
    setFocus(0);
  }

  function start(): void {
    reset();
    view.play('idle');
    wait(freshDelay());
  }

  // While a visit or a blow is under way the request becomes a flag, so repeated calls add one
  // attack, not several.
  function trigger(forceCombo: boolean): boolean {
    if (is('stopped')) return false;
    if (is('waiting')) return beginCycle(forceCombo);
    queuedAttack = true;
    return true;
  }

  // Brings the view in line with restored state without calling apply, so a strike already dealt
  // isn't dealt again.
  function resumeView(): void {
    view.clearAttackCard();
    setFloating(is('waiting'));
    view.play(is('action') ? current!.animation : is('damage') ? 'damage' : 'idle');
    // The animation has just been started from its beginning and must catch up with the time
    // already spent in it.
    if (is('action') || is('damage')) view.tick(elapsed);
    if (is('hold') && current!.animation === 'summon') view.showAttackCard(deps.presentation(current!.kind));
    if (is('approach')) setFocus(Math.min(1, elapsed / APPROACH_SECONDS));
    else if (is('retreat')) setFocus(retreatFocus());
    else if (is('damage') || is('damage_hold')) setFocus(retreatFrom);
    else setFocus(is('waiting') ? 0 : 1);
  }

  return {
    start,
    stop() {
      phase = 'stopped';
      reset();
      setFloating(false);
    },

    // One long tick can pass through several phases, each taking its part and leaving the rest to
    // the next. The phase is checked on every round because a strike may have stopped the session.
    tick(seconds) {
      let left = atLeastZero(seconds);
      for (let ended = 0; ended < MOST_PHASES_PER_TICK && !is('stopped'); ended++) {
        // Can fall below zero when enraged shortens a windup that has already run longer, hence
        // the floor.
        const phaseLeft = Math.max(0, is('waiting') ? remaining : phaseSeconds() - elapsed);
        const step = Math.min(left, phaseLeft);
        left -= step;
        // The view gets time in the same pieces, so an animation begun at a phase's end receives
        // only the seconds after it.
        view.tick(step);
        if (is('waiting')) remaining -= step;
        else elapsed += step;
        if (is('approach')) setFocus(Math.min(1, elapsed / APPROACH_SECONDS));
        else if (is('retreat')) setFocus(retreatFocus());
        if (phaseLeft - step > EPSILON_SECONDS) return;
        endPhase();
      }
    },

    interruptForDamage() {
      if (is('stopped')) return;
      // Must come before clearCycle, which sets remaining to 0. A blow during damage, damage_hold
      // or retreat leaves the stored wait as it is: hurt twice with 15 seconds left, the boss
      // still waits 15.
      if (is('waiting')) resumeRemaining = remaining;
      else if (is('approach')) resumeRemaining = 0;
      else if (is('windup') || is('action') || is('hold')) resumeRemaining = null;
      clearCycle();
      // The way back starts from wherever the boss had come; clearCycle doesn't touch focus.
      retreatFrom = focus;
      phase = 'damage';
      setFloating(false);
      view.play('damage');
    },

    triggerAttack: () => trigger(false),
    triggerCombo: () => trigger(true),

    // A wait under way is drawn anew on each call, even when the value stays the same.
    setEnraged(value) {
      enraged = Boolean(value);
      if (is('waiting')) remaining = freshDelay();
    },

    capture: () => ({
      phase,
      elapsed,
      remaining,
      current: current?.kind ?? null,
      sequence: sequence.map(({ kind }) => kind),
      focus,
      retreatFrom,
      enraged,
      resumeRemaining,
      queuedAttack,
    }),

    // Anything that can't be continued, such as no record, an unknown phase or an attack phase
    // without a known attack, starts the session afresh.
    restore(saved) {
      const savedPhase = RUNNING_PHASES.find((name) => name === saved?.phase);
      const attack = attackOfKind(saved?.current) ?? null;
      const needsAttack = ['approach', 'windup', 'action', 'hold'].includes(savedPhase ?? '');
      if (!saved || !savedPhase || (needsAttack && !attack)) {
        start();
        return;
      }
      phase = savedPhase;
      enraged = Boolean(saved.enraged);
      queuedAttack = Boolean(saved.queuedAttack);
      resumeRemaining = Number.isFinite(saved.resumeRemaining) ? atLeastZero(saved.resumeRemaining) : null;
      elapsed = atLeastZero(saved.elapsed);
      remaining = atLeastZero(saved.remaining);
      current = attack;
      // Kinds that the table doesn't know are dropped, and the rest keep their order.
      sequence = (saved.sequence ?? []).map(attackOfKind).filter((entry) => entry !== undefined);
      retreatFrom = Math.min(1, atLeastZero(saved.retreatFrom ?? saved.focus));
      resumeView();
    },

    get phase() {
      return phase;
    },
    get remaining() {
      return remaining;
    },
    get kind() {
      return current?.kind ?? null;
    },
  };
}
