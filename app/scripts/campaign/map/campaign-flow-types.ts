import type { WorldRef } from '../../game/render/world-asset-resolver';
import type { GameplayLauncher } from '../../game/stage/gameplay-launcher';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { CampaignMapWorld } from '../campaign-map-worlds';
import type { CampaignProgress } from '../campaign-progress';
import type { CampaignSessionState } from '../campaign-session-state';
import type { MapLevelTransition } from './map-level-transition';
import type {
  CampaignMapOpenOptions,
  CampaignPracticeNavigation,
  CampaignRouteFocus,
  LevelPracticeStartOptions,
  PracticeStartOptions,
} from './types';

export interface CampaignFlowDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'startTimeout' | 'cancelTimeout'> {
  session: CampaignSessionState;
  isPracticeMode(): boolean;
  getWorlds(): readonly CampaignMapWorld[];
  worldStartGlobalLevel: CampaignProgress['worldStartGlobalLevel'];
  totalLevels(): number;
  /** Every level while the administrators' preview is on. */
  maxUnlockedGlobalLevel(): number;
  levelsPerWorld: number;
  /** Lets the map's own answer to a press be seen before the cover comes. */
  waitForTransition(): PromiseLike<unknown>;

  nudgeDenied: CampaignPracticeNavigation['nudgeCampaignPracticeDenied'];
  showKeyboardPopover(): void;
  /** A world's popover lies above everything, even above the way into the level. */
  clearPopover(): void;
  /** Answers the chosen cards, or nothing when the player thought better of it. */
  showUpgrades(globalLevel: number): PromiseLike<readonly string[] | null | undefined>;
  cancelUpgrades(): void;
  rememberUpgrades(globalLevel: number, cardIds: readonly string[]): void;

  /** Opens the audio context, as only a press of the player may. */
  getAudioContext(): unknown;
  playConfirmSound(): void;
  playMainMusic(): void;

  preloadWorldUiAssets(world: WorldRef): PromiseLike<unknown>;
  texturesReady(): PromiseLike<unknown>;
  launchGameplay: GameplayLauncher['launch'];
  departToLevel: MapLevelTransition['run'];
  setWorldAccent(world: CampaignMapWorld): void;
  freezeRoute: CampaignRouteFocus['freezeCampaignRouteTransform'];

  resetCards(): void;
  leavePracticeMode(): void;
  /** The world of the level that was played last. */
  fallbackWorldId(): string | number | null | undefined;
  showStartScreen(options: { playMusic: false }): void;
  openCampaignWorldsScreen(options: CampaignMapOpenOptions): unknown;
}

/** The way from the campaign map into a game. */
export interface CampaignStart {
  startSelectedWorld(): Promise<void>;
}

/** The way from the practice map into a practice. */
export interface PracticeStart {
  startWorld(worldId: string | number, options?: PracticeStartOptions): Promise<void>;
  startLevelAt(globalLevel: string | number, options?: LevelPracticeStartOptions): Promise<void>;
  cancelPracticeStart(): void;
}

export interface CampaignFlow extends CampaignStart, PracticeStart {
  /** Shows the practice map where the practice began. */
  returnFromPractice(): void;
}
