// @vitest-environment happy-dom
import { describe, expect, it, vi } from 'vitest';
import { createVirtualKeyboardController } from '../../input/virtual-keyboard/virtual-keyboard';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { EditorLevel } from '../document/types';
import { edgeScrollSpeed } from './edge-scroll';
import { openLevelList } from './level-list.fixture';
import { levelRow } from './rows';
import { successBadge } from './success-badges';
import { createEditorTreeDrag } from './tree-drag';

/**
 * Turns each character into the id of a level without a title: plain('ab') gives ids a and b,
 * whose rows show 'Level 1' and 'Level 2'.
 */
const plain = (ids: string): EditorLevel[] => [...ids].map((id) => ({ id }));
const open = (levels: EditorLevel[]) => openLevelList(document, levels);
const row = (id: string) => levelRow(document, id) as HTMLElement;
/**
 * Null once the field is closed, in spite of the cast; the tests for a closed field rely on that.
 */
const field = () => document.querySelector('#editor-tree input') as HTMLInputElement;
const press = (key: string) => field().dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));

/**
 * Leaves the field open, so that a test chooses how to end it. Setting value from a script fires
 * no event, hence the input event sent by hand.
 */
function rename(id: string, text: string): void {
  row(id).querySelector<HTMLElement>('.rename')?.click();
  field().value = text;
  field().dispatchEvent(new Event('input'));
}

describe('renaming', () => {
  it('stores the title in the interface language and shows it as text', () => {
    // The first level has no title, to show the fallback by position beside a real title. The
    // second has both a title per language and an old name.
    const list = open([{ id: 'a' }, { id: 'b', title: { en: 'Cave' }, name: 'Old' }]);
    rename('b', ' <i>Cueva</i> ');
    press('Enter');
    expect(list.levels()[1]).toMatchObject({ title: { en: 'Cave', es: '<i>Cueva</i>' } });
    // Writing a title has to remove the old name, or the level would carry two.
    expect(list.levels()[1]).not.toHaveProperty('name');
    expect(list.texts('.editor-level-name')).toEqual(['Level 1', '<i>Cueva</i>']);
    expect(document.getElementById('editor-grid-level-title')?.textContent).toBe('<i>Cueva</i>');
  });

  // Compares JSON strings because toEqual ignores the order of members. Name stands before id
  // here: deleting it and adding it again would move it to the end and change the string.
  it('leaves no trace after Escape, not even in the order of members', () => {
    const list = open([{ name: 'Old', id: 'a', cols: 9 }]);
    const before = JSON.stringify(list.levels());
    rename('a', 'New');
    press('Escape');
    expect(JSON.stringify(list.levels())).toBe(before);
    expect(list.texts('.editor-level-name')).toEqual(['Old']);
    expect(field()).toBeNull();
  });

  // The field opens with its old text selected, so typing A gives 'A' and not 'OldA' when
  // accepted. When refused, the title has to return to 'Old'.
  it.each([
    { accept: true, name: 'A' },
    { accept: false, name: 'Old' },
  ])('ends with the on-screen keyboard (accepted: $accept)', ({ accept, name }) => {
    const list = open([{ id: 'a', title: { es: 'Old' } }]);
    const keyboard = createVirtualKeyboardController({
      document,
      window: window as RuntimeWindow,
      // Hands back a number without running the callback, so nothing here may depend on a frame.
      requestFrame: () => 0,
      getLanguage: () => 'en',
      getControlInputSource: () => 'gamepad',
      setControlInputMode() {},
      gamepadButtonEdge: () => false,
      gamepadPrimaryAxis: () => ({ dx: 0, dy: 0 }),
      playMoveSound() {},
      setEditorGamepadFocus() {},
      getGamepadRepeatState: () => ({ key: '', at: 0 }),
      setGamepadRepeatState() {},
    });
    row('a').querySelector<HTMLElement>('.rename')?.click();
    expect(document.getElementById('virtual-keyboard-overlay')?.textContent).toContain('LEVEL NAME');
    press('A');
    keyboard.close({ accept });
    keyboard.release();
    expect(list.texts('.editor-level-name')).toEqual([name]);
    expect(field()).toBeNull();
  });

  it('writes into the records that a save has put in place of the old', () => {
    const list = open(plain('ab'));
    // Imitates the end of a save: equal content in new objects. A level object kept from before is
    // then no longer part of the document, and writing to it would be lost.
    const endSave = () => {
      list.editorDocument.currentWorld = structuredClone(list.editorDocument.currentWorld);
    };
    // One save comes between drawing the row and opening the field, the other while the field is
    // open.
    endSave();
    rename('b', 'Half');
    endSave();
    // No input event follows, so Enter itself has to write the text, and into the records of the
    // second save.
    field().value = 'Half typed';
    press('Enter');
    expect(list.texts('.editor-level-name')).toEqual(['Level 1', 'Half typed']);
  });

  // The field opens with 'Pond' and still holds it when the key arrives. Nothing was typed, so
  // there is neither a new title to write nor an old one to put back, and the 'en' that the save
  // added must survive.
  it.each(['Escape', 'Enter'])('leaves a title as a save has stored it when only %s is pressed', (key) => {
    const list = open(plain('a'));
    rename('a', 'Pond');
    press('Enter');
    row('a').querySelector<HTMLElement>('.rename')?.click();
    const stored = [{ id: 'a', title: { es: 'Pond', en: 'Pond' } }];
    list.editorDocument.currentWorld = { levels: structuredClone(stored) };
    press(key);
    expect(list.levels()).toEqual(stored);
  });

  // The text survives the render because the keystroke has already written it to the level.
  it('keeps what was typed when the list is rendered, and refuses while read-only', () => {
    const list = open(plain('ab'));
    rename('a', 'Half');
    list.tree.render();
    // Set after the render, so b's row is still the one drawn while editing was allowed, and the
    // click itself has to be refused.
    list.mode.readOnly = true;
    row('b').querySelector<HTMLElement>('.rename')?.click();
    expect(list.texts('.editor-level-name')).toEqual(['Half', 'Level 2']);
    expect(field()).toBeNull();
  });
});

