import type { Mission } from '../../outcome/types';
import type { HelperDescriptor } from '../intros/helper-intro-policy';
import type { Continuation, GameplayIntroControllerDeps, ShowHintOptions } from './gameplay-intro-types';

export interface Hint {
  /** Empty for one that nobody remembers. */
  key: string;
  version: number;
  /** How long it stays at least, so that nobody closes it in the heat of play. */
  minimumMs: number;
  render(card: HTMLElement): void;
  pause?(): void;
  resumeRunning?: boolean;
  afterClose: Continuation;
  isAboveJackpot?: boolean;
  /** What the partner's game is told. */
  descriptor?: HelperDescriptor;
}

/** What all hints have in common: when they may open, and how. */
export interface HintOpener {
  /** There is room for hints, and the player wants them. */
  isAllowed(mission?: Mission): boolean;
  /** Allowed, and new to the player. */
  isDue(key: string, version: number, options?: ShowHintOptions): boolean;
  open(hint: Hint): boolean;
  /** Writes the open hint in the current language. */
  reword(): void;
  /** Markup of "Do not show again" and "Close". */
  actionsFor(key: string, version: number): string;
}

export function createHintOpener(deps: GameplayIntroControllerDeps): HintOpener {
  const { session } = deps;
  let shown: { hint: Hint; card: HTMLElement } | null = null;

  const isAllowed = (mission?: Mission): boolean =>
    !deps.suppressOverlay(mission) && deps.tipsEnabled() && !deps.isDemoMode();

  /** Opens nothing over an open dialog: what should follow that one would be lost. */
  function open(hint: Hint): boolean {
    if (session.active) return false;
    const { overlay, card } = deps.ensureView();
    if (hint.key) deps.prepareHelper(hint.key, hint.version);
    else Object.assign(session, { helperKey: '', helperVersion: 1 });
    hint.render(card);
    shown = { hint, card };
    session.resumeRunning = hint.resumeRunning ?? false;
    session.afterClose = hint.afterClose ?? null;
    hint.pause?.();
    session.active = true;
    session.closing = false;
    session.canCloseAt = deps.now() + hint.minimumMs;
    deps.playSound();
    if (hint.minimumMs > 0) session.scheduleContinue(card, hint.minimumMs);
    overlay.classList.remove('closing');
    overlay.classList.toggle('jackpot-help-active', hint.isAboveJackpot ?? false);
    overlay.classList.add('active');
    deps.selectAction(1);
    if (hint.descriptor) deps.onCoopOpened(hint.key, hint.descriptor);
    return true;
  }

  function reword(): void {
    // Others show dialogs of their own on a card like this.
    if (!shown || !session.active || session.closing || deps.ensureView().card !== shown.card) return;
    const { hint, card } = shown;
    const fresh = card.cloneNode() as HTMLElement;
    hint.render(fresh);
    const copy = fresh.querySelector('.special-intro-copy');
    // A picture that moves goes on beside the new words.
    if (copy && card.querySelector('canvas')) card.querySelector('.special-intro-copy')?.replaceWith(copy);
    else card.replaceChildren(...fresh.childNodes);
    deps.selectAction(session.selectedIdx);
  }

  return {
    isAllowed,
    isDue: (key, version, { force = false } = {}) => isAllowed() && (force || !deps.hasShown(key, version)),
    open,
    reword,
    actionsFor: (key, version) => deps.optOutMarkup('special-intro-actions', key, version),
  };
}
