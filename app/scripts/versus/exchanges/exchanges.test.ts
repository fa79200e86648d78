// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createVersusCardExchangeModel, type ExchangedCard } from '../../game/cards/card-exchange-model';
import type { ActiveCard, CardDefinition } from '../../game/cards/types';
import { isCardItem, stackKey, stacksOf } from '../../inventory/gameplay-items';
import { createGameplayInventoryState } from '../../inventory/slot-state';
import type { InventoryItem } from '../../inventory/types';
import { clockedPage } from '../clocked-page.fixture';
import { createVersusCardExchangeSession } from './cards/card-exchange-session';
import { createVersusCardExchangeView } from './cards/card-exchange-view';
import { bareCardItem, createVersusInventoryExchangeModel } from './inventory/inventory-exchange-model';
import { createVersusInventoryExchangeSession } from './inventory/inventory-exchange-session';
import { createVersusInventoryExchangeView } from './inventory/inventory-exchange-view';
import { createVersusInventoryStealSession } from './inventory/inventory-steal-session';
import { createVersusMissionTransferView } from './mission-transfer-view';
import { rectAround } from './page-effects';

/**
 * Only the first can lie in an inventory and be used up. The other two serve as active cards, and
 * as examples of what an inventory must refuse.
 */
const CARDS = [
  { id: 'vs_object_exchange', inventory: true, consumable: true },
  { id: 'luck' },
  { id: 'slow' },
] as CardDefinition[];
const SWAP = bareCardItem('vs_object_exchange');
const nothing = () => {};
const itemMeta = (item: InventoryItem) => ({ src: 'x.png', label: stackKey(item), detail: '', card: false });
/**
 * Any element is reported as a square of 100 around 500,500, since the test page has no layout to
 * measure.
 */
const page = () => ({ ...clockedPage(), rectToBodyRect: () => rectAround({ x: 500, y: 500 }, 100) });
const count = (selector: string) => document.querySelectorAll(selector).length;

beforeEach(() => {
  // As in a bot's game: elements can't move, and timers stand in.
  Reflect.deleteProperty(Element.prototype, 'animate');
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="items-zone"></div><div id="versus-opponent"></div>';
});
// The faked clock must not leak into the next test.
afterEach(() => void vi.useRealTimers());

/**
 * One player with a real inventory state. The exchange and the thefts work on that same state, so
 * a test sees what both do to it through `held`, the visible items followed by the queued ones.
 */
function holder(items: InventoryItem[], deathmatch = false) {
  const state = createGameplayInventoryState();
  state.replace(items);
  const held = () => [...state.visible, ...state.queued];
  const model = createVersusInventoryExchangeModel({
    getCardDefs: () => CARDS,
    getItems: held,
    isDeathmatchMode: () => deathmatch,
    isInventoryCardItem: isCardItem,
    maxItems: 64,
    maxPayloadChars: 48000,
  });
  const exchange = createVersusInventoryExchangeSession({
    model,
    view: createVersusInventoryExchangeView({
      ...page(),
      itemMeta,
      stacks: stacksOf,
      stackIndex: () => -1,
      playBlup: nothing,
      itemMs: 300,
    }),
    visibleItemCount: () => state.visible.length,
    replaceInventory: state.replace,
    clearPending: nothing,
    showHit: nothing,
    showReturn: nothing,
  });
  const thefts = createVersusInventoryStealSession({
    visibleItems: () => state.visible,
    queuedItems: () => state.queued,
    // Lets the thefts know of an open exchange on the same inventory.
    isExchanging: () => exchange.state() !== null,
    normalizeItem: model.normalizeItem,
    isCardItem,
    itemMeta,
    visibleSourceElement: () => null,
    queuedSourceElement: () => null,
    breakItem: nothing,
    // Moves queued items up after a theft, with like items told by their stack key.
    fillFromQueue: () => state.fillFromQueue(stackKey),
    updatePanel: nothing,
    translate: (key) => key,
    // `push` answers the new length, so the award counts as accepted.
    awardItem: (item) => state.visible.push(item) > 0,
    showArrival: nothing,
    showCardShowcase: nothing,
    cardDefs: () => CARDS,
    playEmptyStealSound: nothing,
    showReturnedNotice: nothing,
  });
  return { state, held, model, exchange, thefts };
}

