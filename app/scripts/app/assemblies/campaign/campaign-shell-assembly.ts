/*
 * Builds what other code needs of the campaign: world pictures and names, editor access and terms,
 * trophies and the map. The order matters, as later steps take what earlier ones made; the map
 * comes last because it needs names, pictures and trophies. Few ports, such as the language
 * domain, are read while building. The others sit inside functions and are read when those are
 * called, so the game can supply them afterwards.
 */
import { createCampaignSessionState } from '../../../campaign/campaign-session-state';
import { createLegendaryCollectionSession } from '../../../campaign/legendary-collection-session';
import { createCampaignMapRuntimeComposition } from '../../../campaign/map/map-runtime-composition';
import { worldIconSvg } from '../../../campaign/world-icon';
import { createWorldNames } from '../../../campaign/world-names';
import { createBoardDimensionsState } from '../../../game/board/game-board';
import { createWorldAssetResolver } from '../../../game/render/world-asset-resolver';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { LEGENDARY_COLLECTION_CARD_IDS } from '../../../rules/legendary-collection-ids';
import { LEVELS_PER_WORLD } from '../../../rules/worlds/level-configs';
import { WORLD_DEFS } from '../../../rules/worlds/world-defs';
import { extendPorts } from '../../../runtime/extend-ports';
import type { CampaignShellAssembly, CampaignShellAssemblyPorts } from '../../ports/campaign-shell';
import type { CampaignShellParts } from './campaign-shell-parts';

/**
 * Goes to the map's ports and isn't written into the returned object, unlike the prefix below.
 */
const CAMPAIGN_PROGRESS_KEY = 'qv_campaign_progress_v1';
/** The player's id follows. */
const USER_STATE_CACHE_PREFIX = 'qv_user_state_';

