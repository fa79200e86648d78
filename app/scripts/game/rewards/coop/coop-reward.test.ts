/*
 * Plays shared card choices between two simulated players in one process and checks what each ends
 * up with. createPlayers gives both a reward view on top of a bench, and createTable stands
 * between them: a request joins one queue, opens in both views, passes actions to both and closes
 * once both report completion. Time is faked, so a test must move it with wait before it looks at
 * stages or applied cards.
 */
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { BLOCK_DEFS } from '../../../rules/block-data';
import type { CascadeState } from '../../board/types';
import { cardsOf, createChoiceBench } from '../card-choice/card-choice.fixture';
import type { CardChoiceDialogDeps } from '../card-choice/card-choice-types';
import type { JackpotRuntimeState } from '../jackpot-runtime-state';
import { fromCoopHand, readCoopCardsAction, toCoopHand } from './coop-reward-hand';
import type { CoopRewardView, SharedDialogEntry, SharedDialogs } from './coop-reward-types';
import { createCoopRewardView } from './coop-reward-view';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const CARDS = cardsOf('a', 'b', 'c', 'x', 'y', 'z');

/** Both ends of the line in one place: what one player does reaches both screens in one order. */
function createTable() {
  const views: CoopRewardView[] = [];
  const queue: [SharedDialogEntry, () => void][] = [];
  // A set, so one player who reports completion twice can't close the dialog for both.
  const done = new Set<number>();
  let current: [SharedDialogEntry, () => void] | null = null;

  async function openNext(): Promise<void> {
    // Taken before the first await, so a request that comes while the views still open only joins
    // the queue.
    current = current ?? queue.shift() ?? null;
    if (!current) return;
    const [entry] = current;
    // The flag is true for the player who only looks on. Neither view starts before both have
    // opened.
    await Promise.all(views.map((view, player) => view.open(entry, entry.owner !== player)));
    for (const view of views) view.start(entry);
  }
  function finish(): void {
    const [entry, continuation] = current!;
    // Cleared before the continuation runs, so a request made from there finds the table free and
    // opens at once.
    current = null;
    done.clear();
    views.forEach((view, player) => {
      view.finish(entry, entry.owner !== player);
    });
    continuation();
    if (queue.length > 0) void openNext();
    else for (const view of views) view.resume();
  }
  const modal = (player: number): SharedDialogs => ({
    request(type, payload, continuation, key = '') {
      // As it would arrive over the network.
      const entry = { id: key, type, owner: player, payload: JSON.parse(JSON.stringify(payload)) };
      queue.push([entry, continuation]);
      if (!current) void openNext();
      return true;
    },
    action(action, { suggestion = false } = {}) {
      // The partner's action gets through only as a suggestion; the owner's always does while a
      // dialog is current.
      if (!current || (!suggestion && current[0].owner !== player)) return false;
      for (const view of views) view.action(current[0], action, player, suggestion);
      return true;
    },
    complete() {
      done.add(player);
      if (done.size === views.length) finish();
      return true;
    },
    get active() {
      return current?.[0] ?? null;
    },
  });
  return { views, modal };
}

function createPlayers(overrides: Partial<CardChoiceDialogDeps>[] = []) {
  const table = createTable();
  return [0, 1].map((player) => {
    const modal = table.modal(player);
    // The shared callbacks name view before it is declared, which holds only as long as the bench
    // doesn't call them while it is built.
    const bench = createChoiceBench({
      sharedAction: (action, options) => modal.action(action, options),
      sharedComplete: () => modal.complete(),
      sharedRecover: () => view.recoverCards(),
      sharedPointers: (...indexes) => view.pointers(...indexes),
      ...overrides[player],
    });
    // Sends a hand that comes from earned experience through the shared request, so it reaches
    // both screens too.
    bench.actions.showDialog = (hand) => view.requestCards(hand);
    let ids = 0;
    const renderPointers = vi.fn();
    const view = createCoopRewardView({
      ...bench.dialog,
      document: {} as Document,
      startTimeout: (callback, delay) => Number(globalThis.setTimeout(callback, delay)),
      modal,
      playerIndex: () => player,
      level: () => 3,
      // Counts per player from 1, which makes entry ids predictable enough to write out in a test.
      randomId: () => String(++ids),
      xpState: bench.state,
      flowSession: bench.flow,
      reroll: bench.reroll.reroll,
      activeRerollCount: () => 1,
      rollXPCards: () => CARDS.slice(0, 3),
      board: () => ({ current: null, grid: [] }),
      cardDefs: () => CARDS,
      drainXPQueue: bench.progress.drain,
      flushDeferredXPReward: bench.queue.flushDeferredIfReady,
      finishDialogAndContinue: bench.lifecycle.finishDialogAndContinue,
      resetDialogDom: bench.lifecycle.resetDialogDom,
      releaseDialogView: () => {},
      renderPointers,
      setRunning: () => {},
      resetGameplayInput: () => {},
      closeSideMenu: () => {},
      isModalBlocked: () => modal.active !== null,
      resumeGameplayIfNotPaused: () => {},
      jackpotContexts: new Map(),
      failedCards: new Set(),
      jackpotState: { round: null, sequence: null } as JackpotRuntimeState,
      blockDefs: BLOCK_DEFS,
      prepareJackpotRound: () => {},
      activateJackpotMotion: () => {},
      applyRemoteJackpotStop: () => true,
      newCascadeState: () => ({}) as CascadeState,
    });
    table.views.push(view);
    const ask = (...ids: string[]) => view.requestCards(CARDS.filter(({ id }) => ids.includes(id)));
    const choose = (index: number) => bench.dialog.select(index, bench.card(index));
    return { ...bench, view, ask, choose, pointers: () => renderPointers.mock.lastCall };
  }) as [Player, Player];
}
type Player = ReturnType<typeof createChoiceBench> & {
  view: CoopRewardView;
  ask(...ids: string[]): boolean;
  choose(index: number): void;
  pointers(): unknown;
};

