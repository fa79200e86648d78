import type { GameplayEngineAssembly, GameplayEngineAssemblyPorts } from '../../app/ports/gameplay-engine';
import type { RuntimeEnvironment } from '../../app/runtime-environment-types';
import type { BoardMatchRules } from '../board/match-rules';
import type { BoardLevelState, GameBoard, SceneObject } from '../board/types';
import type { CardStateFields } from '../cards/types';
import type { Mission } from '../outcome/types';
import type { CoopPieceRules } from '../piece/coop-piece-rules';
import type { AnvilImpactServices } from '../piece/falling-anvil';
import type { PieceMovementPorts } from '../piece/piece-movement-composition';
import type { HookStealStep, PieceInteractionParts } from '../piece/piece-interaction-types';
import type { PieceMovementComposition } from '../piece/piece-movement-types';

/** What the action half of the engine takes: the engine's own ports, and what the launch half made. */
export type GameplayActionPorts = GameplayEngineAssemblyPorts &
  Pick<
    GameplayEngineAssembly,
    | '_adminBotConsumeForecastChoice'
    | '_adminBotEnsureForecastChoices'
    | '_cancelLevelIntro'
    | '_controlsIntro'
  > & { showLevelIntro(...details: never[]): unknown };

export interface HookShieldRuntimeDeps extends Pick<RuntimeEnvironment, 'document'> {
  getScene(): GameplayEngineAssemblyPorts['scene'];
  getBoardLevelState(): Pick<BoardLevelState, 'hookShieldActive'>;
  getCardState(): Pick<CardStateFields, 'hookShieldCount'>;
  getGameBoard(): GameBoard;
  columns(): number;
  now(): number;
}

/** The bubbles over protected hooks, and the contours of what a hook steals. */
export interface HookShieldRuntime {
  view: GameplayEngineAssembly['_hookShieldView'];
  /** Lets the bubble over this hook swell for a moment. */
  pulse(hook: SceneObject | null | undefined): void;
  stageSteal: HookStealStep['stage'];
  /** Brings every bubble and contour up to date for this time in ms. */
  sync(now: number): void;
}

export interface EffectResizeSession {
  readonly active: boolean;
  /** Lays the effects out again whenever the window changes its size. */
  bind(): void;
  release(): void;
}

type MatchEffectsPorts = GameplayActionPorts & PieceMovementComposition;

/** Which cells match, and what the player is shown of it. */
export interface MatchEffectsComposition
  extends Omit<AnvilImpactServices, 'playLandSound' | 'finishTurnWithLavaHeatOrSpawn'>,
    Pick<PieceMovementPorts, '_showTreasurePickup'>,
    Pick<
      GameplayEngineAssembly,
      | '_anvilChains'
      | '_bombBlastFxActive'
      | '_clearFloatingTexts'
      | '_drainFloatingTextQueue'
      | '_floatingTextQueue'
      | '_flushJackpotRewardNotices'
      | '_layoutFloatingTextEntry'
      | '_orientationMismatchView'
      | '_queueJackpotRewardNotice'
      | '_showBombTripleFx'
      | '_showItemPickup'
      | '_showSecretFoundNotice'
      | '_showSecretMatchNotice'
      | '_showSecretMatchTrace'
      | 'addAnvilFallStrength'
      | 'anchoredMatchGroup'
      | 'bombBlastCellsForGroup'
      | 'cellKey'
      | 'detonateBombCellByAnvil'
      | 'findMatchGroups'
      | 'findMatchGroupsForAnchors'
      | 'findSecretMatchesForAnchors'
      | 'groupCenter'
      | 'isBombType'
      | 'isMatchableCell'
      | 'resolveBoardAnvilImpactsIfSettled'
      | 'revealBrickHiddenReward'
      | 'showFloatingText'
      | 'stagePointFromWorld'
      | 'updateAnvilSequences'
      | 'updateOrientationMismatchShakes'
    > {
  _boardMatchRules: BoardMatchRules;
  /** Places every notice and effect over the stage anew. */
  _layoutFloatingTexts(): void;
  /** Shows why a link was refused: a neighbour of the same symbol stands turned. */
  triggerOrientationMismatchFeedback(row: number, col: number): unknown;
}

type LevelFlowPorts = GameplayActionPorts & PieceMovementComposition;

/** From the first credited link of a level to the start of the next one. */
export interface LevelFlowComposition
  extends Pick<
    GameplayEngineAssembly,
    | '_bonusAllDone'
    | '_bonusSequence'
    | '_handleLevelCompleteAdvanceInput'
    | '_nudgePendingLevelCompletion'
    | '_presentLevelCompletion'
    | '_registerCascadeComboMission'
    | '_restartElementPulse'
    | '_skipAllBonus'
    | '_startTimeBonusAnim'
    | '_syncVersusLevelAdvance'
    | 'advanceLevelFromMissions'
    | 'hideLevelCompleteBanner'
    | 'missionsComplete'
    | 'previewCommunityCampaignEnding'
    | 'registerMissionMatch'
    | 'resumeAfterLevelComplete'
  > {
  /** The combo mission that a cascade of this many links would earn. */
  _highestPendingCascadeComboMission(
    missions: readonly Mission[],
    comboCount: number,
    owners?: readonly number[],
    triggerOwner?: number,
  ): Mission | null;
  showLevelCompleteBanner(): void;
}

/** What the action half is built from and can't import yet. */
export interface GameplayActionParts extends PieceInteractionParts, CoopPieceRules {
  createHookShieldRuntime(deps: HookShieldRuntimeDeps): HookShieldRuntime;
  createMatchEffectsComposition(api: MatchEffectsPorts): MatchEffectsComposition;
  createGameplayEffectResizeSession(
    deps: Pick<RuntimeEnvironment, 'window'> & { layout(): void },
  ): EffectResizeSession;
  createLevelFlowComposition(api: LevelFlowPorts): LevelFlowComposition;
}
