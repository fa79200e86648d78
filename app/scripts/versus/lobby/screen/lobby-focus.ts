/*
 * Keeps one control of the lobby selected, marks it with a class, scrolls it into view and works
 * out which controls keys and controller can reach. The selection lives in the closure and is
 * separate from the platform's focus: focusControl sets the selection and then moves the focus,
 * while follow takes the selection from a focus that has already moved. Controls and bands are
 * read from the page at each call, so a redraw can't leave a stale list behind. A band is one row
 * of controls, and the bands stand in the order in which they are moved through.
 */
import { createNavigationScroll } from '../../../runtime/navigation-scroll';
import type { LobbyContext } from '../lobby-context';
import { all } from './screen-parts';

export const FOCUS_MARK = 'vs-focus';
const CONTROLS = 'button, input, [role="button"], [data-nav-control]';
const LIST_MARGIN_PX = 8;
const SLOT_MARGIN_PX = 18;
/**
 * The keys are the values of state.roomView, because roomBands looks up its selector with it.
 */
const PANEL_BANDS = {
  guests: '.vs-room-slot',
  rules: '.vs-rule-row',
  quickMessages: '.vs-quick-slot',
} as const;

type MaybeNode = HTMLElement | null | undefined;

/** The selected control, and the controls that keys and controller move between. */
export interface LobbyFocus {
  selected(): HTMLElement | null;
  enabled(node: MaybeNode): boolean;
  /** Without a scope: those of the dialog that is shown, else of the whole screen. */
  controls(scope?: Element | null): HTMLElement[];
  center(node: Element): { x: number; y: number };
  /** The one nearest to the selected control along the axis. */
  nearest(nodes: readonly HTMLElement[], axis: 'x' | 'y'): HTMLElement | undefined;
  discoveryBands(): HTMLElement[][];
  roomBands(): HTMLElement[][];
  switchRoomTab(tabs: readonly HTMLElement[], direction: number): void;
  focusControl(node: MaybeNode): void;
  /** The same after a redraw, which takes the platform's focus from nothing that lies in front of the lobby. */
  reselect(node: MaybeNode): void;
  /** The platform's focus has come to this element. */
  follow(node: HTMLElement): void;
  forget(): void;
  stopScrolling(): void;
}

function center(node: Element): { x: number; y: number } {
  const { left, top, width, height } = node.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}

/**
 * An element that isn't laid out, such as one under display: none, has no client rects. The
 * closest test also rules out a control whose ancestor is hidden or inert.
 */
const enabled = (node: MaybeNode): boolean =>
  node != null &&
  !node.matches(':disabled') &&
  node.getClientRects().length > 0 &&
  !node.closest('[hidden], [inert]');

