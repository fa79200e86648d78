// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { blockIdToIndex } from '../../rules/block-table';
import { applyEditorReadOnlyState } from '../board/read-only-view';
import { openControls } from './controls.fixture';
import { keepTabInDialog } from './dialogs';

/**
 * Replaced before each test; the helpers below read it when they are called, so they work on the
 * current screen.
 */
let editor: ReturnType<typeof openControls>;

/**
 * Throws on a missing element, so that a wrong selector fails with its own name and not later on
 * null.
 */
function find<Found extends HTMLElement>(selector: string): Found {
  const found = document.querySelector<Found>(selector);
  if (!found) throw new Error(`No ${selector}`);
  return found;
}
/**
 * The keys have the form row,column and are sorted as text, which makes the result independent of
 * the order in which blocks were placed.
 */
const blocks = () => Object.keys(editor.boards.boardCells()).sort();
/**
 * From the level list the first press leads to the left column handle, the second to the board,
 * where the cursor stands on the block at 13,4.
 */
const enterBoard = () => editor.tap('r1', 'r1');
const addDialog = (markup: string) => find('#start-screen').insertAdjacentHTML('beforeend', markup);

beforeEach(() => {
  // There is no layout here: everything has one size, and stands where `data-at` says.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (this: Element) {
    // Gives x and y, so "60 40" is a square from 60 to 100 across and 40 to 80 down. Elements
    // without the attribute all lie on the same spot at 0,0, so a test has to place those whose
    // direction matters.
    const [x, y] = (this.getAttribute('data-at') ?? '0 0').split(' ').map(Number);
    return new DOMRect(x, y, 40, 40);
  });
  // Begins with an empty board of 8 columns; the one circle in the bottom row is what the board
  // tests carry, select and remove.
  editor = openControls();
  editor.put(13, 4, 'circle');
});

afterEach(() => {
  // Takes the key listener off the document, which outlives the single test.
  editor.close();
  vi.restoreAllMocks();
});

