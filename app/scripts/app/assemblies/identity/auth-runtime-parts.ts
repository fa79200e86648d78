/*
 * Describes, in types alone, what the identity composition needs from outside: a slice of the
 * game's ports, widened by the sign-in dialog, and a few functions that other parts of the game
 * supply. All imports are type-only, so loading this module pulls in none of the modules it names
 * and can't close an import cycle at run time. A port has to be named in the Pick list before code
 * typed with it may read that port.
 */
import type { PlayerAchievements } from '../../../achievements/achievement-service';
import type { AuthModalController } from '../../../auth/dialog/auth-modal-controller';
import type { PersonalScoreMode } from '../../../auth/player-activity';
import type { ClassicIntroHistory } from '../../../classic/intro-history';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import type {
  GameplayStatsRuntime,
  GameplayStatsRuntimeDeps,
} from '../../../settings/statistics/gameplay-stats-runtime';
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
  | '_watchSettingsChoices'
  | '_scheduleUserSettingsSave'
  | '_applyEditorAccessPayload'
  | '_applyEditorTermsStatus'
  | '_unlockLegendaryHunterIfComplete'
  | '_syncPendingHighscores'
> & {
  /** The sign-in dialog; built later than the composition. */
  _authModal: AuthModalController;
};

/** What the composition takes from other rooms. */
export interface AuthRuntimeParts {
  createGameplayStatsRuntime(deps: GameplayStatsRuntimeDeps): GameplayStatsRuntime;
  /**
   * Both null and undefined are permitted results, so a caller has to cope with there being no
   * achievements.
   */
  getAchievementRuntime(window: RuntimeWindow): PlayerAchievements | null | undefined;
  restoreWebSplashView(document: Document): unknown;
  /**
   * Takes an object that holds the storage, whereas rememberPersonalBest below takes the Storage
   * itself.
   */
  createClassicIntroHistory(holder: { persistentStore: Storage }): ClassicIntroHistory;
  rememberPersonalBest(storage: Storage, owner: string, mode: PersonalScoreMode, score: number): void;
}
