/*
 * Builds the popup's elements for one board cell, places them beside that cell, and takes back a
 * size that was shown but not stored. Opening gathers three sections: the offered blocks, the
 * details that fit the cell's value, and the removal. Their controls are joined into one list, and
 * the pointer handlers report a control by its index in it. Buttons act through select and
 * activate in the deps, while the size slider stores its value itself through setBlackHoleSize.
 * Placing needs the popup's measured size, so it comes after open has attached the popup to the
 * screen.
 */
import { BOARD_FLIP_INTERVALS, boardFlipInterval } from '../../game/blocks/board-flip/timing';
import type { BlockType } from '../../game/board/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import { authoredCellDetails } from '../../rules/authored-cell';
import { cellHiddenRewardType, editorCellType } from '../../rules/authored-cell-rules';
import { BOARD_FLIP_TYPE, isBrickBlockType, isBrickHiddenRewardType } from '../../rules/block-table';
import { BRICK_COLOR_IDS } from '../../rules/brick-colors';
import { onPointed } from '../../runtime/hidden-pointer';
import { isEditorBlackHole } from '../board/black-hole-layout';
import { brickDetailsOf } from '../board/cell-values';
import type { EditorCell } from '../document/types';
import { edgesWithin, sizeOf } from '../edges';
import { sizeEditorBlackHolePreview } from '../grid/black-hole-preview';
import { type CellDetailSetters, type ClockInterval, storedBlackHoleSize } from './cell-details';
import type { RecentChoice } from './history';
import { CONTROLS_PER_ROW, type PopupAction, type PopupControl, placePopup } from './popup-layout';

const CLOCK_INTERVALS: readonly ClockInterval[] = ['random', ...BOARD_FLIP_INTERVALS];
/**
 * More than a style: open looks for this class to decide which control is highlighted first.
 */
const CURRENT_MARK = 'current';
const REMOVE_TEXT = {
  selection: 'editor.recentDeleteMany',
  object: 'editor.recentRemoveObject',
  block: 'editor.recentDelete',
} as const;

export interface EditorRecentPopupViewDeps
  extends Pick<BlockPreviewMarkup, 'blockPreviewMarkupForType'>,
    Pick<CellDetailSetters, 'maxBlackHoleSize' | 'setBlackHoleSize'> {
  readonly document: Document;
  translate(key: string): string;
  blockLabel(type: BlockType): string;
  brickColorLabel(color: string): string;
  canUseBlock(cell: HTMLElement, type: BlockType): boolean;
  cellValue(cell: HTMLElement): EditorCell | undefined;
  selectionSize(cell: HTMLElement): number;
  /** Highlights the control of this index. */
  select(index: number): void;
  activate(): void;
  close(): void;
}

export interface OpenRecentPopup {
  overlay: HTMLElement;
  popup: HTMLElement;
  controls: PopupControl[];
  /** The control to highlight first; null when all are disabled. */
  firstEnabled: number | null;
}

export interface EditorRecentPopupView {
  /** Null without the editor's screen. */
  open(cell: HTMLElement, choices: readonly RecentChoice[]): OpenRecentPopup | null;
  position(popup: HTMLElement, cell: HTMLElement): void;
  /** Takes back a black hole's size that the slider only showed. */
  restore(cell: HTMLElement): void;
}

/** A part of the popup, and the controls in it. */
interface Section {
  /**
   * These go into the popup in order and include separators and headings, while controls holds
   * just what can be highlighted.
   */
  nodes: HTMLElement[];
  controls: PopupControl[];
}

