/** Its text differs in each language, and so tells whether the texts on the page have changed. */
const PROBE = 'settings.language';

export interface FollowLanguageDeps {
  document: Document;
  translate(key: string): string;
}

/**
 * Calls `reword` when an open view's texts need another language, until the signal ends: a player's profile
 * may bring it at any moment, and its texts later still.
 */
export function followLanguage(deps: FollowLanguageDeps, reword: () => void, signal: AbortSignal): void {
  const { documentElement, defaultView } = deps.document;
  if (!defaultView) return;
  let shown = deps.translate(PROBE);
  const watch = new defaultView.MutationObserver(() => {
    const current = deps.translate(PROBE);
    if (current === shown) return;
    shown = current;
    reword();
  });
  watch.observe(documentElement, { attributeFilter: ['lang'] });
  signal.addEventListener('abort', () => watch.disconnect());
}
