import type { BoardLevelState, GameBoard, SceneObject } from '../../../game/board/types';
import type { CardStateFields } from '../../../game/cards/types';
import type { CoopPieceRules } from '../../../game/piece/coop-piece-rules';
import type { HookStealStep, PieceInteractionParts } from '../../../game/piece/fall/piece-interaction-types';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { GameplayEngineAssembly, GameplayEngineAssemblyPorts } from '../../ports/gameplay-engine';
import type { LevelIntroComposition } from '../flow/level-intro-composition';

/** What the action half of the engine takes: the engine's own ports, and what the launch half made. */
export type GameplayActionPorts = GameplayEngineAssemblyPorts &
  Pick<
    GameplayEngineAssembly,
    | '_adminBotConsumeForecastChoice'
    | '_adminBotEnsureForecastChoices'
    | '_cancelLevelIntro'
    | '_controlsIntro'
  > &
  Pick<LevelIntroComposition, 'showLevelIntro'>;

export interface HookShieldRuntimeDeps extends Pick<RuntimeEnvironment, 'document'> {
  getScene(): GameplayEngineAssemblyPorts['scene'];
  getBoardLevelState(): Pick<BoardLevelState, 'hookShieldActive'>;
  getCardState(): Pick<CardStateFields, 'hookShieldCount'>;
  getGameBoard(): GameBoard;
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

/** What the action half takes from other subsystems. */
export interface GameplayActionParts extends PieceInteractionParts, CoopPieceRules {}
