import type { LanguagePreferences } from './language-preferences';

export interface LocaleControlsState extends Readonly<LanguagePreferences> {
  /** Whether the player has put away any hint that a reset would bring back. */
  helpersSeen(): boolean;
}

/** Marks the settings screen's language and tips buttons; those that aren't mounted are skipped. */
export function syncLocaleControls(
  document: Pick<Document, 'getElementById'>,
  state: LocaleControlsState,
): void {
  const { language, tipsEnabled } = state;
  const mark = (id: string, className: string, on: () => boolean) =>
    document.getElementById(id)?.classList.toggle(className, on());

  mark('lang-btn-en', 'active', () => language === 'en');
  mark('lang-btn-es', 'active', () => language === 'es');
  mark('lang-btn-zh', 'active', () => language === 'zh-CN');
  mark('tips-btn-on', 'active', () => tipsEnabled);
  mark('tips-btn-off', 'active', () => !tipsEnabled);
  mark('tips-reset-btn', 'visible', () => tipsEnabled && Boolean(state.helpersSeen()));
}
