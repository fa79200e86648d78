/*
 * Moves the focus between the cards, tabs, search field and create buttons of the worlds screen by
 * arrow keys or controller steps. A key passes the guards in `handleKeyboard`, becomes a (dx, dy)
 * step and goes to `moveWorldCardFocus`, which hands it to the tab, action or card handler
 * according to where the focus stands. They end in `focusControl`, which sets the mark, the focus
 * and the scroll together. The position isn't stored here: it is read from the document at each
 * step, first from the focus, then from the selected mark.
 */
import { isAnotherOverlayOpen } from '../../input/overlay-presence';
import { consumeKey, hasModifier, isConfirmKey } from '../../runtime/dialog-keys';
import { createNavigationScroll } from '../../runtime/navigation-scroll';
import { isMenuScreenInFront } from '../../runtime/start-screen';
import { isWorldModalShown } from '../world-dialog/elements';
import { cardInDirection, firstRowCardBelow } from './card-geometry';
import {
  elementHas,
  findWorldsBody,
  findWorldsScreen,
  isWorldsScreenOpen,
  markSelected,
  queryAll,
  SELECTED_MARK,
  WORLD_CARDS,
} from './screen-marks';

export interface EditorWorldsNavigationDeps {
  document: Document;
  window: Parameters<typeof createNavigationScroll>[0];
  getCampaignMode(): boolean;
  getComputedStyle(element: Element): Pick<CSSStyleDeclaration, 'display'>;
  playAdvanceSound(): void;
}

export interface EditorWorldsNavigation {
  handleKeyboard(event: KeyboardEvent): void;
  /** True when the step was used. */
  moveWorldCardFocus(dx: number, dy: number): boolean;
  /**
   * The index is clamped to the visible cards, and a visible card that already has the focus keeps
   * it.
   */
  focusWorldCard(index?: number): void;
  /** Sees to it that one of the screen's controls has the focus. */
  ensureGamepadFocus(options?: { forceCreate?: boolean }): boolean;
}

type Target = HTMLElement | null | undefined;

const SEARCH_BOX = '#worlds-search-input, .worlds-search-clear';
/** A list that couldn't be loaded offers another try in place of its cards. */
const CARDS = '.world-card, .worlds-retry';
const CONTROLS = `#btn-create-world, #btn-create-campaign, ${CARDS}, .editor-worlds-tab, ${SEARCH_BOX}`;
/**
 * An element with contenteditable="false" is not a place for text, so arrows pressed there still
 * navigate.
 */
const TEXT_ENTRY = 'input, textarea, [contenteditable]:not([contenteditable="false"])';
/**
 * Tested on the control itself, not on its ancestors. `isShown` looks at those.
 */
const UNUSABLE = '[hidden], [disabled]';
/** Room for the selected card's ring, and for the list's faded edges. */
const SCROLL_PADDING = 36;

const STEPS = new Map<string, readonly [dx: number, dy: number]>([
  ['ArrowRight', [1, 0]],
  ['ArrowLeft', [-1, 0]],
  ['ArrowDown', [0, 1]],
  ['ArrowUp', [0, -1]],
]);

