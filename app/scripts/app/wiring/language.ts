/*
 * Wires the language domain to the game, so that a change of language reaches the texts on
 * display. The domain gets the page, the stored preferences, the loaded texts and a table of view
 * actions that refresh menus, the HUD, dialogs and the editor. It also gets factories for the
 * notification badges and the campaign editor's language controller. What it returns is spread out
 * as ports, together with helpers that fall back to the current language. Initial texts can be
 * loaded separately, before any of this exists, since that needs only the store and the navigator.
 */
import {
  type CampaignEditorLanguage,
  createCampaignEditorLanguageController,
} from '../../editor/panel/campaign-language';
import { usesEscapeBackKey } from '../../i18n/back-key';
import { localizeContentText } from '../../i18n/content-text';
import type { LanguagePreferences } from '../../i18n/language-preferences';
import { localeForLang, normalizeSupportedLang, resolveInitialLang } from '../../i18n/languages';
import { LOADED_TEXTS, loadTexts } from '../../i18n/loaded-texts';
import type { LocalizedAssetView } from '../../i18n/localized-asset-view';
import type { LanguageCommands } from '../../i18n/runtime-language-controller';
import {
  createRuntimeLanguageDomain,
  type EditorLanguagePorts,
  type LanguageDomain,
  type LanguageDomainActions,
} from '../../i18n/runtime-language-domain';
import { syncLocaleControls } from '../../i18n/sync-locale-controls';
import { translateMountedDom } from '../../i18n/translate-mounted-dom';
import { isOverlayOpen } from '../../input/overlay-presence';
import {
  createMenuNotificationBadges,
  type MenuNotificationBadges,
} from '../../menu/menu-notification-badges';
import { activeChallenge } from '../../runtime/lobby-window';
import type { GamePorts } from '../ports/game-ports';
import { renderVersionLabels } from '../version-labels';

export type GameLanguageDomain = LanguageDomain<MenuNotificationBadges, CampaignEditorLanguage>;

/** The language of this instance. A language that isn't named is the one being played in. */
export interface LanguagePorts {
  _languageDomain: GameLanguageDomain;
  _languagePreferences: LanguagePreferences;
  _languageCommands: LanguageCommands;
  _localizedAssetView: LocalizedAssetView;
  localeForLang(language?: string): string;
  localizedContentText(value: unknown, language?: string): string;
  syncVersionLabels(): void;
}

/**
 * An overlay that is not in the document counts as closed.
 */
const isAdminDialogOpen = ({ document }: GamePorts): boolean =>
  document.getElementById('admin-shortcuts-overlay')?.classList.contains('open') ?? false;

/** Everything that shows a text and has to change with the language. */
const languageViews = (game: GamePorts): LanguageDomainActions => ({
  translateMountedDom,
  syncLocaleControls,
  isGamepadConnected: () => game._controllerInputState.connected,
  isDesktopApp: () => game.IS_DESKTOP_APP,
  // The changed setting is wrapped in a list of one, so the scheduled save names just what the
  // language change touched.
  saveSettings: (changed) => game._scheduleUserSettingsSave([changed]),
  syncVersionLabels: () => game.syncVersionLabels(),

  adminDialogOpen: () => isAdminDialogOpen(game),
  refreshAdminDialog: () => game._showAdminShortcutsOverlay(),
  hasSeenHelpersToReset: () => game._hasSeenHelpersToReset(),
  renderDesktopAuthButton: () => game._renderDesktopAuthButton(),
  updateSettingsSessionPanel: () => game.updateSettingsSessionPanel(),
  updateUserChip: () => game.updateUserChip(),

  campaignMapWorlds: () => game.getCampaignMapWorlds(),
  selectedWorldId: () => game._campaignSession.selectedWorldId,
  updateCampaignWorldTitle: () => game.updateCampaignWorldTitle(),
  updateCampaignWorldHint: (world) => game.updateCampaignWorldHint(world),
  renderCampaignWorldMap: () => game.renderCampaignWorldMap(),

  // Rewords a level in progress without restarting it. The HUD is given the score it already
  // displays, not the score of the run, so the new wording comes with the same number.
  refreshGameplayHudLanguage() {
    game._translateLevelNames();
    game._gameplayHudController.refreshLanguage(
      game._campaignSession.currentWorldNum,
      game._hudAwards.displayedScore,
      game._runProgress.activeLevelConfig?.inferno === true,
    );
    game._updateItemsPanel();
    // The slot is empty when no intro is held, and then there is nothing to reword.
    game._gameplayIntroSlot.current?.reword();
    game._rewordExperienceCards();
    // The result and rating overlays are touched only while they are open, so a change of language
    // can't bring back a closed one. The call to again() may yield nothing to repeat, which the
    // second optional call allows for.
    if (isOverlayOpen(game.document, 'gameover-img-overlay')) game._resultOverlays.again()?.();
    if (isOverlayOpen(game.document, 'rating-modal')) game._communityRating.reword();
  },
  updateRankDisplay: () => game._updateRankDisplay(),
  updateMissionUI: () => game.updateMissionUI(),
  renderPauseActiveCards: () => game._pauseSessionController.refill(),
  initInventoryScreen: (options) => game.initInventoryScreen(options),
  // The challenge is taken from the window at the time of the call, so the avatars match the match
  // that is active then.
  renderVersusOpponentAvatars: () => game._renderVersusOpponentAvatars(activeChallenge(game.window)),
  renderVersusOpponentStats: () => game._renderVersusOpponentStats(),

  initEditorPalette: () => game.initEditorPalette(),
  readConfigPanel: () => game._readConfigPanel(),
  closeEditorTutorial: (options) => game._closeEditorAddLevelTutorial(options),
  editorTutorialIsOpen: () => game._editorTutorialIsOpen(),
  renderEditorTutorialStep: () => game._renderEditorTutorialStep(),
  syncWorldAssetHoverLabels: () => game._syncCwAssetHoverLabels(),
});