export function createEditorRecentPopupView(deps: EditorRecentPopupViewDeps): EditorRecentPopupView {
  const { document, translate } = deps;
  const editorScreen = () => document.getElementById('editor-screen');

  // The name becomes the class that other code looks for: restore finds the slider by the name
  // 'size'. Strings in the content are appended as text, not parsed as markup.
  function part<Tag extends keyof HTMLElementTagNameMap>(
    tag: Tag,
    name: string,
    ...content: (Node | string)[]
  ) {
    const element = document.createElement(tag);
    element.className = `editor-recent-${name}`;
    element.append(...content);
    return element;
  }

  function button(action: PopupAction, label: string, { current = false, disabled = false }): PopupControl {
    const element = part('button', action.kind);
    element.type = 'button';
    element.title = label;
    element.setAttribute('aria-label', label);
    element.classList.toggle(CURRENT_MARK, current);
    // Not `disabled`: it must take the highlight and the focus, to answer with a shake.
    if (disabled) element.setAttribute('aria-disabled', 'true');
    return { element, action };
  }

  function rowsOf(kind: PopupAction['kind'], controls: PopupControl[]): Section {
    const grid = part('div', 'grid', ...controls.map(({ element }) => element));
    // The same number that verticalNeighbour uses to split the rows, so an arrow key lands where
    // the eye expects. A grid laid out with another width would break that.
    grid.style.setProperty('--per-row', String(CONTROLS_PER_ROW[kind]));
    return { nodes: [grid], controls };
  }

  const headed = (key: string, { nodes, controls }: Section): Section => ({
    nodes: [part('hr', 'separator'), part('div', 'heading', translate(key)), ...nodes],
    controls,
  });

  function choiceButton(cell: HTMLElement, choice: RecentChoice): PopupControl {
    const { blockIdx, details } = choice;
    const color = details?.brickColor ? ` — ${deps.brickColorLabel(details.brickColor)}` : '';
    const disabled = !deps.canUseBlock(cell, blockIdx);
    const control = button({ kind: 'block', choice }, deps.blockLabel(blockIdx) + color, { disabled });
    control.element.append(preview(choice));
    return control;
  }

  function preview({ blockIdx, details }: RecentChoice): HTMLElement {
    const element = part('span', 'preview');
    element.innerHTML = deps.blockPreviewMarkupForType(blockIdx, { details });
    return element;
  }

  // The stored interval is in milliseconds and the button shows seconds: 30000 gives the text 30
  // and the label "30 s". A clock without a usable interval counts as random, so the "?" button is
  // then the current one.
  function clockButton(interval: ClockInterval, value: EditorCell | undefined): PopupControl {
    const stored = boardFlipInterval(authoredCellDetails(value)?.boardFlipIntervalMs) ?? 'random';
    const seconds = interval === 'random' ? null : interval / 1000;
    const label = seconds ? `${seconds} s` : translate('editor.clockRandom');
    const control = button({ kind: 'clock', interval }, label, { current: interval === stored });
    control.element.textContent = String(seconds ?? '?');
    return control;
  }

  function colorButton(color: string, brick: EditorCell | undefined): PopupControl {
    const current = color === brickDetailsOf(brick)?.brickColor;
    const control = button({ kind: 'color', color }, deps.brickColorLabel(color), { current });
    // The preview draws the cell's own type in the offered colour, so different kinds of brick get
    // different pictures.
    control.element.append(preview({ blockIdx: editorCellType(brick), details: { brickColor: color } }));
    return control;
  }

  function sizeSlider(cell: HTMLElement): Section {
    const slider = part('input', 'size');
    const readout = part('output', 'readout');
    Object.assign(slider, { type: 'range', min: '1', max: String(deps.maxBlackHoleSize(cell)), step: '1' });
    slider.classList.add(CURRENT_MARK);
    slider.setAttribute('aria-label', translate('editor.blackHoleInitialSize'));

    function show(wanted: number): number {
      // The maximum is asked for at each call, since it depends on the cell's present state. With
      // a maximum of 3, a wanted 5 becomes 3. The lower bound is applied last, so the result is at
      // least 1 even if the maximum were 0.
      const size = Math.max(1, Math.min(deps.maxBlackHoleSize(cell), wanted));
      slider.value = String(size);
      readout.textContent = `${size} × ${size}`;
      return size;
    }

    show(storedBlackHoleSize(deps.cellValue(cell)));
    // Dragging only shows a size: the preview on the board follows, but the cell's value stays.
    // The change event below stores it. Closing between the two is what restore is for.
    slider.addEventListener('input', () => sizeEditorBlackHolePreview(cell, show(Number(slider.value))));
    slider.addEventListener('change', () => deps.setBlackHoleSize(cell, Number(slider.value)));
    return {
      nodes: [part('div', 'slider', slider, readout)],
      controls: [{ element: slider, action: { kind: 'size' } }],
    };
  }

  // At most one kind of detail is offered. A cell that is neither a black hole, a clock nor a
  // brick, such as an empty one, gets an empty section without a heading.
  function detailSection(cell: HTMLElement): Section {
    const value = deps.cellValue(cell);
    const type = editorCellType(value);
    if (isEditorBlackHole(value)) return headed('editor.blackHoleInitialSize', sizeSlider(cell));
    if (type === BOARD_FLIP_TYPE) {
      const buttons = CLOCK_INTERVALS.map((interval) => clockButton(interval, value));
      return headed('editor.clockInterval', rowsOf('clock', buttons));
    }
    if (isBrickBlockType(type)) {
      const buttons = BRICK_COLOR_IDS.map((color) => colorButton(color, value));
      return headed('editor.brickColor', rowsOf('color', buttons));
    }
    return { nodes: [], controls: [] };
  }

  function removeSection(cell: HTMLElement): Section {
    const value = deps.cellValue(cell);
    const ownTarget = isBrickHiddenRewardType(cellHiddenRewardType(value)) ? 'object' : 'block';
    // A selection of several cells outranks what the cell itself holds. Otherwise a hidden reward
    // goes before its brick: the first removal takes the reward, and a second one on the reopened
    // popup takes the block.
    const target = deps.selectionSize(cell) > 1 ? 'selection' : ownTarget;
    const text = translate(REMOVE_TEXT[target]);
    const control = button({ kind: 'remove', target }, text, { disabled: value === undefined });
    control.element.textContent = text;
    return { nodes: [part('hr', 'separator'), control.element], controls: [control] };
  }

  function bind({ element, action }: PopupControl, index: number): void {
    // The slider only takes the highlight when pressed. A click on it must not activate anything,
    // because its own input and change events do the work.
    if (action.kind === 'size') {
      element.addEventListener('pointerdown', () => deps.select(index));
      return;
    }
    onPointed(element, () => deps.select(index));
    element.addEventListener('click', () => {
      // Activation takes no argument and works on the highlighted control, so the clicked one has
      // to be selected first.
      deps.select(index);
      deps.activate();
    });
  }

  function overlayAround(popup: HTMLElement): HTMLElement {
    const overlay = part('div', 'overlay', popup);
    let touched = false;
    overlay.addEventListener('pointerdown', (event) => {
      // Presses on the controls bubble up to the overlay too, so none of them travels on to
      // listeners above it.
      event.stopPropagation();
      // Remembered for the click that follows. A mouse press beside the popup closes it at once,
      // but a finger's press leaves the overlay standing to catch that click. A press on a control
      // sets this back to false, so its click closes nothing here.
      touched = event.target === overlay && event.pointerType === 'touch';
      if (event.target !== overlay || touched) return;
      event.preventDefault();
      deps.close();
    });
    // A finger's click comes after its release, wherever the press has gone: on the board it would place a block.
    for (const type of ['click', 'contextmenu']) {
      overlay.addEventListener(type, (event) => {
        if (type === 'contextmenu') event.preventDefault();
        if (touched && event.target === overlay) deps.close();
      });
    }
    return overlay;
  }

  return {
    open(cell, choices) {
      const screen = editorScreen();
      if (!screen) return null;
      const choiceButtons = choices.map((choice) => choiceButton(cell, choice));
      const sections = [rowsOf('block', choiceButtons), detailSection(cell), removeSection(cell)];
      const controls = sections.flatMap((section) => section.controls);
      // Bound after the sections are joined, because the index handed to select counts across all
      // of them.
      controls.forEach(bind);

      const title = translate('editor.recentBlocks');
      const popup = part(
        'div',
        'popup',
        part('div', 'title', title),
        ...sections.flatMap(({ nodes }) => nodes),
      );
      popup.classList.add('ed-popup');
      popup.setAttribute('role', 'dialog');
      popup.setAttribute('aria-modal', 'true');
      popup.setAttribute('aria-label', title);
      const overlay = overlayAround(popup);
      screen.append(overlay);

      // What the cell already has wins over the first usable block: a clock set to random opens on
      // its "?" button. Without a current mark, the search falls to the first control that is not
      // aria-disabled.
      const first =
        controls.find(({ element }) => element.classList.contains(CURRENT_MARK)) ??
        controls.find(({ element }) => !element.hasAttribute('aria-disabled'));
      return { overlay, popup, controls, firstEnabled: first ? controls.indexOf(first) : null };
    },

    position(popup, cell) {
      const screen = editorScreen();
      // The cell may have left the page while the popup was open. The popup then keeps its last
      // place.
      if (!screen || !cell.isConnected) return;
      const box = edgesWithin(screen, cell.getBoundingClientRect());
      // Cell edges are first taken relative to the editor's screen, the frame that placePopup
      // works in. Edges at 100 and 140 give a centre of 120.
      const { side, left, top, arrowX } = placePopup(sizeOf(screen), sizeOf(popup), {
        ...box,
        centreX: (box.left + box.right) / 2,
      });
      popup.dataset.side = side;
      Object.assign(popup.style, { left: `${left}px`, top: `${top}px` });
      popup.style.setProperty('--arrow-x', `${arrowX}px`);
    },

    // Must run while the popup is still on the page, or the slider is no longer found. For a cell
    // that holds no black hole there is nothing to take back.
    restore(cell) {
      const value = deps.cellValue(cell);
      if (!isEditorBlackHole(value)) return;
      const size = storedBlackHoleSize(value);
      sizeEditorBlackHolePreview(cell, size);
      // A slider that is still held is let go, and heard, as it leaves the page.
      const slider = editorScreen()?.querySelector<HTMLInputElement>('.editor-recent-size');
      // With the slider back at the stored size, that late change event passes on the size the
      // cell already has instead of the one that was only shown.
      if (slider) slider.value = String(size);
    },
  };
}
