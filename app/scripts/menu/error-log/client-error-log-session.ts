/*
 * Runs the error log on the main menu: a trigger button, a dialog and a list of cards that grows
 * while it is scrolled. The feed holds the reports and calls back on each change; `sync` then
 * settles whether the trigger may show, and `draw` brings the cards in line with the reports.
 * `mount` binds to the elements that stand in the page and `release` lets go of them, while the
 * loaded reports outlive both. A change of the administrators' mode empties the feed and loads it
 * again.
 */
import '../../../styles/admin/error-log.css';
import { onBackdropClick } from '../../runtime/backdrop-click';
import { consumeKey, isConfirmKey } from '../../runtime/dialog-keys';
import { isControllerKeyEvent } from '../../runtime/gameplay-keys';
import { createErrorCard } from './client-error-log-card';
import { createClientErrorFeed } from './client-error-log-feed';
import { errorLogTexts } from './client-error-log-texts';
import type {
  ClientErrorLogController,
  ClientErrorLogDeps,
  ClientErrorReport,
} from './client-error-log-types';

export interface ClientErrorLogSession extends Omit<ClientErrorLogController, 'dispose'> {
  /** To be called after every switch of the administrators' mode. */
  followAdminMode(): void;
}

interface LogElements {
  trigger: HTMLElement;
  dialog: HTMLElement;
  title: HTMLElement;
  close: HTMLElement;
  list: HTMLElement;
}

/** So near to its end, the list loads more. */
const NEAR_END_PX = 120;
const BUTTONS = 'button:not(:disabled)';

