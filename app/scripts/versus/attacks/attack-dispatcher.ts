/*
 * Turns an attack that has arrived into its effect on the player's game. `apply` lets it through
 * only in a versus or inferno run, gives a guard the chance to stop a theft, and then looks the
 * kind up in a table that has one entry for each `AttackKind`. Some entries call straight into the
 * game, while walls, shrinking zones and messes are put in the shared session queues before their
 * start function is called. What the entry returns becomes the answer to the attack.
 */
import type { AttackKind } from './attack-packets';
import type { VersusAttackSessionState } from './attack-session-state';
import type { VersusAttackRuntimeState } from './attack-state';
import type { TimedAttackEffects } from './timed-attack-effects';

/** An attack as it arrived; which other fields it has depends on its kind. */
export interface VersusAttackPayload {
  id: string;
  kind: string;
  levelGeneration?: number;
  durationSeconds?: number;
  wallRows?: readonly (readonly string[])[];
  boosted?: boolean;
  /** Of a mission theft: what the attacker can still gain. */
  capacity?: number;
  percent?: number;
  items?: unknown;
  board?: unknown;
}

export interface VersusAttackContext {
  /** The attacker's id, `inferno` for the boss. */
  from?: string;
  target?: string;
}

/** True when the effect began or waits its turn, a record when the attacker is to hear more. */
export type VersusAttackResult = boolean | object;

/**
 * Takes the place of the theft's own result, so `apply` returns it as it is and nothing is stolen.
 */
export interface StealGuardResult {
  blocked: true;
  guardCardId: string;
}

export interface AttackDispatcherDeps {
  isVersus(): boolean;
  isInferno(): boolean;
  /** Spends a guard against thieves, or answers null. */
  useStealGuard(): StealGuardResult | null;
  state: Pick<VersusAttackRuntimeState, 'shrinkZoneLevelGeneration' | 'messLevelGeneration'>;
  queues: Pick<VersusAttackSessionState, 'wallQueue' | 'shrinkZoneQueue' | 'messQueue'>;
  timed: TimedAttackEffects;
  cols(): number;
  minCols: number;
  scoreStealLimit: number;
  comboStealLimit: number;
  stealXP(): VersusAttackResult;
  stealItem(): VersusAttackResult;
  stealCard(): VersusAttackResult;
  stealMissionProgress(kind: 'score' | 'combo', amount: number): VersusAttackResult;
  flailDamage(percent: number, attackerId: string): VersusAttackResult;
  exchangeObjects(id: string, items: unknown): VersusAttackResult;
  exchangeBoard(id: string, board: unknown): VersusAttackResult;
  levelBack(): boolean;
  randomTeleport(): boolean;
  hallucinations(seconds?: number): boolean;
  pieceRain(): boolean;
  flipBoard(): unknown;
  parasiteSwarm(id: string, attackerId: string, boosted: boolean): VersusAttackResult;
  startMess(): unknown;
  startShrinkZone(): unknown;
  startWall(): unknown;
}

export interface AttackDispatcher {
  /** Does to the player's game what the attack says. */
  apply(payload: VersusAttackPayload, context?: VersusAttackContext): VersusAttackResult;
}

type Effect = (payload: VersusAttackPayload, attackerId: string) => VersusAttackResult;

/**
 * `state`, `queues` and `timed` are taken out of `deps` once, so they have to remain the same
 * objects as long as the dispatcher is used. Their fields are read afresh for each attack.
 */
