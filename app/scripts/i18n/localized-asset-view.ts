export interface LocalizedAssetView {
  /** Words the title splash's prompt for the keyboard or for a connected controller. */
  updateSplashPrompt(): void;
}

export interface LocalizedAssetViewDeps {
  document: Pick<Document, 'querySelector'>;
  translate(key: string): string;
  isGamepadConnected(): boolean;
}

export function createLocalizedAssetView(deps: LocalizedAssetViewDeps): LocalizedAssetView {
  return {
    updateSplashPrompt() {
      const prompt = deps.document.querySelector('.splash-prompt');
      if (!prompt) return;
      prompt.textContent = deps.translate(deps.isGamepadConnected() ? 'splash.pressGamepad' : 'splash.press');
    },
  };
}
