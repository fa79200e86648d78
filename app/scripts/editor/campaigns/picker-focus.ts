/*
 * Works out where an arrow key takes the focus among the source tabs, the search field and the two
 * world lists, and scrolls the lists after it. A key goes through navigate, which asks destination
 * for a control, focuses it without the browser's own scroll and then reveals it. Because a redraw
 * replaces the rows, note has to run before it and the function it returns afterwards. Rows are
 * therefore remembered by id and index, not by element.
 */
import { isGamepadInUse } from '../../runtime/gamepad-layout';
import { createNavigationScroll } from '../../runtime/navigation-scroll';
import { focusInPlace, partOf, windowOf } from './elements';
import type { CampaignDialogState } from './types';
import { enabledButton, listAround, rowAround, rowId, rowLike, rowsOf } from './world-rows';

/** Where the focus goes on the worlds step, and the scrolling that keeps it in view. */
export interface PickerFocus {
  /** True when the arrow key was taken. */
  navigate(key: string, target?: Element | null): boolean;
  /** Notes the focus before the rows are replaced. Answers what puts it back, or else on a world's row. */
  note(): (hintId?: string) => void;
  /** Asked at each key: whether the focus was put after a pointer, so that nobody has seen it until this key. */
  isNewToKeys(): boolean;
  stopScrolls(): void;
}

/** A control; null when the key is taken but leads nowhere; undefined when it isn't taken. */
type Destination = HTMLElement | null | undefined;

const REVEAL_MARGIN = 24;