describe('object exchange', () => {
  // The third value switches on the deathmatch; left out, it is false. 65 items are one above the
  // limit of 64. In the last entry six texts of 8000 already make 48000 characters, so the names
  // and quotes around them exceed the limit.
  it.each<[string, unknown[], boolean?]>([
    ['a potion in a deathmatch', ['potion'], true],
    ['goggles', ['secret_goggles']],
    ['an active card', [bareCardItem('luck')]],
    ['65 items', Array(65).fill('potion')],
    ['a long payload', [{ ...SWAP, payload: { text: 'x'.repeat(8192) } }]],
    ['too much text', Array(6).fill({ ...SWAP, payload: { text: 'x'.repeat(8000) } })],
  ])('refuses a list with %s', (_, items, deathmatch) => {
    expect(holder([], deathmatch).model.normalizeItems(items)).toBeNull();
  });

  it('swaps everything but the used card, and keeps what is earned meanwhile', async () => {
    const ana = holder([SWAP, 'potion', SWAP]);
    const ben = holder(['earthquake']);
    // Of the two exchange cards only the used one is left out, so the potion and the other card
    // are sent.
    const sent = ana.model.withoutUsedExchangeCard() ?? [];
    ana.exchange.startSender('a1', sent);
    // Stands for using up the card that started the exchange. The goods themselves are still in
    // the inventory at this point.
    ana.state.visible.shift();
    const { items } = ben.exchange.apply('a1', sent) as { items: InventoryItem[] };
    // Ben's own exchange is still being shown, so a second attack is turned away.
    expect(ben.exchange.apply('a2', sent)).toEqual({ busy: true });
    expect([ana.exchange.completeSender('a1', items), ana.exchange.completeSender('a1', items)]).toEqual([
      true,
      false,
    ]);
    // Earned after the reply but before the items change hands. The potion is like one that was
    // sent, which makes it the hard case.
    ana.state.visible.unshift('potion', 'secret_goggles');

    await vi.advanceTimersByTimeAsync(600);
    // One potion and one exchange card leave, the goggles and the other potion stay, and the
    // earthquake comes in front. Which of two like potions goes makes no difference.
    expect(ana.held()).toEqual(['earthquake', 'secret_goggles', 'potion']);
    expect(ben.held()).toEqual(['potion', SWAP]);
    expect([ana.exchange.state(), document.body.className, count('img')]).toEqual([null, '', 0]);
  });

  it('leaves a rival alone whose items can’t travel, and returns the card', () => {
    const ana = holder(['potion']);
    // The goggles alone are enough to make the whole list unfit, although the boot is in it too.
    const ben = holder(['secret_goggles', 'ice_boot']);
    ana.exchange.startSender('a1', ['potion']);
    expect(ben.exchange.apply('a1', ['potion'])).toEqual({ busy: true });
    ana.exchange.restoreFailed({ attackId: 'a1', outgoingItems: ['potion'] });
    // The potion is there once, not twice: a sender's items stay in place until the exchange
    // succeeds, so restoring adds only the card.
    expect([ana.held(), ben.held()]).toEqual([
      ['potion', SWAP],
      ['secret_goggles', 'ice_boot'],
    ]);
  });
});

describe('thefts', () => {
  // The goggles can't be stolen, which leaves two potions and the queued earthquake. 0.5 of three
  // falls on the second potion and 0.9 on the third item. A number above 1 takes the last, and NaN
  // the first.
  it.each([
    [0.5, 'potion'],
    [0.9, 'earthquake'],
    [1.5, 'earthquake'],
    [Number.NaN, 'potion'],
  ])('with %f takes one %s', (random, item) => {
    const { state, thefts, held } = holder(['secret_goggles', 'potion', 'potion']);
    state.queued.push('earthquake');
    // Four items less one: the queue counts as well, and nothing is lost when it moves up.
    expect([thefts.stealItem(random).item, held().length]).toEqual([item, 3]);
  });

  it('takes and credits only cards in a card theft', () => {
    const { thefts, held } = holder(['potion']);
    expect(thefts.stealCard()).toEqual({ item: null, itemSrc: '', itemLabel: 'versus.noCard' });
    // The card with an extra field is credited, but the inventory below holds it in its bare form,
    // without `extra`.
    expect([thefts.creditCard('potion'), thefts.creditCard({ ...SWAP, extra: 1 })]).toEqual([false, true]);
    expect([thefts.returnUnusedAttackCard('luck'), held()]).toEqual([false, ['potion', SWAP]]);
  });
});

