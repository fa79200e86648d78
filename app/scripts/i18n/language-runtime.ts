import { publishedLobby } from '../runtime/lobby-window';
import type { WindowGlobals } from '../runtime/window-globals';
import type { LanguagePreferences } from './language-preferences';
import type { LocaleControlsState } from './sync-locale-controls';

export interface LanguageRuntime {
  /** Re-translates the mounted markup, the settings and the campaign map. */
  apply(): void;
  /** `apply`, and then every game and editor view that words its own texts. */
  refresh(): void;
}

/** The views that show the current language again. Each does nothing while it isn't mounted. */
export interface LanguageRuntimeViews {
  /** The page runs inside the desktop app, whatever its back key. */
  isDesktopApp(): boolean;
  translateMountedDom(root: ParentNode, translate: (key: string) => string): void;
  syncLocaleControls(document: Document, state: LocaleControlsState): void;
  hasSeenHelpersToReset(): boolean;
  renderDesktopAuthButton(): void;
  syncVersionLabels(): void;
  updateSettingsSessionPanel(): void;
  updateCampaignWorldTitle(): void;
  campaignMapWorlds(): readonly { id?: unknown }[];
  selectedWorldId(): unknown;
  updateCampaignWorldHint(world: { id?: unknown } | undefined): void;
  syncWorldAssetHoverLabels(): void;
  renderCampaignWorldMap(): void;
  editorTutorialIsOpen(): boolean;
  renderEditorTutorialStep(): void;
  updateUserChip(): void;
  refreshGameplayHudLanguage(): void;
  updateRankDisplay(): void;
  updateMissionUI(): void;
  renderVersusOpponentAvatars(): void;
  renderVersusOpponentStats(): void;
  initInventoryScreen(options: { preserveSelection: boolean }): void;
  initEditorPalette(): void;
  renderPauseActiveCards(): void;
}

/** What other screens publish on the page's window. */
export type LanguageRuntimeWindow = Pick<WindowGlobals, 'QuorravelDesktop' | 'QuorravelVersusLobby'>;

export interface LanguageRuntimeDeps {
  document: Document;
  window: LanguageRuntimeWindow;
  preferences: Readonly<LanguagePreferences>;
  translate(key: string): string;
  /** Shows the language again once its texts have come. */
  fetchMissingTexts(): void;
  updateSplashPrompt(): void;
  views: LanguageRuntimeViews;
}

export function createLanguageRuntime(deps: LanguageRuntimeDeps): LanguageRuntime {
  const { document, window, preferences, translate, views } = deps;

  const hasClass = (id: string, className: string) =>
    document.getElementById(id)?.classList.contains(className) ?? false;

  function refreshCampaignHint(): void {
    const worlds = views.campaignMapWorlds();
    const selected = views.selectedWorldId();
    views.updateCampaignWorldHint(worlds.find((world) => world.id === selected) ?? worlds[0]);
  }

  // The markup pass comes before the views that word their own texts, so that theirs stay.
  function apply(): void {
    deps.fetchMissingTexts();
    document.documentElement.setAttribute('lang', preferences.language);
    publishedLobby(window)?.refreshLanguage?.();
    views.translateMountedDom(document, translate);
    views.syncLocaleControls(document, {
      language: preferences.language,
      tipsEnabled: preferences.tipsEnabled,
      helpersSeen: () => views.hasSeenHelpersToReset(),
    });
    if (views.isDesktopApp() && document.querySelector('.auth-desktop-google-btn'))
      views.renderDesktopAuthButton();
    views.syncVersionLabels();
    views.updateSettingsSessionPanel();
    views.updateCampaignWorldTitle();
    refreshCampaignHint();
    deps.updateSplashPrompt();
    views.syncWorldAssetHoverLabels();
    if (hasClass('start-screen', 'campaign-worlds-open')) views.renderCampaignWorldMap();
  }

  function refresh(): void {
    apply();
    if (views.editorTutorialIsOpen()) views.renderEditorTutorialStep();
    views.updateUserChip();
    views.refreshGameplayHudLanguage();
    views.updateRankDisplay();
    views.updateMissionUI();
    views.renderVersusOpponentAvatars();
    views.renderVersusOpponentStats();
    if (document.getElementById('inventory-content')?.childElementCount) {
      views.initInventoryScreen({ preserveSelection: true });
    }
    if (hasClass('start-screen', 'level-open')) views.initEditorPalette();
    if (hasClass('pause-overlay', 'active')) views.renderPauseActiveCards();
  }

  return { apply, refresh };
}
