import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

type Page = Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'>;

const SETTLE_MS = 120;
const FULLSCREEN_WAIT_MS = 700;
const FULLSCREEN_SETTLE_MS = 260;
const FULLSCREEN_EVENTS = ['fullscreenchange', 'webkitfullscreenchange'];

/** Older Safaris know full screen under these names only. */
type PrefixedDocument = Document & { webkitFullscreenElement?: Element | null };
type PrefixedElement = HTMLElement & { webkitRequestFullscreen?(): unknown };

/** True when the page was asked for; it is over once the page has answered, or has had its time. */
async function goFullscreen({ startTimeout, cancelTimeout, ...page }: Page): Promise<boolean> {
  const document: PrefixedDocument = page.document;
  if (document.fullscreenElement || document.webkitFullscreenElement) return false;
  const root: PrefixedElement = document.documentElement;
  let answer: Promise<unknown> | undefined;
  if (root.requestFullscreen) answer = root.requestFullscreen();
  else if (root.webkitRequestFullscreen) root.webkitRequestFullscreen();
  else return false;
  await new Promise<void>((resolve) => {
    const timer = startTimeout(settle, FULLSCREEN_WAIT_MS);
    function settle(): void {
      cancelTimeout(timer);
      for (const name of FULLSCREEN_EVENTS) document.removeEventListener(name, settle);
      resolve();
    }
    for (const name of FULLSCREEN_EVENTS) document.addEventListener(name, settle);
    answer?.then(settle, settle);
  });
  return true;
}

/**
 * Gives the window the shape in which the menu will stand, and settles when it has come to rest. A browser grants
 * full screen only at the player's own hand, so this can't wait for later.
 */
export async function beginDeparture(page: Page, displayMode: string | null | undefined): Promise<void> {
  const hasAsked = displayMode !== 'window' && (await goFullscreen(page));
  await new Promise<void>((resolve) => {
    page.startTimeout(resolve, hasAsked ? FULLSCREEN_SETTLE_MS : SETTLE_MS);
  });
}
