/** What one visit of the community's screen may use of the page and of the game around it. */
import type { GamePorts } from '../app/ports/game-ports';
import type { ProfileState } from '../auth/profile-state';
import type { PublicCampaign, PublicWorld } from './catalog-types';

export type CommunityEnvironment = Pick<
  GamePorts,
  | 'document'
  | 'window'
  | 'fetch'
  | 'startTimeout'
  | 'cancelTimeout'
  | 'requestFrame'
  | 'cancelFrame'
  | 'enqueueMicrotask'
  | 'rectToBodyRect'
  | 'clientToBodyPoint'
>;

/**
 * Plain values, read once when the ports are built. CommunityRuntimePorts offers them as functions
 * instead, so a later change to this object doesn't reach a running visit.
 */
export interface CommunityConfig {
  ratingsApi: string;
  statsApi: string;
  editorApi: string;
  attractorIdleMs: number;
}

/** What the application does for a visit. Pure rules and markup are imported where they are needed. */
export interface CommunityActions {
  translate: GamePorts['t'];
  applyI18n: GamePorts['applyI18n'];
  localizedContentText: GamePorts['localizedContentText'];
  levelDisplayName: GamePorts['_levelDisplayName'];
  levelSketchMarkup: GamePorts['levelSketchMarkup'];
  clampEditorCols: GamePorts['_clampEditorCols'];
  communityMapUrl: GamePorts['communityMapUrl'];
  communityAssetUrl: GamePorts['communityAssetUrl'];
  communityBackgroundUrl: GamePorts['communityBackgroundUrl'];
  playConfirm(): void;
  playAdvance(): void;

  isOnlineAvailable(): boolean;
  /** A request to the backend in the player's name. */
  fetchUser: GamePorts['_editorFetch'];
  loadCachedUserState: GamePorts['_loadCachedUserState'];
  cacheUserState: GamePorts['_cacheUserState'];
  loadUserStateFromServer: GamePorts['_loadUserStateFromServer'];
  loadPublicProfileMap: GamePorts['_loadPublicProfileMap'];

  getAudioCtx: GamePorts['getAudioCtx'];
  launchGameplay: GamePorts['_launchPreparedGameplay'];
  worldRunContent: GamePorts['_worldRunContent'];
  openCampaignMap: GamePorts['openCampaignWorldsScreen'];
  cancelGameplayTransition: GamePorts['_cancelGameplayTransition'];
  showPracticeUpgrades: GamePorts['showPracticeUpgradesDialog'];
  cancelPracticeUpgrades: GamePorts['cancelPracticeUpgradesDialog'];
  /** Covers the screen with the lobby, once the player is signed in. */
  openCooperative(
    type: 'world' | 'campaign',
    entry: PublicWorld | PublicCampaign,
    button: HTMLElement | null | undefined,
    mode?: 'coop' | 'versus',
  ): unknown;
  openCommunityRankings: GamePorts['openCommunityRankings'];

  fetchCommunityRatingEligibility: GamePorts['_fetchCommunityRatingEligibility'];
  hasPlayedCommunityWorld: GamePorts['_hasPlayedCommunityWorld'];
  savePendingRating: GamePorts['_savePendingRating'];
  openRatingModal: GamePorts['openRatingModal'];

  /** The player did something: the menu's idle time starts again. */
  onActivity(): void;
  stopAttractor(): void;
  scheduleAttractor(delayMs: number, callback: () => void): void;
  attractorTick(): void;
  closeInventory(): void;
  alignBack(): void;
  /** The visit is over. */
  onClose(): void;
}

/**
 * Adds to the environment and the actions what has to be derived from the other sources: the
 * signed-in user, the profile state and the configured addresses.
 */
export interface CommunityRuntimePorts extends CommunityEnvironment, CommunityActions {
  /**
   * The window's own constructor, so that code which makes images needs no global one.
   */
  Image: GamePorts['window']['Image'];
  console: Pick<Console, 'warn' | 'error'>;
  ratingsApi(): string;
  statsApi(): string;
  editorApi(): string;
  idleMs(): number;
  user(): GamePorts['_identity']['googleUser'];
  /** Empty while no profile is held. */
  getProfileState(): ProfileState;
  saveProfileState(state: ProfileState): void;
  reloadProfile(): Promise<unknown>;
  reportError(...details: unknown[]): void;
}

export interface CommunityPortSources {
  environment: CommunityEnvironment;
  /**
   * The holder is handed over, not the user, so that a sign-in or sign-out during the visit is
   * seen by the next call of user().
   */
  identity: Pick<GamePorts['_identity'], 'googleUser'>;
  /**
   * Shared with the rest of the application and written to: saveProfileState sets both fields on
   * this very object.
   */
  profileStateSession: Pick<GamePorts['_profileStateSession'], 'state' | 'loadedSub'>;
  config: CommunityConfig;
  actions: CommunityActions;
}

/**
 * Environment and actions are copied member by member into one new object. On equal names the
 * later one wins, so the functions written out at the end take precedence over both. A member that
 * is replaced on the sources afterwards isn't picked up.
 */
export function createCommunityRuntimePorts(sources: CommunityPortSources): CommunityRuntimePorts {
  const { environment, identity, profileStateSession: session, actions } = sources;
  const { ratingsApi, statsApi, editorApi, attractorIdleMs } = sources.config;
  const { Image, console } = environment.window;
  return {
    ...environment,
    ...actions,
    Image,
    console,
    ratingsApi: () => ratingsApi,
    statsApi: () => statsApi,
    editorApi: () => editorApi,
    idleMs: () => attractorIdleMs,
    // Read at each call; a value taken while building would go stale when the player signs in.
    user: () => identity.googleUser,
    // The session's state comes first, then the cached one, then an empty object. Only null and
    // undefined fall through, so an empty state held by the session still hides the cache.
    getProfileState: () => session.state ?? actions.loadCachedUserState() ?? {},
    saveProfileState(state) {
      // The session is set before the cache is written, so getProfileState already returns the new
      // state even if caching throws.
      session.state = state;
      // Records whose profile is held. Without a signed-in user the former owner stays, rather
      // than being overwritten with nothing.
      session.loadedSub = identity.googleUser?.sub || session.loadedSub;
      actions.cacheUserState(state);
    },
    reloadProfile: () => actions.loadUserStateFromServer({ force: true }),
    // Wrapped so that error is called as a method of the window's console.
    reportError: (...details) => console.error(...details),
  };
}
