import type { CampaignLevelInfo } from '../../../campaign/level-resolver';
import {
  buildDuelMissions,
  type DuelObjective,
  type DuelRanges,
  type DuelTargets,
  duelMissionTargets,
} from '../../deathmatch/duel-missions';
import type { ActiveLevelConfig } from '../../launch/types';
import type { VersusRandomSession } from '../../piece/versus-random';
import type { Mission } from '../types';
import { defaultLevelMissions, type MissionTable, normalizeLevelMissions } from './mission-records';

export interface MissionSelectionDeps extends MissionTable {
  isDeathmatch(): boolean;
  /** A versus match whose players race for points and combos. */
  isVersusDuel(): boolean;
  duelMissions(): Mission[];
  /** A level as it is played now: in co-op with the co-op missions. */
  levelInfo(globalLevel: number): Pick<CampaignLevelInfo, 'levelData'> | null | undefined;
}

export interface MissionSelection {
  /** A fresh list for a level that is entered. */
  forConfig(config: Pick<ActiveLevelConfig, 'globalLevel'>): Mission[];
  normalize(missions: unknown): Mission[];
}

export function createMissionSelection(deps: MissionSelectionDeps): MissionSelection {
  const normalize = (missions: unknown) => normalizeLevelMissions(missions, deps);
  return {
    normalize,
    forConfig({ globalLevel }) {
      if (deps.isDeathmatch()) return [];
      if (deps.isVersusDuel()) return deps.duelMissions();
      const authored = normalize(deps.levelInfo(globalLevel)?.levelData?.missions);
      return authored.length > 0 ? authored : defaultLevelMissions(deps.nextUid);
    },
  };
}

type DuelLevel = Pick<ActiveLevelConfig, 'worldKey' | 'globalLevel' | 'level'>;

/** Everything is asked for when it is needed: the match's luck and the missions are made after this. */
export interface MissionSelectionRuntimeDeps
  extends Omit<MissionSelectionDeps, 'duelMissions' | 'blockDefs'> {
  random(): Pick<VersusRandomSession, 'pieceSeed' | 'pieceRound'>;
  rules(): { duelRanges: DuelRanges; duelObjective: DuelObjective };
  activeLevelConfig(): DuelLevel;
  blockDefs(): MissionTable['blockDefs'];
}

export interface MissionSelectionRuntime extends MissionSelection {
  /** Every player of the match draws the same ones. */
  duelTargets(config: DuelLevel): DuelTargets;
  duelMissions(): Mission[];
}

export function createMissionSelectionRuntime(deps: MissionSelectionRuntimeDeps): MissionSelectionRuntime {
  const duelTargets = (config: DuelLevel): DuelTargets =>
    duelMissionTargets({
      pieceSeed: deps.random().pieceSeed(),
      pieceRound: deps.random().pieceRound(),
      config,
      ranges: deps.rules().duelRanges,
    });
  const duelMissions = (): Mission[] =>
    buildDuelMissions({
      targets: duelTargets(deps.activeLevelConfig()),
      objective: deps.rules().duelObjective,
      nextUid: deps.nextUid,
    });
  const selection = createMissionSelection({
    isDeathmatch: deps.isDeathmatch,
    isVersusDuel: deps.isVersusDuel,
    duelMissions,
    levelInfo: deps.levelInfo,
    get blockDefs() {
      return deps.blockDefs();
    },
    blockIdToIndex: deps.blockIdToIndex,
    nextUid: deps.nextUid,
  });
  return Object.freeze({ ...selection, duelTargets, duelMissions });
}
