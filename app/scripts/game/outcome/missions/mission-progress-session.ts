import type { MatchKind } from '../../../rules/link-scoring';
import type { BlockType, CascadeState } from '../../board/types';
import type { Mission } from '../types';
import {
  type AssigneeAllowsOwner,
  highestPendingCascadeComboMission,
  type MissionOwners,
  registerMissionMatchProgress,
} from './mission-credit';

export interface MissionProgressPorts {
  missions(): readonly Mission[];
  /** The boss encounter runs. */
  isInferno(): boolean;
  onInfernoMatch(size: number, type: BlockType, airborne: boolean): void;
  skullType: BlockType;
  blockIdToIndex(id: unknown): BlockType;
  matchKind(size: number): MatchKind;
  assigneeAllowsOwner: AssigneeAllowsOwner;
  normalizeComboSize(size: unknown): number;
  updateMissionUI(): void;
  isDemo(): boolean;
  missionsComplete(): boolean;
  /** Stops the level clock: a won level costs no more time. */
  freezeTimer(): void;
}

export interface MissionMatchOptions {
  airborne?: boolean;
  secretMatch?: boolean;
  /** Whose landing began the cascade, in co-op. */
  playerIndex?: number | null;
  coopOwnerIndexes?: MissionOwners;
  /** The link's points before the cascade multiplies them. */
  scorePoints?: number;
  cascadeState?: CascadeState | null;
}

export interface MissionProgressSession {
  /** Credits a link to one mission. True when that mission moved on. */
  registerMatch(size: number, blockTypeIdx: BlockType, options?: MissionMatchOptions): boolean;
  /** The combo mission that a cascade of this many links would earn. */
  highestPending(
    missions: readonly Mission[],
    comboCount: number,
    coopOwnerIndexes?: MissionOwners,
    triggerOwnerIndex?: number | null,
  ): Mission | null;
  /** Credits a finished cascade, once. */
  registerCascadeCombo(cascade: CascadeState | null | undefined): boolean;
}

export function createMissionProgressSession(ports: MissionProgressPorts): MissionProgressSession {
  const highestPending: MissionProgressSession['highestPending'] = (
    missions,
    comboCount,
    coopOwnerIndexes,
    triggerOwnerIndex,
  ) =>
    highestPendingCascadeComboMission({
      missions,
      comboCount,
      coopOwnerIndexes,
      triggerOwnerIndex,
      normalizeComboSize: ports.normalizeComboSize,
      assigneeAllowsOwner: ports.assigneeAllowsOwner,
    });

  /** The cascade multiplies the points first, and then they hurt the boss. */
  function noteBossDamage(mission: Mission, cascade: CascadeState, points: number): void {
    mission._infernoPendingDamage = true;
    cascade.infernoMissionBasePoints ??= new Map();
    const base = cascade.infernoMissionBasePoints;
    base.set(mission._uid, (base.get(mission._uid) ?? 0) + points);
  }

  return Object.freeze<MissionProgressSession>({
    highestPending,
    registerMatch(size, blockTypeIdx, options = {}) {
      const { airborne = false, secretMatch = false, scorePoints = 0, cascadeState: cascade } = options;
      const inferno = ports.isInferno();
      if (inferno) {
        if (!secretMatch) ports.onInfernoMatch(size, blockTypeIdx, airborne);
        if (ports.blockIdToIndex(blockTypeIdx) === ports.skullType) return false;
      }
      return registerMissionMatchProgress({
        missions: ports.missions(),
        size,
        blockTypeIdx,
        airborne,
        secretMatch,
        playerIndex: options.playerIndex,
        coopOwnerIndexes: options.coopOwnerIndexes,
        matchKind: ports.matchKind,
        blockIdToIndex: ports.blockIdToIndex,
        assigneeAllowsOwner: ports.assigneeAllowsOwner,
        onProgress(mission) {
          if (inferno && cascade && scorePoints > 0) noteBossDamage(mission, cascade, scorePoints);
        },
      });
    },
    registerCascadeCombo(cascade) {
      if (!cascade || cascade.comboMissionRegistered) return false;
      // However often the end of a cascade is reached, it counts once. A single link may still become a combo.
      cascade.comboMissionRegistered = cascade.comboCount > 1;
      const inferno = ports.isInferno();
      const mission = highestPending(
        ports.missions(),
        (inferno ? cascade.infernoMissionComboCount : cascade.comboCount) ?? 0,
        cascade.coopOwnerIndexes,
        cascade._coopTriggerOwnerIndex,
      );
      if (!mission) return false;
      mission.completed = Math.min(mission.count, mission.completed + 1);
      if (inferno) {
        mission._infernoPendingDamage = true;
        cascade.infernoComboMissionUid = mission._uid;
      }
      ports.updateMissionUI();
      if (!ports.isDemo() && ports.missionsComplete()) ports.freezeTimer();
      return true;
    },
  });
}
