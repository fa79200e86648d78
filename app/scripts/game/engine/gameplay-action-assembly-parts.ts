import type { GameplayEngineAssembly, GameplayEngineAssemblyPorts } from '../../app/ports/gameplay-engine';
import type { RuntimeEnvironment } from '../../app/runtime-environment-types';
import type { BoardLevelState, GameBoard, SceneObject } from '../board/types';
import type { CardStateFields } from '../cards/types';
import type { LevelIntroComposition } from '../launch/level-intro-composition';
import type { CoopPieceRules } from '../piece/coop-piece-rules';
import type { HookStealStep, PieceInteractionParts } from '../piece/piece-interaction-types';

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

/** What the action half is built from and can't import yet. */
export interface GameplayActionParts extends PieceInteractionParts, CoopPieceRules {}
