/** The hearts of cards and detail pages, and the line that says why one didn't change. */
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';

const NOTICE_MS = 2400;
const ERROR_MS = 2400;
const ADDED_MS = 900;

export interface FavoriteButtonsDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  t(key: string): string;
}

export interface FavoriteButtons {
  readonly hasNoticeTimer: boolean;
  idOf(button: HTMLElement): string;
  setPending(button: HTMLElement, isPending: boolean): void;
  syncButtons(id: string, isFavorite: boolean): void;
  /** True when a button showed something else. One that waits for its answer is left alone. */
  syncAll(ids: readonly string[]): boolean;
  animateAdded(id: string): void;
  showError(button: HTMLElement): void;
  showLimit(message?: string): void;
  release(): void;
}

/** Touches only the buttons that carry `idAttribute`. */
export function createFavoriteButtons(deps: FavoriteButtonsDeps, idAttribute: string): FavoriteButtons {
  const { document, t } = deps;
  // The keys are also the class names, which `flash` and `release` rely on. With a map for each
  // mark, an error and a success on the same button don't cancel each other's timers.
  const timers = {
    'is-error': new Map<HTMLElement, TimerHandle>(),
    'is-added-success': new Map<HTMLElement, TimerHandle>(),
  };
  let noticeTimer: TimerHandle | null = null;

  // A button without the attribute gives an empty id.
  const idOf = (button: HTMLElement): string => button.getAttribute(idAttribute)?.trim() ?? '';
  // Searched anew each time, since cards and pages come and go. A heart that has left the document
  // is therefore no longer updated.
  const favoriteButtons = () => [
    ...document.querySelectorAll<HTMLElement>(
      `.owc-favorite-btn[${idAttribute}], .online-detail-favorite[${idAttribute}]`,
    ),
  ];
  // Compares the ids here instead of in the selector, where an id with quotes would need escaping.
  const buttonsOf = (id: string) => favoriteButtons().filter((button) => idOf(button) === id);

  function show(button: HTMLElement, isFavorite: boolean): void {
    const label = t(isFavorite ? 'community.favoriteRemove' : 'community.favoriteAdd');
    button.classList.toggle('is-favorite', isFavorite);
    button.setAttribute('aria-pressed', String(isFavorite));
    button.setAttribute('aria-label', label);
    // Also clears away the error text that `showError` may have put there.
    button.dataset.tooltip = label;
    // Only the detail page's heart has a visible label; on a card this does nothing.
    button.querySelector('[data-favorite-label]')?.replaceChildren(label);
  }

  function setPending(button: HTMLElement, isPending: boolean): void {
    button.classList.toggle('is-pending', isPending);
    if (isPending) button.setAttribute('aria-busy', 'true');
    else button.removeAttribute('aria-busy');
  }

  // Puts a mark on the button for `ms` and then calls `then`. A second flash of the same kind
  // starts over, with its full time.
  function flash(button: HTMLElement, mark: keyof typeof timers, ms: number, then?: () => void): void {
    // Without this the earlier timer would take the new mark away too soon.
    deps.cancelTimeout(timers[mark].get(button));
    button.classList.remove(mark);
    // Measuring lets the animation start from its beginning.
    void button.offsetWidth;
    button.classList.add(mark);
    const end = () => {
      timers[mark].delete(button);
      button.classList.remove(mark);
      then?.();
    };
    timers[mark].set(button, deps.startTimeout(end, ms));
  }

  // The default is translated at each call, so it follows a change of language. `showError` passes
  // its own message through here.
  function showLimit(message = t('community.favoriteLimit')): void {
    const notice = document.getElementById('online-favorites-notice');
    if (!notice) return;
    notice.textContent = message;
    notice.classList.add('is-visible');
    // An older message's timer must not hide this one early.
    deps.cancelTimeout(noticeTimer);
    noticeTimer = deps.startTimeout(() => notice.classList.remove('is-visible'), NOTICE_MS);
  }

  return {
    get hasNoticeTimer() {
      return noticeTimer !== null;
    },
    idOf,
    setPending,
    syncButtons(id, isFavorite) {
      for (const button of buttonsOf(id)) show(button, isFavorite);
    },
    // Compares each heart with the list and redraws only those that differ. A pending one is
    // skipped, because its own request still decides what it shows.
    syncAll(ids) {
      const isFavorite = (button: HTMLElement) => ids.includes(idOf(button));
      const wrong = favoriteButtons().filter(
        (button) =>
          !button.classList.contains('is-pending') &&
          button.classList.contains('is-favorite') !== isFavorite(button),
      );
      for (const button of wrong) show(button, isFavorite(button));
      return wrong.length > 0;
    },
    animateAdded(id) {
      for (const button of buttonsOf(id)) flash(button, 'is-added-success', ADDED_MS);
    },
    showError(button) {
      const message = t('community.favoriteError');
      // Stays until the flash ends, when `show` puts the usual label back.
      button.dataset.tooltip = message;
      // By then a second try may have succeeded.
      flash(button, 'is-error', ERROR_MS, () => show(button, button.classList.contains('is-favorite')));
      // The detail page also has the notice line, so the message appears there as well as in the
      // tooltip.
      if (button.classList.contains('online-detail-favorite')) showLimit(message);
    },
    showLimit,
    release() {
      deps.cancelTimeout(noticeTimer);
      noticeTimer = null;
      for (const running of Object.values(timers)) {
        // A cancelled timer never runs its `end`, so the marks it would have taken away are
        // removed below.
        for (const timer of running.values()) deps.cancelTimeout(timer);
        running.clear();
      }
      for (const button of favoriteButtons()) {
        button.classList.remove(...Object.keys(timers));
        // A request may still be open when the screen is left, and its heart must not stay busy.
        setPending(button, false);
      }
    },
  };
}
