/*
 * Shows the gem card after the boss and the paged ending of a campaign, one modal overlay at a
 * time. open() first releases what stood before; then the markup is added, and listen() takes the
 * focus and the keys. Keys, clicks and the controller lead to changePage(), which turns a page in
 * timed steps, or to advance(), which turns, finishes or starts the outro. The state they share is
 * filled on opening and cleared by release(). The caller's continuation runs after that release,
 * so it meets a closed view.
 */
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import { BOSS_GEM_ART } from '../boss-frames';
import { createCarriedGem } from '../carried-gem';
import { createEndingOutro } from './ending-outro';
import { addEndingHeading, createEndingPages, type EndingPage } from './ending-pages';
import { ENDING_PANEL_ART, GOLD_TITLE_MARKUP } from './ending-panel';
import { freshButton } from './fresh-button';
import type { InfernoVictoryView, InfernoVictoryViewDeps } from './story-view-types';

/**
 * How long the old page stays, marked as switching, before the new one replaces it.
 */
const PAGE_FADE_MS = 230;
/**
 * How long a further turn is refused after the new page has lost that mark.
 */
const PAGE_SETTLE_MS = 250;

const PREVIOUS_BUTTONS = [14, 4] as const;
const NEXT_BUTTONS = [15, 5] as const;

const TITLE_ID = 'inferno-victory-title';

/** The pages of an open ending. */
interface EndingBook {
  pages: readonly EndingPage[];
  /**
   * Counts from 0, while the page number written to the content counts from 1.
   */
  index: number;
  isCommunity: boolean;
  content: HTMLElement;
  body: HTMLElement;
  prompt: HTMLElement;
  isSwitching: boolean;
  /** Stops what moves on the page. */
  stopPage?: (() => void) | undefined;
}

