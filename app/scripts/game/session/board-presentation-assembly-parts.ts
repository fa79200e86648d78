import type {
  BoardPresentationAssembly,
  BoardPresentationAssemblyPorts,
} from '../../app/ports/board-presentation';
import type { RuntimeEnvironment } from '../../app/runtime-environment-types';
import type { CardDefinition } from '../cards/types';
import type { BlockPreviewMarkup } from '../render/block-preview-markup';

/** Which hints the running game has given, and which still wait to be given. */
export interface GameplayHelperSession {
  /** The card whose tip waits. */
  pendingUpgradeTip: CardDefinition | null;
  pendingSecretHint: object | null;
  /** −1 before the first. */
  lastSecretHintIndex: number;
  /** True also when the player has seen it in an earlier game. */
  hasShown(key: string, version?: number): boolean;
  markPresented(key: string, version?: number): void;
  /** Answers whether a hint waits now. */
  queueSecretHint(hints: readonly object[], random?: () => number): boolean;
  releasePending(): void;
  clearPresented(): void;
  reset(): void;
  snapshot(): object;
  restore(saved?: object): void;
}

/** The one open HINT dialog. It holds the game while `active` or `closing` is set. */
export interface SpecialIntroSession {
  active: boolean;
  closing: boolean;
  close(options?: { hideNext?: boolean; synchronized?: boolean }): void;
  /** Ends it without what should have followed. */
  abort(): void;
  release(): void;
}

export interface SpecialIntroSessionDeps
  extends Pick<
    RuntimeEnvironment,
    'document' | 'startTimeout' | 'cancelTimeout' | 'requestFrame' | 'cancelFrame'
  > {
  now(): number;
  isBackActionKey(event: KeyboardEvent): boolean;
  isCoopMode(): boolean;
  sendCoopHelperClose(key: string): void;
  shouldPersistSeen(): boolean;
  markSeenHelper(key: string, version: number): void;
  stopXPIntroAnimation(): void;
  stopMissionHintPreview(): void;
  clearPendingSecretHint(): void;
  clearPendingUpgradeTip(): void;
  hasCurrentPiece(): boolean;
  isPaused(): boolean;
  isLevelCompleteWaiting(): boolean;
  resumeGameplay(): void;
  drainCoopHelperOpens(): void;
}

export type GameplayIntroPorts = BoardPresentationAssemblyPorts &
  Pick<BoardPresentationAssembly, '_gameplayHelperSession' | '_specialIntroSession'> &
  Pick<
    BlockPreviewMarkup,
    'blockPreviewMarkup' | 'blockPreviewMarkupForType' | 'fixedObstacleLabel' | 'tBlockInfo' | 'tLabel'
  >;

/** Decides when which HINT dialog is due, and shows it. */
export interface GameplayIntroComposition
  extends Pick<
    BoardPresentationAssembly,
    | '_abortSpecialIntroForMatchEnd'
    | '_closeSpecialIntro'
    | '_gameplayIntroController'
    | '_gameplayIntroSlot'
    | '_gameplayTipsEnabledForSession'
    | '_gridHasFixedObstacleType'
    | '_markGameplayHelperPresented'
    | '_maybeShowFixedObstacleIntrosBeforeSpawn'
    | '_maybeShowMissionIntroBeforeSpawn'
    | '_maybeShowSpecialIntroForCurrent'
    | '_missionIntroHelperKey'
    | '_onCoopHelperOpened'
    | '_ownedSecretGuide'
    | '_queueSecretHint'
    | '_queueUpgradeCardsTip'
    | '_showFixedObstacleIntro'
    | '_showGearRotationHelp'
    | '_showLegendarySecretsTip'
    | '_showMissionIntro'
    | '_showPendingSecretHint'
    | '_showPendingUpgradeCardsTip'
    | '_showSpecialIntro'
    | '_showSurvivalIntro'
    | '_showXPIntro'
  > {
  _stopXPIntroAnimation(): void;
}

/** What the board's presentation is built from and can't import yet. */
export interface BoardPresentationParts {
  createGameplayHelperSession(deps: {
    isCoopMode(): boolean;
    hasSeenHelper(key: string, version: number): boolean;
  }): GameplayHelperSession;
  /** Brings its view with it. */
  createSpecialIntroSession(deps: SpecialIntroSessionDeps): SpecialIntroSession;
  createGameplayIntroComposition(api: GameplayIntroPorts): GameplayIntroComposition;
}
