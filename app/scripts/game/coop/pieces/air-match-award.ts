/*
 * Books a pair that met in the air in a fixed order: points are worked out, the mission session
 * hears of the match, the score rises, and then the UI is refreshed.
 */
import { BLOCK_DEFS } from '../../../rules/block-table';
import { DEFAULT_LINK_POINTS, groupScore, linkMultiplier } from '../../../rules/link-scoring';
import type { BlockType } from '../../board/types';
import type { MissionProgressSession } from '../../outcome/missions/mission-progress-session';

export interface CoopAirMatchAwardDeps {
  registerMissionMatch: MissionProgressSession['registerMatch'];
  applyScoreGain(points: number): void;
  updateMissionUI(): void;
  missionsComplete(): boolean;
  freezeTimer(): void;
}

const PAIR = 2;

/** What two pieces that match in the air earn. Each player's game awards it for itself. */
export function createCoopAirMatchAward(deps: CoopAirMatchAwardDeps): (type: BlockType) => void {
  return (type) => {
    // The fallback applies only to a missing entry or missing points; a value of 0 is kept.
    const points = groupScore(PAIR, BLOCK_DEFS[type]?.points ?? DEFAULT_LINK_POINTS) * linkMultiplier(PAIR);
    deps.registerMissionMatch(PAIR, type, { airborne: true, coopOwnerIndexes: [0, 1] });
    deps.applyScoreGain(points);
    deps.updateMissionUI();
    // Asked last, because this very match may complete the missions.
    if (deps.missionsComplete()) deps.freezeTimer();
  };
}
