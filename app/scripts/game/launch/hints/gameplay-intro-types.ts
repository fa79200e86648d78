import type { BlockType, Grid } from '../../board/types';
import type { CardDefinition, CardMode, LocalizedText } from '../../cards/types';
import type { Mission } from '../../outcome/types';
import type { FallingPiece } from '../../piece/types';
import type { BlockPreviewMarkup } from '../../render/block-preview-markup';
import type { HelperIntroPolicy } from '../intros/helper-intro-policy';
import type { ActiveLevelConfig } from '../types';
import type { GameplayHelperSession } from './gameplay-helper-session';
import type { GameplayHintPreviews } from './gameplay-hint-previews';
import type { MissionIntroInfo } from './mission-intro-info';
import type { MissionPreviewAnimation } from './mission-preview-animation';
import type { AccentColor } from './special-intro-content';
import type { SpecialIntroSession } from './special-intro-session';
import type { XPIntroStep } from './xp-intro-animation';

export type Continuation = (() => void) | null | undefined;

export interface GameplayIntroControllerDeps
  extends Pick<
    BlockPreviewMarkup,
    'blockPreviewMarkup' | 'blockPreviewMarkupForType' | 'fixedObstacleLabel' | 'tBlockInfo' | 'tLabel'
  > {
  document: Document;
  session: SpecialIntroSession;
  hintPreviews: GameplayHintPreviews<MissionPreviewAnimation>;
  helperSession: GameplayHelperSession;
  now(): number;

  t(key: string): string;
  cardText(text: LocalizedText): string;
  specialIntroNewText: HelperIntroPolicy['newText'];
  missionComboTargetLabel(size: number): string;
  missionTeamComboTargetLabel(size: number): string;

  getCardDefs(): readonly CardDefinition[];
  cardInnerMarkup(def: CardDefinition, options: { mode: CardMode }): string;
  activeCardMode(): CardMode;
  campaignCardMode: CardMode;
  /** The creature that tells its owner about the secrets of the level's world. */
  getOwnedSecretGuide(): CardDefinition | null;
  legendaryTrophyName(def: CardDefinition): string;

  isCoopMode(): boolean;
  isDemoMode(): boolean;
  isRunning(): boolean;
  isOnlineWorld(): boolean;
  isTrailerCaptureMode(): boolean;
  isVideoRecordingMode(): boolean;
  isOfficialCampaignMode(): boolean;
  /** The mode leaves no room for hints; a co-op game does for missions that need both players. */
  suppressOverlay(mission?: Mission): boolean;
  tipsEnabled(): boolean;

  pauseRunning(): void;
  /** Also lets go of a fast drop. */
  pauseGameplayInput(): void;
  resetGameplayInput(): void;

  hasShown(key: string, version: number): boolean;
  shouldPersistSeen(): boolean;
  markSeen(key: string, version: number): void;
  keys: Record<HintKey | 'missionPrefix' | 'specialPrefix' | 'legendaryPrefix', string>;
  versions: Record<HintKey | 'mission' | 'special' | 'legendary', number>;

  blockIdToIndex(id: unknown): BlockType;
  blockIdToIndexMap: Readonly<Record<string, BlockType | undefined>>;
  /** The mechanics whose blocks link and score. */
  matchableSpecials: ReadonlySet<string>;
  blockColorVar(color?: number): AccentColor;
  maxXp(): number;
  rows: number;
  cols(): number;
  getGrid(): Grid;
  getMissions(): readonly Mission[];
  getActiveLevelConfig(): ActiveLevelConfig | null;
  getCurrent(): FallingPiece | null;

  ensureView: SpecialIntroSession['ensureView'];
  /** The session takes the key, and the hint counts as given in this game. */
  prepareHelper(key: string, version: number): void;
  optOutMarkup: HelperIntroPolicy['optOutMarkup'];
  onCoopOpened: HelperIntroPolicy['onCoopOpened'];
  selectAction: SpecialIntroSession['selectAction'];
  playSound(): void;
}

type HintKey = 'xp' | 'gear' | 'jackpot' | 'upgrade';

/** `force` shows it even to someone who knows it. */
export interface ShowHintOptions {
  force?: boolean;
}

/**
 * Decides which HINT dialog opens and what it says. A `show…` answers whether it has opened one. If so,
 * `afterClose` follows its end; if not, the caller goes on by itself.
 */
export interface GameplayIntroController {
  showXP(afterClose?: Continuation, options?: ShowHintOptions): boolean;
  showSurvival(afterClose?: Continuation): boolean;
  showMission(mission: Mission, afterClose?: Continuation, options?: ShowHintOptions): boolean;
  /** The first of the level's missions that the player doesn't know. */
  maybeShowMissionBeforeSpawn(afterClose?: Continuation): boolean;
  showGearRotation(afterClose?: Continuation, options?: ShowHintOptions): boolean;
  showFixedObstacle(id: string, afterClose?: Continuation): boolean;
  /** All obstacles on the board that the player doesn't know, one after the other. */
  maybeShowFixedObstaclesBeforeSpawn(afterClose?: Continuation): boolean;
  showSpecial(type: BlockType, options?: ShowHintOptions & { afterClose?: Continuation }): boolean;
  /** For the falling piece, once it has entered the board. */
  maybeShowSpecialForCurrent(): boolean;
  showJackpot(afterClose?: Continuation, options?: ShowHintOptions): boolean;
  /** Keeps the tip about upgrade cards until the card choice is over. */
  queueUpgradeTip(def: CardDefinition | null | undefined): boolean;
  showUpgradeTip(afterClose?: Continuation, options?: ShowHintOptions & { cardId?: string }): boolean;
  showSecretHint(afterClose?: Continuation): boolean;
  showLegendarySecrets(afterClose?: Continuation): boolean;
  /** Writes the open hint in the current language. */
  reword(): void;
  missionInfo(mission: Mission | null | undefined): MissionIntroInfo | null;
  /** Empty for a mission without a hint. */
  missionHelperKey(mission: Mission | null | undefined): string;
  xpSteps(): XPIntroStep[];
  stopXPAnimation(): void;
  gridHasFixedObstacle(id: string): boolean;
}