describe('the panels', () => {
  // The stops in order, starting after the level list and ending there again. In a read-only level
  // the handles and the tiles drop out, and the last stop is the level's row instead of its rename
  // button.
  const ring = [
    '[data-cols-side="left"]',
    '.editor-cell',
    '[data-cols-side="right"]',
    '.palette-tile',
    '#cfg-add-mission',
    '#btn-editor-play-world',
    '.rename',
  ];

  it.each([
    ['editable', false, ring],
    ['read-only', true, ['.editor-cell', '#cfg-add-mission', '#btn-editor-play-world', '.editor-level-item']],
  ])('go round by the shoulder button when the level is %s', (_name, readOnly, stops) => {
    editor.screen.readOnly = readOnly;
    // Puts a tile in the palette, so that this panel has something to stop at.
    find('#editor-palette').innerHTML = '<div class="palette-tile" data-type="3"></div>';
    for (const stop of stops) {
      editor.tap('r1');
      // The selector is passed along as the message, so a failure tells at which stop the round
      // broke.
      expect(editor.focused()?.matches(stop), stop).toBe(true);
    }
  });

  it('wait for a world that still loads, and then begin at its first level', () => {
    const startScreen = find('#start-screen');
    startScreen.classList.add('editor-loading');
    document.getElementById('btn-add-level')?.addEventListener('click', () => editor.asked.push('add'));
    editor.tap('a', 'a', 'b');
    // While the world loads, A presses nothing, not even the add button that the listener watches,
    // and B still goes out as Escape.
    expect([editor.focused(), editor.asked]).toEqual([null, ['key Escape']]);
    editor.navigation.reset();
    // The press that opened the world may be over before its screen loads.
    editor.frame(16);
    startScreen.classList.remove('editor-loading');
    editor.frame(16);
    expect(editor.focused()?.matches('.editor-level-item.active .rename')).toBe(true);
  });

  it('select each level that the focus lands on, and reorder the focused one', () => {
    // Down selects b, the second of three. The two presses of Y then leave it in the last place,
    // with the highlight still on it although the rows have changed.
    editor.tap('down', 'y', 'y');
    expect(editor.screen.levelId).toBe('b');
    expect(editor.levels().map(({ id }) => id)).toEqual(['a', 'c', 'b']);
    expect(editor.focused()?.dataset.level).toBe('b');
  });

  it('keep the highlight on the level that is renamed', () => {
    editor.tap('down', 'a');
    const field = find<HTMLInputElement>('.editor-level-rename-input');
    field.value = 'Deep sea';
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    // The row is looked up again after the rename, so the comparison is with the button that
    // stands in the document now.
    expect(editor.focused()).toBe(find('[data-level="b"] .rename'));
    editor.tap('down');
    expect(editor.screen.levelId).toBe('c');
  });

  it('leave the name of a button there when a key leads no further', () => {
    editor.type('ArrowDown');
    // Four steps are more than the row has to offer, so the last of them lead nowhere. The tooltip
    // must then still be there for the button on which the keys came to rest.
    for (let steps = 0; steps < 4; steps++) editor.type('ArrowRight');
    expect(editor.named()).toBe(find('[data-level="b"] .hint'));
  });

  it('act on the level to which a shortcut has gone on, and go with it', () => {
    editor.type('ArrowDown');
    // Set directly, as a shortcut changes the level without the navigation having a part in it.
    // Delete must then work on c and not bring back b, which still has the highlight.
    editor.screen.levelId = 'c';
    editor.type('Delete');
    expect([editor.screen.levelId, editor.focused()?.dataset.level]).toEqual(['c', 'c']);
    editor.screen.levelId = 'a';
    editor.navigation.renewHighlight();
    expect(editor.focused()?.dataset.level).toBe('a');
  });

  it("move from a deleted level's row to the selected one", () => {
    editor.tap('down');
    // The selection moves to a before b is taken from the list, so that the redraw finds a
    // selected level to which the highlight can go.
    editor.screen.levelId = 'a';
    editor.levels().splice(1, 1);
    editor.drawLevels();
    expect(editor.focused()).toBe(find('[data-level="a"] .rename'));
  });

  it.each([
    ['#btn-editor-undo', 'ArrowRight', '#btn-editor-redo'],
    ['#btn-editor-save', 'ArrowUp', '[data-level="c"]'],
  ])('go on from %s, which its own press has greyed out, and press nothing else', (selector, step, next) => {
    const button = find<HTMLButtonElement>(selector);
    // Imitates an undo or save that leaves nothing more to do: the button greys itself and loses
    // the focus during its own click.
    const pressed = vi.fn(() => {
      button.disabled = true;
      button.blur();
    });
    for (const control of [button, find<HTMLButtonElement>('#btn-editor-redo')]) control.disabled = false;
    find('#btn-editor-redo').dataset.at = '100 0';
    button.focus();
    // Listens on the whole screen, to which clicks bubble up. One call after two Enters therefore
    // proves that the second press hit neither this button nor a neighbour.
    find('#editor-screen').addEventListener('click', pressed);
    editor.type('Enter');
    editor.type('Enter');
    expect([editor.focused(), pressed.mock.calls.length]).toEqual([button, 1]);
    editor.type(step);
    expect(editor.focused()).toBe(find(next));
  });

  it('show what takes the place of a control that has gone before they press it', () => {
    const play = vi.fn();
    find('#btn-editor-play-world').addEventListener('click', play);
    find('#btn-editor-clear').focus();
    editor.type('ArrowLeft');
    // The control goes without notice to the navigation, so the next key is the first chance to
    // find out. That Enter just moves the highlight; pressing Play at once would start something
    // that the player hadn't seen marked.
    editor.focused()?.remove();
    editor.type('Enter');
    expect([editor.focused()?.id, play.mock.calls.length]).toEqual(['btn-editor-play-world', 0]);
    editor.type('Enter');
    expect(play).toHaveBeenCalledOnce();
  });

  it("show a controller's player what takes the place of a greyed control before A presses it", () => {
    const play = vi.fn();
    const undo = find<HTMLButtonElement>('#btn-editor-undo');
    find('#btn-editor-play-world').addEventListener('click', play);
    undo.disabled = false;
    undo.focus();
    // A key without a task of its own: it makes the navigation take up the button that has the
    // focus, before that button is greyed.
    editor.type('x');
    undo.disabled = true;
    editor.navigation.usePointer();
    // The first A shows where the highlight has gone, the second one presses there.
    editor.tap('a');
    expect([editor.focused()?.id, play.mock.calls.length]).toEqual(['btn-editor-play-world', 0]);
    editor.tap('a');
    expect(play).toHaveBeenCalledOnce();
  });

  it('keep a level that was chosen with the mouse when the highlight comes back', () => {
    editor.type('ArrowDown');
    editor.navigation.usePointer();
    expect(editor.focused()).toBeNull();
    editor.screen.levelId = 'c';
    // The mark of the active row is moved by hand, because the level was set without a redraw of
    // the tree.
    find('[data-level="b"]').classList.remove('active');
    find('[data-level="c"]').classList.add('active');
    find('[data-level="b"]').blur();
    editor.type('Delete');
    expect(editor.screen.levelId).toBe('c');
  });

  it('are after a test of the level where they were before', () => {
    editor.tap('l1');
    // During the playtest neither A nor a direction may reach the panels, and no highlight is
    // shown. The place, here the toolbar reached by L1, is kept for afterwards.
    editor.mode.playtest = true;
    editor.tap('a', 'right');
    expect(editor.focused()).toBeNull();
    editor.mode.playtest = false;
    editor.tap('a');
    expect(editor.focused()?.id).toBe('btn-editor-play-world');
  });

  it('come back to the level, and not to the button that renamed it, once the world is locked', () => {
    editor.type('ArrowDown');
    editor.type('ArrowRight');
    expect(editor.focused()?.matches('[data-level="b"] .rename')).toBe(true);
    // The lock disables the rename button on which the level panel was left. The panel's
    // remembered place can't be used any more, but its row can, and that is where Tab has to lead.
    editor.screen.readOnly = true;
    applyEditorReadOnlyState(document, true, () => {});
    find('#btn-editor-play-world').focus();
    editor.type('Tab');
    expect(editor.focused()?.matches('[data-level="b"]')).toBe(true);
  });

  it('stay on a slider that was clicked, and step it up to its end', () => {
    editor.tap('l1');
    // The highlight is on the toolbar and then given up for the pointer; the focus call below
    // stands for the click on the slider. The arrows must follow that focus and not the remembered
    // toolbar.
    editor.navigation.usePointer();
    find('#editor-tab-config').classList.remove('hidden');
    find('[data-tab="palette"]').classList.remove('active');
    const slider = find<HTMLInputElement>('#cfg-time-sec');
    const changed = vi.fn();
    slider.value = '570';
    slider.addEventListener('change', changed);
    slider.focus();
    for (let press = 0; press < 3; press++) editor.type('ArrowRight');
    // Two of the three presses change the value, from 570 up to 600. At the end there is nothing
    // left to step, and then no change event may be sent either.
    expect([slider.value, changed.mock.calls.length]).toEqual(['600', 2]);
  });

  describe('hand the highlight on', () => {
    // These helpers return functions, because the table below is built when the tests are
    // collected, before there is a document. The change itself runs inside the test.
    const remove = (selector: string) => () => find(selector).remove();
    const hide = (selector: string) => () => find(selector).setAttribute('hidden', '');
    const drawAnew = (selector: string) => () => {
      // Reading the markup and setting it again replaces the children with new elements that look
      // the same, so the highlight can't rely on the old element.
      find(selector).innerHTML += '';
    };

    // Runs after the outer setup, so the screen is already open. It fills in three missions and
    // two specials with two buttons apiece, shows the settings tab and enables undo and redo.
    beforeEach(() => {
      const buttons = (...names: string[]) =>
        names.map((name) => `<button class="${name}"></button>`).join('');
      const mission = (name: string) =>
        `<div id="${name}" class="cfg-mission-chip">${buttons('chip-edit', 'chip-remove')}</div>`;
      const percent = (delta: number) => `<button data-prob-delta="${delta}"></button>`;
      const special = (name: string) =>
        `<div id="${name}" class="cfg-special-tile" data-special-id="${name}">${percent(-1)}${percent(1)}</div>`;
      find('#cfg-missions-list').innerHTML = ['first', 'second', 'third'].map(mission).join('');
      find('#cfg-specials-list').innerHTML =
        `<div class="cfg-specials-zone">${['skull', 'bomb'].map(special).join('')}</div>`;
      find('#editor-tab-config').classList.remove('hidden');
      find('.editor-tab[data-tab="palette"]').classList.remove('active');
      for (const tool of ['undo', 'redo']) find(`#btn-editor-${tool}`).removeAttribute('disabled');
    });

    // A removed chip hands on to the one that takes its place, and the last chip to the one before
    // it, on the same kind of button. Taking the first match of the child selector removes just
    // the first mission. After a redraw the same mission or special is found again with the same
    // button, and a hidden button gives way to a neighbour.
    it.each([
      ['#second .chip-remove', remove('#second'), '#third .chip-remove'],
      ['#third .chip-remove', remove('#third'), '#second .chip-remove'],
      ['#first .chip-remove', remove('#cfg-missions-list > *'), '#second .chip-remove'],
      ['#second .chip-edit', drawAnew('#cfg-missions-list'), '#second .chip-edit'],
      ['#bomb [data-prob-delta="1"]', drawAnew('#cfg-specials-list'), '#bomb [data-prob-delta="1"]'],
      ['#btn-editor-redo', hide('#btn-editor-redo'), '#btn-editor-undo'],
      ['#btn-editor-withdraw-world', hide('.editor-readonly-row'), '#btn-editor-play-world'],
    ])('of %s', (from, change, to) => {
      find(from).focus();
      editor.type('x');
      change();
      // Called by hand, since the changes above are made straight in the document and not through
      // a render that would do it.
      editor.navigation.renewHighlight();
      expect(editor.focused()).toBe(find(to));
      // The browser's focus has to go along with the highlight, or the next key would start from a
      // lost element.
      expect(document.activeElement).toBe(find(to));
    });
  });

  it('go to the tile beside the chosen one when that is greyed, and on from there', () => {
    find('#editor-palette').innerHTML = `
      <div class="palette-tile selected" data-type="25" aria-disabled="true"></div>
      <div class="palette-tile" data-type="26"></div>`;
    find('[data-cols-side="right"]').focus();
    editor.type('Tab');
    // Tile 25 is the selected one and would be the stop of this panel, but it is disabled, so 26
    // takes over. The second Tab shows that the round isn't stuck on the substitute.
    expect(editor.focused()?.dataset.type).toBe('26');
    editor.type('Tab');
    expect(editor.focused()?.id).toBe('cfg-add-mission');
  });

  it('come back to a setting, and not to the tab that led from there to the blocks', () => {
    find('#editor-palette').innerHTML = '<div class="palette-tile" data-type="3"></div>';
    find('[data-cols-side="right"]').focus();
    // Two Tabs lead over the tile to the mission button, which becomes the remembered place in the
    // settings.
    editor.type('Tab');
    editor.type('Tab');
    // The tab button is pressed by key and so has the focus itself for a moment. It must not
    // replace the mission button as the place to come back to.
    find('[data-tab="palette"]').focus();
    editor.type('Enter');
    expect(editor.focused()?.matches('.palette-tile')).toBe(true);
    editor.type('Tab');
    expect(editor.focused()?.id).toBe('cfg-add-mission');
  });

  it('reach the way out of a locked world between the toolbar and the board', () => {
    const stops: (string | undefined)[] = [];
    find('#btn-editor-play-world').focus();
    for (let step = 0; step < 3; step++) {
      editor.type('ArrowDown');
      stops.push(editor.focused()?.id);
    }
    // The third stop is a cell of the board, which has no id, hence the empty string; the next
    // line checks that it really is a cell.
    expect(stops).toEqual(['editor-readonly-badge', 'btn-editor-withdraw-world', '']);
    expect(editor.focused()?.matches('.editor-cell')).toBe(true);
  });

  it('go up to the missions that have been scrolled away, not past them to the tab, when nothing lies between', () => {
    const locked = document.querySelectorAll<HTMLInputElement>('.cfg-slider, .cfg-section-head button');
    // With the sliders and the heading buttons disabled, nothing usable lies between the special
    // tile and the missions.
    for (const control of locked) control.disabled = true;
    find('#editor-tab-config').classList.remove('hidden');
    find('[data-tab="palette"]').classList.remove('active');
    find('[data-tab="config"]').dataset.at = '900 140';
    // The tile stands at y 200, the tab at 140 and the chip at -100, all at x 900. The tab is 60
    // away and the chip 300, yet the chip has to win, since it belongs to the same panel.
    find('#cfg-missions-list').innerHTML = '<div class="cfg-mission-chip" data-at="900 -100"></div>';
    find('#cfg-specials-list').innerHTML = '<div class="cfg-special-tile" data-at="900 200"></div>';
    // A plain div takes the focus only with a tabindex.
    find('.cfg-special-tile').tabIndex = -1;
    find('.cfg-special-tile').focus();
    editor.type('ArrowUp');
    expect(editor.focused()).toBe(find('.cfg-mission-chip'));
  });

  it('reach the buttons beside a title on the way up, and pass over nothing on the way down', () => {
    find('#editor-tab-config').classList.remove('hidden');
    find('[data-tab="palette"]').classList.remove('active');
    // Down from the slider at x 863 goes to the tile at 856, just 7 to the side, and not to the
    // copy button, which lies 106 to the side. Up from that tile the button at y 304 comes before
    // the slider at 269.
    find('#cfg-time-sec').dataset.at = '863 269';
    find('#cfg-copy-specials').dataset.at = '969 304';
    const places = ['799 365', '856 365', '913 365'];
    find('#cfg-specials-list').innerHTML = [...places, '971 446']
      .map((at) => `<div class="cfg-special-tile" tabindex="-1" data-at="${at}"></div>`)
      .join('');
    const stops: (string | undefined)[] = [];
    find('#cfg-time-sec').focus();
    for (const key of ['ArrowDown', 'ArrowUp', 'ArrowUp']) {
      editor.type(key);
      // The tiles have no id; for them the empty string falls through to their position.
      stops.push(editor.focused()?.id || editor.focused()?.dataset.at);
    }
    expect(stops).toEqual([places[1], 'cfg-copy-specials', 'cfg-time-sec']);
  });

  it('choose the other list of missions with an arrow on their tabs', () => {
    const choose = vi.fn();
    find('.editor-tab[data-tab="palette"]').classList.remove('active');
    find('#cfg-mission-mode-tabs').hidden = false;
    find('#editor-tab-config').classList.remove('hidden');
    find('#cfg-mission-mode-coop').addEventListener('click', choose);
    find('#cfg-mission-mode-single').focus();
    // The arrow alone clicks the other tab; no Enter follows.
    editor.type('ArrowRight');
    expect(choose).toHaveBeenCalledOnce();
  });

  it('resize the board by the left handle, down to what its blocks need', () => {
    // On the left handle, left means outwards: the 8 columns become 9. Right takes one away with
    // each press, 8 and then 7, and the third would give 6 but is held at the minimum of 7.
    editor.tap('r1', 'left');
    expect(editor.state.visibleCols).toBe(9);
    editor.tap('right', 'right', 'right');
    expect(editor.state.visibleCols).toBe(7);
  });
});

