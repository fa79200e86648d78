/*
 * Opens, moves, places and closes the practice popover that belongs to the session's selection.
 * From one level to the next the open popover travels along, and otherwise everything is cleared
 * and the selected one opened anew. A world's popover sits in the browser's top layer and is
 * placed by a frame loop that follows its card. The handle of that loop and the index of the
 * chosen button live in the session, so other code can share them.
 */
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { CampaignSessionState } from '../../campaign-session-state';
import {
  cardOfWorld,
  cardsIn,
  MAP_CLASS,
  mapScreen,
  mapViewport,
  stepOfLevel,
  stepsIn,
  unmark,
} from '../map-hooks';
import { prefersReducedMotion } from '../reduced-motion';
import type { CampaignPracticePopoverView } from '../types';

export interface CampaignPracticePopoverViewDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame' | 'cancelTimeout'> {
  session: CampaignSessionState;
  /** Of the page's surface; 1 when it isn't set. */
  getBodyScale(): number;
  isPracticeMode(): boolean;
}

const OPEN = 'is-keyboard-open';
const SELECTED = 'is-selected';
/** The world's popover overlaps its card by this much. */
const CARD_OVERLAP = 40;
const BREATH = 1.025;
/**
 * What syncWorldPosition writes and clear takes away. A property added there has to be added here,
 * or it stays on the closed popover.
 */
const PLACEMENT = [
  'position',
  'left',
  'top',
  'right',
  'bottom',
  '--practice-world-viewport-scale',
  '--practice-world-viewport-breath-scale',
];
const CONTENT_MOTION: Keyframe[] = [
  { opacity: 0.25, translate: '0 5px' },
  { opacity: 1, translate: '0 0' },
];

const isLocked = (element: Element): boolean => element.classList.contains('is-locked');
const isButton = (element: Element): boolean => element.classList.contains(MAP_CLASS.popoverButton);

function isShown(popover: HTMLElement): boolean {
  try {
    // A browser that doesn't know this selector throws, and the popover then counts as closed.
    return popover.matches(':popover-open');
  } catch {
    return false;
  }
}

