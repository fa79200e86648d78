import { PLAYER_CHOICES } from '../rules/player-choices';
import { backKeyName } from './back-key';
import type { LanguagePreferences } from './language-preferences';
import { storeTipsEnabled } from './language-preferences';
import type { LanguageCode } from './languages';
import { LANGUAGE_STORE_KEY, writeStored } from './languages';

/** Texts by language and key. English must be there: it is the last resort. */
export type Translations = Readonly<
  Partial<Record<LanguageCode, Readonly<Record<string, string | undefined>>>>
> & {
  readonly en: Readonly<Record<string, string | undefined>>;
};

export interface LanguageCommands {
  /** The key's text in the current language, else in English, else the key itself. */
  translate(key: string): string;
  /** What the key cap of the back key reads. */
  backKeyLabel(): string;
  setLanguage(language: unknown): void;
  cycleAdminLanguage(): void;
  setTipsEnabled(enabled: unknown): void;
}

export interface LanguageControllerDeps {
  document: Pick<Document, 'getElementById'>;
  storage: Pick<Storage, 'setItem'>;
  preferences: LanguagePreferences;
  translations: Translations;
  normalizeLang(value: unknown): LanguageCode | '';
  /** Escape is the back key here. */
  isDesktop(): boolean;
  /** Shows the current language in everything that is mounted. */
  refresh(): void;
  /** The shorter pass: markup and settings, without the game's own views. */
  apply(): void;
  saveSettings(changed: 'language' | 'tipsEnabled'): void;
  readConfigPanel(): void;
  closeEditorTutorial(options: { immediate: boolean }): void;
  adminDialogOpen(): boolean;
  refreshAdminDialog(): void;
}

const LANGUAGE_ORDER: readonly LanguageCode[] = PLAYER_CHOICES.language;

export function createRuntimeLanguageController(deps: LanguageControllerDeps): LanguageCommands {
  const { preferences, translations } = deps;

  const backKeyLabel = () => backKeyName(deps.isDesktop(), preferences.language);

  function translate(key: string): string {
    const text = textOf(translations[preferences.language], key) ?? textOf(translations.en, key) ?? key;
    if (key !== 'nav.esc' || deps.isDesktop()) return text;
    return text.replaceAll('>ESC</span>', `>${backKeyLabel()}</span>`);
  }

  function setLanguage(language: unknown): void {
    const next = deps.normalizeLang(language) || 'en';
    // The open level's texts belong to the language they were typed in.
    if (deps.document.getElementById('start-screen')?.classList.contains('level-open'))
      deps.readConfigPanel();
    preferences.language = next;
    writeStored(deps.storage, LANGUAGE_STORE_KEY, next);
    deps.refresh();
    deps.saveSettings('language');
  }

  function cycleAdminLanguage(): void {
    const next = (LANGUAGE_ORDER.indexOf(preferences.language) + 1) % LANGUAGE_ORDER.length;
    setLanguage(LANGUAGE_ORDER[next]);
    if (deps.adminDialogOpen()) deps.refreshAdminDialog();
  }

  function setTipsEnabled(enabled: unknown): void {
    preferences.tipsEnabled = Boolean(enabled);
    if (!preferences.tipsEnabled) deps.closeEditorTutorial({ immediate: true });
    storeTipsEnabled(deps.storage, preferences.tipsEnabled);
    deps.apply();
    deps.saveSettings('tipsEnabled');
  }

  return { translate, backKeyLabel, setLanguage, cycleAdminLanguage, setTipsEnabled };
}

function textOf(table: Readonly<Record<string, string | undefined>> | undefined, key: string) {
  return table && Object.hasOwn(table, key) ? table[key] : undefined;
}