describe('the board', () => {
  beforeEach(enterBoard);

  it('carries a block under a held A: at once, after 260 ms, then every 145', () => {
    // The hold begins in a frame of its own, before a direction is given; the block in the cell
    // makes it one that can carry.
    editor.frame(16, 'a');
    // The first frame with a direction moves at once. After that 259 ms are too few and 1 more
    // makes 260; then 144 are too few and 1 more makes 145. The block thus goes from column 4 to
    // 3, 2 and 1.
    const seen = [16, 259, 1, 144, 1].map((ms) => {
      editor.frame(ms, 'a', 'left');
      return blocks().join();
    });
    expect(seen).toEqual(['13,3', '13,3', '13,2', '13,2', '13,1']);
    // Letting go ends the selection that was made to carry the block; one that existed before the
    // hold would stay.
    editor.frame(16);
    expect(editor.view.hasSelection()).toBe(false);
    expect(editor.focused()).toBe(editor.cell(13, 1));
  });

  it.each([
    ['the controller is unplugged', () => editor.unplug()],
    ['the mouse takes over', () => editor.navigation.usePointer()],
    ['a key is pressed', () => editor.type('ArrowUp')],
  ])('puts down the block that it carries when %s', (_name, interrupt) => {
    editor.frame(16, 'a');
    editor.frame(16, 'a', 'left');
    // None of these interruptions brings a release of A to the gestures. The hold has to be
    // dropped all the same, or the later step to the right would take the block along from 13,3.
    interrupt();
    editor.tap('right');
    expect([blocks(), editor.view.hasSelection()]).toEqual([['13,3'], false]);
  });

  it.each([
    [479, []],
    [480, ['13,4']],
  ])('after X for %i ms holds %j', (ms, left) => {
    // The hold starts in this frame, and X is up in the next, so the time between is exactly the
    // value from the table. From 480 on the press counts as long, and the release removes nothing.
    editor.frame(16, 'x');
    editor.frame(ms);
    expect(blocks()).toEqual(left);
  });

  it('places on a tap of A, and opens the recent blocks on a hold over an empty cell only', () => {
    editor.state.lastDraggedBlock = blockIdToIndex('circle');
    // Down, still down 480 ms later, and up again. The first hold is over the circle, which could
    // be carried, so nothing opens; the second, over the empty 13,2, opens the recent blocks and
    // its release must not place one.
    const hold = () => [editor.frame(16, 'a'), editor.frame(480, 'a'), editor.frame(16)];
    hold();
    editor.tap('left', 'left');
    hold();
    expect([editor.asked, blocks()]).toEqual([['recent 13 2'], ['13,4']]);
    // The same cell with a short press: now the chosen circle is placed.
    editor.tap('a');
    expect(blocks()).toEqual(['13,2', '13,4']);
  });

  it('selects with the right stick, and stays put when the selection is stuck', () => {
    // Both axes pass the threshold of 0.42, but x leans further, so the step goes right alone and
    // the selection covers 13,4 and 13,5.
    editor.lean(0, 0, 0.9, 0.5);
    editor.frame(16);
    editor.lean();
    // Row 13 is the bottom, so the selection can't move down, and the cursor has to stay at 13,5
    // with it. To the left there is room, and the circle goes to 13,3.
    editor.tap('down');
    expect(editor.focused()).toBe(editor.cell(13, 5));
    editor.tap('left');
    expect(blocks()).toEqual(['13,3']);
  });

  it('passes over the steel under a secret, and stays before steel that reaches the edge', () => {
    // From column 4 the cursor skips 5 and lands on 6. From there 7 is disabled and also the last
    // column, so the search reaches the edge and returns to its start.
    for (const col of [5, 7]) editor.cell(13, col).setAttribute('aria-disabled', 'true');
    editor.type('ArrowRight');
    expect(editor.focused()).toBe(editor.cell(13, 6));
    editor.type('ArrowRight');
    expect(editor.focused()).toBe(editor.cell(13, 6));
  });

  it('removes a large black hole from any cell that it covers', () => {
    editor.put(10, 5, 'black_hole', { cellValue: { type: 'black_hole', blackHoleSize: 3 } });
    // The block is stored under 10,5, while the focus is on another cell of its 3 by 3 area; the
    // removal has to look up the owner of the cell first.
    editor.cell(11, 6).focus();
    editor.type('Delete');
    expect(blocks()).toEqual(['13,4']);
  });

  it('keeps the cursor in its place when the columns under it are drawn anew', () => {
    editor.columns.setFromUI(12);
    // Seven steps from column 4 lead to 11, the last of the 12 columns.
    for (let step = 0; step < 7; step++) editor.type('ArrowRight');
    const last = editor.cell(13, 11);
    expect(editor.focused()).toBe(last);
    editor.columns.setFromUI(9);
    // With 9 columns left, 11 is cut to 8. The focused cell was removed from the document, so the
    // new one must also get the browser's focus.
    expect([last.isConnected, editor.focused()]).toEqual([false, editor.cell(13, 8)]);
    expect(document.activeElement).toBe(editor.focused());
  });

  it('takes the cursor along to the first row that takes blocks when the secret is left', () => {
    editor.screen.secret = true;
    editor.presenter.render();
    // In the secret, row 0 can be reached as well: 13 steps up from row 13. Outside it the rows
    // begin at 4, so leaving moves the cursor down to 4 in the same column.
    for (let step = 0; step < 13; step++) editor.type('ArrowUp');
    expect(editor.focused()).toBe(editor.cell(0, 4));
    editor.screen.secret = false;
    editor.presenter.render();
    expect([editor.focused(), document.activeElement]).toEqual([editor.cell(4, 4), editor.cell(4, 4)]);
  });

  it('is left for the toolbar by the up key on its top row', () => {
    // Nine presses bring the cursor from row 13 to row 4; the tenth finds no higher row that takes
    // blocks and goes over to the toolbar.
    for (let row = 13; row > 4; row--) editor.type('ArrowUp');
    expect(editor.focused()).toBe(editor.cell(4, 4));
    editor.type('ArrowUp');
    expect(editor.focused()?.id).toBe('btn-editor-play-world');
  });
});

