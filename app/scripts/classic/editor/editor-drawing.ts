/*
 * Builds the buttons for worlds, palette, board and levels once, then copies the draft's state
 * onto them at each redraw. Data flows one way, from the draft to the page; clicks are handled
 * elsewhere through the data attributes set here. Only the level list grows or shrinks, at its
 * end. Elements are matched to the draft by position, so the order of cards, palette tiles, cells
 * and level buttons must stay that of the data they show.
 */
import { buildElement, buildPicture } from '../../editor/build-element';
import { CLASSIC_COLUMNS, CLASSIC_ROWS } from '../../rules/classic/dos-formats';
import type { ClassicEditorCopy } from './editor-copy';
import type { EditorDraft } from './editor-draft';
import { PALETTE_TILES, showTile, tileName, tileSign, worldPicture } from './editor-tiles';
import { type ClassicEditorView, EDITOR_PARAMETERS, toolIcon } from './editor-view';

export const CELL_COUNT = CLASSIC_COLUMNS * CLASSIC_ROWS;

/** Shows the draft. Buttons are kept and updated, so a redraw never takes a click or the focus from one. */
export interface EditorDrawing {
  all(): void;
  board(): void;
  levelList(): void;
}

/**
 * Marks one button and unmarks the rest. An index of -1, as indexOf gives for an absent tile,
 * leaves none pressed.
 */
function press(buttons: HTMLElement[], pressed: number): void {
  for (const [index, button] of buttons.entries())
    button.setAttribute('aria-pressed', String(index === pressed));
}

export function createEditorDrawing(
  view: ClassicEditorView,
  copy: ClassicEditorCopy,
  draft: EditorDraft,
): EditorDrawing {
  const document = view.root.ownerDocument;
  // Safe to keep, because the draft changes this object in place. The campaign is replaced by undo
  // and import, so it is read from the draft at each redraw.
  const { selection } = draft;
  const board = view.find('.ce-board');
  const list = view.find('.ce-levels');
  const button = (attributes: Record<string, string>, ...children: Node[]) =>
    buildElement(document, 'button', { type: 'button', ...attributes }, ...children);
  const caption = (title: string) =>
    buildElement(
      document,
      'span',
      { class: 'ce-caption' },
      buildElement(document, 'strong', {}, title),
      buildElement(document, 'small'),
    );
  const labelled = (label: string) => ({ 'aria-label': label, title: label });

  // The test button stands beside the world button, not inside it, because HTML doesn't allow a
  // button within a button.
  function buildWorldCard(name: string, world: number): HTMLElement {
    const test = button({ 'data-play-world': String(world), ...labelled(`${copy.playWorld}: ${name}`) });
    test.innerHTML = toolIcon('play');
    const guardian = buildPicture(document, worldPicture(world, 'guardian'));
    return buildElement(
      document,
      'div',
      {},
      button({ 'data-world': String(world) }, guardian, caption(name)),
      test,
    );
  }

  function buildPaletteTile(tile: number): HTMLElement {
    const element = button({ class: 'ce-tile', ...labelled(tileName(copy, tile)) });
    showTile(element, tile);
    return element;
  }

  // The number shown counts from 1 with two digits, so index 0 reads "01". The small line of the
  // caption stays empty until drawLevelList fills it.
  function buildLevelButton(index: number): HTMLElement {
    const tiles = Array.from({ length: CELL_COUNT }, () => buildElement(document, 'i', { class: 'ce-tile' }));
    return button(
      { 'data-level': String(index) },
      buildElement(document, 'span', { class: 'ce-miniature', 'aria-hidden': 'true' }, ...tiles),
      caption(`${copy.level} ${String(index + 1).padStart(2, '0')}`),
    );
  }

  const palette = PALETTE_TILES.map(buildPaletteTile);
  // Only the first cell can be reached with Tab; otherwise leaving the board would take one press
  // per cell.
  const cells = Array.from({ length: CELL_COUNT }, (_, cell) =>
    button({ class: 'ce-tile', 'data-cell': String(cell), tabindex: cell === 0 ? '0' : '-1' }),
  );
  view.find('.ce-worlds').append(...copy.worldNames.map(buildWorldCard));
  view.find('.ce-palette').append(...palette);
  board.append(...cells);

  function drawWorlds(): void {
    // Made absolute, since a relative url() in a custom property may be resolved against the
    // stylesheet that uses it instead of the page.
    const sheet = new URL(worldPicture(selection.world, 'tiles'), document.baseURI);
    view.root.style.setProperty('--ce-sheet', `url("${sheet.href}")`);
    press(view.findAll('[data-world]'), selection.world);
    for (const [world, count] of view.findAll('[data-world] small').entries())
      count.textContent = `${draft.state.campaign.worlds[world].levels.length} ${copy.levels.toLowerCase()}`;
  }

  // Overwrites whatever stands in the inputs, so typed text that has not reached the draft is lost
  // on a redraw.
  function drawSettings(): void {
    const level = draft.level();
    for (const name of EDITOR_PARAMETERS)
      view.find<HTMLInputElement>(`[data-setting="${name}"]`).value = String(level[name]);
    press(view.findAll('[data-spawn-column]'), level.spawnColumn);
    press(palette, PALETTE_TILES.indexOf(selection.tile));
    board.dataset.previewTile = String(selection.tile);
    board.style.setProperty('--ce-ghost-id', String(selection.tile));
    // The quotes belong to the value: CSS gets a string even when the tile has no sign.
    board.style.setProperty('--ce-ghost-text', `"${tileSign(selection.tile)}"`);
  }

  // Showing the first board is enough for painted cells, as paint writes to every board of the
  // level. Flattening the rows gives the same order as the cell buttons. Labels count from 1, so
  // cell 0 is announced as "1, 1" and its tile.
  function drawBoard(): void {
    for (const [cell, tile] of draft.level().boards[0].flat().entries()) {
      const place = `${Math.floor(cell / CLASSIC_COLUMNS) + 1}, ${(cell % CLASSIC_COLUMNS) + 1}`;
      showTile(cells[cell], tile);
      cells[cell].setAttribute('aria-label', `${place}: ${tileName(copy, tile)}`);
    }
  }

  function drawLevelList(): void {
    const levels = draft.levels();
    // The count is matched before the buttons are looked up, so every level has a button at its
    // index. After a move or removal the buttons stay in place and take on other levels' contents.
    while (list.children.length > levels.length) list.lastElementChild?.remove();
    while (list.children.length < levels.length) list.append(buildLevelButton(list.children.length));
    const buttons = view.findAll('[data-level]');
    for (const [index, { boards, timer, target }] of levels.entries()) {
      const miniature = buttons[index].querySelectorAll('i');
      for (const [cell, tile] of boards[0].flat().entries()) showTile(miniature[cell], tile);
      buttons[index].querySelector('small')!.textContent =
        `${timer} s · ${copy.target.toLowerCase()} ${target}`;
    }
    // Must be read before press changes it. Scrolling only on a new selection keeps the list still
    // while a level is being edited.
    const isNewlySelected = buttons[selection.level].getAttribute('aria-pressed') !== 'true';
    press(buttons, selection.level);
    if (isNewlySelected) buttons[selection.level].scrollIntoView({ block: 'nearest' });
  }

  return {
    board: drawBoard,
    levelList: drawLevelList,
    all() {
      drawWorlds();
      drawSettings();
      drawBoard();
      drawLevelList();
      // Clears the mark of a paint stroke, so a full redraw doesn't leave the board looking as if
      // one were under way.
      delete board.dataset.painting;
    },
  };
}
