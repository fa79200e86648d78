/*
 * Keeps the boss's health and clock and turns mission points into blows. Points gather per mission
 * uid through creditMission and wait until settleMissions finds the mission finished or expired,
 * then strike together through changeHealth. tick moves the clock that expiry and speed both
 * depend on. start or restore must make the session active first, since otherwise health, clock
 * and points stay as they are. Changes of health and speed are reported through onChange.
 */
import type { Mission } from '../game/outcome/types';
import type { RandomSource } from '../rules/seeded-random';
import { createInfernoMissionRotation, type InfernoMissionRotationDeps } from './mission-rotation';
import { infernoFallMs, infernoSpeedPercent } from './speed-curve';

export const MAX_HEALTH = 10000;
/** Only the portal ends the fight. */
const LEAST_HEALTH = 1;
/** Of the boss's clock. */
const MISSION_SECONDS = 120;
/**
 * A mission that ran out of time strikes with this part of its points.
 */
const EXPIRED_SHARE = 0.5;

export interface InfernoBossHealth {
  health: number;
  maxHealth: number;
  speedPercent: number;
}

export interface InfernoBossSnapshot {
  active: boolean;
  health: number;
  elapsedSeconds: number;
  speedPercent: number;
  damageLocked: boolean;
  /** By mission uid. */
  creditedMissions: number[];
  missionDamage: [uid: number, points: number][];
}

export interface InfernoBossSessionDeps extends Omit<InfernoMissionRotationDeps, 'random'> {
  random?: RandomSource;
  onChange(state: InfernoBossHealth): void;
  /**
   * Called after onChange, with the health really lost once the limits have been applied.
   */
  onDamage?(amount: number, health: number, previousHealth: number): void;
}

/** The boss's health, its clock, and what missions do to it. */
export interface InfernoBossSession {
  start(): void;
  /** Health and clock stay readable. */
  stop(): void;
  capture(): InfernoBossSnapshot;
  restore(saved: Partial<InfernoBossSnapshot> | null | undefined): void;
  /** The five that the fight opens with. */
  makeMissions(): Mission[];
  nextMission(active: readonly Mission[]): Mission;
  /** Forgets what belongs to missions that are no longer in play. */
  pruneMissionCredits(missions: readonly Mission[]): void;
  /** Answers the health afterwards. */
  changeHealth(delta: number): number;
  /** The points wait until the mission is settled. */
  creditMission(uid: number | undefined, points: number): void;
  /** Strikes the boss with every finished or expired mission at once and answers their indices. */
  settleMissions(missions: readonly Mission[]): number[];
  /** The new milliseconds per cell when the speed has changed. */
  tick(deltaSeconds: number): number | undefined;
  /** While locked, the boss can only be healed. */
  setDamageLocked(locked: boolean): void;
  readonly active: boolean;
  readonly health: number;
  readonly elapsedSeconds: number;
  readonly speedPercent: number;
}

/**
 * Passes NaN through, so callers turn unreadable numbers into 0 first.
 */
const limitHealth = (health: number): number => Math.min(MAX_HEALTH, Math.max(LEAST_HEALTH, health));
/**
 * Whole points from 0 up: 12.5 becomes 13, while negative, infinite and unreadable values become
 * 0.
 */
const readPoints = (points: unknown): number => {
  const rounded = Math.round(Number(points));
  return Number.isFinite(rounded) ? Math.max(0, rounded) : 0;
};