describe('the shortcuts', () => {
  // Bound to one target, so that a test reads as a row of pointer events in which just the kind
  // and the x position differ.
  const mouseAt = (target: EventTarget) => (type: string, clientX: number) =>
    target.dispatchEvent(
      new PointerEvent(type, { bubbles: true, pointerId: 1, isPrimary: true, pointerType: 'mouse', clientX }),
    );

  // The last column holds what the editor was asked to do. The key is taken in each row, also
  // where that list is empty, as with Ctrl+G or a repeated S: the browser doesn't get it although
  // nothing happens.
  it.each([
    ['F5', {}, false, ['play w a']],
    ['G', { shiftKey: true }, false, ['save']],
    ['g', { ctrlKey: true }, false, []],
    ['s', {}, false, []],
    ['s', {}, true, ['secret']],
    ['s', { repeat: true }, true, []],
    ['5', { altKey: true }, true, ['world 5']],
    ['5', {}, false, []],
    ['9', {}, true, []],
    ['ArrowDown', { ctrlKey: true }, false, ['level 1']],
    ['ArrowLeft', { ctrlKey: true }, false, ['tab -1']],
  ])('take %s %j (campaign: %s)', (key, init, campaign, asked) => {
    editor.screen.campaign = campaign;
    // Save is enabled so that Shift+G has something to do; the other keys don't depend on it.
    find('#btn-editor-save').removeAttribute('disabled');
    expect(editor.type(key, init)).toBe(true);
    expect(editor.asked).toEqual(asked);
  });

  it('put back a held block on the first Escape, clear the selection on the second, then leave', () => {
    const leave = vi.fn();
    find('#btn-editor-volver').addEventListener('click', leave);
    editor.view.selectCell(editor.cell(13, 4));
    // Three things are open at once: a held block, a selection and the level itself. One Escape
    // may settle just one of them, in this order.
    editor.held.push('circle');
    editor.type('Escape');
    expect([editor.held, editor.view.hasSelection()]).toEqual([[], true]);
    editor.type('Escape');
    expect(leave).not.toHaveBeenCalled();
    editor.type('Escape');
    expect(leave).toHaveBeenCalledOnce();
  });

  it('put back a dragged selection before the level is played', () => {
    const cell = editor.cell(13, 4);
    const pointer = mouseAt(cell);
    editor.view.selectCell(cell);
    pointer('pointerdown', 0);
    pointer('pointermove', 500);
    // Makes sure that the drag has really begun; otherwise the unchanged board at the end would
    // prove nothing.
    expect(document.querySelector('.editor-selection-ghost')).not.toBeNull();
    editor.type('F5');
    // The release comes after F5 has ended the drag, and must no longer drop the selection where
    // the pointer is.
    pointer('pointerup', 500);
    expect(blocks()).toEqual(['13,4']);
  });

  it.each(["the board's edge", 'an area'])(
    'let go of %s on the first Escape, and leave on the second',
    (what) => {
      const leave = vi.fn();
      find('#btn-editor-volver').addEventListener('click', leave);
      editor.handles.bind();
      // The area is drawn from the empty cell 12,2; a press on the circle would be about the
      // block.
      const target = what === 'an area' ? editor.cell(12, 2) : find('[data-cols-side="right"]');
      const pointer = mouseAt(target);
      pointer('pointerdown', 0);
      // On the handle, a move of 54 takes the board from 8 to 9 columns.
      pointer('pointermove', 54);
      editor.type('Escape');
      expect(leave).not.toHaveBeenCalled();
      // After Escape the pointer goes on moving, but the board may not follow: it keeps its 9
      // columns, or its 8 if an area was being drawn.
      pointer('pointermove', 108);
      expect(editor.level()?.cols).toBe(what === 'an area' ? 8 : 9);
      editor.type('Escape');
      expect(leave).toHaveBeenCalledOnce();
    },
  );

  it('keep Tab in the open art picker, and close it before they leave the level', () => {
    const leave = vi.fn();
    const picker = find<HTMLDetailsElement>('#editor-asset-picker');
    find('#btn-editor-volver').addEventListener('click', leave);
    Object.assign(picker, { hidden: false, open: true });
    find('#btn-editor-undo').focus();
    // Handed to the function directly and not dispatched. It must be cancelable, because otherwise
    // defaultPrevented would stay false whatever the function does.
    const tab = new KeyboardEvent('keydown', { key: 'Tab', cancelable: true });
    keepTabInDialog(document, tab);
    expect([tab.defaultPrevented, picker.contains(document.activeElement)]).toEqual([true, true]);

    // Takes the focus out of the picker, so that Escape has to close it from the page as well.
    (document.activeElement as HTMLElement).blur();
    editor.type('Escape');
    expect([picker.open, leave.mock.calls.length]).toEqual([false, 0]);
    editor.type('Escape');
    expect(leave).toHaveBeenCalledOnce();
  });

  it("let go of the board's edge before the level is played", () => {
    editor.handles.bind();
    const handle = find('[data-cols-side="right"]');
    const pointer = mouseAt(handle);
    pointer('pointerdown', 0);
    pointer('pointermove', 54);
    // F5 ends the drag and keeps the column gained so far; the move to 108 that follows adds no
    // other.
    editor.type('F5');
    pointer('pointermove', 108);
    expect(editor.level()?.cols).toBe(9);
    editor.history.undo();
    // The whole drag is one step of the history: a single undo goes back to 8 columns, and an
    // older step is still left.
    expect([editor.level()?.cols, editor.history.canUndo()]).toEqual([8, true]);
  });

  it('leave a field all keys but F5, and the import dialog every key', () => {
    addDialog('<input id="field" type="text">');
    find('#field').focus();
    // Keys that answer true are the ones that the editor took from the field.
    expect(['g', 'Enter', 'Escape', 'F5'].filter((key) => editor.type(key))).toEqual(['F5']);
    addDialog('<div id="editor-json-import-dialog" class="open"></div>');
    // With the import dialog open not even F5 is taken.
    expect(editor.type('F5')).toBe(false);
  });
});

