// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import type { BoardEntity } from '../../stream/board-frame';
import { matchOf, player, rivalPanel, sampleOf } from './panel.fixture';

const key = (init: KeyboardEventInit = {}) => new KeyboardEvent('keydown', { key: 'f', ...init });
/**
 * A larger row lies lower on the board and has a smaller coordinate: row 9 gives -160, row 13
 * gives -416. The 200 at index 7 is the value that the fade test watches.
 */
const block = (id: number, row: number): BoardEntity => [id, 'b', 0, (6.5 - row) * 64, 0, 64, 64, 200, 0, 0];

it('narrows from the width that is shown, and widens at once', () => {
  const { uiSession, state } = rivalPanel();
  const show = (cols: number) => uiSession.setBoard(sampleOf([cols, 14, 1, 0, 0]), player('a'));
  show(8);
  show(7);
  // 310 ms is half of the shrink, and the easing has then done 1 - 0.5³ = 0.875 of it: 8 - 0.875 =
  // 7.125. Asked for 8 columns, which isn't the goal of the running change, the call returns 8
  // untouched.
  expect([uiSession.displayedCols(310, 7), uiSession.displayedCols(310, 8)]).toEqual([7.125, 8]);
  state.now = 310;
  show(6);
  // The second shrink starts from the 7.125 on show, not from 7, so the board doesn't jump.
  expect(uiSession.displayedCols(310, 6)).toBe(7.125);
  show(8);
  // Widening dropped the running change, so the width asked for comes back as it is.
  expect(uiSession.displayedCols(310, 6)).toBe(6);
});

it('fades the old level, drops the new one from the bottom up, and forgets both for another rival', () => {
  const { uiSession } = rivalPanel();
  const old = sampleOf([8, 14, 1, 0, 0], [block(9, 13)]);
  const next = sampleOf([8, 14, 2, 0, 0], [block(1, 9), block(2, 12), block(3, 13)]);
  const shownAt = (time: number) => [...(uiSession.renderSample(time)?.current.entities.values() ?? [])];
  uiSession.setBoard(old, player('a'));
  uiSession.setBoard(next, player('a'));
  // Halfway through the fade the old block is at 100 of its 200, and no new block is there yet.
  expect(shownAt(150).map((entity) => [entity[0], entity[7]])).toEqual([[9, 100]]);
  // Row 13 comes first, then row 12 and last row 9.
  expect([300, 355, 356, 411].map((time) => shownAt(time).map(([id]) => id))).toEqual([
    [],
    [3],
    [2, 3],
    [1, 2, 3],
  ]);
  expect(uiSession.renderSample(769)).not.toBe(next);
  // `toBe` checks identity: once the change is over, the stream's own sample is handed out again.
  expect(uiSession.renderSample(770)).toBe(next);
  uiSession.setBoard(old, player('a'));
  // Another player's id stops the change that the line before began, so even time 0 gives the
  // plain sample.
  uiSession.setBoard(next, player('b'));
  expect(uiSession.renderSample(0)).toBe(next);
});

it('stores only the rank fields that were told', () => {
  const { uiSession, storeLiveRank } = rivalPanel();
  uiSession.setBoard(sampleOf([8, 14, 1, 90, 0, 1, 4]), player('a'));
  const missions = [
    { kind: 'score', count: 5, completed: 7 },
    { kind: 'blocks', count: 3, completed: 1 },
  ];
  // 7 of 5 counts as 5, so the missions together stand at 6 of 8, or 750,000 millionths. The score
  // mission alone is full. No combo mission was told, so `comboProgress` is absent from the stored
  // values.
  uiSession.setIntel({ missions });
  // A payload that fails the check clears the intel and its player but stores no rank, hence two
  // calls below and not three.
  uiSession.setIntel('broken');
  expect(storeLiveRank.mock.calls).toEqual([
    ['a', { score: 90, xpProgress: 250_000 }],
    ['a', { missionProgress: 750_000, pointsProgress: 1_000_000 }],
  ]);
  expect([uiSession.intel(), uiSession.intelPlayerId()]).toEqual([null, '']);
});

