import type { AchievementService } from '../../achievements/achievement-service';
import type { GamePorts } from '../../app/ports/game-ports';
import type { PlayerRecord } from '../../auth/identity-types';
import type { RuntimeEnvironment, RuntimeWindow } from '../../runtime/runtime-environment-types';

/** What the menu's selection and its items need. The names are those of the ports. */
export interface StartCarouselDeps
  extends Pick<RuntimeEnvironment, 'window' | 'document' | 'performance' | 'startTimeout' | 'cancelTimeout'>,
    Pick<
      GamePorts,
      | 'computedStyle'
      | 'MENU_KEY_NAV_COOLDOWN_MS'
      | 'IS_DESKTOP_APP'
      | 'EDITOR_API'
      | '_isBackActionKey'
      | '_isEscapeBackKey'
      | '_setControlInputMode'
      | '_handleFullscreenShortcut'
      | 'openCampaignWorldsScreen'
      | 'closeCampaignWorldsScreen'
      | 'isCampaignPracticeMode'
      | 'isCampaignWorldStartKey'
      | 'startSelectedCampaignWorld'
      | 'selectCampaignPracticeLevel'
      | 'selectCampaignPracticeWorld'
      | 'setCampaignPracticePopoverAction'
      | 'activateCampaignPracticePopoverAction'
      | 'startCampaignPracticeLevelByNumberKey'
      | 'campaignPracticeWorldSwitchDelta'
      | 'toggleCampaignUnlockAllPreview'
    > {
  ATTRACTOR_MAIN_IDLE_MS: number;
  ATTRACTOR_RANKINGS_MS: number;
  _attractorReset(): void;
  _attractorSchedule(delay: number, callback: () => void): void;
  _attractorStop(): void;
  _attractorTick(): void;

  /** True for an item that can be selected but not activated. */
  _isMainMenuItemDisabled(item: Element): boolean;
  _syncMainMenuIconLayout(): void;

  _isOnlineFeatureAvailable(): boolean;
  _isVersusOnlineAuthenticated(): boolean;
  _authenticateVersusSession(returnFocusElement?: Element | null): Promise<boolean>;
  _isGoogleCredentialUsable(): boolean;
  _isCampaignEditor(): boolean;
  /** The administrators' mode is on. */
  _canUseTestingShortcuts(): boolean;
  openAuthModal(returnFocusElement?: Element | null): Promise<boolean>;
  readonly _googleUser: PlayerRecord | null;

  readonly _editorAccessState: unknown;
  showImageModerationDialog(state: unknown, options: { blockedOnly: boolean }): unknown;
  openWorldsScreen(isCampaignMode: boolean): unknown;

  /** An administrator picks any level on the campaign's own map. */
  isCampaignAdminSelection(): boolean;
  readonly _campaignPracticePopoverActionIdx: number;
  readonly _campaignWorldAllowBack: boolean;
  startSurvivalMode(): unknown;

  openOnlineScreen(): unknown;
  _closeOnlineDetail(): void;
  _cancelPendingCommunityOpen(): void;
  /** Set while a world of the community shows its own page. */
  readonly _onlineDetailState: unknown;

  openInventoryScreen(): unknown;
  openRankings(): unknown;
  closeRankings(): void;
  scheduleRankingsReturnToMenu(delay: number): void;
  readonly _rankingsFromAttractor: boolean;
  readonly _rankingsReturnTimer: unknown;
  openSettings(returnTarget: 'menu'): unknown;
  openCredits(): unknown;
  closeCredits(): void;
  openDesktopQuitDialog(): boolean;

  getAudioCtx(): unknown;
  playMenuConfirmSound(): void;
  playCampaignPracticeAdvanceSound(): void;
  /** The music; silent while the classic mode plays its own. */
  readonly ZUZeziz: { pause(): void; resume(): void } | null | undefined;

  t(key: string): string;
  language(): string;
  createClassicScreen(deps: ClassicScreenDeps): LazyClassicScreen;
  fetchClassicLevels: RuntimeEnvironment['fetch'];
  submitClassicRecord(record: unknown): unknown;
  recordClassicPlayTime(seconds: number): unknown;
}

/** The main menu's selection. It outlives the menu's markup and finds its way back into a new one. */
export interface StartCarousel {
  /** Reads the items again, after one has appeared, gone or been unlocked. */
  rebuild(preferredAction?: string): void;
  /** For whatever closes back to the menu. */
  focusMenuAfterReturn(): void;
  /** False when no menu is mounted. */
  bind(): boolean;
  /** For the time that the menu is away. */
  release(): void;
  /** For good. */
  dispose(): void;
}

export interface ClassicScreen {
  open(): void;
  close(): unknown;
  isOpen(): boolean;
}

export interface LazyClassicScreen extends ClassicScreen {
  /** For who has chosen something else while it was on its way. */
  cancelOpening(): void;
}

export interface ClassicScreenDeps {
  window: RuntimeWindow;
  document: Document;
  translate(key: string): string;
  achievements: AchievementService;
  apiBase: string;
  fetchAuthenticated: RuntimeEnvironment['fetch'];
  isAdmin(): boolean;
  onRecord(record: unknown): unknown;
  recordPlayTime(seconds: number): unknown;
  /** What the player has in hand, while the page can't hear it. */
  noteDevice(device: 'keyboard' | 'mouse'): void;
  /** True when it took the key. */
  handleFullscreenShortcut(event: KeyboardEvent): boolean;
  stopAttractor(): void;
  pauseMusic(): void;
  resumeMusic(): void;
  returnFocus(): void;
}