export function createClientErrorLogSession(deps: ClientErrorLogDeps): ClientErrorLogSession {
  const { document, window } = deps;
  /** The log's elements on the menu that stands now. */
  let elements: LogElements | null = null;
  // Ends all listeners and the observer of the current mount with one abort.
  let listening: AbortController | null = null;
  // Keyed by the report object itself, not by its id, since a report may have none.
  const cards = new Map<ClientErrorReport, HTMLElement>();

  const isAllowed = (): boolean => deps.isAdminActive() && deps.isRealAdmin();

  const feed = createClientErrorFeed({
    editorApi: deps.editorApi,
    fetchErrors: deps.fetchErrors,
    isAllowed,
    // The check for more waits a frame, so that the list is measured with its new cards. It also
    // runs after a deletion, which may leave the list too short to scroll.
    onChange() {
      sync();
      draw();
      if (!feed.isLoading) deps.requestFrame(loadMoreIfNeeded);
    },
  });

  function findElements(): LogElements | null {
    const find = (name: string) => document.getElementById(`client-error-log-${name}`);
    const [trigger, dialog, title, close, list] = ['trigger', 'dialog', 'title', 'close', 'list'].map(find);
    // All five elements or nothing: the other functions rely on a complete set.
    return trigger && dialog && title && close && list ? { trigger, dialog, title, close, list } : null;
  }

  function isAvailable(): boolean {
    const isPlayLayerOpen = document.getElementById('start-menu')?.classList.contains('play-modes-open');
    return isAllowed() && deps.isMainMenuActive() && !isPlayLayerOpen;
  }

  function writeTexts({ trigger, title, close }: LogElements): void {
    const texts = errorLogTexts(deps.language());
    trigger.textContent = texts.button;
    title.textContent = texts.title;
    close.setAttribute('aria-label', texts.close);
  }

  function sync(): void {
    if (!elements) return;
    writeTexts(elements);
    const isShown = isAvailable();
    // The trigger stays hidden until at least one report is loaded, so an empty log can't be
    // opened.
    elements.trigger.hidden = !isShown || feed.reports.length === 0;
    if (!isShown) close();
  }

  function createCard(report: ClientErrorReport): HTMLElement {
    const language = deps.language();
    return createErrorCard(report, {
      document,
      startTimeout: deps.startTimeout,
      texts: errorLogTexts(language),
      language,
      copyText: deps.copyText,
      deleteReport: feed.delete,
    });
  }

  function drawStatus({ list }: LogElements): void {
    const texts = errorLogTexts(deps.language());
    const status = document.createElement('p');
    status.className = 'client-error-log-status';
    status.textContent = feed.hasFailed ? texts.failed : feed.isLoading ? texts.loading : texts.empty;
    list.replaceChildren(status);
  }

  /** Cards that stay keep their place and their state: one may wait for its second click. */
  function draw(): void {
    if (!elements || elements.dialog.hidden) return;
    const { list } = elements;
    // Deleting from a Map while iterating over it is well defined, so no copy is needed.
    for (const [report, card] of cards) {
      if (feed.reports.includes(report)) continue;
      const hadFocus = card.contains(document.activeElement);
      card.remove();
      cards.delete(report);
      // Removing the focused card would drop the focus out of the dialog, so the close button
      // takes it.
      if (hadFocus) elements.close.focus();
    }
    if (feed.reports.length === 0) {
      drawStatus(elements);
      return;
    }
    // Without known cards, the list can still hold a status line or the cards of an earlier
    // opening. Both have to go before new ones are appended.
    if (cards.size === 0) list.replaceChildren();
    for (const report of feed.reports) {
      if (cards.has(report)) continue;
      const card = createCard(report);
      cards.set(report, card);
      list.append(card);
    }
  }

  function loadMoreIfNeeded(): void {
    if (!elements || elements.dialog.hidden || feed.isLoading || !feed.hasMore || feed.hasFailed) return;
    const { scrollHeight, scrollTop, clientHeight } = elements.list;
    // With a height of 1000, a view of 400 and a scroll of 480, 120 px remain and the next page is
    // loaded; at 479 it is not. A list too short to scroll has nothing left below, so pages follow
    // until it is filled.
    if (scrollHeight - scrollTop - clientHeight <= NEAR_END_PX) void feed.load();
  }

  function open(): void {
    if (!elements || elements.trigger.hidden || !isAllowed() || !deps.isMainMenuActive()) return;
    deps.stopAttractor();
    elements.dialog.hidden = false;
    // The language may have changed since the last time.
    cards.clear();
    draw();
    elements.close.focus();
    // The list was hidden until now and has to be laid out before its heights mean anything.
    deps.requestFrame(loadMoreIfNeeded);
  }

  function close({ returnFocus = false } = {}): void {
    if (!elements || elements.dialog.hidden) return;
    elements.dialog.hidden = true;
    if (returnFocus) elements.trigger.focus();
    deps.resetAttractor();
  }

  function wrapFocus(event: KeyboardEvent, { dialog }: LogElements): void {
    const buttons = dialog.querySelectorAll<HTMLElement>(BUTTONS);
    const [from, to] = event.shiftKey ? [0, buttons.length - 1] : [buttons.length - 1, 0];
    const isInside = dialog.contains(document.activeElement);
    // Only the edges are handled here; between them the browser moves the focus. With three
    // buttons, Tab on the last goes to the first and Shift+Tab on the first to the last. Focus
    // outside the dialog is brought back in.
    if (isInside && document.activeElement !== buttons[from]) return;
    event.preventDefault();
    buttons[to]?.focus();
  }

  /** The browser does nothing of its own with a controller's keys. */
  function takeControllerKey(event: KeyboardEvent, { dialog }: LogElements): void {
    const buttons = [...dialog.querySelectorAll<HTMLElement>(BUTTONS)];
    // This is -1 when no button has the focus. Down then gives (-1 + 1) % n = 0, the first button,
    // and Up gives `at(-1)`, the last. Up from the first button wraps to the last in the same way,
    // and a confirm key does nothing.
    const at = buttons.indexOf(document.activeElement as HTMLElement);
    if (isConfirmKey(event)) buttons[at]?.click();
    else if (/^Arrow(Down|Right)$/.test(event.key)) buttons[(at + 1) % buttons.length].focus();
    else if (/^Arrow(Up|Left)$/.test(event.key)) buttons.at(Math.max(at, 0) - 1)?.focus();
  }

  /** An open log has every key: the menu behind it gets none. */
  function takeKey(event: KeyboardEvent): void {
    if (!elements || elements.dialog.hidden) return;
    if (event.key === 'Escape') {
      consumeKey(event);
      close({ returnFocus: true });
      return;
    }
    // The propagation stops but the default action stays, so Enter still presses a focused button
    // and the arrow keys still scroll.
    event.stopImmediatePropagation();
    if (isControllerKeyEvent(event)) takeControllerKey(event, elements);
    else if (event.key === 'Tab') wrapFocus(event, elements);
  }

  function listen({ trigger, dialog, close: closeButton, list }: LogElements): void {
    listening = new AbortController();
    const { signal } = listening;
    trigger.addEventListener('click', open, { signal });
    closeButton.addEventListener('click', () => close({ returnFocus: true }), { signal });
    onBackdropClick(dialog, close, signal);
    list.addEventListener('scroll', loadMoreIfNeeded, { signal });
    // Capturing on the window comes before the handlers of elements deeper in the page, which
    // `takeKey` needs to keep keys from them.
    window.addEventListener('keydown', takeKey, { capture: true, signal });

    // Only attributes of the watched elements themselves count, not of their descendants, so the
    // texts that `sync` writes don't wake the observer again.
    const observer = new window.MutationObserver(sync);
    const watch = (id: string, attributeFilter: string[]) => {
      const element = document.getElementById(id);
      if (element) observer.observe(element, { attributeFilter });
    };
    watch('start-screen', ['class', 'style']);
    watch('start-menu', ['class']);
    observer.observe(document.documentElement, { attributeFilter: ['lang'] });
    signal.addEventListener('abort', () => observer.disconnect());
  }

  function mount(): void {
    // The menu's elements may be new ones, so the old listeners end first and no card of the
    // former list is kept.
    listening?.abort();
    cards.clear();
    elements = findElements();
    if (!elements) return;
    listen(elements);
    sync();
  }

  return {
    mount,
    release() {
      if (!elements) return;
      // `close` needs `elements`, so it has to run before they are forgotten.
      close();
      elements.trigger.hidden = true;
      elements = null;
      listening?.abort();
    },
    sync,
    followAdminMode() {
      if (!elements) mount();
      // Forgetting comes first: it voids an answer still under way, and `sync` and `draw` then see
      // an empty feed. The load at the end does nothing when the reports may not be read.
      feed.forget();
      sync();
      draw();
      void feed.load();
    },
  };
}