describe('success badges', () => {
  // The cases sit at the borders of the tones: 75% is still mid, while 151 of 200 is 75.5%, shown
  // as 76%, and high. 49 of 200 is 24.5%, shown as 25%, and low. No plays give no percentage, and
  // 5 wins in 2 plays stop at 100%.
  it.each([
    [3, 2, '67%', 'mid'],
    [4, 3, '75%', 'mid'],
    [200, 151, '76%', 'high'],
    [200, 49, '25%', 'low'],
    [0, 0, '--', 'empty'],
    [2, 5, '100%', 'high'],
  ])('of %i plays and %i wins', (played, won, text, tone) => {
    expect(successBadge(played, won, 'en-US')).toEqual({ text, tone });
  });

  it('drops the late answer of an older batch', async () => {
    const list = open(plain('a'));
    // The Promise below runs its executor at once, so this stand-by function is replaced before
    // the first request is made.
    let answerLate = (_response: Response) => {};
    list.fetch.mockReturnValueOnce(
      new Promise((resolve) => {
        answerLate = resolve;
      }),
    );
    list.fetch.mockResolvedValueOnce(Response.json({ timesPlayed: 2, timesCompleted: 1 }));
    // Not awaited yet: its request stays open until answerLate is called, after the newer batch
    // has finished.
    const older = list.badges.update();
    list.mode.campaign = true;
    await list.badges.update();
    // One win in one play would show 100%, so the 50% expected below proves that this answer was
    // dropped.
    answerLate(Response.json({ timesPlayed: 1, timesCompleted: 1 }));
    await older;
    expect(list.texts('.editor-level-success')).toEqual(['50%']);
    // The colons of the key arrive percent-encoded. Switching the mode between the batches changes
    // the key from the user's level to the campaign.
    expect(list.fetch.mock.calls.map(([address]) => address)).toEqual([
      '/stats?levelKey=user%3Aana%3Aw%3Aa',
      '/stats?levelKey=campaign%3Ag7',
    ]);
    expect(list.badges.active()).toBe(false);
  });
});

