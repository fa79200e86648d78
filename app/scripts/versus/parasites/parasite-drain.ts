/*
 * Carries out one drain for the parasites that are due: it marks them as draining, plays the sound
 * and takes points. In solo modes the points come off the score, one parasite at a time. In a duel
 * they come off the score mission in one go, and what was really taken is then shared out,
 * animated and reported to the attackers.
 */
import { Vector3 } from 'three';
import type { Mission } from '../../game/outcome/types';
import type { ParasiteRules, ParasiteTransfer } from './parasite-rules';
import type { Parasite } from './parasite-types';

/** What one drain moved between two missions. */
export interface ParasiteMissionDrain {
  mission: Mission;
  amount: number;
  /** The mission's progress before. */
  before: number;
  transfers: readonly ParasiteTransfer[];
}

export interface ParasiteDrainDeps {
  now(): number;
  playDrainSound(): void;
  syncScoreMission(): unknown;
  /** Of a duel. */
  scoreMission(): Mission | null | undefined;
  rules: Pick<ParasiteRules, 'requested' | 'allocate'>;
  /** Survival and the boss encounter: the score itself is drained. */
  isSolo(): boolean;
  /** Answers what there was to take. */
  showParasiteSteal(points: number, worldX: number, worldY: number): number;
  /** Takes it from the duel's mission without showing it. */
  stealMissionProgress(points: number): number;
  animateMissionDrain(drain: ParasiteMissionDrain): void;
  sendResult(attackerId: string, result: { sourceAttackId: string; amount: number }): unknown;
}

export interface ParasiteDrain {
  /** Lets these drain once, and answers the points taken. */
  trigger(entries: readonly Parasite[]): number;
}

export function createVersusParasiteDrain(deps: ParasiteDrainDeps): Readonly<ParasiteDrain> {
  const { rules } = deps;
  // Reused for every transfer. Its numbers are passed on at once, so the next one may overwrite
  // it.
  const place = new Vector3();

  function drainScore(entries: readonly Parasite[]): number {
    let taken = 0;
    // The shares are made from the full request; whether the score can bear them shows only in
    // what `showParasiteSteal` answers, and that is what counts as taken.
    for (const { entry, amount } of rules.allocate(entries, rules.requested(entries)).transfers) {
      entry.host?.obj.getWorldPosition(place);
      taken += deps.showParasiteSteal(amount, place.x, place.y);
    }
    return taken;
  }

  function drainMission(entries: readonly Parasite[]): number {
    // Brings the mission up to date before it is looked up, so the progress below is the present
    // one.
    deps.syncScoreMission();
    const mission = deps.scoreMission();
    if (!mission) return 0;
    // Read before the stealing, which may change this very mission; afterwards the animation would
    // have no starting value.
    const before = Math.floor(mission.completed);
    const amount = deps.stealMissionProgress(rules.requested(entries));
    if (amount <= 0) return 0;
    // Shares out what was really taken, not what was asked for. With 30 requested and 20 taken,
    // the transfers come to 20, so no attacker is told of more than the player lost.
    const { transfers, groups } = rules.allocate(entries, amount);
    deps.animateMissionDrain({ mission, amount, before, transfers });
    for (const { attackerId, ...result } of groups) deps.sendResult(attackerId, result);
    return amount;
  }

  return Object.freeze({
    trigger(entries: readonly Parasite[]) {
      // One time for all, so those that drain together also fade together. They are marked before
      // the points are taken, and show the drain even when there was nothing to take.
      const now = deps.now();
      for (const entry of entries) {
        entry.phase = 'draining';
        entry.drainStartedAt = now;
      }
      deps.playDrainSound();
      return deps.isSolo() ? drainScore(entries) : drainMission(entries);
    },
  });
}