export function createPickerFocus(root: HTMLElement, state: CampaignDialogState): PickerFocus {
  const document = root.ownerDocument;
  const { signal } = state;
  const available = partOf(root, '#campaign-available-worlds');
  const chosen = partOf(root, '#campaign-selected-worlds');
  const search = partOf(root, '#campaign-world-search');
  const scrolls = new Map(
    [available, chosen].map((list) => [list, createNavigationScroll(windowOf(document))]),
  );
  /** Crossing between the lists comes back to where it left. */
  let returnTarget: { id: string; index: number } | null = null;
  // The id of the chosen row that last handled an arrow key, so that ArrowRight from the left list
  // can come back to it.
  let rightTarget: string | null = null;
  let isUnseen = false;

  const sourceTab = () => partOf(root, '[data-world-source][aria-selected="true"]');
  const shownSearch = () => (search.closest('[hidden]') ? null : search);
  const aboveAvailable = () => shownSearch() ?? sourceTab();
  const addableRows = () => rowsOf(available).filter((row) => enabledButton(row));

  /** False for a control outside the lists. */
  function revealControl(control: HTMLElement): boolean {
    const list = listAround(control);
    if (!list) return false;
    // The whole row is brought into view, not just its button; the load-more button has no row and
    // is revealed itself.
    scrolls.get(list)?.to(rowAround(control) ?? control, list, {
      padding: REVEAL_MARGIN,
      isCurrent: () => state.step === 'worlds' && !signal.aborted,
    });
    return true;
  }

  // From the first row, ArrowUp finds no row at index -1 and leaves the list for the search field
  // or the tab. From the last, ArrowDown tries the load-more button. ArrowLeft answers null, so
  // the key is taken without a move.
  function fromAvailableRow(key: string, row: HTMLElement): Destination {
    const rows = addableRows();
    const index = Math.max(0, rows.indexOf(row));
    if (key === 'ArrowUp') return enabledButton(rows[index - 1]) ?? aboveAvailable();
    if (key === 'ArrowDown') return enabledButton(rows[index + 1]) ?? enabledButton(available, 'more');
    if (key === 'ArrowLeft') return null;
    returnTarget = { id: rowId(row), index };
    return enabledButton(rowLike(rowsOf(chosen), rightTarget, index));
  }

  // The up and down buttons act as two stops within a row. ArrowDown on "up" moves to the same
  // row's "down", and a second ArrowDown goes on to the next row. From "remove", the vertical keys
  // stay in the column of remove buttons.
  function fromChosenRow(key: string, row: HTMLElement, action: string): Destination {
    rightTarget = rowId(row);
    if (key === 'ArrowRight') return enabledButton(row, 'remove');
    if (key === 'ArrowLeft') {
      // From "remove", ArrowLeft first returns to the row's own order buttons; from those it
      // crosses to the left list.
      const order = action === 'remove' ? (enabledButton(row, 'up') ?? enabledButton(row, 'down')) : null;
      const back = rowLike(addableRows(), returnTarget?.id ?? null, returnTarget?.index ?? 0);
      return order ?? enabledButton(back) ?? aboveAvailable();
    }
    const towards = key === 'ArrowUp' ? 'up' : 'down';
    const rows = rowsOf(chosen);
    const neighbour = rows[rows.indexOf(row) + (towards === 'up' ? -1 : 1)];
    if (action === 'remove') return enabledButton(neighbour, 'remove');
    return action === towards ? enabledButton(neighbour) : enabledButton(row, towards);
  }

  function destination(key: string, from: Element): Destination {
    const row = rowAround(from);
    const action = from.getAttribute('data-world-action');
    if (row && action) return action === 'add' ? fromAvailableRow(key, row) : fromChosenRow(key, row, action);
    if (from === search && key === 'ArrowUp') return sourceTab();
    if (from === search && key === 'ArrowDown') return enabledButton(available);
    if (from.hasAttribute('data-world-source') && key === 'ArrowDown')
      return shownSearch() ?? enabledButton(available, 'add');
    // ArrowLeft and ArrowRight in the search field end here, which leaves them to move the text
    // cursor.
    return undefined;
  }

  function refocus(control: HTMLElement | null): void {
    if (!control) return;
    focusInPlace(control);
    // Has to follow the focus call, whose focusin event clears the mark through the listener
    // below. A focus without a visible ring, and with no gamepad in use, counts as unseen, and the
    // list is then not scrolled to it.
    isUnseen = !control.matches(':focus-visible') && !isGamepadInUse(document);
    if (!isUnseen) revealControl(control);
  }

  // A wheel turn or a press on a list takes over from a scroll that is still running there.
  for (const [list, scroll] of scrolls)
    for (const type of ['wheel', 'pointerdown'])
      list.addEventListener(type, scroll.stop, { signal, passive: true });
  root.addEventListener('focusin', () => (isUnseen = false), { signal });
  // Default handling is prevented just for a control inside a list; for others revealControl
  // answers false and the event goes its usual way.
  root.addEventListener(
    'qv-modal-scroll',
    (event) => revealControl(event.target as HTMLElement) && event.preventDefault(),
    { signal },
  );

  return {
    navigate(key, target) {
      const from = target ?? document.activeElement;
      if (state.step !== 'worlds' || state.busy || !from || !/^Arrow(Up|Down|Left|Right)$/.test(key))
        return false;
      const control = destination(key, from);
      if (control) {
        focusInPlace(control);
        if (!revealControl(control)) control.scrollIntoView({ block: 'nearest' });
      }
      // Null counts as taken, undefined does not: see Destination.
      return control !== undefined;
    },

    note() {
      const focused = document.activeElement;
      const list = listAround(focused);
      // With the focus outside both lists, it moves just when the hint names a row that is there
      // after the redraw. Otherwise it is left alone.
      if (!focused || !list)
        return (hintId) => refocus(enabledButton(rowsOf(root).find((row) => rowId(row) === hintId)));
      // The load-more button counts as the place after the last row.
      const row = rowAround(focused);
      // Read now, while the old rows are still in the list; afterwards this row's position could
      // no longer be found.
      const index = row ? rowsOf(list).indexOf(row) : rowsOf(list).length;
      const action = focused.getAttribute('data-world-action') ?? undefined;
      return () => {
        // Tries the same action on the row that takes the old one's place, then that row's default
        // button, then either list, then the tab. A row moved to the top may have lost its "up"
        // button, for example, but keeps the focus through the second choice.
        const heir = rowLike(rowsOf(list), row && rowId(row), index);
        refocus(
          enabledButton(heir, action) ??
            enabledButton(heir) ??
            enabledButton(available) ??
            enabledButton(chosen) ??
            sourceTab(),
        );
      };
    },

    isNewToKeys() {
      // Reading clears the mark, so a single key gets the answer true for each unseen placement.
      const wasUnseen = isUnseen;
      isUnseen = false;
      return wasUnseen;
    },

    stopScrolls() {
      for (const scroll of scrolls.values()) scroll.stop();
    },
  };
}