export function createEditorWorldsNavigation(deps: EditorWorldsNavigationDeps): EditorWorldsNavigation {
  const { document } = deps;
  const listScroll = createNavigationScroll(deps.window);

  const all = (selector: string) => queryAll(findWorldsScreen(document), selector);
  const usable = (selector: string) => all(selector).filter((control) => !control.matches(UNUSABLE));
  // The hidden attribute counts on the element and on its ancestors, the computed display on the
  // element alone.
  const isShown = (element: Element | null): boolean =>
    !!element && !element.closest('[hidden]') && deps.getComputedStyle(element).display !== 'none';

  const createWorld = (): Target => usable('#btn-create-world')[0];
  const createCampaign = (): Target => usable('#btn-create-campaign')[0];
  // The display is tested on the box around the field, as that is the element that gets hidden as
  // a whole.
  const searchField = (): Target =>
    usable('#worlds-search-input').find((field) => isShown(field.closest('.worlds-search')));
  const tabs = () => usable('.editor-worlds-tab[data-worlds-category]');
  // Falls back to the first tab when none is marked as selected.
  const selectedTab = (): Target => tabs().find((tab) => tab.matches('[aria-selected="true"]')) ?? tabs()[0];
  const focusedControl = (): Target =>
    all(CONTROLS).find((control) => control.contains(document.activeElement));
  const markedControl = (): Target => all(`.${SELECTED_MARK}`)[0];

  // Empty while the screen is closed. Outside campaign mode, the official grid is filtered out,
  // since the general card selectors may match in there too.
  function visibleCards(): HTMLElement[] {
    if (!isWorldsScreenOpen(document)) return [];
    const cards = deps.getCampaignMode()
      ? all(`#worlds-campaign-grid :is(${CARDS})`)
      : all(`#worlds-collections-grid .world-card, ${WORLD_CARDS}, .worlds-retry`).filter(
          (card) => !card.closest('#worlds-campaign-grid'),
        );
    // The placeholder of a running drag has the look of a card but can't be a target.
    return cards.filter((card) => isShown(card) && !card.classList.contains('drag-placeholder'));
  }

  /** The name of a group comes into view with the first row of its cards. */
  function headingOf(card: HTMLElement): Element | null {
    const grid = card.parentElement;
    const heading = grid?.previousElementSibling ?? null;
    // Cards in one row share their offsetTop, so a card level with the grid's first child is in
    // the first row.
    const isInFirstRow = card.offsetTop === (grid?.firstElementChild as HTMLElement | null)?.offsetTop;
    return isInFirstRow && isShown(heading) ? heading : null;
  }

  // Returns false without a target, which lets callers chain fallbacks with `||`.
  function focusControl(control: Target): boolean {
    if (!control) return false;
    markSelected(control);
    // The browser's own jump is suppressed because `listScroll` brings the card into view with
    // padding and heading.
    control.focus({ preventScroll: true });
    // Also ends a scroll towards an earlier card when the new target is a button or a tab, which
    // starts none of its own.
    listScroll.stop();
    if (control.classList.contains('world-card'))
      listScroll.to(control, findWorldsBody(document), {
        padding: SCROLL_PADDING,
        heading: headingOf(control),
        // The scroll holds good for as long as this card has the focus and the screen is open.
        isCurrent: () => document.activeElement === control && isWorldsScreenOpen(document),
      });
    return true;
  }

  // The sound is played after a real move, so a step against the edge stays silent.
  function advanceTo(control: Target): boolean {
    const moved = focusControl(control);
    if (moved) deps.playAdvanceSound();
    return moved;
  }

  const toActions = () => advanceTo(searchField() ?? createWorld());

  function stepFromTab(tab: HTMLElement, dx: number, dy: number): boolean {
    // Down leaves the tabs for the actions. Up is unused and returns false.
    if (dx === 0) return dy > 0 && toActions();
    const row = tabs();
    // Wraps around at both ends. With four tabs, right from index 3 gives 4 % 4 = 0, and left from
    // index 0 gives -1, which `at` reads as the last tab.
    const next = row.at((row.indexOf(tab) + dx) % row.length);
    // The click changes the category first, then the focus follows. No advance sound is asked for
    // here, unlike in `advanceTo`.
    next?.click();
    return focusControl(next);
  }

  function stepFromAction(action: HTMLElement, dx: number, dy: number): boolean {
    // Down goes to the cards from whichever action has the focus.
    if (dy > 0) return advanceTo(firstRowCardBelow(visibleCards(), action));
    // Here up focuses the selected tab without a sound, and right goes on to the search field, or
    // to the create button if no field is shown.
    if (action.id === 'btn-create-campaign')
      return dy < 0 ? focusControl(selectedTab()) : dx > 0 && toActions();
    if (dy < 0) return advanceTo(selectedTab());
    if (action.matches(SEARCH_BOX)) return advanceTo(dx > 0 ? createWorld() : createCampaign());
    // What is left is a sideways step from the create button: left tries the search field, then
    // the campaign button, then the tabs. Right is unused.
    return dx < 0 && advanceTo(searchField() ?? createCampaign() ?? selectedTab());
  }

  function stepFromCard(active: Target, dx: number, dy: number): boolean {
    const cards = visibleCards();
    // Without a visible active card, the step is measured from the first card.
    const current = cards.find((card) => card === active) ?? cards[0];
    // An empty list leaves the create button as the place to stand.
    if (!current) return focusControl(createWorld());
    // Up from a card with no neighbour above leaves the list for the actions.
    if (advanceTo(cardInDirection(cards, current, dx, dy)) || (dy < 0 && toActions())) return true;
    // Whoever stood nowhere stands on the first card now.
    return current !== active && advanceTo(current);
  }

  function moveWorldCardFocus(dx: number, dy: number): boolean {
    if (dx === 0 && dy === 0) return false;
    // The focus outranks the mark. The mark counts when the focus is on none of the screen's
    // controls.
    const active = focusedControl() ?? markedControl();
    if (!active || active.matches(CARDS)) return stepFromCard(active, dx, dy);
    return active.matches('.editor-worlds-tab')
      ? stepFromTab(active, dx, dy)
      : stepFromAction(active, dx, dy);
  }

  // The mark may have stayed on a card of another tab, which can't take the focus.
  const usableMark = (): Target => usable(`.${SELECTED_MARK}`).find(isShown);

  /** After a click on the background, or when a dialog goes over a list that was loaded anew, only the mark is left. */
  function pressMarked(event: KeyboardEvent): void {
    const marked = usableMark();
    // A held key must not press the card again and again, and with the focus on some other element
    // the key belongs to that element.
    if (!marked || !isConfirmKey(event) || event.repeat || document.activeElement !== document.body) return;
    if (isAnotherOverlayOpen(document, null)) return;
    consumeKey(event);
    // The focus is put back before the click, so whatever the click opens finds it on the marked
    // control.
    focusControl(marked);
    marked.click();
  }

  const isDialogShown = (): boolean =>
    isWorldModalShown(document) ||
    elementHas(document, 'editor-campaign-dialog', 'active') ||
    elementHas(document, 'editor-terms-dialog', 'open') ||
    elementHas(document, 'editor-publish-world-dialog', 'open');

  return {
    moveWorldCardFocus,

    handleKeyboard(event) {
      if (event.defaultPrevented || hasModifier(event)) return;
      // An open dialog above the list handles its own arrows.
      if (!isMenuScreenInFront(document, 'worlds-open') || isDialogShown()) return;
      const step = STEPS.get(event.key);
      // Keys other than arrows matter just as confirmation of a marked control.
      if (!step) return pressMarked(event);
      const fromController = '_qvGamepadSynthetic' in event && Boolean(event._qvGamepadSynthetic);
      // For controller input, the focused element stands in for the event's target. The target is
      // typed as partial because a key event may come from the document, which has no `closest`.
      const target = fromController ? document.activeElement : (event.target as Partial<Element> | null);
      if (target?.closest?.('.worlds-search')) {
        // A controller has no caret to move.
        if (event.key === 'ArrowLeft' && !fromController) return;
      } else if (target?.closest?.(TEXT_ENTRY)) return;
      // Consumed even if the step leads nowhere, so the arrow doesn't scroll the page instead.
      consumeKey(event);
      moveWorldCardFocus(...step);
    },

    focusWorldCard(index = 0) {
      const cards = visibleCards();
      const focused = cards.find((card) => card === document.activeElement);
      // With three cards, index 7 gives card 2 and index -1 gives card 0. With none, the lookup is
      // undefined and nothing is focused.
      focusControl(focused ?? cards[Math.max(0, Math.min(index, cards.length - 1))]);
    },

    ensureGamepadFocus({ forceCreate = false } = {}) {
      const start = createWorld() ?? visibleCards()[0];
      if (forceCreate) return focusControl(start);
      // An existing focus on one of the controls is left alone unless `forceCreate` is set.
      if (focusedControl()) return true;
      return focusControl(usableMark() ?? start);
    },
  };
}