export function createLobbyFocus(lobby: LobbyContext): LobbyFocus {
  const { bridge, state } = lobby;
  const { environment } = bridge;
  const scrolling = createNavigationScroll({
    requestAnimationFrame: (step) => environment.requestFrame(step),
    cancelAnimationFrame: (frame) => environment.cancelFrame(frame),
    performance: environment.performance,
  });
  let selected: HTMLElement | null = null;

  // The first layer that is shown wins, so the exit question comes before the email dialog and the
  // duel popover.
  function currentScope(): HTMLElement | null {
    if (!state.screen) return null;
    const { exitLayer, emailLayer, duelPopover, root } = state.screen;
    return [exitLayer, emailLayer, duelPopover].find((layer) => !layer.hidden) ?? root;
  }

  // The default applies only when the scope is left out. A null scope, as when no screen is
  // mounted, gives an empty list.
  const controls = (scope: Element | null = currentScope()) =>
    scope ? all(scope, CONTROLS).filter(enabled) : [];
  const find = (selector: string) => (state.screen ? all(state.screen.root, selector) : []);
  // Rows without a usable control are dropped, so a move between bands can't end in an empty one.
  const bandsOf = (selector: string) =>
    find(selector)
      .map((row) => controls(row))
      .filter((band) => band.length > 0);
  const singleBands = (selector: string) =>
    find(selector)
      .filter(enabled)
      .map((node) => [node]);

  function unmark(): void {
    for (const node of find(`.${FOCUS_MARK}`)) node.classList.remove(FOCUS_MARK);
  }

  /** False for a control outside the list and the slots. */
  function scrollListControlIntoView(node: HTMLElement): boolean {
    const { screen } = state;
    if (screen?.scroll.contains(node)) scrolling.to(node, screen.scroll, { padding: LIST_MARGIN_PX });
    else if (screen?.roomSlots.contains(node)) {
      // Brings the whole slot into view, not just the control inside it.
      scrolling.to(node.closest('.vs-room-slot') ?? node, screen.roomSlots, { padding: SLOT_MARGIN_PX });
    } else return false;
    return true;
  }

  function takeKeys(node: HTMLElement): void {
    const field = environment.document.activeElement?.closest('input');
    // Leaves a text field when the selection goes elsewhere, or typed keys would still land in it.
    if (field !== node) field?.blur();
    // A field takes the keys only on Enter.
    if (!node.matches('input')) node.focus({ preventScroll: true });
  }

  // With null it clears mark, selection and tooltip. With takesKeys false it selects and marks the
  // control but leaves the platform's focus where it is.
  function focusControl(node: MaybeNode, takesKeys = true): void {
    unmark();
    selected = node ?? null;
    lobby.tooltip.show(null);
    if (!node) return;
    if (!scrollListControlIntoView(node)) node.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    if (takesKeys) takeKeys(node);
    // Last, because the arriving focus takes the marks away.
    node.classList.add(FOCUS_MARK);
    lobby.tooltip.show(node);
  }

  return {
    selected: () => selected,
    enabled,
    controls,
    center,
    focusControl,
    reselect(node) {
      const { activeElement, body } = environment.document;
      // Focus on the body means that nothing holds it, as happens when a redraw removes the
      // focused element, so it may be taken back. Focus elsewhere outside the root is left alone.
      focusControl(node, activeElement === body || state.screen?.root.contains(activeElement));
    },
    stopScrolling: scrolling.stop,

    nearest(nodes, axis) {
      if (!selected) return nodes[0];
      const from = center(selected)[axis];
      const distance = (node: HTMLElement) => Math.abs(center(node)[axis] - from);
      // Sorts a copy, since the nodes are readonly. With the selected centre at 100 and others at
      // 40, 130 and 170, the distances are 60, 30 and 70, so the second wins; on a tie the earlier
      // node does.
      return [...nodes].sort((a, b) => distance(a) - distance(b))[0];
    },

    discoveryBands: () => [
      ...bandsOf('.vs-search-row, .vs-tabs, .vs-player, .vs-message'),
      ...singleBands('.vs-more'),
    ],
    roomBands: () => [
      ...bandsOf(`.vs-room-tabs, ${PANEL_BANDS[state.roomView]}`),
      ...singleBands('.vs-room-challenge button'),
    ],

    switchRoomTab(tabs, direction) {
      const from =
        selected && tabs.includes(selected)
          ? tabs.indexOf(selected)
          : tabs.findIndex((tab) => tab.dataset.roomView === state.roomView);
      // A step left from the first tab, 0 - 1, leaves the room for the requests tab of the list. A
      // step past the last tab finds nothing and changes nothing.
      const tab =
        from + direction < 0 ? find('[data-view="requests"]').find(enabled) : tabs[from + direction];
      if (!tab) return;
      focusControl(tab);
      tab.click();
    },

    follow(node) {
      // Without a controller, a focus that arrives by itself clears the mark; focusControl puts it
      // back for its own moves.
      if (!bridge.gamepad()) unmark();
      selected = node;
      lobby.tooltip.show(node);
      if (state.screen?.roomSlots.contains(node)) scrollListControlIntoView(node);
    },

    forget() {
      selected?.classList.remove(FOCUS_MARK);
      selected = null;
    },
  };
}