/** The gem that the boss leaves, and the pages that close a campaign. */
export function createInfernoVictoryView(deps: InfernoVictoryViewDeps): InfernoVictoryView {
  const { document, window, translate: t } = deps;
  const gem = createCarriedGem(deps);
  const outro = createEndingOutro(deps);
  let overlay: HTMLElement | null = null;
  let continuation: (() => void) | null = null;
  let focusedBefore: HTMLElement | null = null;
  let book: EndingBook | null = null;
  // Holds the fading timer first and the settling timer after it. They never run together, so one
  // handle is enough for release() to stop a turn.
  let pageTimer: TimerHandle | undefined;
  // True from the last key until the outro calls back. Input is still taken during that time but
  // does nothing.
  let isEnding = false;
  // True while the continuation runs after the outro, so that a plain release() from there spares
  // the black.
  let keepsOutro = false;

  function add(parent: HTMLElement, tag: string, name: string, text = ''): HTMLElement {
    const element = document.createElement(tag);
    element.className = name;
    element.textContent = text;
    parent.append(element);
    return element;
  }

  const promptText = (keyboard: string, gamepad: string): string =>
    t(deps.isGamepadMode() ? gamepad : keyboard);
  const continueText = (): string =>
    promptText('inferno.intro.continueKeyboard', 'inferno.intro.continueGamepad');

  // Can be called with nothing open, since the steps allow for null. By default both the gem and
  // the outro go.
  function release({ keepGem = false, keepOutro = false } = {}): void {
    window.removeEventListener('keydown', takeKey, { capture: true });
    window.clearTimeout(pageTimer);
    outro.release(keepOutro || keepsOutro);
    isEnding = false;
    book?.stopPage?.();
    book = null;
    if (keepGem) gem.cancelFlight();
    else gem.drop();
    overlay?.remove();
    overlay = null;
    continuation = null;
    // The element that had the focus may have left the document in the meantime.
    if (focusedBefore?.isConnected) focusedBefore.focus({ preventScroll: true });
    focusedBefore = null;
  }

  function renderPage(open: EndingBook): void {
    const { pages, index, content, body, prompt } = open;
    const page = pages[index]!;
    // The old page is stopped before its elements go, or its movement would run on with nothing to
    // show.
    open.stopPage?.();
    body.replaceChildren();
    body.className = `inferno-endgame-body is-${page.kind}`;
    if (index > 0) addEndingHeading(document, body, page.heading);
    content.dataset.page = String(index + 1);
    content.dataset.pages = String(pages.length);
    content.style.setProperty('--page', String(index + 1));
    content.style.setProperty('--pages', String(pages.length));
    prompt.textContent =
      index === pages.length - 1
        ? promptText('inferno.victory.endKeyboard', 'inferno.victory.endGamepad')
        : continueText();
    // Last: the prompt takes some of the room that a page may ask for.
    open.stopPage = page.render(body);
  }

  /** Answers whether there is such a page, or one is being turned. */
  function changePage(by: 1 | -1): boolean {
    const open = book;
    if (!open) return false;
    if (open.isSwitching) return true;
    // Before the first page and after the last the lookup gives undefined, so the index never
    // leaves the list.
    if (!open.pages[open.index + by]) return false;
    open.isSwitching = true;
    open.content.classList.add('is-switching');
    pageTimer = window.setTimeout(() => {
      // Another ending may have been opened, or this one closed. The frame below needs the same
      // test, because release() clears the timer but not a requested frame.
      if (book !== open) return;
      open.index += by;
      renderPage(open);
      window.requestAnimationFrame(() => {
        if (book !== open) return;
        open.content.classList.remove('is-switching');
        pageTimer = window.setTimeout(() => {
          open.isSwitching = false;
        }, PAGE_SETTLE_MS);
      });
    }, PAGE_FADE_MS);
    return true;
  }

  function finish(): void {
    // Taken out first, because release() clears it. Calling it last lets it open the next view
    // without having that one closed by this release.
    const goOn = continuation;
    release();
    goOn?.();
  }

  /** The menu appears under the black: whatever closes this view on the way there must leave the black. */
  function playOutro(): void {
    isEnding = true;
    const goOn = continuation;
    // The callback below now holds the only reference, so no other way of closing can call it a
    // second time.
    continuation = null;
    outro.play(() => {
      release({ keepOutro: true });
      keepsOutro = true;
      try {
        goOn?.();
      } finally {
        // Reset even when the continuation throws; otherwise later releases would keep the black
        // as well.
        keepsOutro = false;
      }
    });
  }

  function advance(): void {
    // During a page turn this does nothing, so quick presses cannot skip a page or finish too
    // early.
    if (!overlay || isEnding || book?.isSwitching) return;
    // Pages remain: turn. On the last page a campaign of the game plays the outro, while a
    // community campaign finishes at once. The gem card has no book and so finishes with the first
    // input.
    if (book && book.index < book.pages.length - 1) changePage(1);
    else if (book && !book.isCommunity) playOutro();
    else finish();
  }

  function takeKey(event: KeyboardEvent): void {
    if (!overlay) return;
    // Taken before any decision, so that held keys and keys during the outro do not reach the game
    // either. Listening on the window in the capture phase puts this ahead of listeners further
    // down.
    event.preventDefault();
    event.stopImmediatePropagation();
    if (isEnding || event.repeat) return;
    if (book && event.key === 'ArrowLeft') changePage(-1);
    else advance();
  }

  function open(kind: 'gem' | 'endgame', goOn: () => void): HTMLElement {
    // Has to come before the focus is read: it hands the focus back to where it was before an
    // earlier overlay, and that is the element to remember. For the gem card the captured gem must
    // survive it.
    release({ keepGem: kind === 'gem' });
    focusedBefore = document.activeElement as HTMLElement | null;
    continuation = goOn;
    const element = document.createElement('div');
    element.id = 'inferno-victory-overlay';
    element.className = `inferno-victory-${kind}`;
    element.tabIndex = -1;
    element.setAttribute('role', 'dialog');
    element.setAttribute('aria-modal', 'true');
    element.setAttribute('aria-labelledby', TITLE_ID);
    element.addEventListener('click', advance);
    overlay = element;
    return element;
  }

  function listen(element: HTMLElement): void {
    // An element outside the document cannot take the focus, so the overlay is appended before
    // this is called.
    element.focus({ preventScroll: true });
    window.addEventListener('keydown', takeKey, { capture: true });
  }

  return {
    captureGem: gem.capture,
    flyGemToReward: gem.handToReward,

    showGem(goOn) {
      const element = open('gem', goOn);
      const card = add(element, 'div', 'inferno-gem-card');
      const slot = add(card, 'div', 'inferno-gem-slot');
      const text = add(card, 'div', 'inferno-gem-text');
      add(text, 'h2', 'inferno-gem-title', t('inferno.victory.gemTitle')).id = TITLE_ID;
      add(text, 'p', 'inferno-gem-story', t('inferno.victory.gemText'));
      add(text, 'p', 'inferno-gem-prompt', continueText());
      document.body.append(element);
      // The check lets the flight find out whether its card is still the open one. Without a gem
      // to fly, a still picture fills the slot.
      if (!gem.flyInto(slot, () => overlay === element)) {
        const art = document.createElement('img');
        art.className = 'inferno-gem-art';
        art.src = BOSS_GEM_ART;
        art.alt = '';
        slot.append(art);
      }
      listen(element);
    },

    showEndgame(goOn, data) {
      const element = open('endgame', goOn);
      const isCommunity = data.communityCampaign === true;
      const panel = add(element, 'div', 'inferno-endgame-panel');
      const art = document.createElement('img');
      art.className = 'inferno-endgame-art';
      art.src = ENDING_PANEL_ART;
      art.alt = '';
      art.draggable = false;
      panel.append(art);

      const content = add(panel, 'div', 'inferno-endgame-content');
      const title = add(content, 'h2', 'inferno-endgame-heading');
      const titleText = t(isCommunity ? 'community.endgame.title' : 'inferno.victory.endTitle');
      title.id = TITLE_ID;
      title.setAttribute('aria-label', titleText);
      title.innerHTML = GOLD_TITLE_MARKUP;
      // The translated text goes in as text after the fixed markup, so characters such as < in it
      // are not read as tags. The markup must contain a text element.
      title.querySelector('text')!.textContent = titleText;
      const body = add(content, 'div', 'inferno-endgame-body');
      const prompt = add(content, 'p', 'inferno-endgame-prompt');
      book = {
        pages: createEndingPages(deps, data),
        index: 0,
        isCommunity,
        content,
        body,
        prompt,
        isSwitching: false,
      };
      // First: a page may ask how much room it has.
      document.body.append(element);
      renderPage(book);
      listen(element);
    },

    release,

    handleGamepad(pad, buttonEdge) {
      // After the overlay has gone, the black may still be up, and then the controller remains
      // taken.
      if (!overlay) return outro.present;
      if (isEnding) return true;
      const went = (buttons: readonly number[]): boolean => buttons.some((index) => buttonEdge(pad, index));
      // At most one action for each call. The direction buttons use changePage(), not advance(),
      // so they stop at the last page and cannot close the ending.
      if (book && went(PREVIOUS_BUTTONS)) changePage(-1);
      else if (book && went(NEXT_BUTTONS)) changePage(1);
      else if (freshButton(pad, buttonEdge) !== undefined) advance();
      return true;
    },

    get active() {
      return overlay !== null;
    },
  };
}
