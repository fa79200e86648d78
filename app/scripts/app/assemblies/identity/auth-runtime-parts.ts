import type { AuthIdentityState } from '../../../auth/auth-identity-state';
import type { AuthenticatedBackendClient } from '../../../auth/authenticated-backend-client';
import type { AuthModalController } from '../../../auth/dialog/auth-modal-controller';
import type { PersonalScoreMode, PlayerActivity } from '../../../auth/player-activity';
import type { ProfileStateSession } from '../../../auth/profile-state-session';
import type { CampaignAchievements } from '../../../campaign/campaign-runtime-parts';
import type { ClassicIntroHistory } from '../../../classic/intro-history';
import type { StatsCategory } from '../../../game/engine/gameplay-mode-session';
import type { RunMode } from '../../../game/engine/types';
import type { RuntimeEnvironment, RuntimeWindow } from '../../../runtime/runtime-environment-types';
import type { GamePorts } from '../../ports/game-ports';

/** What the composition reads of the rest of the game. Nothing is read before it is used. */
export type AuthRuntimePorts = Pick<
  GamePorts,
  | 'window'
  | 'document'
  | 'persistentStore'
  | 'windowStore'
  | 'performance'
  | 'crypto'
  | 'fetch'
  | 'computedStyle'
  | 'requestFrame'
  | 'cancelFrame'
  | 'startTimeout'
  | 'cancelTimeout'
  | 'startInterval'
  | 'cancelInterval'
  | 'EDITOR_API'
  | 'USER_STATE_CACHE_PREFIX'
  | 'CAMPAIGN_EDITOR_EMAIL'
  | 'CAMPAIGN_EDITOR_STEAM_ID'
  | 'IS_DESKTOP_APP'
  | 'IS_QUORRAVEL_DIRECT'
  | '_botRunnerMode'
  | '_directAccess'
  | '_authDomain'
  | 'openAuthModal'
  | 'updateUserChip'
  | 'StartCarousel'
  | 't'
  | 'applyI18n'
  | '_languagePreferences'
  | '_runMode'
  | '_runProgress'
  | '_worldRunContent'
  | '_webglRecovery'
  | 'gameplayStatsCategory'
  | '_gameplayHelperSession'
  | '_isOnlineFeatureAvailable'
  | '_classicUnlock'
  | '_menuAttractor'
  | '_mergeConfirmedUserProgress'
  | '_applyRemoteSettings'
  | '_scheduleUserSettingsSave'
  | '_applyEditorAccessPayload'
  | '_applyEditorTermsStatus'
  | '_unlockLegendaryHunterIfComplete'
> & {
  /** The sign-in dialog; built later than the composition. */
  _authModal: AuthModalController;
};

export interface GameplayStatsRuntimeDeps
  extends Pick<
      RuntimeEnvironment,
      | 'window'
      | 'document'
      | 'persistentStore'
      | 'performance'
      | 'crypto'
      | 'startTimeout'
      | 'cancelTimeout'
      | 'startInterval'
      | 'cancelInterval'
    >,
    PlayerActivity {
  identity: AuthIdentityState;
  profileState: ProfileStateSession;
  runMode: Pick<RunMode, 'running' | 'paused'>;
  recovery: { readonly lost: boolean };
  category(): StatsCategory | null;
  authHeader: AuthenticatedBackendClient['authHeader'];
  fetch: AuthenticatedBackendClient['request'];
  apiBase: string;
  cacheProfile: ProfileStateSession['cache'];
}

/** The play statistics of the signed-in player. */
export interface GameplayStatsRuntime {
  accumulate(frameTime: number): void;
  /** True when a game is being recorded afterwards. */
  recordStart(options?: {
    restoredSnapshot?: unknown;
    versusContinuation?: unknown;
    challengeId?: string;
  }): boolean;
  recordFinish(options?: { challengeId?: string }): boolean;
  abandon(): void;
  flush(): Promise<boolean | null>;
  commit(): void;
  persist(): void;
  unconfirmedSeconds(): number;
  addExternalSeconds(category: string, seconds: number): boolean;
  release(): void;
}

/** The achievement service, as far as it follows the identity. */
export interface PlayerAchievements extends CampaignAchievements {
  syncProfileGames(total: number, owner: string, options: { awardMilestones: boolean }): void;
  recordGamePlayed(): void;
}

/** What the composition takes from other subsystems. */
export interface AuthRuntimeParts {
  createGameplayStatsRuntime(deps: GameplayStatsRuntimeDeps): GameplayStatsRuntime;
  getAchievementRuntime(window: RuntimeWindow): PlayerAchievements | null | undefined;
  restoreWebSplashView(document: Document): unknown;
  createClassicIntroHistory(holder: { persistentStore: Storage }): ClassicIntroHistory;
  rememberPersonalBest(storage: Storage, owner: string, mode: PersonalScoreMode, score: number): void;
}