describe('level operations', () => {
  it('adds a level that plays like the last one and shows nothing of it', () => {
    const last = {
      id: 'a',
      title: 'A',
      hint: 'Go',
      cols: 10,
      coopConfig: { cols: 12, cells: {}, hint: 'Both' },
    };
    const list = open([last]);
    list.operations.add();
    // The title field is opened from an afterPaint callback, so without this step there would be
    // no field to look for.
    list.paint();
    // Strict equality also fails on members that are present but undefined, so the fields that the
    // last level lacks must be absent altogether.
    expect(list.levels()[1]).toStrictEqual({
      id: expect.stringMatching(/^l\d+$/),
      cols: 10,
      coopConfig: { cols: 12 },
    });
    // The hint is removed from a clone; the level copied from keeps its own.
    expect(last.coopConfig.hint).toBe('Both');
    expect(field().closest('.active')).not.toBeNull();
  });

  // The level before the deleted one is selected: b after c. The first level has none before it,
  // so deleting a selects the one after.
  it.each([
    ['a', 'b'],
    ['c', 'b'],
  ])('deleting %s drops its board and selects %s', (id, next) => {
    const list = open(plain('abcd'));
    list.editorDocument.cells[id] = {};
    list.operations.performDelete('w', id);
    expect(list.editorDocument.cells).not.toHaveProperty(id);
    expect(levelRow(document, id)).toBeUndefined();
    expect(list.navigation.currentLevel?.levelId).toBe(next);
    expect(list.renewHighlight).toHaveBeenLastCalledWith(next);
  });

  // At three levels both the request and the deletion itself are refused, since performDelete can
  // be called without the dialog. At fifty, add answers with a message and appends nothing.
  it('keeps a world between 3 and 50 levels', () => {
    const few = open(plain('abc'));
    few.operations.deleteCurrent();
    few.operations.performDelete('w', 'a');
    expect(few.openDeleteDialog).not.toHaveBeenCalled();
    expect(few.levels()).toHaveLength(3);
    const many = open(Array.from({ length: 50 }, (_, id) => ({ id })));
    many.operations.add();
    expect(many.alertDialog).toHaveBeenCalledWith('editor.maxWorldLevels');
    expect(many.levels()).toHaveLength(50);
  });

  // A counted name must match as a whole and may be in either language: 'Level 4' and 'nivel 2'
  // go, 'Level 4b' stays.
  it('renumbers by dropping counted names only', () => {
    const list = open([
      { id: 1, title: 'Level 4', name: 'nivel 2' },
      { id: 2, title: 'Level 4b' },
    ]);
    list.operations.renumber();
    expect(list.levels()).toEqual([{ id: 1 }, { id: 2, title: 'Level 4b' }]);
  });
});

describe('navigation', () => {
  it('steps through the levels without wrapping', () => {
    const { navigation } = open([{ id: 1 }, { id: 2 }]);
    // The calls share one selection, so their order counts: from the first level -1 finds nothing,
    // 1 reaches the second, and another 1 finds nothing. The method is passed bare and has to work
    // without this.
    expect([-1, 1, 1].map(navigation.navigateLevel)).toEqual([false, true, false]);
    expect(row('2').classList.contains('active')).toBe(true);
  });

  it('puts back what the pointer holds while its own level is still open', () => {
    const { navigation, letGo } = open(plain('abc'));
    const from: unknown[] = [];
    // Records which level is current at the moment of the call. Were letGo called after the
    // switch, the list would read b, a.
    letGo.mockImplementation(() => from.push(navigation.currentLevel?.levelId));
    navigation.navigateLevel(1);
    navigation.selectLevel('w', 'a');
    expect(from).toEqual(['a', 'b']);
  });

  it('cycles the tabs, but never to the palette while read-only', () => {
    const { navigation, mode } = open(plain('a'));
    const shown = () => document.querySelector('.editor-tab-pane:not(.hidden)')?.id;
    navigation.cycleTab(-1);
    expect(shown()).toBe('editor-tab-config');
    navigation.cycleTab(1);
    expect(shown()).toBe('editor-tab-palette');
    mode.readOnly = true;
    // Asking for the palette while it is shown and the editor has become read-only leads to the
    // config tab.
    navigation.switchTab('palette');
    expect(shown()).toBe('editor-tab-config');
  });

  it('opens campaign worlds by number in the campaign editor only', () => {
    const { navigation, mode, openLevelEditor } = open(plain('a'));
    expect(navigation.openCampaignWorldByNumber(2)).toBe(false);
    mode.campaign = true;
    // Zero, a fraction and numbers without a world to open are refused. World 1 is accepted
    // without a call to openLevelEditor, so the single call expected below belongs to world 2.
    expect([0, 2.5, 9, 3, 1, 2].filter(navigation.openCampaignWorldByNumber)).toEqual([1, 2]);
    expect(openLevelEditor.mock.calls).toEqual([['sea', 'campaign', 2]]);
  });
});