describe('the dialogs', () => {
  const focusedId = () => editor.modal.focusedElement()?.id;

  it('go to the control that lies most nearly ahead, and give way to a notice on top', () => {
    addDialog(`<div id="create-world-modal" class="active">
      <button id="aside" data-at="60 40"></button><input id="cw-name" type="text">
      <button id="below" data-at="0 150"></button><button id="off" data-at="0 50" disabled></button></div>`);
    // Up merely brings the focus to the name field, and A opens the keyboard for it. Down then
    // goes to the control 150 straight below, not to the nearer one that is 60 to the side, nor to
    // the disabled one at 50.
    editor.tap('up', 'a', 'down');
    expect([editor.asked, focusedId()]).toEqual([['keyboard cw-name'], 'below']);
    // The highlight of the panels must be gone while a dialog has the controller.
    expect(editor.focused()).toBeNull();

    addDialog(
      '<div id="editor-notice-dialog" class="open"><button id="btn-editor-notice-close"></button></div>',
    );
    find('#btn-editor-notice-close').addEventListener('click', () => find('#editor-notice-dialog').remove());
    // B goes to the notice on top and closes it by its own button, without an Escape for the
    // dialog below. That dialog then begins again at its name field; the next B is its own.
    editor.tap('b');
    expect(focusedId()).toBe('cw-name');
    editor.tap('b');
    expect(editor.asked.at(-1)).toBe('key Escape');
  });

  it('leave the focus to the keyboard until the controller is used', () => {
    document.body.classList.remove('gamepad-active');
    addDialog(`<div id="mission-wizard" class="mw-active"><button class="mw-type-item"></button>
      <button id="mw-btn-next" data-at="0 50"></button></div>`);
    find('#mw-btn-next').focus();
    editor.frame(16);
    // A frame without buttons leaves the browser's focus where it was and marks nothing. The first
    // press then takes up the focused button, not the first control in the dialog.
    expect([document.activeElement?.id, editor.modal.focusedElement()]).toEqual(['mw-btn-next', null]);
    editor.tap('down');
    expect(focusedId()).toBe('mw-btn-next');
  });

  it('leave the controller to the sign-in that a save asks for', () => {
    addDialog('<div id="create-world-modal" class="active"><input id="cw-name" type="text"></div>');
    addDialog('<div id="auth-modal" class="active"></div>');
    editor.tap('a');
    // Nothing may reach the world dialog while the sign-in is open, though it too is active. Once
    // that has gone, A works on the name field again.
    expect(editor.asked).not.toContain('keyboard cw-name');
    find('#auth-modal').remove();
    editor.frame(16);
    editor.tap('a');
    expect(editor.asked).toContain('keyboard cw-name');
  });

  it.each([
    ['the world dialog', 'create-world-modal', 'active', 'create-world-actions'],
    ['the mission wizard', 'mission-wizard', 'mw-active', 'mw-footer'],
  ])('lead along the last row of %s, though another control is nearer', (_name, id, open, footer) => {
    addDialog(`<div id="${id}" class="${open}"><input id="cw-name" type="text" data-at="0 0">
      <button id="strip" data-at="150 350"></button><div class="${footer}">
      <button id="back" data-at="0 400"></button><button id="forth" data-at="500 400"></button></div></div>`);
    editor.tap('down', 'down');
    // Sets the start in the footer exactly. To the right the strip is 150 away and the other
    // footer button 500, but the row goes first; up still leads out of it.
    editor.modal.setFocus(find('#back'));
    editor.tap('right');
    expect(focusedId()).toBe('forth');
    editor.tap('up');
    expect(focusedId()).toBe('strip');
  });

  it('lead along a strip of choices to its end, past its arrow, and from elsewhere to none that is scrolled away', () => {
    addDialog(`<div id="create-world-modal" class="active"><input id="cw-name" type="text" data-at="60 20">
      <div id="cw-asset-packs"><button id="one"></button><button id="two" data-at="100 0"></button></div>
      <button id="arrow" data-at="50 0"></button><button id="other" data-at="300 50"></button></div>`);
    // The strip itself has no position and so ends at x 40; the choice at 100 lies outside and
    // counts as scrolled away. From the field the focus therefore goes to the control at 300.
    editor.tap('right');
    expect(focusedId()).toBe('other');
    editor.modal.setFocus(find('#one'));
    // Within the strip the choice out of sight can be reached, past the arrow at 50 that isn't
    // part of it. At the last choice the focus stays and doesn't jump to the control beyond.
    editor.tap('right');
    expect(focusedId()).toBe('two');
    editor.tap('right');
    expect(focusedId()).toBe('two');
  });

  it('go on from the control that the mouse has used meanwhile', () => {
    addDialog(`<div id="create-world-modal" class="active"><input id="cw-name" type="text" data-at="0 0">
      <button id="delete" data-at="0 50"></button><button id="save" data-at="50 50"></button></div>`);
    editor.tap('down');
    expect(focusedId()).toBe('delete');
    // From here on the mouse is in use, until the tap below sets the mark again. The frames in
    // between let the navigation notice this and give up its own ring.
    document.body.classList.remove('gamepad-active');
    editor.frame(16);
    find('#save').focus();
    editor.frame(16);
    // The page's own ring is the only one.
    expect(document.querySelector('.editor-gamepad-modal-focus')).toBeNull();
    const press = vi.fn();
    find('#save').addEventListener('click', press);
    editor.tap('a');
    // The press goes to the button that the mouse has focused, not to delete, where the controller
    // had been.
    expect([focusedId(), press.mock.calls.length]).toEqual(['save', 1]);
  });

  it.each([
    ['press what the keys have left marked', true],
    ['only mark what the mouse has left there unseen', false],
  ])('%s, at the first press of a controller', (_name, isVisible) => {
    document.body.classList.remove('gamepad-active');
    addDialog(
      '<div id="editor-campaign-dialog" class="active"><button></button><button id="remove"></button></div>',
    );
    const remove = find('#remove');
    // Bound before the spy is set; a call through the element would afterwards end up in the mock
    // itself.
    const matches = remove.matches.bind(remove);
    // Answers just the question about the visible focus by the table, as nothing is drawn here,
    // and leaves other selectors to the real method.
    vi.spyOn(remove, 'matches').mockImplementation((selector) =>
      selector === ':focus-visible' ? isVisible : matches(selector),
    );
    remove.focus();
    editor.frame(16);
    const press = vi.fn();
    remove.addEventListener('click', press);
    editor.tap('a');
    // With a visible ring the player knows what A will press, so it counts at once: 1. Without one
    // the first A merely shows the control: 0. The second A adds one in both cases.
    expect([focusedId(), press.mock.calls.length]).toEqual(['remove', Number(isVisible)]);
    editor.tap('a');
    expect(press).toHaveBeenCalledTimes(Number(isVisible) + 1);
  });

  it('press the answer that the keys have gone on to, not the one that the controller has left', () => {
    addDialog(`<div id="editor-exit-dialog" class="open"><div class="editor-exit-card"><button id="discard"></button>
      <button id="save" class="editor-exit-kb-selected" data-at="50 0"></button></div></div>`);
    editor.tap('right', 'left');
    expect(focusedId()).toBe('discard');
    // The keys take the controller's mark off when they move on, and put their own on the other
    // answer. The browser's focus doesn't tell the two apart here, so the class has to.
    find('#discard').classList.remove('editor-gamepad-modal-focus');
    const answers: string[] = [];
    for (const id of ['discard', 'save']) find(`#${id}`).addEventListener('click', () => answers.push(id));
    editor.tap('a');
    expect(answers).toEqual(['save']);
  });

  it('scroll a list that is only read before they leave the button above it', () => {
    addDialog(`<div id="editor-json-import-dialog" class="open"><button id="btn-json-import-close"></button>
      <div id="editor-json-import-levels"></div><button id="confirm" data-at="0 50"></button></div>`);
    let top = 0;
    // Without a layout nothing would scroll, so the list gets a position that stops at 0 and at
    // 100, as a browser's does at its ends.
    Object.defineProperty(find('#editor-json-import-levels'), 'scrollTop', {
      get: () => top,
      set: (wanted: number) => (top = Math.max(0, Math.min(100, wanted))),
    });
    const seen = (['down', 'down', 'down', 'up'] as const).map((button) => {
      editor.tap(button);
      return [top, focusedId()];
    });
    const close = 'btn-json-import-close';
    // A step scrolls by 80: 80, then 160 cut to 100. Only when the list can go no further does
    // down move to the next button; up from there scrolls back from 100 to 20 first.
    expect(seen).toEqual([
      [80, close],
      [100, close],
      [100, 'confirm'],
      [20, 'confirm'],
    ]);
  });

  it('mark no field outside, to which the on-screen keyboard gives the focus back', () => {
    addDialog('<input id="worlds-search-input" type="text">');
    editor.modal.setFocus(find('#worlds-search-input'), { focusDom: false });
    expect(document.querySelector('.editor-gamepad-modal-focus')).toBeNull();
  });

  it('leave alone what waits for an answer, by controller and by Tab, but not the way out', () => {
    addDialog(`<div id="create-world-modal" class="active"><button id="btn-cw-close"></button>
      <div inert><input id="cw-name" type="text" data-at="0 50"></div></div>`);
    editor.tap('a', 'down', 'a');
    // The name field is inert while the answer is awaited, so A opens no keyboard, and the
    // controller doesn't settle on the close button either.
    expect([editor.asked, focusedId()]).toEqual([[], undefined]);
    find('#btn-cw-close').focus();
    const tab = new KeyboardEvent('keydown', { key: 'Tab', cancelable: true });
    keepTabInDialog(document, tab);
    // The close button is the one stop left, so Tab is held there instead of running into the page
    // behind.
    expect([tab.defaultPrevented, document.activeElement?.id]).toEqual([true, 'btn-cw-close']);

    find('[inert]').removeAttribute('inert');
    // A frame without buttons lets the navigation see that the field can be used again before A
    // comes.
    editor.frame(16);
    editor.tap('a');
    expect(editor.asked).toEqual(['keyboard cw-name']);
  });

  it.each([
    [false, 'btn-cw-publish', 'btn-cw-close'],
    [true, 'btn-cw-close', 'btn-cw-publish'],
  ])('leave a strip that only scrolls to the browser (Shift+Tab: %s)', (shiftKey, last, next) => {
    // The strip can take the focus but is no stop for Tab. From there the browser may go on by
    // itself, while at the last stop in the given direction Tab is caught and goes round to the
    // other end.
    addDialog(`<div id="create-world-modal" class="active"><button id="btn-cw-close"></button>
      <div id="strip" tabindex="-1"></div><button id="btn-cw-publish"></button></div>`);
    const isKept = (from: string) => {
      find(from).focus();
      const tab = new KeyboardEvent('keydown', { key: 'Tab', shiftKey, cancelable: true });
      keepTabInDialog(document, tab);
      return tab.defaultPrevented;
    };
    expect(isKept('#strip')).toBe(false);
    expect([isKept(`#${last}`), document.activeElement?.id]).toEqual([true, next]);
  });

  it('let the campaign dialog answer a direction itself', () => {
    addDialog(`<div id="editor-campaign-dialog" class="active"><button id="first"></button>
      <button id="near" data-at="0 50"></button><button id="far" data-at="0 500"></button></div>`);
    find('#editor-campaign-dialog').addEventListener('qv-modal-direction', (event) => {
      // The dialog focuses a control itself and cancels the event, which tells the navigation not
      // to look for one. Left to itself it would have gone to the button at 50.
      find('#far').focus();
      event.preventDefault();
    });
    editor.tap('down');
    expect(focusedId()).toBe('far');
  });

  it('go where the campaign dialog goes with its pages, though the old control stays in sight', () => {
    addDialog(`<div id="editor-campaign-dialog" class="active"><button id="delete"></button>
      <button id="btn-campaign-cancel"></button><button id="next"></button></div>`);
    find('#btn-campaign-cancel').addEventListener('click', () => find('#next').focus());
    find('#next').addEventListener('click', () => find('#delete').focus());
    // The three buttons lie on one spot, so right finds nothing ahead and the focus begins at the
    // first one.
    editor.tap('right');
    expect(focusedId()).toBe('delete');
    editor.tap('b');
    // B has clicked the cancel button, whose handler moved the browser's focus to next. The mark
    // has to follow it even though delete is still there, and the count shows that the old mark is
    // gone.
    expect([focusedId(), document.querySelectorAll('.editor-gamepad-modal-focus').length]).toEqual([
      'next',
      1,
    ]);
    editor.tap('a');
    expect(focusedId()).toBe('delete');
  });
});