export function createInfernoBossSession(deps: InfernoBossSessionDeps): Readonly<InfernoBossSession> {
  // The default comes after the spread, so that a missing random is replaced as well.
  const rotation = createInfernoMissionRotation({ ...deps, random: deps.random ?? Math.random });
  // Uids already settled. A uid here takes no more points and can't settle again.
  const creditedMissions = new Set<number>();
  // Points gathered by missions still open; settling moves a uid from here to creditedMissions.
  const missionDamage = new Map<number, number>();
  let active = false;
  let health = MAX_HEALTH;
  let elapsedSeconds = 0;
  let speedPercent = infernoSpeedPercent(0);
  let damageLocked = false;

  const showChange = (): void => deps.onChange({ health, maxHealth: MAX_HEALTH, speedPercent });

  function clearMissions(): void {
    creditedMissions.clear();
    missionDamage.clear();
  }

  // Writes into the mission itself, so its age can later be measured on the boss's clock.
  function stamp(mission: Mission): Mission {
    mission._infernoStartedAt = elapsedSeconds;
    return mission;
  }

  function changeHealth(delta: number): number {
    const change = Number(delta) || 0;
    // Answers the unchanged health without reporting. The lock holds back losses alone, so healing
    // goes through.
    if (!active || (damageLocked && change < 0)) return health;
    const previous = health;
    health = limitHealth(previous + change);
    showChange();
    if (health < previous) deps.onDamage?.(previous - health, health, previous);
    return health;
  }

  /** What the mission does to the boss now, or null while it goes on. */
  function settle(mission: Mission): number | null {
    const { _uid: uid } = mission;
    if (mission._infernoPendingDamage || creditedMissions.has(uid)) return null;
    // A mission that arrives without a start time gets its full 120 seconds from now.
    if (!Number.isFinite(mission._infernoStartedAt)) stamp(mission);
    const finished = mission.completed >= mission.count;
    if (!finished && elapsedSeconds - mission._infernoStartedAt! < MISSION_SECONDS) return null;
    const points = missionDamage.get(uid) ?? 0;
    // Marked even when it earned nothing, so that the mission is answered as settled just once.
    creditedMissions.add(uid);
    missionDamage.delete(uid);
    // A finished mission counts in full even after its time. An expired one with 1235 points gives
    // 618.
    return finished ? points : Math.round(points * EXPIRED_SHARE);
  }

  return Object.freeze({
    start() {
      active = true;
      health = MAX_HEALTH;
      elapsedSeconds = 0;
      speedPercent = infernoSpeedPercent(0);
      damageLocked = false;
      clearMissions();
      showChange();
    },
    stop() {
      active = false;
      damageLocked = false;
      clearMissions();
    },
    capture: () => ({
      active,
      health,
      elapsedSeconds,
      speedPercent,
      damageLocked,
      creditedMissions: [...creditedMissions],
      missionDamage: [...missionDamage],
    }),
    // Without a record everything stays as it is. Otherwise each value is brought into range
    // before onChange reports it.
    restore(saved) {
      if (!saved) return;
      active = Boolean(saved.active);
      health = limitHealth(Number(saved.health) || 0);
      elapsedSeconds = Math.max(0, Number(saved.elapsedSeconds) || 0);
      // Worked out from the clock, so speed and time can't disagree, whatever the record says.
      speedPercent = infernoSpeedPercent(elapsedSeconds);
      damageLocked = Boolean(saved.damageLocked);
      clearMissions();
      for (const uid of saved.creditedMissions ?? []) creditedMissions.add(uid);
      for (const [uid, points] of saved.missionDamage ?? []) {
        const kept = readPoints(points);
        if (kept > 0) missionDamage.set(uid, kept);
      }
      showChange();
    },
    // Clears earlier points and marks first, then starts the five at the present second.
    makeMissions() {
      clearMissions();
      return rotation.initial().map(stamp);
    },
    nextMission: (missions) => stamp(rotation.next(missions)),
    // Works by uid alone and reports nothing. Set and Map both allow deletion while they are being
    // walked.
    pruneMissionCredits(missions) {
      const inPlay = new Set(missions.map(({ _uid }) => _uid));
      for (const uid of creditedMissions) if (!inPlay.has(uid)) creditedMissions.delete(uid);
      for (const uid of missionDamage.keys()) if (!inPlay.has(uid)) missionDamage.delete(uid);
    },
    changeHealth,
    creditMission(uid, points) {
      const amount = readPoints(points);
      // A mission may be credited many times before it is settled, and the amounts add up.
      if (!active || uid === undefined || amount === 0 || creditedMissions.has(uid)) return;
      missionDamage.set(uid, (missionDamage.get(uid) ?? 0) + amount);
    },
    // Indices come in rising order and include missions that dealt 0. The list itself isn't
    // changed, so removing or replacing them is left to the caller.
    settleMissions(missions) {
      if (!active) return [];
      const settled: number[] = [];
      let damage = 0;
      missions.forEach((mission, index) => {
        const dealt = settle(mission);
        if (dealt === null) return;
        damage += dealt;
        settled.push(index);
      });
      // One call for the whole sum makes several missions a single blow, with one onDamage.
      if (damage > 0) changeHealth(-damage);
      return settled;
    },
    // The clock moves on every call, but a speed is answered only when the percentage changes. A
    // long step over several changes answers just the last one.
    tick(deltaSeconds) {
      if (!active) return undefined;
      elapsedSeconds += Math.max(0, Number(deltaSeconds) || 0);
      const speed = infernoSpeedPercent(elapsedSeconds);
      if (speed === speedPercent) return undefined;
      speedPercent = speed;
      showChange();
      return infernoFallMs(speed);
    },
    setDamageLocked(locked) {
      damageLocked = Boolean(locked);
    },
    get active() {
      return active;
    },
    get health() {
      return health;
    },
    get elapsedSeconds() {
      return elapsedSeconds;
    },
    get speedPercent() {
      return speedPercent;
    },
  } satisfies InfernoBossSession);
}