describe('card exchange', () => {
  const card = (id: string): ExchangedCard => ({ id, levelsRemaining: 0 });
  // One player whose active cards are a plain array. The model and the test read that same array,
  // so it has to be changed in place.
  function owner(...ids: string[]) {
    const cards = ids.map(card);
    const session = createVersusCardExchangeSession({
      model: createVersusCardExchangeModel({
        getCardDefs: () => CARDS,
        getActiveCards: () => cards as ActiveCard[],
        duration: () => 0,
        maxCards: 64,
      }),
      view: createVersusCardExchangeView({
        ...page(),
        logicalWidth: 1920,
        logicalHeight: 1080,
        cardAsset: (id) => `${id}.png`,
        playBlup: nothing,
        staggerMs: 105,
        moveMs: 520,
        stackHoldMs: 1000,
        fadeMs: 460,
      }),
      // `splice` empties the array and fills it again without replacing it. The list it answers is
      // truthy even when empty, so this never reports a failure.
      replaceCards: (next) => Boolean(cards.splice(0, Infinity, ...next)),
      appendCards: (more) => cards.push(...more) >= 0,
      awardReturnCard: nothing,
      clearPending: nothing,
      showHit: nothing,
      showReturn: nothing,
      playBlup: nothing,
      // A real microtask, which the faked timers don't hold back.
      enqueueMicrotask: (run) => void Promise.resolve().then(run),
    });
    return { cards, session, ids: () => cards.map(({ id }) => id) };
  }

  it('answers when the stack has faded, and keeps a card won meanwhile', async () => {
    const ana = owner('luck', 'luck');
    const ben = owner('slow');
    // A copy, because starting the sender empties the array itself.
    const sent = [...ana.cards];
    const reply = vi.fn(({ cards }) => ana.session.completeSender('a1', cards));
    ana.session.startSender('a1', sent);
    void ben.session.apply('a1', sent).then(reply);
    ana.cards.push(card('luck'));
    // The fan-out, hold and fade take 520 + 1000 + 460 = 1980 ms, and the second card starts 105
    // ms late. The answer is therefore due at 2085 ms, and 2084 is still too early.
    await vi.advanceTimersByTimeAsync(1980 + 104);
    expect(reply).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    // Ana keeps the card won while she waited, and the rival's card is added behind it.
    expect([ana.ids(), ben.ids(), count('img')]).toEqual([['luck', 'slow'], ['luck', 'luck'], 0]);
  });

  it.each(['levelsRemaining', 'secondsRemaining'])('survives a reply whose %s is no number', (field) => {
    const { session, ids } = owner('luck');
    session.startSender('a1', [card('luck')]);
    // Neither method can be called, so turning this value into a number or a string throws. The
    // check has to refuse it without trying.
    const crafted = { ...card('slow'), [field]: { toString: 1, valueOf: 1 } };
    // The player's own cards are still off, because a refused reply leaves the transfer open for a
    // restore.
    expect([session.completeSender('a1', [crafted]), ids()]).toEqual([false, []]);
  });

  it('restores once, and leaves nothing behind when it is dropped', async () => {
    const { session, ids } = owner('luck');
    const pending = { attackId: 'a1', outgoingCards: [card('luck')] };
    session.startSender('a1', pending.outgoingCards);
    expect([session.restoreFailed(pending), session.restoreFailed(pending), ids()]).toEqual([
      true,
      false,
      ['luck'],
    ]);
    // `apply` runs up to its animation before `clear` is called, so the transfer is dropped while
    // its pictures are on the page. It must then answer busy and leave neither pictures nor
    // timers.
    const answer = session.apply('b1', [card('slow')]);
    session.clear();
    expect([await answer, count('img'), vi.getTimerCount()]).toEqual([{ busy: true }, 0, 0]);
  });
});

describe('mission transfers', () => {
  function bench() {
    document.body.insertAdjacentHTML(
      'beforeend',
      '<div class="mission-item mission-score" data-uid="7"><p class="mission-bar"></p><p class="mission-count"></p></div>',
    );
    // Kept in an object so that a test can raise the number while a transfer is in the air.
    const xp = { generation: 0 };
    const onImpact = vi.fn();
    const view = createVersusMissionTransferView({
      ...page(),
      locale: () => 'en-US',
      playSound: nothing,
      getCamera: () => null,
      getVisualGeneration: () => xp.generation,
      missionDurationMs: 980,
      parasiteDurationMs: 840,
    });
    // The `_uid` matches the `data-uid` of the row above, which is how the view can find the
    // mission on the page.
    const drain = { mission: { _uid: 7, count: 5000 }, amount: 300, before: 1200, onImpact };
    return { view, xp, onImpact, drain };
  }

  it('flies a stolen number, and clears it', () => {
    const { view } = bench();
    view.animateDuel('score', 4000);
    // Expects a true minus sign rather than a hyphen, and the thousands set apart as in `en-US`.
    expect(document.querySelector('.versus-mission-steal-value')?.textContent).toBe('−4,000');
    view.clear();
    expect([count('[class*="versus-mission"]'), vi.getTimerCount()]).toEqual([0, 0]);
  });

  it.each([
    [0, 1],
    [1, 0],
  ])('holds the old count until the impact, with %i transfers of experience between', (between, impacts) => {
    const { view, xp, onImpact, drain } = bench();
    view.animateParasite({ ...drain, direction: 'gained' });
    // `before` is shown, not a newer value, and stays until the impact.
    expect(document.querySelector('.mission-count')?.textContent).toBe('1,200/5,000');
    // Raising the generation in mid-flight makes the transfer outdated, so its impact must not be
    // reported at the end of the 840 ms.
    xp.generation += between;
    vi.advanceTimersByTime(840);
    expect(onImpact).toHaveBeenCalledTimes(impacts);
  });

  it('strikes at once when no parasite can be seen', () => {
    const { view, onImpact, drain } = bench();
    // Without a direction, and with no camera, nothing flies. The impact is still reported, so the
    // change it stands for isn't lost.
    expect([view.animateParasite(drain), onImpact.mock.calls.length]).toEqual([false, 1]);
  });
});
