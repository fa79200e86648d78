import '../../../../styles/versus/match-result.css';
import { showVictoryConfetti, stopVictoryConfetti } from '../../../game/outcome/game-over/death-confetti';
import { node } from '../../../runtime/node';
import type { VersusMatchBridge } from '../session/versus-match-types';
import { createOutNotice } from './out-notice';
import { buildResultCard, RESULT_TITLE_ID } from './result-card';
import { type ResultInput, summarizeResult, summarizeWait } from './result-summary';
import { resultTexts } from './result-texts';

const EXIT_KEYS: ReadonlySet<string> = new Set(['Enter', ' ', 'Escape', 'Esc', 'Backspace']);
/** So long a loser's fingers still play. */
const CALM_MS = 1000;

export type ResultViewBridge = Pick<
  VersusMatchBridge,
  'environment' | 'language' | 'user' | 'gameplayActive'
>;

/** The end of a versus match, over the stopped stage. */
export interface VersusMatchResultView {
  /** Shows, refreshes or removes the panel. */
  render(input: ResultInput): void;
  visible(): boolean;
  /**
   * Leaves the match. The buttons that drop a piece don't count in the panel's first second. While others still race
   * for the player's mark, leaving would give up a possible win: then they never do, and nothing does in that second.
   */
  press(button?: { drops: boolean }): void;
  /** The player is out, the others play on, and nothing lies over the stage. */
  offersExit(): boolean;
  release(): void;
}

export function createVersusMatchResultView(
  bridge: ResultViewBridge,
  onExit: () => void,
): VersusMatchResultView {
  const { window, document, performance } = bridge.environment;
  const outNotice = createOutNotice(bridge.environment, onExit);
  let panel: HTMLElement | null = null;
  let fingerprint = '';
  let outcome = '';
  /** When this outcome came up. */
  let shownAt = 0;

  function press({ drops } = { drops: false }): void {
    const isCalm = performance.now() - shownAt >= CALM_MS;
    const isMeant = outcome === 'eliminated' ? isCalm && !drops : isCalm || !drops;
    if (isMeant && !bridge.gameplayActive()) onExit();
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (bridge.gameplayActive()) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!event.repeat && EXIT_KEYS.has(event.key)) press({ drops: event.key === ' ' });
  }

  function mount(): HTMLElement {
    const section = node(document, 'section', 'is-visible');
    section.id = 'versus-match-result';
    section.setAttribute('role', 'dialog');
    section.setAttribute('aria-modal', 'true');
    section.setAttribute('aria-labelledby', RESULT_TITLE_ID);
    for (const type of ['pointerdown', 'mousedown', 'click']) {
      section.addEventListener(type, (event) => event.stopPropagation());
    }
    window.addEventListener('keydown', onKeyDown, true);
    document.body.append(section);
    return section;
  }

  function release(): void {
    if (!panel) return;
    window.removeEventListener('keydown', onKeyDown, true);
    stopVictoryConfetti(document);
    panel.remove();
    panel = null;
    fingerprint = '';
    outcome = '';
  }

  function render(input: ResultInput): void {
    const language = bridge.language();
    const ownId = bridge.user()?.sub ?? '';
    const texts = resultTexts(language);
    const summary = summarizeResult(input, ownId, texts);
    outNotice.render(summary ? null : summarizeWait(input, ownId, texts));
    if (!summary || !input.active) {
      release();
      return;
    }
    // A heartbeat's snapshot leaves the panel, and the focus in it, alone.
    const matchId = input.active.id;
    const shown = JSON.stringify([matchId, summary, language]);
    if (shown === fingerprint) return;
    fingerprint = shown;

    panel ??= mount();
    if (outcome !== summary.outcome) shownAt = performance.now();
    outcome = summary.outcome;
    panel.classList.toggle('is-refreshed', panel.dataset.matchId === matchId);
    panel.dataset.matchId = matchId;
    panel.dataset.outcome = summary.outcome;
    const { card, button } = buildResultCard(document, summary, language);
    button.addEventListener('click', () => press());
    if (summary.outcome === 'won') {
      panel.replaceChildren(showVictoryConfetti(document), card);
    } else {
      stopVictoryConfetti(document);
      panel.replaceChildren(card);
    }
    button.focus({ preventScroll: true });
  }

  return { render, visible: () => panel !== null, press, offersExit: outNotice.visible, release };
}