const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

it('shows both players the cards of one, who alone gets the card', async () => {
  const [host, guest] = createPlayers();
  host.ask('a', 'b', 'c');
  // The cards leave room for the pointers from the first.
  expect([host, guest].map(({ pointers }) => pointers())).toEqual(Array(2).fill([0, [1, 1]]));
  await wait(620);
  for (const { faces, focused } of [host, guest]) {
    expect(faces()).toEqual(['a', 'b', 'c']);
    expect(focused()).toBe('b');
  }
  guest.dialog.setKeyboardIndex(0);
  // The owner comes first, then one card index per player: the host still points at card 1, the
  // guest now at card 0.
  expect(host.pointers()).toEqual([0, [1, 0]]);
  expect(host.focused()).toBe('b');

  host.choose(2);
  await wait(780 + 460);
  expect([host.applied, guest.applied]).toEqual([['c'], []]);
  expect([host.stage(), guest.stage()]).toEqual(['idle', 'idle']);
});

it('deals both the same new hand, and keeps what is done meanwhile in its order', async () => {
  const [host, guest] = createPlayers();
  host.ask('a', 'b', 'c');
  await wait(620);
  // Goes straight to the host's view, past the table, so the guest hears of neither action and
  // stays open. The id repeats what the bench supplies: level 3, player 0 and the first random id,
  // 1.
  host.view.action(
    { id: 'cards:3:0:1', type: 'cards', owner: 0, payload: null },
    { op: 'reroll', roll: [{ id: 'x' }, { id: 'y' }, { id: 'unknown' }] },
    0,
  );
  host.view.action(
    { id: 'cards:3:0:1', type: 'cards', owner: 0, payload: null },
    { op: 'select', index: 0 },
    0,
  );
  await wait(780 + 80);
  // Index 0 is x in the new hand but a in the old one, so x shows that the choice waited for the
  // reroll.
  expect(host.applied).toEqual(['x']);
  expect(guest.stage()).toBe('open');
});

it.each([200, 425])('owes a player the choice that the partner came before, %i ms on', async (ms) => {
  const [host, guest] = createPlayers();
  // Pictures that never arrive keep the guest's own hand back until the host asks.
  guest.actions.preloadAssets = () => new Promise(() => {});
  guest.progress.add(1000);
  await wait(ms);
  host.ask('a', 'b', 'c');
  await wait(620);
  expect(guest.state).toMatchObject({ rewardQueued: false, rewardDeferred: true, rewardTimer: null });
  host.choose(0);
  await wait(780 + 460);
  // The host's card costs the guest nothing: it keeps its 1000 points, and its own choice is
  // queued next.
  expect(guest.stage()).toBe('queued');
  expect(guest.state.value).toBe(1000);
});

it('offers a choice again that failed for its owner', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const [host, guest] = createPlayers([{ applyCard: () => false }]);
  host.progress.add(1000);
  await wait(420 + 620);
  host.choose(0);
  await wait(780 + 460);
  // The failed card was not paid for, so the 1000 points are still there to queue another choice.
  expect(host.stage()).toBe('queued');
  expect(host.state.value).toBe(1000);
  expect(guest.stage()).toBe('idle');
});

describe('what the partner sends', () => {
  // Left is what arrives, right what is made of it, with null for a refusal. A fractional index is
  // cut, 1.7 to 1, while text and NaN are refused rather than converted.
  test.each([
    [
      { op: 'focus', index: 1.7 },
      { op: 'focus', index: 1 },
    ],
    [{ op: 'focus', index: '1' }, null],
    [{ op: 'select', index: Number.NaN }, null],
    [
      { op: 'focusAction', action: 'xp-skip' },
      { op: 'focusAction', action: 'xp-skip' },
    ],
    [{ op: 'focusAction', action: 'xp-card' }, null],
    [{ op: 'reroll', roll: 'all' }, null],
    [{ op: 'win' }, null],
    [null, null],
  ])('%j is read as %j', (sent, read) => expect(readCoopCardsAction(sent)).toEqual(read));

  it('are known cards, with what was drawn for them', () => {
    const wall = {
      versusWallHeight: 2,
      versusWallMaterials: ['brick', 'ice'],
      versusWallRows: [['brick'], ['ice']],
    };
    const hand = [{ ...CARDS[0]!, ...wall }, CARDS[1]!];
    // Only the id and the wall data travel. The rest of a card comes from the receiver's
    // definitions, so an id without one drops out below, as does null.
    expect(toCoopHand(hand)).toEqual([{ id: 'a', ...wall }, { id: 'b' }]);
    expect(fromCoopHand([...toCoopHand(hand), { id: 'gone' }, null], CARDS)).toEqual(hand);
    const broken = {
      id: 'a',
      versusWallHeight: 1e9,
      versusWallMaterials: 7,
      versusWallRows: [[{}, 'ice'], 'brick'],
    };
    // The height 1e9 is cut to 3, and materials that are no list become an empty one. Both rows
    // stay: the first loses the entry that is no text, the second, no list itself, ends up empty.
    expect(fromCoopHand([broken], CARDS)).toEqual([
      { ...CARDS[0], versusWallHeight: 3, versusWallMaterials: [], versusWallRows: [['ice'], []] },
    ]);
  });
});