it("follows the rival's level in a race only, and tells of each change once", () => {
  const levelData = { cols: 8, timeMs: 9000, timeUnlimited: true };
  const { uiSession, page, onLevelContextChanged } = rivalPanel({
    levelInfo: () => ({ world: { id: 3 }, worldNum: 3, li: 0, levelData }),
  });
  const show = (cols: number) => uiSession.setBoard(sampleOf([cols, 14, 21, 0, 0]), player('a'));
  show(8);
  expect(uiSession.levelContext()).toBeNull();
  page.window.QuorravelActiveChallenge = matchOf(['a'], [], 'campaign_race');
  for (const cols of [8, 7, 9, 20]) show(cols);
  // 7 columns give the same context as 8, and 20 are held at 12, so four boards make three calls.
  expect(onLevelContextChanged.mock.calls.map(([{ slotCols }]) => slotCols)).toEqual([8, 9, 12]);
  // A level without a time limit has 0 here, whatever its `timeMs` says.
  expect(uiSession.levelContext()?.timeMs).toBe(0);
});

it('opens the items view only with a reveal card at work, and lets the controller take it over', () => {
  const { uiSession, state, hold, consumeKey } = rivalPanel();
  // The card is held but still waits for its activation, so the key does nothing.
  state.cards = [{ id: 'vs_reveal_items', levelsRemaining: 1, pendingActivation: true }];
  expect(uiSession.handleItemsKeyDown(key())).toBe(false);
  hold('vs_reveal_items_2');
  expect(uiSession.handleItemsKeyDown(key({ ctrlKey: true }))).toBe(false);
  // A key with Ctrl is left to others, so it must not be consumed either.
  expect(consumeKey).not.toHaveBeenCalled();
  expect(uiSession.handleItemsKeyDown(key())).toBe(true);
  state.l1 = true;
  uiSession.handleGamepadItems(null);
  // The keyboard no longer owns the view and can't close it.
  expect(uiSession.setItemsView('keyboard', false)).toBe(false);
  expect(uiSession.itemsViewSource()).toBe('gamepad');
  state.l1 = false;
  expect(uiSession.handleGamepadItems(null)).toBe(true);
  expect([uiSession.itemsViewActive(), uiSession.handleItemsKeyUp(key())]).toEqual([false, false]);
});

it('closes the view of a fallen rival in one deferred redraw, and draws nothing after release', async () => {
  const { uiSession, page, hold, updateItemsPanel } = rivalPanel();
  hold('vs_reveal_cards');
  uiSession.setItemsView('keyboard', true);
  page.window.QuorravelActiveChallenge = matchOf(['a', 'b'], ['a']);
  // `itemsViewActive` sees the fall at once, while the source stays until the deferred check
  // closes the view.
  expect([uiSession.itemsViewActive(), uiSession.itemsViewSource()]).toEqual([false, 'keyboard']);
  updateItemsPanel.mockClear();
  uiSession.queueIntelRender();
  uiSession.queueIntelRender();
  await Promise.resolve();
  expect(uiSession.itemsViewSource()).toBe('');

  document.body.innerHTML = '<button class="versus-opponent-switch" data-direction="-1"></button>';
  uiSession.pulseSwitch(-1);
  expect(document.querySelector('.is-pressed')).not.toBeNull();
  // This redraw is still waiting when `release` comes and must then do nothing.
  uiSession.queueIntelRender();
  uiSession.release();
  await Promise.resolve();
  expect(document.querySelector('.is-pressed')).toBeNull();
  // Counted since `mockClear`: the one call comes from closing the view, and `release` adds none.
  expect(updateItemsPanel).toHaveBeenCalledOnce();
});
