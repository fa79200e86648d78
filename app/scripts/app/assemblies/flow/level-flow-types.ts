import type { HookShieldRuntime } from '../../../game/effects/specials/hook-shield-runtime';
import type { BonusTally } from '../../../game/outcome/bonus/tally';
import type { GameCompletionFlow } from '../../../game/outcome/level-completion-flow';
import type { MissionCompletionCoordinator } from '../../../game/outcome/missions/mission-completion-coordinator';
import type { MissionProgressSession } from '../../../game/outcome/missions/mission-progress-session';
import type { PieceMovementComposition } from '../../../game/piece/steering/piece-movement-types';
import type { GameplayActionPorts } from '../engine/gameplay-action-assembly-parts';

/** The engine's ports, what lets a piece fall, and what hooks show. */
export type LevelFlowPorts = GameplayActionPorts &
  Pick<PieceMovementComposition, 'spawnBlock'> & { _hookShieldView: HookShieldRuntime['view'] };

/** From the first credited link of a level to the start of the next one. */
export interface LevelFlowComposition {
  registerMissionMatch: MissionProgressSession['registerMatch'];
  _registerCascadeComboMission: MissionProgressSession['registerCascadeCombo'];
  _highestPendingCascadeComboMission: MissionProgressSession['highestPending'];
  /** Never in the boss encounter: its missions rotate. */
  missionsComplete(): boolean;
  advanceLevelFromMissions: MissionCompletionCoordinator['advanceLevelFromMissions'];
  _nudgePendingLevelCompletion: MissionCompletionCoordinator['nudgePendingLevelCompletion'];
  _presentLevelCompletion: GameCompletionFlow['present'];
  showLevelCompleteBanner(): void;
  /** Also ends everything that runs on the banner. */
  hideLevelCompleteBanner(): void;
  _bonusSequence: Readonly<BonusTally>;
  _startTimeBonusAnim(seconds: number): void;
  /** Counts what is left of the bonuses at once. */
  _skipAllBonus(): void;
  /** Follows the last bonus. */
  _bonusAllDone(): void;
  /** The confirmation key. True when the banner took it. */
  _handleLevelCompleteAdvanceInput(): boolean;
  resumeAfterLevelComplete(): void;
  /** A later level of the run stands in place, and its first piece still has to come. */
  _isLevelStarting(): boolean;
  /** Counts what is left of a won level's bonuses at once. */
  _settleLevelBonus(): void;
  /** While a run alone stands between two levels, on the banner or the map: what leads on from there. Null otherwise. */
  _wayOnFromLevel(): (() => void) | null;
  /** Takes in what the server says about the match. */
  _syncVersusLevelAdvance(challenge: unknown): boolean;
  _restartElementPulse(element: Element | null | undefined, className: string): void;
  previewCommunityCampaignEnding(onClose: () => void): void;
}
