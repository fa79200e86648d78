/*
 * Places the screen's one tooltip above a control and links the two for screen readers. Its target
 * is remembered even while it is cut off in the list, so place can try again after scrolling by
 * showing the same node once more.
 */
import { clamp } from '../../../rules/numbers';
import type { LobbyContext } from '../lobby-context';
import { logicalBox } from './screen-parts';

const EDGE_PX = 12;
const GAP_PX = 13;
const THUMB_PX = 22;

/** The screen's one tooltip. */
export interface LobbyTooltip {
  target(): HTMLElement | null;
  /** Hides it when the node has none to show. */
  show(node: HTMLElement | null | undefined): void;
  /** After its target has moved. */
  place(): void;
}

/**
 * The thumb's centre travels from 11 px to the width less 11 px. At a quarter of a 200 px slider
 * that is 11 + 0.25 * 178 = 55.5. When min equals max the division gives NaN, and the share
 * becomes 0.
 */
function anchorOffset(node: HTMLElement, width: number): number {
  if (!node.matches('input[type="range"]')) return width / 2;
  const { value, min, max } = node as HTMLInputElement;
  const share = (Number(value) - Number(min)) / (Number(max) - Number(min)) || 0;
  return THUMB_PX / 2 + clamp(share, 0, 1) * (width - THUMB_PX);
}

function isCutOff(node: HTMLElement, scroll: HTMLElement): boolean {
  if (!scroll.contains(node)) return false;
  const box = node.getBoundingClientRect();
  const area = scroll.getBoundingClientRect();
  return box.top < area.top || box.bottom > area.bottom;
}

export function createLobbyTooltip(lobby: LobbyContext): LobbyTooltip {
  const { state } = lobby;
  let tooltipTarget: HTMLElement | null = null;

  function show(node: HTMLElement | null | undefined): void {
    tooltipTarget?.removeAttribute('aria-describedby');
    tooltipTarget = null;
    if (!state.screen) return;
    const { root, tooltip, scroll, duelPopover } = state.screen;
    const text = node?.dataset.tooltip;
    tooltip.hidden = true;
    if (!node || !text || !state.open || !duelPopover.hidden || !lobby.focus.enabled(node)) return;
    // A row that is still scrolling into view gets its tooltip when it has arrived.
    tooltipTarget = node;
    if (isCutOff(node, scroll)) return;

    // Filled and shown before it is measured, since a hidden element has no size.
    tooltip.textContent = text;
    tooltip.hidden = false;
    const box = logicalBox(node, root);
    const anchor = box.left + anchorOffset(node, box.width);
    const width = tooltip.offsetWidth;
    // With a root of 1000, a tooltip of 200 and an anchor at 50, the left edge is held at 12
    // instead of -50, and the arrow moves to 38 to keep pointing at the control.
    const left = clamp(anchor - width / 2, EDGE_PX, root.offsetWidth - width - EDGE_PX);
    tooltip.style.left = `${left}px`;
    tooltip.style.top = `${box.top - GAP_PX - tooltip.offsetHeight}px`;
    tooltip.style.setProperty('--vs-arrow-x', `${anchor - left}px`);
    node.setAttribute('aria-describedby', tooltip.id);
  }

  return { target: () => tooltipTarget, show, place: () => show(tooltipTarget) };
}