describe('dragging a level', () => {
  const pointer = (type: string, clientY: number) =>
    new PointerEvent(type, { clientX: 10, clientY, pointerId: 1, isPrimary: true });

  // Rows are 50 pixels high, so e has its middle at 225. At 55 the pointer is above the middles of
  // d, c and b (175, 125, 75) but not of a (25), and the gap lands second. 215 starts a drag that
  // stays in place, 220 is too small a move to start one, and a cancelled drag changes nothing.
  it.each([
    { to: 55, end: 'pointerup', number: '2', order: 'aebcd', changes: 1 },
    { to: 215, end: 'pointerup', number: '5', order: 'abcde', changes: 0 },
    { to: 55, end: 'pointercancel', number: '2', order: 'abcde', changes: 0 },
    { to: 220, end: 'pointerup', number: undefined, order: 'abcde', changes: 0 },
  ])('from 225 to $to, then $end', ({ to, end, number, order, changes }) => {
    const list = open(plain('abcde'));
    // The test DOM does no layout, so positions come from the place among the siblings. They are
    // worked out at each call and therefore follow the gap as it moves.
    const layout = vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (
      this: HTMLElement,
    ) {
      return new DOMRect(0, 50 * [...(this.parentElement?.children ?? [])].indexOf(this), 300, 50);
    });
    createEditorTreeDrag({
      ...list,
      document,
      window,
      getCurrentLevel: () => null,
      renumberLevels: list.operations.renumber,
      renderLevels: list.tree.render,
      // With identity mappings and a scale of 1, client coordinates equal those of the body, and
      // the table above can be read directly in pixels.
      rectToRenderedBodyRect: (rect) => rect,
      clientToRenderedBodyPoint: (x, y) => ({ x, y }),
      getBodyTransformInfo: () => ({ scale: 1 }),
      renderConfigPanel: vi.fn(),
      lockDragCloneGeometry: vi.fn(),
      setDragBoxSize: vi.fn(),
      requestFrame: () => 1,
      cancelFrame: vi.fn(),
    }).start(pointer('pointerdown', 225), 'w', { id: 'e' }, row('e'));

    document.dispatchEvent(pointer('pointermove', to));
    expect(document.querySelector('.tree-drag-image .editor-level-num')?.textContent).toBe(number);
    document.dispatchEvent(pointer(end, to));
    // Restored before the remaining assertions, so that a failure in them does not leave the
    // prototype patched for later tests.
    layout.mockRestore();
    expect(
      list
        .levels()
        .map(({ id }) => id)
        .join(''),
    ).toBe(order);
    expect(list.markDirty).toHaveBeenCalledTimes(changes);
    expect(
      document.querySelector('.tree-drag-image, .tree-drag-placeholder, .editor-tree-reordering'),
    ).toBeNull();
  });

  // -30 lies above the list and gets the full speed of 20, as the bottom edge itself does.
  // Negative speeds scroll up, and the middle stands still.
  it.each([
    [36, -8.2],
    [-30, -20],
    [200, 0],
    [400, 20],
  ])('at %i of 400 scrolls by %d', (y, speed) => {
    expect(edgeScrollSpeed(y, { top: 0, bottom: 400 })).toBeCloseTo(speed, 1);
  });
});
