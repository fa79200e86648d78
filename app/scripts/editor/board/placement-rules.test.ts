import { expect, it } from 'vitest';
import { BLOCK_DEFS, blockIdToIndex as type } from '../../rules/block-table';
import { valueForSave } from '../document/cell-codec';
import { editorBlackHoleFootprints, editorBlackHoleLayoutIsClear } from './black-hole-layout';
import { createEditorBoardPlacementRules } from './placement-rules';

const rules = createEditorBoardPlacementRules();
const at = { row: 12, col: 1, columns: 8, secretMode: false, placeable: true };
const hole = (blackHoleSize: number) => ({ type: 'black_hole', blackHoleSize });

it('opens ten rows to a board, and twelve and the reward lane to a secret', () => {
  const closed = (secret: boolean) =>
    [-1, 0, 1, 2, 3, 4, 4.5, 13, 14].filter((row) => !rules.canPlaceAtRow(row, secret));
  expect(closed(false)).toEqual([-1, 0, 1, 2, 3, 4.5, 14]);
  expect(closed(true)).toEqual([-1, 1, 4.5, 14]);
});

it.each([
  ['an equal neighbour', { cells: { '12,2': 'bomb' } }, true],
  ['a forced mystery block', { cells: { '11,1': { type: 'mistery', mysteryTarget: 'bomb' } } }, true],
  ['a free mystery block', { cells: { '11,1': 'mistery' } }, false],
  ['a diagonal one', { cells: { '13,2': 'bomb' } }, false],
  ['its own old place', { cells: { '12,2': 'bomb' }, sourceCell: { r: 12, c: 2 } }, false],
  ['a neighbour in a secret', { cells: { '12,2': 'bomb' }, secretMode: true }, false],
])('judges a bomb beside %s', (_name, board, touches) => {
  expect(rules.touchesSameType({ ...at, blockType: type('bomb'), ...board })).toBe(touches);
});

it.each([
  ['sand', true],
  ['ice', true],
  ['skull', true],
  ['ice_boot', false],
  ['brick', false],
])('judges %s on a skull alike in either order', (id, conflict) => {
  expect(rules.conflictsSkullSupport({ ...at, cells: { '13,1': 'skull' }, blockType: type(id) })).toBe(
    conflict,
  );
  expect(rules.conflictsSkullSupport({ ...at, cells: { '11,1': id }, blockType: type('skull') })).toBe(
    conflict,
  );
});

it('lets the one potion move between containers, but not double', () => {
  const hiding = {
    ...at,
    blockType: type('potion'),
    cells: { '12,1': 'ice', '13,5': { type: 'brick', hiddenReward: 'potion' } },
  };
  expect(rules.canSetHiddenReward(hiding)).toBe(false);
  expect(rules.canSetHiddenReward({ ...hiding, sourcePosition: '13,5' })).toBe(true);
});

it('puts into a mystery block only what the saved level keeps there', () => {
  const isKept = (id: string) => typeof valueForSave({ type: 'mistery', mysteryTarget: id }) === 'object';
  const isTaken = (id: string) =>
    rules.canSetMysteryTarget({ ...at, blockType: type(id), cells: { '12,1': 'mistery' } });
  const ids = BLOCK_DEFS.map(({ id }) => id);
  expect(ids.filter(isTaken)).toEqual(ids.filter(isKept));
});

it('keeps the squares of black holes free', () => {
  expect(editorBlackHoleLayoutIsClear({ '10,1': hole(3), '10,4': hole(3) }, 14, 8)).toBe(true);
  expect(editorBlackHoleLayoutIsClear({ '10,1': hole(3), '10,3': hole(3) }, 14, 8)).toBe(false);
  expect(editorBlackHoleLayoutIsClear({ '10,1': hole(3), '11,2': 'bomb' }, 14, 8)).toBe(false);
  const sizes = editorBlackHoleFootprints({ '5,0': hole(0), '9,1': hole(20) }, 14, 8).map(
    ({ bounds }) => bounds.size,
  );
  expect(sizes).toEqual([1, 8]);
});
