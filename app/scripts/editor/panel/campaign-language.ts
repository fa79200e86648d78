import { fillText } from '../../i18n/fill-text';
import type { LanguageCode } from '../../i18n/languages';
import type { EditorLanguagePorts, EditorLanguageSwitch } from '../../i18n/runtime-language-domain';
import type { EditorLevel, EditorWorld } from '../document/types';

export interface CampaignEditorLanguageDeps extends EditorLanguagePorts {
  readonly document: Document;
  syncSecretMode(): void;
  syncEditScopeButton(): void;
  isCampaignMode(): boolean;
  /** The stored language, else the captured one, else the live one. */
  persistedSettingsLanguage(): LanguageCode;
  getCurrentWorld(): EditorWorld | null;
  getCurrentLevel(): EditorLevel | null;
  renderEditorLevels(): void;
  renderConfigPanel(level: EditorLevel | null): void;
  readConfigPanel(): void;
  localizedWorldName(world: EditorWorld): string;
  getRenderedCampaignWorlds(): EditorWorld[];
  redrawCampaignWorlds(): void;
}

/** Lets the official campaign be edited in each of its languages, without touching the player's own. */
export interface CampaignEditorLanguage extends EditorLanguageSwitch {
  /** The language to return to; null outside a session. */
  setting: LanguageCode | null;
  begin(): void;
  setLanguage(language: unknown): void;
  cycle(): void;
  /** Ends the session, and brings the player's language back. */
  restore(): void;
}

const CYCLE: readonly LanguageCode[] = ['es', 'en', 'zh-CN'];
const LABELS: Readonly<Record<LanguageCode, string>> = { es: 'ES', en: 'EN', 'zh-CN': '中文' };

export function createCampaignEditorLanguageController(
  deps: CampaignEditorLanguageDeps,
): CampaignEditorLanguage {
  const byId = (id: string) => deps.document.getElementById(id);
  const isLevelOpen = () => byId('start-screen')?.classList.contains('level-open') ?? false;

  function syncButton(): void {
    deps.syncSecretMode();
    deps.syncEditScopeButton();
    const button = byId('btn-editor-campaign-lang');
    if (!button) return;
    const language = deps.getLanguage();
    const label = LABELS[language] ?? LABELS.en;
    button.hidden = !(deps.isCampaignMode() && isLevelOpen());
    button.dataset.lang = language;
    button.textContent = label;
    button.setAttribute(
      'aria-label',
      fillText(deps.translate('editor.campaignLanguage'), { language: label }),
    );
  }

  /** What is drawn anew loses the focus, which then goes to the control in the same place. */
  function keepFocus(draw: () => void): void {
    const controls = () => [...deps.document.querySelectorAll<HTMLElement>('button, [tabindex]')];
    const focused = deps.document.activeElement as HTMLElement;
    const place = controls().indexOf(focused);
    draw();
    if (!focused?.isConnected) controls()[place]?.focus({ preventScroll: true });
  }

  function drawContent(): void {
    const world = isLevelOpen() ? deps.getCurrentWorld() : null;
    if (world) {
      // The end of a rename draws the list anew.
      if (!deps.document.activeElement?.matches('.editor-level-rename-input')) deps.renderEditorLevels();
      deps.renderConfigPanel(deps.getCurrentLevel());
      byId('editor-world-title')?.replaceChildren(
        deps.localizedWorldName(world) || deps.translate('editor.title'),
      );
    }
    if (deps.getRenderedCampaignWorlds().length > 0) deps.redrawCampaignWorlds();
  }

  const refreshLocalizedContent = () => keepFocus(drawContent);

  const controller: CampaignEditorLanguage = {
    setting: null,
    syncButton,
    refreshLocalizedContent,

    begin() {
      controller.setting ??= deps.persistedSettingsLanguage();
      syncButton();
    },

    setLanguage(value) {
      const language = deps.normalizeSupportedLang(value);
      if (!deps.isCampaignMode() || !controller.setting || !language) return;
      // What stands in the panel must reach the level before the panel is drawn again.
      if (isLevelOpen()) deps.readConfigPanel();
      deps.setLanguage(language);
      deps.refreshLanguageRuntime();
      refreshLocalizedContent();
      syncButton();
    },

    cycle: () => controller.setLanguage(CYCLE[(CYCLE.indexOf(deps.getLanguage()) + 1) % CYCLE.length]),

    restore() {
      const language = deps.persistedSettingsLanguage();
      controller.setting = null;
      if (language && language !== deps.getLanguage()) {
        deps.setLanguage(language);
        deps.refreshLanguageRuntime();
      }
      if (deps.isCampaignMode()) refreshLocalizedContent();
      syncButton();
    },
  };
  return controller;
}