/** The campaign as the rest of the game knows it: its worlds, its texts, its trophies and its map. */
export function createCampaignShellAssembly(
  api: CampaignShellAssemblyPorts,
  parts: CampaignShellParts,
): CampaignShellAssembly {
  // Read at once, so the language has to exist before the shell is built.
  const { badges, campaignEditor, runtime: languageRuntime } = api._languageDomain;
  const t = (key: string): string => api._languageCommands.translate(key);
  const applyI18n = (): void => languageRuntime.apply();
  // Asked at each call, as the player may sign in or out after the build; undefined stands for
  // nobody signed in.
  const playerId = (): string | undefined => api._identity.googleUser?.sub;

  const worldAssets = createWorldAssetResolver({
    worldDefs: WORLD_DEFS,
    isDesktopRuntime: () => api.window.QuorravelDesktop?.isQuorravelDesktop === true,
    location: api.location,
  });
  const { communityAssetUrl, communityBackgroundUrl, communityMapUrl, worldUiAsset } = worldAssets;
  const { getCampaignWorldDef, getCampaignWorldAssetId, getCampaignAssetDir, getCampaignBiomeAsset } =
    worldAssets;

  const worldNames = createWorldNames({
    t,
    localizedContentText: (content) => api.localizedContentText(content),
    isCampaignEditor: () => api._editorMode.campaign,
    getCampaignWorldDef,
  });
  const campaignSession = createCampaignSessionState();

  const editorAccess = parts.createEditorAccessRuntime({
    document: api.document,
    isOnlineAvailable: () => api._isOnlineFeatureAvailable(),
    // An account alone isn't enough: its credential has to be usable as well.
    isSignedIn: () => Boolean(api._identity.googleUser) && api._isGoogleCredentialUsable(),
  });
  const editorTerms = parts.createEditorTermsStatusSession({
    definition: () => api._editorTermsDefinition(),
    currentLanguage: () => api._languagePreferences.language,
    // The session's state wins; the cached one is loaded only when that is null or undefined.
    cachedProfileState: () => api._profileStateSession.state ?? api._loadCachedUserState(),
    // authInteractive comes after the spread, so it overrides whatever the caller's options say.
    fetchProfile: (options) =>
      api._editorFetch(`${api.EDITOR_API}/user/profile`, { ...options, authInteractive: true }),
    applyAccess: (payload) => api._applyEditorAccessPayload(payload),
    saveProfileState: (profile) => api._profileStateSession.adopt(profile),
    // The count is read from badges at this moment. A number copied during the build would go
    // stale.
    onChange: () => api._setLevelEditorModerationBadge(badges.moderationCount),
    warn: (error) =>
      console.warn('No se ha podido comprobar la aceptación de las condiciones del editor.', error),
  });

  const trophies = createLegendaryCollectionSession({
    collectionIds: LEGENDARY_COLLECTION_CARD_IDS,
    cardDefs: () => api.CARD_DEFS,
    playerId,
    isAdminModeActive: () => api._isAdminModeActive(),
    ownedProfileCards: () => api._ownedProfileCards(),
    language: () => api._languagePreferences.language,
    cardText: (text) => api._cardText(text),
    t,
  });

  // Given to the map and returned as well, so the map and the other users of the shell work with
  // the same functions and the same campaign session. With two sessions, they would drift apart.
  const sharedWithMap = {
    t,
    applyI18n,
    LEVELS_PER_WORLD,
    _campaignSession: campaignSession,
    localizedWorldText: worldNames.worldText,
    worldUiAsset,
    getCampaignWorldDef,
    getCampaignWorldAssetId,
    getCampaignAssetDir,
    _isSurvivalWorldRef: worldAssets.isSurvivalWorldRef,
    _legendaryCollectibleDefs: trophies.collectibleDefs,
    _legendaryCollectionAvailableForCurrentUser: trophies.collectionAvailable,
    _legendaryFindInWorldHint: trophies.findInWorldHint,
    _legendaryMysteryAsset: trophies.mysteryAsset,
    _legendaryTrophyName: trophies.trophyName,
    // Calls ownedCards anew each time instead of keeping its answer from the build, when the
    // inventory can't be read yet.
    _ownsInventoryLegendaryCard: (cardId: string) => trophies.ownedCards().has(cardId),
  };
  const map = createCampaignMapRuntimeComposition(
    extendPorts(api, {
      ...sharedWithMap,
      CAMPAIGN_PROGRESS_KEY,
      ROWS: BOARD_ROWS,
      onlineCellColor: parts.onlineCellColor,
      _legendaryMapOwnedCards: trophies.ownedCards,
      _navigationBackKeyLabel: () => api._languageCommands.backKeyLabel(),
    }),
  );

  // Later entries win: the map over the shared members, and those written out below over both.
  return {
    ...sharedWithMap,
    ...map,

    CAM_H: BOARD_ROWS + 0.5,
    HH: BOARD_ROWS / 2,
    USER_STATE_CACHE_PREFIX,
    _boardDimensions: createBoardDimensionsState(),

    setLang: (language) => api._languageCommands.setLanguage(language),
    setTipsEnabled: (enabled) => api._languageCommands.setTipsEnabled(enabled),
    _cycleAdminLanguage: () => api._languageCommands.cycleAdminLanguage(),
    updateSplashPromptText: () => api._localizedAssetView.updateSplashPrompt(),
    _campaignEditorLanguage: campaignEditor,
    _menuNotificationBadges: badges,

    communityAssetUrl,
    communityBackgroundUrl,
    communityMapUrl,
    getCampaignBiomeAsset,
    localizedEditorWorldName: worldNames.editorName,
    // escHtml is looked up when an icon is asked for, not while building.
    worldIconSvg: (world) => worldIconSvg(world, WORLD_DEFS, worldNames.worldText, api.escHtml),

    _editorAccess: editorAccess,
    _editorTermsSession: editorTerms,
    _legendaryCollection: trophies,
    _activateAllLegendaryAdminPreview: trophies.activateAllAdminPreview,
  };
}
