/*
 * Turns keys and controller input into moves between the world cards, scrolling and changes of
 * tab. A key is offered to the grid of worlds first, then up and down scroll the board, and what
 * is left may change the tab. The controller's buttons are sent out as keys through dispatchKey,
 * while its stick pushes the scroll directly.
 */
import { findStartScreen, isStartScreenShown } from '../../menu/child-screens';
import { consumeKey, hasModifier, isConfirmKey } from '../../runtime/dialog-keys';
import { PAD_AXIS, PAD_BUTTON } from '../../runtime/gamepad-layout';
import { isControllerKeyEvent } from '../../runtime/gameplay-keys';
import { rankingsModeBeside } from './rankings-modes';
import type { RankingsScroll } from './rankings-scroll';
import type { RankingsView } from './rankings-view';
import { type RankingsVisit, showsCommunityWorld } from './rankings-visit';

export interface RankingsControllerDeps {
  buttonEdge(pad: Gamepad, index: number): boolean;
  dispatchKey(key: string): void;
  deadZone: number;
}

export interface RankingsControlsDeps extends RankingsControllerDeps {
  document: Document;
  visit: RankingsVisit;
  view: RankingsView;
  scroll: RankingsScroll;
  isOpen(): boolean;
}

/** The screen under the player's keys and controller. */
export interface RankingsControls {
  /** Leaves to others what it doesn't take, the way back among them. */
  handleKey(event: KeyboardEvent): void;
  /** True while the screen is open. */
  handleGamepad(pad: Gamepad): boolean;
}

/**
 * Has to match the number of cards in a row on the screen, since up and down move by this many
 * places in the flat list of cards.
 */
const GRID_COLUMNS = 4;
const STICK_SPEED = 1250;

const GRID_STEPS: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -GRID_COLUMNS,
  ArrowDown: GRID_COLUMNS,
};
const PAD_ARROWS = [
  [PAD_BUTTON.up, 'ArrowUp'],
  [PAD_BUTTON.down, 'ArrowDown'],
  [PAD_BUTTON.left, 'ArrowLeft'],
  [PAD_BUTTON.right, 'ArrowRight'],
] as const;

export function createRankingsControls(deps: RankingsControlsDeps): RankingsControls {
  const { document, visit, view, scroll } = deps;

  const isGridShown = () =>
    visit.mode === 'community' && !visit.communityWorld && !visit.isLoading && !visit.isSwitching;

  function moveInGrid(cards: readonly HTMLElement[], card: HTMLElement | null, key: string): void {
    if (!card) {
      cards[0]?.focus();
      return;
    }
    const index = cards.indexOf(card);
    // The top row has nothing above it, so up leaves the grid for the community tab.
    if (key === 'ArrowUp' && index < GRID_COLUMNS) {
      view.tab('community')?.focus({ preventScroll: true });
      return;
    }
    // Clamped to the list: with 10 cards, down from index 7 aims at 11 and lands on 9, and left
    // from 0 stays on 0. Right from 3 goes to 4, the start of the next row.
    const target = cards[Math.min(cards.length - 1, Math.max(0, index + GRID_STEPS[key]!))];
    target?.focus({ preventScroll: true });
    target?.scrollIntoView({ block: 'nearest' });
  }

  /** False for a key that isn't the grid's. */
  function takeGridKey(event: KeyboardEvent, target: Element | null): boolean {
    if (!isGridShown()) return false;
    const cards = [...(view.body()?.querySelectorAll<HTMLElement>('.rankings-world-option') ?? [])];
    const card = target?.closest<HTMLElement>('.rankings-world-option') ?? null;
    const isInGrid = card !== null && cards.includes(card);
    // From outside the cards only the down arrow is taken, and it enters at the first card; other
    // keys go on to the scrolling and the tabs.
    if (!isInGrid && (event.key !== 'ArrowDown' || cards.length === 0)) return false;
    const isConfirm = isConfirmKey(event);
    if (!isConfirm && !(event.key in GRID_STEPS)) return false;
    consumeKey(event);
    scroll.noteUser();
    // A held key is consumed but moves nothing, so one press is one step or one click.
    if (event.repeat) return true;
    if (isConfirm) card?.click();
    else moveInGrid(cards, isInGrid ? card : null, event.key);
    return true;
  }

  return {
    handleKey(event) {
      const isShown = isStartScreenShown(findStartScreen(document));
      if (!deps.isOpen() || !isShown || hasModifier(event)) return;
      // A controller's keys come from nowhere: they are for what has the focus.
      const target = isControllerKeyEvent(event) ? document.activeElement : (event.target as Element | null);
      if (takeGridKey(event, target)) return;

      const { key } = event;
      if (key === 'ArrowUp' || key === 'ArrowDown') {
        consumeKey(event);
        if (!event.repeat) scroll.jump(key === 'ArrowUp' ? -1 : 1);
        return;
      }
      const tab = target?.closest?.<HTMLElement>('.rankings-mode-option') ?? null;
      const isSideways = key === 'ArrowLeft' || key === 'ArrowRight';
      // Left and right work wherever the focus is, but a confirm key needs a tab under it.
      // Returning before consumeKey leaves the event to other listeners.
      if (showsCommunityWorld(visit) || !(isSideways || (tab && isConfirmKey(event)))) return;
      consumeKey(event);
      if (event.repeat) return;
      // Clicks the neighbouring tab instead of setting the mode, so the keys take the same way as
      // a pointer.
      if (isSideways) view.tab(rankingsModeBeside(visit.mode, key === 'ArrowLeft' ? -1 : 1))?.click();
      else tab?.click();
    },

    handleGamepad(pad) {
      if (!deps.isOpen() || !view.body()) return false;
      // All are read, so that none fires later.
      const pressed = PAD_ARROWS.filter(([button]) => deps.buttonEdge(pad, button))[0];
      if (pressed) {
        const [button, key] = pressed;
        const isSideways = button === PAD_BUTTON.left || button === PAD_BUTTON.right;
        // A sideways press while a single world's board is shown sends no key, yet the input
        // counts as taken.
        if (!isSideways || !showsCommunityWorld(visit)) deps.dispatchKey(key);
        return true;
      }
      if (isGridShown() && deps.buttonEdge(pad, PAD_BUTTON.a)) {
        deps.dispatchKey('Enter');
        return true;
      }
      // A missing axis gives NaN, which becomes 0 and so no movement.
      const tilt = Number(pad.axes[PAD_AXIS.leftY]) || 0;
      if (Math.abs(tilt) >= deps.deadZone) {
        // A tilt of 0.5 gives 625, and the clamp keeps the value within 1250 either way. The dead
        // zone is a threshold and isn't subtracted from the tilt.
        scroll.addMomentum(Math.min(1, Math.max(-1, tilt)) * STICK_SPEED, { replace: true });
      }
      return true;
    },
  };
}