/**
 * The domain's language ports are spread first, so an entry below wins over one of the same name.
 */
const campaignEditorLanguage = (game: GamePorts, language: EditorLanguagePorts): CampaignEditorLanguage =>
  createCampaignEditorLanguageController({
    ...language,
    document: game.document,
    syncSecretMode: () => game._editorSyncSecretMode(),
    syncEditScopeButton: () => game._editorSyncEditScopeButton(),
    isCampaignMode: () => game._editorMode.campaign,
    persistedSettingsLanguage: () => game._persistedSettingsLanguage(),
    getCurrentWorld: () => game._editorDocument.currentWorld,
    getCurrentLevel: () => game._cfgGetCurrentLevel(),
    renderEditorLevels: () => game._renderEditorLevels(),
    renderConfigPanel: (level) => game._renderConfigPanel(level),
    readConfigPanel: () => game._readConfigPanel(),
    localizedWorldName: (world) => game.localizedEditorWorldName(world),
    // Until the worlds screen exists the list is empty and the redraw below does nothing, so the
    // language can change before that screen is ever opened.
    getRenderedCampaignWorlds: () => game._editorWorldsControllers.screen?.campaignWorlds() ?? [],
    redrawCampaignWorlds: () => game._editorWorldsControllers.screen?.redrawCampaign(),
  });

/** The first screen already speaks the player's language. */
export const loadInitialTexts = ({
  persistentStore,
  navigator,
}: Pick<GamePorts, 'persistentStore' | 'navigator'>) =>
  loadTexts(resolveInitialLang(persistentStore, navigator));

/**
 * Badges and the campaign editor controller are passed as factories, which leaves it to the domain
 * when to make them. The version is fixed for the lifetime of the ports and serves only the
 * version labels.
 */
export function createLanguagePorts(game: GamePorts, version: string): LanguagePorts {
  const domain: GameLanguageDomain = createRuntimeLanguageDomain({
    document: game.document,
    window: game.window,
    storage: game.persistentStore,
    navigator: game.navigator,
    translations: LOADED_TEXTS,
    loadTexts,
    normalizeLang: normalizeSupportedLang,
    resolveInitialLanguage: resolveInitialLang,
    // Answered by the back key check on the window, whereas the view actions above read
    // game.IS_DESKTOP_APP. A change to one does not carry over to the other.
    isDesktop: () => usesEscapeBackKey(game.window),
    actions: languageViews(game),
    createBadges: () =>
      createMenuNotificationBadges({
        document: game.document,
        // Takes both a known user and a usable credential. A user whose credential is no longer
        // usable counts as signed out for the badges.
        isGoogleSignedIn: () => Boolean(game._identity.googleUser) && game._isGoogleCredentialUsable(),
        isLocalModerationUser: () => game._isLocalModerationUser(),
        // Without a terms status the answer is false, even if the player has accepted nothing yet.
        // The badge can ask for acceptance only once a status is there.
        editorTermsRequired: () =>
          Boolean(game._editorTermsSession.status()) && !game._hasAcceptedCurrentEditorTerms(),
        fetchModeration: () => game._editorFetch(game.WORLDS_API, { authInteractive: false }),
      }),
    createCampaignEditor: (language) => campaignEditorLanguage(game, language),
  });
  const { preferences } = domain;
  return {
    _languageDomain: domain,
    _languagePreferences: preferences,
    _languageCommands: domain.commands,
    _localizedAssetView: domain.assetView,
    // The default is worked out anew at each call from the shared preferences object, so it
    // follows a later switch of language. Only undefined triggers it; an empty string is passed on
    // as it is.
    localeForLang: (language = preferences.language) => localeForLang(language),
    localizedContentText: (value, language = preferences.language) => localizeContentText(value, language),
    syncVersionLabels: () => renderVersionLabels(game.document, preferences.language, version),
  };
}