/** Keeps one popover open: that of the selection. */
export function createCampaignPracticePopoverView(
  deps: CampaignPracticePopoverViewDeps,
): CampaignPracticePopoverView {
  const { document, session } = deps;

  const worldPopovers = () => [
    ...(mapViewport(document)?.querySelectorAll<HTMLElement>(`.${MAP_CLASS.worldPopover}`) ?? []),
  ];
  // Direct children are searched, and the message of a locked step is left out, so a locked step
  // has no popover to travel to.
  const levelPopover = (step: Element) =>
    step.querySelector<HTMLElement>(`:scope > .${MAP_CLASS.popover}:not(.is-locked-popover)`);
  const selectedStep = () => stepOfLevel(mapViewport(document), session.practiceSelectedGlobalLevel);
  const selectedCard = () => cardOfWorld(mapViewport(document), session.selectedWorldId);

  function setInputMode(mode: 'keyboard' | 'pointer'): void {
    const screen = deps.isPracticeMode() && mapScreen(document);
    if (!screen) return;
    screen.classList.toggle('is-keyboard-mode', mode === 'keyboard');
    screen.classList.toggle('is-pointer-mode', mode !== 'keyboard');
  }

  function syncAction(): void {
    const selected = session.practiceSelectionKind === 'world' ? selectedCard() : selectedStep();
    const buttons = [
      ...(selected?.querySelectorAll<HTMLButtonElement>(`.${MAP_CLASS.popoverButton}`) ?? []),
    ].filter((button) => !button.disabled);
    if (buttons.length === 0) return;
    // With one button and an index of 1, the index becomes 0 and is written back, so that starting
    // follows the button that is marked.
    const chosen = Math.min(Math.max(0, session.practicePopoverActionIdx), buttons.length - 1);
    session.practicePopoverActionIdx = chosen;
    buttons.forEach((button, index) => {
      button.classList.toggle(SELECTED, index === chosen);
    });
  }

  /** The popover goes with the selection. Its buttons stay the same, and so does the chosen one. */
  function travel(from: HTMLElement, to: HTMLElement): boolean {
    const popover = levelPopover(from);
    const target = levelPopover(to);
    if (!popover || !target) return false;
    // The copy keeps the old step supplied with a popover of its own. It has to be taken before
    // the content below changes, or it would show the new level there.
    from.append(popover.cloneNode(true));
    // Copied into an array, since children is a live list that shrinks as its elements move over.
    const content = [...target.children].filter((child) => !isButton(child));
    // The buttons are the same nodes as before, while title, name and sketch come from the
    // target's popover, which is then replaced.
    popover.replaceChildren(...content, ...[...popover.children].filter(isButton));
    target.replaceWith(popover);
    from.classList.remove(OPEN);
    to.classList.add(OPEN);
    if (!prefersReducedMotion(document)) {
      for (const element of content) element.animate?.(CONTENT_MOTION, { duration: 190, easing: 'ease-out' });
    }
    syncAction();
    return true;
  }

  /** False when the popover has to be opened anew. */
  function followSelection(): boolean {
    // Worlds are left out because their popovers are shown through showPopover and need placing.
    if (!deps.isPracticeMode() || session.practiceSelectionKind !== 'level') return false;
    const step = selectedStep();
    const open = stepsIn(mapViewport(document)).find(({ classList }) => classList.contains(OPEN));
    if (!step || !open || isLocked(step)) return false;
    // Travelling can still fail when one of the two steps has no popover, and that also leads to a
    // fresh opening.
    if (open !== step) return travel(open, step);
    syncAction();
    return true;
  }

  function syncWorldPosition(): void {
    // The frame behind this handle has already run. If the popover is closed by now, the loop ends
    // here with no stale handle left.
    session.practicePopoverPositionRaf = 0;
    const popover = worldPopovers().find(isShown);
    const card = popover?.closest(`.${MAP_CLASS.card}`);
    if (!popover || !card) return;
    // A scale of 0 or NaN counts as 1, and the lower bound keeps it positive.
    const scale = Math.max(0.01, deps.getBodyScale() || 1);
    const { left, width, top } = card.getBoundingClientRect();
    const { style } = popover;
    style.setProperty('--practice-world-viewport-scale', String(scale));
    style.setProperty('--practice-world-viewport-breath-scale', String(scale * BREATH));
    style.position = 'fixed';
    style.left = `${left + width / 2}px`;
    // With the card's top at 300, a scale of 0.5 and a popover 200 high: 300 + 20 - 200 = 120.
    style.top = `${top + CARD_OVERLAP * scale - popover.offsetHeight}px`;
    style.right = 'auto';
    style.bottom = 'auto';
    // Runs again with each frame, so the popover stays with its card while the map moves.
    session.practicePopoverPositionRaf = deps.requestFrame(syncWorldPosition);
  }

  function stopPositioning(): void {
    deps.cancelFrame(session.practicePopoverPositionRaf);
    session.practicePopoverPositionRaf = 0;
  }

  function showWorld(card: HTMLElement): boolean {
    const popover = card.querySelector<HTMLElement>(`.${MAP_CLASS.worldPopover}`);
    if (!popover || typeof popover.showPopover !== 'function') return false;
    if (!isShown(popover)) {
      try {
        popover.showPopover();
      } catch {
        // Showing throws, for example, when the element has left the page. The caller learns that
        // nothing opened.
        return false;
      }
    }
    // A loop that is still running has to end first. Otherwise two would run, and the session
    // would hold the handle of just one.
    stopPositioning();
    syncWorldPosition();
    return true;
  }

  function clear(): void {
    deps.cancelTimeout(session.practicePopoverTimer);
    session.practicePopoverTimer = null;
    // Stopped before the styles are removed, or a pending frame could write them again.
    stopPositioning();
    for (const popover of worldPopovers()) {
      if (isShown(popover)) {
        try {
          popover.hidePopover();
        } catch {
          // It has left the page meanwhile.
        }
      }
      // Removed from hidden popovers too, since one may have been closed elsewhere with its
      // placement still on it.
      for (const property of PLACEMENT) popover.style.removeProperty(property);
    }
    const map = mapViewport(document);
    unmark([...stepsIn(map), ...cardsIn(map)], OPEN);
  }

  return {
    setInputMode,
    syncAction,
    syncWorldPosition,
    showWorld,
    clear,

    showKeyboard() {
      setInputMode('keyboard');
      if (followSelection()) return;
      // Comes before the check of the mode, so a call outside practice still closes what was open.
      clear();
      if (!deps.isPracticeMode()) return;
      const isWorld = session.practiceSelectionKind === 'world';
      const selected = isWorld ? selectedCard() : selectedStep();
      // A locked selection ends with everything closed.
      if (!selected || isLocked(selected)) return;
      if (isWorld) {
        // The card takes over the selected mark from the steps of its route.
        unmark(stepsIn(selected.closest(`.${MAP_CLASS.route}`)), SELECTED);
        selected.classList.add(SELECTED);
      }
      selected.classList.add(OPEN);
      if (isWorld) showWorld(selected);
      // Comes last because it marks a button in the popover of the selection and fits the index to
      // the buttons found there.
      syncAction();
    },
  };
}
