import { type ChildScreen, findStartScreen } from '../child-screens';

const prompts = new WeakMap<Document, HTMLElement>();

/** What may still be open when the title comes back. */
const SCREENS_UNDER_SPLASH: readonly ChildScreen[] = [
  'inventory-open',
  'settings-open',
  'rankings-open',
  'campaign-worlds-open',
  'online-open',
  'editor-open',
  'worlds-open',
  'level-open',
  'credits-open',
  'editor-loading',
];

/** Sets "Press any key" under the logo. The main menu has to be mounted. */
export function mountSplashPromptView(document: Document): HTMLElement {
  const present = prompts.get(document);
  if (present?.isConnected) return present;
  const prompt = document.createElement('div');
  prompt.className = 'splash-prompt';
  prompt.dataset.i18n = 'splash.press';
  prompt.textContent = 'Press any key to continue';
  document.getElementById('start-center')?.append(prompt);
  prompts.set(document, prompt);
  return prompt;
}

export function releaseSplashPromptView(document: Document): void {
  prompts.get(document)?.remove();
  prompts.delete(document);
}

/** Shows the title again, whatever was open; false in a page without a start screen. */
export function restoreWebSplashView(document: Document): boolean {
  const startScreen = findStartScreen(document);
  if (!startScreen) return false;
  mountSplashPromptView(document);
  startScreen.style.display = 'flex';
  startScreen.classList.remove(...SCREENS_UNDER_SPLASH);
  startScreen.classList.add('splash');
  return true;
}