export function createVersusAttackEffectDispatcher(deps: AttackDispatcherDeps): AttackDispatcher {
  const { state, queues, timed } = deps;

  // A packet without a generation goes on as -1. The counters start at 0 and the resets only raise
  // them, so -1 matches none.
  const timedEffect =
    (effect: TimedAttackEffects[keyof TimedAttackEffects]): Effect =>
    ({ levelGeneration, durationSeconds }) =>
      effect(levelGeneration ?? -1, durationSeconds);
  // Keeps the amount between 0 and the limit: with a limit of 5000, a capacity of 7200 becomes
  // 5000 and 1200 stays 1200, while -3 or a missing capacity becomes 0.
  const missionTheft =
    (kind: 'score' | 'combo', limit: number): Effect =>
    ({ capacity }) =>
      deps.stealMissionProgress(kind, Math.min(limit, Math.max(0, Number(capacity) || 0)));

  // The `Record` type makes a new attack kind a compile error until it has an entry. Null means
  // that there is nothing to do here, and `apply` then answers false.
  const effects: Readonly<Record<AttackKind, Effect | null>> = {
    // Takes its toll on arrival.
    deathmatch_damage: null,
    // Has an animation of its own, which swaps the cards.
    card_exchange: null,
    steal_xp: () => deps.stealXP(),
    steal_item: () => deps.stealItem(),
    steal_card: () => deps.stealCard(),
    steal_mission_score: missionTheft('score', deps.scoreStealLimit),
    steal_mission_combo: missionTheft('combo', deps.comboStealLimit),
    deathmatch_flail: ({ percent }, attackerId) => deps.flailDamage(Number(percent) || 0, attackerId),
    object_exchange: ({ id, items }) => deps.exchangeObjects(id, items),
    board_exchange: ({ id, board }) => deps.exchangeBoard(id, board),
    level_back: () => deps.levelBack(),
    random_teleport: () => deps.randomTeleport(),
    hallucinations: ({ durationSeconds }) => deps.hallucinations(durationSeconds),
    piece_rain: () => deps.pieceRain(),
    // Whatever `flipBoard` returns is dropped; the flip counts as begun.
    board_flip() {
      deps.flipBoard();
      return true;
    },
    fall_speed: timedEffect(timed.fallSpeed),
    reverse: timedEffect(timed.reverse),
    time_speed: timedEffect(timed.timeSpeed),
    hide_next: timedEffect(timed.hideNext),
    parasite_swarm: ({ id, boosted }, attackerId) => deps.parasiteSwarm(id, attackerId, boosted === true),
    // The strict comparison also refuses a missing generation. The entry is queued first, because
    // `startMess` gets no arguments and has to find the attack in the queue.
    mess({ id, levelGeneration }) {
      if (levelGeneration !== state.messLevelGeneration) return false;
      queues.messQueue.push({ id, levelGeneration });
      deps.startMess();
      return true;
    },
    // Besides an outdated level, a board already at its narrowest refuses the attack: with
    // `minCols` at 6, a board of 6 columns answers false and one of 7 queues it.
    shrink_zone({ id, levelGeneration }) {
      if (levelGeneration !== state.shrinkZoneLevelGeneration || deps.cols() <= deps.minCols) return false;
      queues.shrinkZoneQueue.push({ id, levelGeneration });
      deps.startShrinkZone();
      return true;
    },
    // Walls carry no generation, so a change of level doesn't void them here. The rows are copied,
    // which keeps the queued wall apart from the packet's arrays.
    wallup({ id, wallRows }) {
      if (!Array.isArray(wallRows)) return false;
      queues.wallQueue.push({ id, wallRows: wallRows.map((row) => [...row]) });
      deps.startWall();
      return true;
    },
  };
  // The kind is any text, so only the table's own keys count; otherwise `toString` would find an
  // inherited function.
  const effectOf = (kind: string): Effect | null =>
    Object.hasOwn(effects, kind) ? effects[kind as AttackKind] : null;

  return {
    apply(payload, { from = '' } = {}) {
      if (!deps.isVersus() && !deps.isInferno()) return false;
      // Asked only for thefts, because asking spends the guard.
      const guard = payload.kind.startsWith('steal_') ? deps.useStealGuard() : null;
      return guard ?? effectOf(payload.kind)?.(payload, from) ?? false;
    },
  };
}
