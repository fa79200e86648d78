import type { LanguagePreferences } from './language-preferences';
import { createLanguagePreferencesState, readTipsEnabled } from './language-preferences';
import type { LanguageRuntime, LanguageRuntimeViews, LanguageRuntimeWindow } from './language-runtime';
import { createLanguageRuntime } from './language-runtime';
import type { LanguageCode, SystemLanguages } from './languages';
import type { LocalizedAssetView } from './localized-asset-view';
import { createLocalizedAssetView } from './localized-asset-view';
import type { LanguageCommands, Translations } from './runtime-language-controller';
import { createRuntimeLanguageController } from './runtime-language-controller';

/** What the campaign editor's language switch needs of the language state. */
export interface EditorLanguagePorts {
  getLanguage(): LanguageCode;
  /** Changes the live language alone: nothing is stored, saved or redrawn. */
  setLanguage(language: LanguageCode): void;
  translate(key: string): string;
  normalizeSupportedLang(value: unknown): LanguageCode | '';
  refreshLanguageRuntime(): void;
}

export interface EditorLanguageSwitch {
  refreshLocalizedContent(): void;
  syncButton(): void;
}

/** Screens made later than the language. Every one is looked up at the moment of the call. */
export interface LanguageDomainActions extends LanguageRuntimeViews {
  saveSettings(changed: 'language' | 'tipsEnabled'): void;
  closeEditorTutorial(options: { immediate: boolean }): void;
  adminDialogOpen(): boolean;
  refreshAdminDialog(): void;
  readConfigPanel(): void;
  isGamepadConnected(): boolean;
}

export interface LanguageDomainDeps<Badges, Editor extends EditorLanguageSwitch> {
  document: Document;
  window: LanguageRuntimeWindow;
  storage: Pick<Storage, 'getItem' | 'setItem'>;
  navigator: SystemLanguages;
  /** Read live: a language other than English is there once `loadTexts` has fetched it. */
  translations: Translations;
  loadTexts(language: LanguageCode): Promise<void>;
  normalizeLang(value: unknown): LanguageCode | '';
  resolveInitialLanguage(storage: Pick<Storage, 'getItem'>, navigator: SystemLanguages): LanguageCode;
  /** Escape is the back key here. */
  isDesktop(): boolean;
  actions: LanguageDomainActions;
  /** Makes the main menu's notification badges, which live as long as the language. */
  createBadges(): Badges;
  createCampaignEditor(ports: EditorLanguagePorts): Editor;
}

export interface LanguageDomain<
  Badges = unknown,
  Editor extends EditorLanguageSwitch = EditorLanguageSwitch,
> {
  preferences: LanguagePreferences;
  commands: LanguageCommands;
  assetView: LocalizedAssetView;
  badges: Badges;
  campaignEditor: Editor;
  runtime: LanguageRuntime;
  /** Shows the current language everywhere, in an open level of the editor, too. */
  showLanguage(): void;
}

/** The language of one runtime instance, and everything that shows it. */
export function createRuntimeLanguageDomain<Badges, Editor extends EditorLanguageSwitch>(
  deps: LanguageDomainDeps<Badges, Editor>,
): LanguageDomain<Badges, Editor> {
  const { document, window, storage, actions } = deps;

  const preferences = createLanguagePreferencesState({
    language: deps.resolveInitialLanguage(storage, deps.navigator),
    tipsEnabled: readTipsEnabled(storage),
  });

  function showLanguage(): void {
    runtime.refresh();
    campaignEditor.refreshLocalizedContent();
    campaignEditor.syncButton();
  }

  /** Languages whose texts are on their way. */
  const awaited = new Set<LanguageCode>();

  /** English stands in until the texts of a language have come, whether player, profile or editor chose it. */
  async function fetchMissingTexts(): Promise<void> {
    const { language } = preferences;
    if (deps.translations[language] || awaited.has(language)) return;
    awaited.add(language);
    await deps.loadTexts(language);
    awaited.delete(language);
    if (deps.translations[language] && preferences.language === language) showLanguage();
  }

  const commands = createRuntimeLanguageController({
    document,
    storage,
    preferences,
    translations: deps.translations,
    normalizeLang: deps.normalizeLang,
    isDesktop: deps.isDesktop,
    refresh: showLanguage,
    apply: () => runtime.apply(),
    saveSettings: (changed) => actions.saveSettings(changed),
    readConfigPanel: () => actions.readConfigPanel(),
    closeEditorTutorial: (options) => actions.closeEditorTutorial(options),
    adminDialogOpen: () => actions.adminDialogOpen(),
    refreshAdminDialog: () => actions.refreshAdminDialog(),
  });
  const translate = (key: string) => commands.translate(key);

  const assetView = createLocalizedAssetView({
    document,
    translate,
    isGamepadConnected: () => actions.isGamepadConnected(),
  });
  const badges = deps.createBadges();
  const campaignEditor = deps.createCampaignEditor({
    getLanguage: () => preferences.language,
    setLanguage(language) {
      preferences.language = language;
    },
    translate,
    normalizeSupportedLang: deps.normalizeLang,
    refreshLanguageRuntime: () => runtime.refresh(),
  });
  const runtime = createLanguageRuntime({
    document,
    window,
    preferences,
    translate,
    fetchMissingTexts: () => void fetchMissingTexts(),
    updateSplashPrompt: () => assetView.updateSplashPrompt(),
    views: actions,
  });

  return { preferences, commands, assetView, badges, campaignEditor, runtime, showLanguage };
}
