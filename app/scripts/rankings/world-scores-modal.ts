/*
 * Shows a world's top scores in a dialog, cached rows first and fetched ones after. Opening mounts
 * the view, fills its head and starts a load; closing fades the dialog out and then removes it.
 * Both work on the same dialog element, removal timer and request counter.
 */
import { onBackdropClick } from '../runtime/backdrop-click';
import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';
import type { HighscoreStore, ScoreRow, WorldScoresModal } from './record-types';
import { mountWorldScoresView } from './world-scores-view';

export interface WorldScoresModalDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  t(key: string): string;
  /** The absolute address of an asset. */
  cssAssetUrl(path: string): string;
  loadingBar(): string;
  readCache: HighscoreStore['readHighscoresCache'];
  fetchTop: HighscoreStore['fetchHighscoresTop'];
  /** Fills the dialog's body; true when there were rows. */
  renderScores(scores: readonly ScoreRow[]): boolean;
}

const FADE_MS = 300;
const BOARD_ROWS = 100;
const ACCENT = '#54A0FF';

/** "#54A0FF" as "84,160,255". */
function rgbOf(accent = ''): string {
  // Only six-digit hex passes; "#fff" or an empty accent falls back to ACCENT.
  const hex = /^#[0-9a-f]{6}$/i.test(accent) ? accent : ACCENT;
  return [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)).join(',');
}

export function createWorldScoresModal(deps: WorldScoresModalDeps): WorldScoresModal {
  const { document, t } = deps;
  let dialog: HTMLElement | null = null;
  let releaseTimer: TimerHandle | null = null;
  /** Differs for each load: an answer for another board changes nothing. */
  let request = 0;

  // Needs a mounted dialog: the variable is null before the first opening and again after the
  // fade.
  const part = (selector: string): HTMLElement => dialog!.querySelector<HTMLElement>(selector)!;

  function close(): void {
    // Advanced even when nothing is open, so an answer still under way finds its number outdated.
    request++;
    const closing = dialog;
    if (!closing) return;
    closing.classList.remove('active');
    // A second close during the fade restarts the timer instead of leaving two running.
    deps.cancelTimeout(releaseTimer);
    releaseTimer = deps.startTimeout(() => {
      releaseTimer = null;
      closing.remove();
      dialog = null;
    }, FADE_MS);
  }

  function mount(): HTMLElement {
    const view = mountWorldScoresView(document, deps.loadingBar());
    // Reopening during the fade yields the same element, which already has its listeners; wiring
    // it again would double them.
    if (view !== dialog) {
      dialog = view;
      part('.ws-close').addEventListener('click', close);
      onBackdropClick(view, close);
    }
    return view;
  }

  async function load(worldId: string): Promise<void> {
    const own = ++request;
    const cached = deps.readCache(worldId);
    const hasRows = cached !== null && deps.renderScores(cached);
    const body = part('.ws-body');
    // An empty cache counts as no rows, so the loading bar shows until the answer arrives.
    if (!hasRows) body.innerHTML = deps.loadingBar();
    try {
      const scores = await deps.fetchTop(worldId, BOARD_ROWS);
      if (own === request) deps.renderScores(scores);
    } catch {
      // Cached rows stay on screen when the fetch fails; the error appears only where there were
      // none.
      if (own !== request || hasRows) return;
      const message = document.createElement('p');
      message.className = 'rankings-message is-error';
      message.textContent = t('rankings.error');
      body.replaceChildren(message);
    }
  }

  return {
    open(worldId, worldName, { bgUrl, accent, accentRgb, subtitle } = {}) {
      // Without this, a removal scheduled by an earlier close would take away the reopened dialog.
      deps.cancelTimeout(releaseTimer);
      releaseTimer = null;
      const view = mount();
      const box = part('.ws-box');
      box.style.setProperty('--accent', accentRgb || rgbOf(accent));
      // The quotes from JSON.stringify keep spaces or brackets in the address from ending the CSS
      // url early.
      const picture = bgUrl ? `url(${JSON.stringify(deps.cssAssetUrl(bgUrl))})` : 'none';
      part('.ws-head').style.setProperty('--picture', picture);
      part('.ws-title').textContent = worldName;
      part('.ws-subtitle').textContent = subtitle || t('rankings.topScores');
      view.classList.add('active');
      void load(worldId);
    },
    close,
  };
}
