import { node } from '../../../runtime/node';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';

/** A loss that ends the match is followed by its result, and then there is nothing to wait for. */
const RESULT_PATIENCE_MS = 1500;
const EXIT_KEYS: ReadonlySet<string> = new Set(['Escape', 'Esc', 'Backspace']);

export interface OutNoticeTexts {
  title: string;
  detail: string;
  leave: string;
}

/** Tells a player who is out that the others play on. The stopped game takes no keys, so this is also the way out. */
export interface OutNotice {
  /** Null takes the notice away. */
  render(texts: OutNoticeTexts | null): void;
  visible(): boolean;
}

export function createOutNotice(
  {
    window,
    document,
    startTimeout,
    cancelTimeout,
  }: Pick<RuntimeEnvironment, 'window' | 'document' | 'startTimeout' | 'cancelTimeout'>,
  onExit: () => void,
): OutNotice {
  let notice: HTMLElement | null = null;
  let timer: TimerHandle | null = null;
  let shown: OutNoticeTexts | null = null;

  /** Last in line: whatever lies over the stage has its keys first. */
  function onKeyDown(event: KeyboardEvent): void {
    if (event.defaultPrevented || event.repeat || !EXIT_KEYS.has(event.key)) return;
    event.preventDefault();
    onExit();
  }

  function fill(): void {
    if (!notice || !shown) return;
    const button = node(document, 'button', 'vs-result-button', shown.leave);
    button.type = 'button';
    button.addEventListener('click', onExit);
    const title = node(document, 'strong', 'vs-out-title', shown.title);
    notice.replaceChildren(title, node(document, 'p', 'vs-result-note', shown.detail), button);
  }

  function mount(): void {
    timer = null;
    notice = node(document, 'div', 'vs-out-notice');
    notice.setAttribute('role', 'status');
    document.getElementById('stage')?.append(notice);
    window.addEventListener('keydown', onKeyDown);
    fill();
  }

  function release(): void {
    cancelTimeout(timer);
    window.removeEventListener('keydown', onKeyDown);
    notice?.remove();
    notice = timer = null;
  }

  return {
    render(texts) {
      // Many snapshots come, and few of them say anything new.
      if (JSON.stringify(texts) === JSON.stringify(shown)) return;
      shown = texts;
      if (!texts) release();
      else if (notice) fill();
      else timer ??= startTimeout(mount, RESULT_PATIENCE_MS);
    },
    visible: () => notice !== null,
  };
}
