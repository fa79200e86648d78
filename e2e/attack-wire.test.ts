/*
 * Checks that attacks between players strike exactly once, or not at all, however badly the wire
 * treats them, and that whatever changes hands is neither doubled nor lost. Matches run inside one
 * shared page through window.attackBench: a test starts a match, plays cards, lets the trial clock
 * run, and compares the players' sheets from before and after. The table of attacks names only the
 * differences, so every field that it leaves out must stay as it was. The same table is run over
 * good and bad wires, in a race, and with bystanders. Later scenes let several attacks meet, or
 * cut one short at an awkward moment.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeAll, describe, expect, test } from 'vitest';
import type { VersusMissionsMode } from '../app/scripts/rules/versus/versus-rules';
import type { AttackBench, Seating, Sheet, Wire } from './attack-wire.fixture';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import { enterMenu, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';

declare global {
  interface Window {
    attackBench: AttackBench;
  }
}

const openGame = useBrowser();
let page: Page;
let errors: string[];

beforeAll(async () => {
  const content = await bundleFixture('attack-wire.fixture.ts');
  ({ page, errors } = await openGame(SMALL_WINDOW, '', (context) => context.addInitScript({ content })));
  // The stream catches what an attack throws, and only warns.
  page.on('console', (message) => /attack could not/.test(message.text()) && errors.push(message.text()));
  // The game has to be past its opening before the first match disposes of it.
  await enterMenu(page);
}, SLOW_TEST_MS);

// The list is emptied as it is checked, so a test answers only for its own errors and a failure
// doesn't spill into the next one.
afterEach(() => expect(errors.splice(0)).toEqual([]));

/**
 * These four repeat what the fixture gives to the first two seats and have to change along with
 * it.
 */
const ANA_BOARD = '0 1 2 3 4 5';
const BEN_BOARD = '5 4 3 2 1 0 5 4';
const BEN_ITEMS = ['vs_mess'];
const ANA_ITEMS = ['earthquake', 'earthquake'];
/**
 * Typed as the value itself, so it can stand in a sheet. Arrays are compared by their JSON text,
 * since two of them are never identical.
 */
const otherThan = <Value>(old: Value): Value =>
  expect.toSatisfy((value) => JSON.stringify(value) !== JSON.stringify(old));

/**
 * If a reply is given, the victim has to answer, and the attack is also tried with late, false and
 * garbled replies.
 */
interface Attack {
  /** Ana plays it on Ben. */
  card: string;
  offer?: object;
  mode?: VersusMissionsMode;
  /** What changes; all the rest must stay. */
  ana?: Partial<Sheet>;
  ben: Partial<Sheet>;
  reply?: object;
}

/**
 * Thefts can be checked against the starting goods: experience makes 100 + 200 = 300, points 300 +
 * 1000 = 1300, and five combos turn 1 and 8 into 6 and 3. The flail takes 2000 from 20,000 health.
 * On the boards, shrinking cuts the last of Ben's eight columns, a steel wall is eight cells wide,
 * and a flip reads his row backwards, so that it starts with 4 5 0 1. Elsewhere chance decides the
 * result, and it only has to differ.
 */
const ATTACKS: Attack[] = [
  { card: 'vs_fallspeed', ben: { suffered: ['faster'] } },
  { card: 'vs_reverse', ben: { suffered: ['reversed'] } },
  { card: 'vs_timespeed', ben: { suffered: ['hurried'] } },
  { card: 'vs_hidenext', ben: { suffered: ['blind'] } },
  { card: 'vs_hallucinations', ben: { suffered: ['hallucinating'] } },
  {
    card: 'vs_wallup',
    offer: { versusWallMaterials: ['steel'] },
    ben: { board: [BEN_BOARD, expect.stringMatching(/^(steel ?){8}$/)] },
  },
  { card: 'vs_shrinkzone', ben: { board: ['5 4 3 2 1 0 5'] } },
  { card: 'vs_mess', ben: { board: [expect.stringMatching(/^(?!5 )\d+ (?!4 )(\d+ ?){7}$/)] } },
  {
    card: 'vs_piece_rain',
    ben: { board: otherThan([BEN_BOARD]), xp: expect.any(Number), points: expect.any(Number) },
  },
  {
    card: 'vs_board_flip',
    ben: { suffered: ['flipped'], board: expect.arrayContaining([expect.stringMatching(/^4 5 0 1 2 3 4/)]) },
  },
  { card: 'vs_level_back', mode: 'campaign', ben: { level: 2, board: otherThan([BEN_BOARD]) } },
  {
    card: 'vs_random_teleport',
    mode: 'campaign',
    ben: { level: otherThan(3), board: otherThan([BEN_BOARD]) },
  },
  { card: 'card_dm_spiked_flail', mode: 'deathmatch', ben: { health: 18_000 }, reply: { amount: 2000 } },
  { card: 'vs_steal_xp', ana: { xp: 300 }, ben: { xp: 0 }, reply: { amount: 200 } },
  { card: 'vs_steal_score', ana: { points: 1300 }, ben: { points: 0 }, reply: { amount: 1000 } },
  { card: 'vs_steal_combo', ana: { combos: 6 }, ben: { combos: 3 }, reply: { amount: 5 } },
  ...['vs_steal_item', 'vs_steal_card'].map((card) => ({
    card,
    ana: { items: [...ANA_ITEMS, ...BEN_ITEMS] },
    ben: { items: [] },
    reply: { item: { cardId: 'vs_mess' } },
  })),
  {
    card: 'vs_object_exchange',
    ana: { items: BEN_ITEMS },
    ben: { items: ANA_ITEMS },
    reply: { items: [{ cardId: 'vs_mess' }] },
  },
  {
    card: 'vs_card_exchange',
    ana: { cards: ['vs_reveal_cards_perm'] },
    ben: { cards: ['vs_reveal_items_perm'] },
    reply: { cards: [{ id: 'vs_reveal_cards_perm' }] },
  },
  {
    card: 'vs_board_exchange',
    ana: { board: [BEN_BOARD] },
    ben: { board: [ANA_BOARD] },
    reply: { board: { cols: 8 } },
  },
];

/**
 * The seats and the race go on to startMatch, while the other two are acted on here, around the
 * attack.
 */
interface Scene extends Seating {
  bensCard?: string;
  /** Ben opens his pause menu while the attack is on its way. */
  benPauses?: boolean;
}

/** The sheets are Ana's, Ben's, then those of the bystanders. */
const play = ({ card, offer, mode = 'duel' }: Omit<Attack, 'ben'>, wire: Wire, scene: Scene = {}) =>
  page.evaluate(
    async ({ card, offer, mode, wire, scene }) => {
      // All of this runs in the page, so the bench is fetched from window and the arguments arrive
      // as copies.
      const { startMatch, use, pass, settle, sheetOf, unanswered } = window.attackBench;
      const players = await startMatch(mode, wire, scene);
      const [ana, ben] = players;
      // Applied before the first sheets are taken, so Ben's extra card belongs to what he had
      // before. Without one, nothing is found and nothing happens.
      const held = ben.game.CARD_DEFS.find(({ id }) => id === scene.bensCard);
      if (held) ben.game._applyCard(held);
      const before = players.map(sheetOf);
      use(ana, card, offer);
      // Long before the attack could strike, Ana looks elsewhere.
      if (players.length > 2) ana.stream.watch(players[2].id);
      // Three frames are enough for an attack on a sound wire to arrive during the pause.
      if (scene.benPauses) {
        ben.game._runMode.paused = true;
        await pass(300);
        ben.game._runMode.paused = false;
      }
      // Nobody answers a malformed exchange, so Ana needs time to give up waiting and get her card
      // back.
      if (wire === 'malformed' && card.endsWith('exchange')) await pass(20_000);
      await settle();
      const after = players.map(sheetOf);
      // The packets are those that left each sender, not the copies that the wire made of them.
      return {
        before,
        after,
        attacks: ana.sent,
        replies: ben.sent,
        unanswered: unanswered(ana) + unanswered(ben),
      };
    },
    { card, offer, mode, wire, scene },
  );

test('a match may end while blocks are raining', async () => {
  const falling = await page.evaluate(async () => {
    const { startMatch, use, pass } = window.attackBench;
    const [ana, ben] = await startMatch('duel');
    function count(): number {
      let blocks = 0;
      ben.game._versusPieceRain.forEachFallingVisual(() => blocks++);
      return blocks;
    }
    use(ana, 'vs_piece_rain');
    // Waits up to six seconds for the first block to fall; if none did, stopping the rain would
    // prove nothing, which is why the test also wants a count above zero from before.
    for (let waits = 0; waits < 60 && count() === 0; waits++) await pass(100);
    const before = count();
    ben.game._versusPieceRain.stop();
    return [before > 0, count()];
  });
  expect(falling).toEqual([true, 0]);
});

/**
 * Cards are played by the beginning of their id but come back under the full one.
 */
const RETURNED_HEISTS: Record<string, string | undefined> = {
  vs_steal_score: 'vs_steal_score_5000',
  vs_steal_combo: 'vs_steal_combo_5',
};
const REPLY_WIRES: Wire[] = ['late reply', 'false replies'];

/** What Ana holds when her attack has brought nothing. Only the thief of experience goes without the card. */
function emptyHanded(card: string): string[] {
  // For example, vs_steal_item comes back as itself and vs_steal_score as vs_steal_score_5000,
  // while vs_steal_xp and plain attacks such as vs_reverse give back nothing.
  const returned = card.match(/exchange|steal_(item|card)/) ? card : RETURNED_HEISTS[card];
  return returned ? [...ANA_ITEMS, returned] : ANA_ITEMS;
}

describe.each(ATTACKS)('$card', (attack) => {
  const { card, reply } = attack;
  const wires: Wire[] = ['sound', 'doubled', 'late attack'];

  // An attack without a reply has nothing that could be delayed or imitated, so it runs on three
  // wires and the others on five.
  test.each(reply ? [...wires, ...REPLY_WIRES] : wires)('%s, it strikes once', async (wire) => {
    const { before, after, replies, unanswered } = await play(attack, wire);
    // Full equality is what shows a second strike or a side effect: any field the attack doesn't
    // name must match the sheet from before.
    expect(after).toEqual([
      { ...before[0], ...attack.ana },
      { ...before[1], ...attack.ben },
    ]);
    // The lengths must agree too, so an attack that arrives three times is answered once, and one
    // that needs no reply gets none.
    expect(replies).toMatchObject(reply ? [reply] : []);
    expect(unanswered).toBe(0);
  });

  test('malformed, it does nothing', async () => {
    const { before, after, attacks, replies } = await play(
      { card, offer: attack.offer, mode: attack.mode },
      'malformed',
    );
    // An exchange that hears nothing is given back, but a theft is not.
    const returned = card.endsWith('exchange') ? [card] : [];
    expect(after).toEqual([{ ...before[0], items: [...ANA_ITEMS, ...returned] }, before[1]]);
    // Ana sent one attack, and Ben must not answer any of the spoiled packets made from it.
    expect([attacks.length, replies.length]).toEqual([1, 0]);
  });

  // The reply is recognised by its id and kind, so the attack is closed although its contents are
  // useless. Ana keeps her own goods and, except for stolen experience, gets the card back.
  if (reply)
    test('a garbled reply is one that brought nothing', async () => {
      const { before, after, unanswered } = await play(attack, 'garbled reply');
      expect(after[0]).toEqual({ ...before[0], items: emptyHanded(card) });
      expect(unanswered).toBe(0);
    });

  // A race has neither lives nor missions to steal from.
  if (!/flail|steal_(score|combo)/.test(card))
    test('in a race, a player who has paused denies it', async () => {
      // The denial also goes for attacks that otherwise need no reply, so Ben sends exactly one
      // packet whatever the card.
      const { before, after, replies, unanswered } = await play({ ...attack, mode: 'campaign' }, 'sound', {
        race: true,
        benPauses: true,
      });
      expect(after).toEqual([{ ...before[0], items: emptyHanded(card) }, before[1]]);
      expect(replies).toMatchObject([{ denied: true }]);
      expect(unanswered).toBe(0);
    });
});

/**
 * On all of these an attack gets through in the end, intact, once or more.
 */
const STRIKES = ['sound', 'doubled', 'late attack', 'late reply'] as const;

test.each([...STRIKES, 'malformed'] as const)('points are damage on a %s wire', async (wire) => {
  const health = await page.evaluate(async (wire) => {
    const { startMatch, settle, sheetOf } = window.attackBench;
    const players = await startMatch('deathmatch', wire);
    // Sent without a card. Of 20,000 health 19,250 must be left, even if the packet comes three
    // times; a second hit would leave 18,500.
    players[0].game._sendDeathmatchDamage(750);
    await settle();
    return players.map((player) => sheetOf(player).health);
  }, wire);
  expect(health).toEqual([20_000, wire === 'malformed' ? 20_000 : 19_250]);
});

test.each([...STRIKES, 'malformed', 'false replies'] as const)(
  'what parasites drain over a %s wire, their owner gains',
  async (wire) => {
    const [ana, ben] = await page.evaluate(async (wire) => {
      const { startMatch, use, pass, sheetOf } = window.attackBench;
      const players = await startMatch('duel', wire);
      use(players[0], 'vs_parasite_swarm');
      // A late attack spends its first 25 seconds on the way, so the parasites have about 20
      // seconds to feed in either case.
      await pass(wire === 'late attack' ? 45_000 : 20_000);
      players[1].game._releaseAllVersusParasites();
      // A late reply needs 25 seconds as well, and the last of the drained points must have
      // reached Ana before the sheets are taken.
      await pass(wire === 'late reply' ? 26_000 : 4000);
      return players.map((player) => ({
        ...sheetOf(player),
        swarms: player.game._versusPendingAttacks.parasite.size,
      }));
    }, wire);
    // The 300 and 1000 points from the start are only moved about, so their sum shows any that
    // were drained twice or lost.
    expect(ana.points + ben.points).toBe(1300);
    expect(ben.points < 1000).toBe(wire !== 'malformed');
    // Once released, the swarm must be closed on Ana's side too, and not wait for further drains.
    if (wire !== 'malformed') expect(ana.swarms).toBe(0);
  },
);

test.each([...STRIKES, 'malformed', 'garbled reply'] as const)(
  'an invader over a %s wire never stops either game',
  async (wire) => {
    const { sheets, away, hasPiece } = await page.evaluate(async (wire) => {
      const { startMatch, use, pass, settle, sheetOf } = window.attackBench;
      const players = await startMatch('duel', wire);
      const [ana] = players;
      use(ana, 'vs_invasion');
      await pass(1500);
      // Ana steers and drops the piece herself while it is under way, so that its commands have to
      // cross the wire as well.
      ana.game.moveLeft();
      await pass(1500);
      ana.game.hardDrop();
      // Long enough for a delayed packet to arrive and for its consequences to play out.
      await pass(wire.startsWith('late') ? 55_000 : 6000);
      if (wire === 'doubled') await settle();
      return {
        sheets: players.map(sheetOf),
        away: Boolean(ana.game._versusInvasionState.outbound?.activePieceId),
        hasPiece: players.map(({ game }) => game._gameBoard.current !== null),
      };
    }, wire);
    const [ana, ben] = sheets;
    // The invader is no longer away, and both games run with a piece of their own.
    expect([away, ...hasPiece, ana.running, ben.running]).toEqual([false, true, true, true, true]);
    // An answer that can't be read opens no portal, so the piece lands at home.
    const staysHome = wire === 'garbled reply';
    const neverArrives = staysHome || wire === 'malformed';
    expect(ana.board).toEqual(staysHome ? [expect.any(String), ANA_BOARD] : [ANA_BOARD]);
    expect(ben.suffered).toEqual(neverArrives ? [] : ['invaded']);
    // If it arrived, Ben's board holds nine numbers: his eight blocks and one from the invader. A
    // repeated packet must not leave a tenth.
    if (neverArrives) expect(ben.board).toEqual([BEN_BOARD]);
    else expect(ben.board.join(' ').match(/\d+/g)).toHaveLength(9);
  },
);

describe('a defence', () => {
  const MIRROR = 'vs_magic_mirror';
  // The last two columns are the changes to Ana's and Ben's sheets. A mirror turns a theft round:
  // Ana's 100 experience goes to Ben, who then has 300, and her single combo makes his eight nine.
  // A mirrored swap or item theft, and a theft or swarm met by its guard, changes no goods.
  test.each<[string, string, Partial<Sheet>, Partial<Sheet>]>([
    [MIRROR, 'vs_reverse', { suffered: ['reversed'] }, {}],
    [MIRROR, 'vs_steal_xp', { xp: 0 }, { xp: 300 }],
    [MIRROR, 'vs_steal_combo', { combos: 0 }, { combos: 9 }],
    [MIRROR, 'vs_steal_item', {}, {}],
    [MIRROR, 'vs_object_exchange', {}, {}],
    [MIRROR, 'vs_card_exchange', {}, {}],
    [MIRROR, 'vs_board_exchange', {}, {}],
    ['vs_stealguard_3', 'vs_steal_xp', {}, {}],
    ['vs_parasite_guard_3', 'vs_parasite_swarm', {}, {}],
  ])('%s is spent on %s', async (defence, card, ana, ben) => {
    // On a doubled wire the copies arrive after the defence has been used up, and they must not
    // get through because of that.
    const { before, after, unanswered } = await play({ card }, 'doubled', { bensCard: defence });
    // Makes sure that the defence was active at all; otherwise its absence afterwards would mean
    // nothing.
    expect(before[1].cards).toContain(defence);
    expect(after).toEqual([
      { ...before[0], ...ana },
      { ...before[1], ...ben, cards: ['vs_reveal_cards_perm'] },
    ]);
    expect(unanswered).toBe(0);
  });
});

describe('nothing is made or lost', () => {
  test('a board that is about to leave is not turned, but the one that comes', async () => {
    const [board, suffered] = await page.evaluate(async () => {
      const { startMatch, use, pass, settle, sheetOf } = window.attackBench;
      const [ana, ben] = await startMatch('campaign');
      use(ana, 'vs_board_exchange');
      // The swap is on its way but not yet done when Ben's flip reaches Ana, so the flip has to
      // wait for the board she is about to get.
      await pass(300);
      use(ben, 'vs_board_flip');
      await settle();
      const { board } = sheetOf(ana);
      // The level changes while the flip is pending, and Ben must still suffer it.
      use(ana, 'vs_random_teleport');
      use(ana, 'vs_board_flip');
      await settle();
      return [board, sheetOf(ben).suffered];
    });
    // Ana holds Ben's board turned round, 4 5 0 1 2 3 4 5. Had her own been turned before it left,
    // his would lie here unturned.
    expect(board).toEqual([BEN_BOARD.split(' ').reverse().join(' ')]);
    expect(suffered).toContain('flipped');
  });

  test.each([
    ['shrink_zone', 'waits', 7],
    ['shrink_zone', 'turns', 7],
    ['wallup', 'waits', 8],
    ['wallup', 'turns', 8],
  ] as const)('%s: a board that %s has turned before it changes', async (kind, moment, width) => {
    const board = await page.evaluate(
      async ({ kind, moment }) => {
        const { startMatch, pass, settle, sheetOf } = window.attackBench;
        const [ana, ben] = await startMatch('duel');
        const { _versusAttackEffects: effects, _versusAttackState: state } = ben.game;
        // Applies the attack straight to Ben's effects, without the wire, so that its moment can
        // be chosen. Each gets a new id and so isn't taken for a repeat.
        const strike = (attack: { kind: string; levelGeneration?: number; wallRows?: string[][] }) =>
          effects.apply({ id: crypto.randomUUID(), ...attack }, { from: ana.id });
        // It turns once nothing moves any more.
        ben.game._markBoardGravityMotion();
        strike({ kind: 'board_flip' });
        // For 'turns' the second attack comes once the flip is under way, after five seconds at
        // most; for 'waits' it comes at once, while the flip is still held up.
        for (let waits = 0; moment === 'turns' && !ben.game._boardFlipActive() && waits < 50; waits++)
          await pass(100);
        strike({
          kind,
          levelGeneration: state.shrinkZoneLevelGeneration,
          wallRows: [Array(8).fill('steel')],
        });
        await settle();
        return sheetOf(ben).board;
      },
      { kind, moment },
    );
    // Shrinking leaves seven of the eight columns, a wall leaves all eight.
    expect(board.at(-1)!.split(' ')).toHaveLength(width);
    // The row holds 0 1 2 3 4 only after it has been turned; as laid, it counts downwards.
    expect(board.join()).toContain('0 1 2 3 4');
  });

  test('two swaps that meet are soon over, though each board has a turn or rain before it', async () => {
    const { stoodMs, unanswered } = await page.evaluate(async () => {
      const { startMatch, use, pass, settle, sheetOf, unanswered } = window.attackBench;
      const players = await startMatch('campaign');
      const [ana, ben] = players;
      use(ben, 'vs_board_flip');
      use(ana, 'vs_piece_rain');
      // Both swaps start in the same frame, each with another effect queued in front of it, so
      // each player could end up waiting for the other.
      for (const player of players) use(player, 'vs_board_exchange');
      let stoodMs = 0;
      // Counts in steps of 100 ms until both games run. The limit of 30 seconds ends the loop if
      // they stay stuck, and the test then fails on the time.
      while (!players.every((player) => sheetOf(player).running) && stoodMs < 30_000) {
        await pass(100);
        stoodMs += 100;
      }
      await settle();
      return { stoodMs, unanswered: players.map(unanswered) };
    });
    expect(stoodMs).toBeLessThan(6000);
    expect(unanswered).toEqual([0, 0]);
  });

  // Plays one awkward meeting of attacks and returns what Ana and Ben hold at the end.
  const itemsAfter = (scene: 'cut short' | 'socket away' | 'robbed meanwhile' | 'crowd' | 'crossed') =>
    page.evaluate(async (scene) => {
      const { startMatch, use, pass, settle, sheetOf } = window.attackBench;
      const [ana, ben] = await startMatch('duel');
      // Ben's empty inventory marks the moment at which the theft has struck but its reply may
      // still have to leave.
      const untilRobbed = async () => {
        for (let waits = 0; waits < 50 && sheetOf(ben).items.length > 0; waits++) await pass(100);
      };
      if (scene === 'cut short' || scene === 'socket away') {
        use(ana, 'vs_steal_item');
        await untilRobbed();
        // Either the victim's attack state is wiped or his socket goes away for three seconds. The
        // stolen card has left him already, so it must still reach Ana or it would be gone.
        if (scene === 'cut short') ben.game._clearVersusWallAttackState();
        else ben.connected = false;
        await pass(3000);
        ben.connected = true;
      } else if (scene === 'robbed meanwhile') {
        // Ben's theft is a second ahead, yet it finds Ana's items promised to the exchange. The
        // trade goes through and Ben gets his theft card back.
        use(ben, 'vs_steal_item');
        await pass(1000);
        use(ana, 'vs_object_exchange');
      } else if (scene === 'crossed') {
        for (const player of [ana, ben]) use(player, 'vs_object_exchange');
      } else {
        // Ten attacks stand in Ben's queue before the exchange.
        for (let count = 0; count < 10; count++) ana.stream.sendAttack({ kind: 'hide_next' });
        use(ana, 'vs_object_exchange');
        await pass(17_000);
        // By now Ana's goods are gone, so the exchange has nothing to give, and Ben must keep what
        // he has.
        ana.game._replaceVersusInventory([]);
      }
      await settle();
      return [ana, ben].map((player) => sheetOf(player).items);
    }, scene);

  // The last two columns are the items of Ana and of Ben. Crossed exchanges cancel each other, and
  // both players get their cards back.
  test.each([
    ['cut short', 'a theft is cleared after it struck', [...ANA_ITEMS, ...BEN_ITEMS], []],
    ['socket away', 'the reply to a theft finds no socket', [...ANA_ITEMS, ...BEN_ITEMS], []],
    ['robbed meanwhile', 'a thief comes while an exchange waits', BEN_ITEMS, [...ANA_ITEMS, 'vs_steal_item']],
    [
      'crossed',
      'two exchanges cross',
      [...ANA_ITEMS, 'vs_object_exchange'],
      [...BEN_ITEMS, 'vs_object_exchange'],
    ],
    ['crowd', 'an exchange queues until its sender has used up the goods', [], BEN_ITEMS],
  ] as const)('%s: %s', async (scene, _, ana, ben) => {
    expect(await itemsAfter(scene)).toEqual([ana, ben]);
  });

  test('no item uses itself while it is promised', async () => {
    const { rescued, guardIsItem, items } = await page.evaluate(async () => {
      const { startMatch, use, settle, sheetOf } = window.attackBench;
      const [ana, ben] = await startMatch('campaign');
      const { game } = ana;
      game._replaceVersusInventory(['potion']);
      game._applyCard(game.CARD_DEFS.find(({ id }) => id === 'auto_potion')!);
      use(ana, 'vs_object_exchange');
      // The potion is already offered to Ben here. If the rescue could drink it, Ben would receive
      // an item that no longer exists.
      const rescued = [game._tryAutoPotionRescue()];
      await settle();
      // Read before the inventory is filled again for the second try.
      const items = [ana, ben].map((player) => sheetOf(player).items);
      game._replaceVersusInventory(['potion']);
      // With no exchange pending the same rescue succeeds, so the first refusal was due to the
      // promise and not to a missing card.
      rescued.push(game._tryAutoPotionRescue());
      // A guard works as an active card, so it must not be accepted when it arrives as an item.
      const guard = { type: 'card', cardId: 'vs_parasite_guard', payload: {} };
      return { rescued, items, guardIsItem: game._normalizeVersusTransferredItem(guard) !== null };
    });
    expect(items).toEqual([BEN_ITEMS, ['potion']]);
    expect(rescued).toEqual([false, true]);
    expect(guardIsItem).toBe(false);
  });

  // Ana receives Ben's goods in full, but Ben gets only what she still has: one earthquake of two,
  // or her cards without the mirror.
  test.each([
    ['vs_object_exchange', 'items', BEN_ITEMS, ['earthquake']],
    ['vs_card_exchange', 'cards', ['vs_reveal_cards_perm'], ['vs_reveal_items_perm']],
  ] as const)(
    '%s: what is used between the lapse and the late reply is gone for both',
    async (card, goods, ana, ben) => {
      const sheets = await page.evaluate(async (card) => {
        const { startMatch, use, pass, settle, sheetOf } = window.attackBench;
        const players = await startMatch('duel', 'late reply');
        const [{ game }] = players;
        game._applyCard(game.CARD_DEFS.find(({ id }) => id === 'vs_magic_mirror')!);
        use(players[0], card);
        // Ana has given up waiting by now, but the reply, 25 seconds late, is still on its way.
        // What she uses in between has to be taken off the trade.
        await pass(24_000);
        if (card === 'vs_card_exchange') game._versusMagicMirror.consume();
        else game._useItem(0);
        await settle();
        return players.map(sheetOf);
      }, card);
      expect(sheets.map((sheet) => sheet[goods])).toEqual([ana, ben]);
    },
  );

  test('a board that comes late is not taken into another level', async () => {
    const [before, after] = await page.evaluate(async () => {
      const { startMatch, use, pass, settle, sheetOf } = window.attackBench;
      const [ana] = await startMatch('campaign', 'late reply');
      use(ana, 'vs_board_exchange');
      await pass(13_000);
      // Strikes 13 seconds after the swap was sent, and the 9 seconds that follow still end before
      // the late reply. The sheet taken then shows the new level with its own board.
      ana.game._receiveVersusAttack({ id: crypto.randomUUID(), kind: 'level_back' }, { from: 'ben' });
      await pass(9000);
      const before = sheetOf(ana);
      await settle();
      return [before, sheetOf(ana)];
    });
    // Shows that the level really changed from 3 to 2; otherwise an unchanged board would prove
    // little.
    expect(before.level).toBe(2);
    expect(after.board).toEqual(before.board);
  });

  test.each(['before the reply leaves', 'while the reply travels'] as const)(
    'a round ends %s',
    async (when) => {
      const items = await page.evaluate(async (when) => {
        const { startMatch, announce, use, pass, settle, sheetOf } = window.attackBench;
        const [ana, ben] = await startMatch('duel');
        use(ana, 'vs_steal_item');
        // Ben's loss of the item comes before his reply leaves, and an entry in his sent list
        // means that the reply is on the wire.
        const isTime = () =>
          when === 'before the reply leaves' ? sheetOf(ben).items.length === 0 : ben.sent.length > 0;
        for (let waits = 0; waits < 50 && !isTime(); waits++) await pass(100);
        announce(({ world }) => Object.assign(world, { phase: 'selecting' }));
        await pass(3000);
        // Ben hears of the next round first.
        announce(({ world }) => Object.assign(world, { phase: 'playing', round: 2 }), [ben]);
        await pass(500);
        // Changes nothing, but this time Ana is told too, so she joins round 2 after Ben. The item
        // must reach her although the round in which it was stolen is over.
        announce(() => {});
        await settle();
        return [ana, ben].map((player) => sheetOf(player).items);
      }, when);
      expect(items).toEqual([[...ANA_ITEMS, ...BEN_ITEMS], []]);
    },
  );

  test('every card that can be active can be exchanged', async () => {
    const stuck = await page.evaluate(async () => {
      const found: string[] = [];
      for (const mode of ['duel', 'deathmatch', 'campaign'] as const) {
        const [{ game }] = await window.attackBench.startMatch(mode);
        // Cards that go into the inventory or are collectible are left out, since they don't
        // become active cards.
        for (const card of game.CARD_DEFS.filter(
          ({ inventory, collectible }) => !inventory && !collectible,
        )) {
          game._replaceVersusActiveCards([]);
          game._applyCard(card);
          // The cards are cleared before each try, so a missing snapshot can be blamed on this one
          // card. Names are collected so that a failure lists all of them at once.
          if (!game._versusCardExchangeModel.snapshot()) found.push(`${mode} ${card.id}`);
        }
      }
      return found;
    });
    expect(stuck).toEqual([]);
  });
});

test.each(['brick', 'woodencrate', 'mistery', 'cursed_statue', 'steampunk_gear', 'lava', 'ice'])(
  'the widest board, full of %s, is exchanged within 22000 characters',
  async (material) => {
    const { before, after, length } = await page.evaluate(async (material) => {
      const { startMatch, use, layBoard, pass, settle, sheetOf } = window.attackBench;
      const [ana, ben] = await startMatch('duel');
      layBoard(ana, [[0, 1, 2, 3, 4, 5, 0, 1, 2, 3, 4, 5]]);
      // Queued directly, without the wire: 3 + 3 + 3 + 1 rows of wall are pushed in under the laid
      // row, which makes the 11 rows expected below.
      ana.game._versusAttackSession.wallQueue.push(
        ...[3, 3, 3, 1].map((rows, id) => ({
          id: `${id}`,
          wallRows: Array(rows).fill(Array(12).fill(material)),
        })),
      );
      await pass(4000);
      const before = sheetOf(ana).board;
      use(ana, 'vs_board_exchange');
      await settle();
      // Measures the board as Ana's stream sent it, encoded and in JSON.
      return { before, after: sheetOf(ben).board, length: JSON.stringify(ana.sent[0]?.board ?? '').length };
    }, material);
    expect(before).toHaveLength(11);
    expect(after).toEqual(before);
    expect(length).toBeLessThanOrEqual(22_000);
  },
);

test('in a deathmatch a link wounds the rival, a heart heals, and the bar shows both', async () => {
  const { score, lives, bar } = await page.evaluate(async () => {
    const { startMatch, use, layBoard, pass, sheetOf } = window.attackBench;
    const [ana, ben] = await startMatch('deathmatch');
    const { type } = ana.game._gameBoard.current!;
    // The falling piece stands in the first column, right above a block of its own type. The other
    // five types all differ, so the drop can link there and nowhere else.
    layBoard(ana, [[type, 15, 16, 17, 18, 19]]);
    ana.game.hardDrop();
    await pass(4000);
    const lives = [sheetOf(ben).health];
    use(ana, 'card_dm_spiked_flail');
    await pass(3000);
    const bar = ben.game.document.querySelector('[data-deathmatch-health] .mission-count')?.textContent;
    lives.push(sheetOf(ben).health);
    use(ben, 'card_dm_health');
    return { score: ana.game._runProgress.score, lives: [...lives, sheetOf(ben).health], bar };
  });
  expect(score).toBeGreaterThan(0);
  // Ben loses what Ana scored, then 2000 to the flail, and the heart gives 2000 back.
  expect(lives).toEqual([20_000 - score, 18_000 - score, 20_000 - score]);
  // 18,000 of 20,000 is 90 percent, and the few points of the link are lost in rounding.
  expect(bar).toBe('90%');
});

test.each([
  ['deathmatch', { id: 'deathmatch', mode: 'deathmatch' }],
  ['duel', { id: 1 }],
] as const)('nobody outlives a %s by starting late, choosing cards or looking away', async (...match) => {
  const { isLate, ends } = await page.evaluate(async ([mode, place]) => {
    const { startMatch, announce, pass } = window.attackBench;
    const players = await startMatch(mode);
    const [chooser, latecomer] = players.map(({ game }) => game);
    announce(({ world }) => Object.assign(world, { ...place, round: 2 }));
    for (const { game } of players) {
      // The loading steps are replaced for one launch and put back when it ends, because the same
      // games serve later tests.
      const { preloadWorldUiAssets, prepareWorldUiForDisplay } = Object.getOwnPropertyDescriptors(game);
      // The latecomer's world takes six seconds of trial time, so after five only the chooser may
      // be running.
      const loadMs = game === latecomer ? 6000 : 0;
      const load = () => new Promise<void>((ready) => game.startTimeout(ready, loadMs));
      Object.defineProperties(game, {
        preloadWorldUiAssets: { configurable: true, value: load },
        prepareWorldUiForDisplay: { configurable: true, value() {} },
      });
      game._runMode.running = false;
      // Not awaited: the launch depends on the clock, which moves only in the pass below, so
      // waiting here would never end.
      void game._versusWorldLaunch
        .launch(game.window.QuorravelActiveChallenge!)
        .finally(() => Object.defineProperties(game, { preloadWorldUiAssets, prepareWorldUiForDisplay }));
    }
    await pass(5000);
    const isLate = chooser._runMode.running && !latecomer._runMode.running;
    await pass(5000);

    const ends: { id: string; cause?: string; second: number }[] = [];
    let second = 0;
    for (const { id, game } of players) {
      // Shortens the level to 50 seconds but keeps the time already used up, so a head start of
      // one player isn't evened out.
      game._gameplayTiming.timeLeftMs -= game._runProgress.activeLevelConfig.timeMs! - 50_000;
      Object.assign(game.window.QuorravelVersusLobby!.challenges!.match, {
        // Replaces the report of a loss. The push returns the new length, so the call always
        // answers true.
        eliminate: (_: string, cause?: string) => ends.push({ id, cause, second }) > 0,
      });
    }
    // One step is one second; the loop ends early once both players have been reported.
    for (; second < 60 && ends.length < players.length; second++) {
      // The first choice is skipped after ten seconds, the second one is left open.
      if (second === 0 || second === 20) chooser._addToXP(chooser._xpState.threshold);
      if (second === 10) chooser._closeExperienceDialog();
      // The latecomer's tab goes into the background: no more frames are drawn, but the time limit
      // has to run on.
      if (second === 25) {
        latecomer._appFrameScheduler.stop();
        Object.defineProperty(latecomer.document, 'hidden', { configurable: true, value: true });
      }
      await pass(1000);
    }
    // Undone, since the same game is seated again in later matches.
    Reflect.deleteProperty(latecomer.document, 'hidden');
    latecomer._appFrameScheduler.start(latecomer.loop);
    return { isLate, ends };
  }, match);
  expect(isLate).toBe(true);
  expect(ends.map(({ cause }) => cause)).toEqual(['timeout', 'timeout']);
  // The service waits for three seconds before it takes a lone timeout for a loss.
  expect(ends[1].second - ends[0].second).toBeLessThan(3);
});

test('a teleported player still tells the rivals the level that the race goes on from', async () => {
  // Ana's card moves Ben away from level 3. He plays elsewhere, but his rank must go on naming 3.
  const { played, told } = await page.evaluate(async () => {
    const { startMatch, use, settle, sheetOf } = window.attackBench;
    const [ana, ben] = await startMatch('campaign');
    use(ana, 'vs_random_teleport');
    await settle();
    return { played: sheetOf(ben).level, told: ben.game._captureVersusRank().level };
  });
  expect(played).not.toBe(3);
  expect(told).toBe(3);
});

test('Walls Out gives back lost width, and no more', async () => {
  const { level, widths } = await page.evaluate(async () => {
    const { startMatch, use, layBoard, pass } = window.attackBench;
    const [ana] = await startMatch('duel');
    const level = ana.game._runProgress.activeLevelConfig.boardCols;
    // One column narrower than the level, so the first card has exactly one to give back and the
    // second has none.
    layBoard(ana, [Array.from({ length: level - 1 }, (_, col) => col)]);
    const widths: number[] = [];
    for (let count = 0; count < 2; count++) {
      await pass(500);
      use(ana, 'vs_expandzone');
      await pass(1000);
      widths.push(ana.game._boardDimensions.cols);
    }
    return { level, widths };
  });
  expect(widths).toEqual([level, level]);
});

// Last, since every game that has joined costs time in all later frames.
describe('with more players', () => {
  // The sheets of the two bystanders must stay the same, although Ana turns to one of them right
  // after she has played the card.
  test.each(ATTACKS)(
    '$card strikes one of four, whom the attacker no longer watches',
    async (attack) => {
      const { before, after, unanswered } = await play(attack, 'sound', { seats: 4 });
      expect(after).toEqual([
        { ...before[0], ...attack.ana },
        { ...before[1], ...attack.ben },
        before[2],
        before[3],
      ]);
      expect(unanswered).toBe(0);
    },
    SLOW_TEST_MS,
  );

  const GOODS = ['xp', 'points', 'combos', 'items', 'cards', 'board'] as const;
  // Adds up one kind of goods over all players. Numbers become a sum, so experience in a match of
  // three is 100 + 200 + 50 = 350; names become a sorted list, in which an owner doesn't matter
  // but a missing or extra thing does.
  const totalOf = (sheets: Sheet[], goods: (typeof GOODS)[number]) => {
    const all = sheets.flatMap<string | number>((sheet) => sheet[goods]);
    // An attack that came to nothing gives its card back.
    const things = all.filter((good) => typeof good === 'string' && !/steal|exchange/.test(good));
    return things.length > 0 ? things.sort() : all.reduce((sum: number, amount) => sum + Number(amount), 0);
  };

  // Each row gives a card for every seat that plays one, then the seat that each player aims at:
  // [1, 2, 0] is a ring.
  test.each<[string, string[], number[]]>([
    ['two thieves want one item', ['vs_steal_item', '', 'vs_steal_card'], [1, 0, 1]],
    [
      'three thieves want the same points',
      ['vs_steal_score', '', 'vs_steal_score', 'vs_steal_score'],
      [1, 0, 1, 1],
    ],
    ['experience is stolen in a ring', Array(3).fill('vs_steal_xp'), [1, 2, 0]],
    ['two want to swap items with a third', ['vs_object_exchange', '', 'vs_object_exchange'], [1, 0, 1]],
    [
      'three want to swap cards with a fourth',
      ['vs_card_exchange', '', 'vs_card_exchange', 'vs_card_exchange'],
      [1, 0, 1, 1],
    ],
    ['two want to swap boards with a third', ['vs_board_exchange', '', 'vs_board_exchange'], [1, 0, 1]],
    [
      'a thief and a trader meet at their victim',
      ['vs_steal_item', '', 'vs_object_exchange', 'vs_steal_item'],
      [1, 0, 1, 2],
    ],
  ])(
    'nothing is made or lost when %s',
    async (_, cards, targets) => {
      const { before, after, unanswered } = await page.evaluate(
        async ({ cards, targets }) => {
          const { startMatch, use, pass, settle, sheetOf, unanswered } = window.attackBench;
          const players = await startMatch('duel', 'doubled', { seats: cards.length });
          const before = players.map(sheetOf);
          for (const [seat, player] of players.entries()) {
            // The watched player is the one an attack goes to, so this has to come before the
            // card. All cards are played without any time passing in between.
            player.stream.watch(players[targets[seat]].id);
            if (cards[seat]) use(player, cards[seat]);
          }
          await pass(8000);
          await settle();
          return { before, after: players.map(sheetOf), unanswered: players.filter(unanswered).length };
        },
        { cards, targets },
      );
      // If nothing had struck, the totals below would agree anyway.
      expect(after[1]).not.toEqual(before[1]);
      for (const goods of GOODS) expect(totalOf(after, goods), goods).toEqual(totalOf(before, goods));
      expect(unanswered).toBe(0);
    },
    SLOW_TEST_MS,
  );

  test(
    'a third player can neither answer for the victim nor call in what an exchange brought',
    async () => {
      const items = await page.evaluate(async () => {
        const { startMatch, use, pass, settle, sheetOf } = window.attackBench;
        const players = await startMatch('duel', 'sound', { seats: 3 });
        const [ana, ben, cy] = players;
        use(ana, 'vs_object_exchange');
        // Long enough for Ana's attack to have left, so that its id can be read.
        await pass(200);
        const [{ id, kind }] = ana.sent;
        // The id and the kind are right and only the sender is wrong, so Ana has to check who
        // answers.
        cy.stream.sendAttackResultTo(ana.id, { id, kind, items: ['board_clear'] });
        await settle();
        // Asks Ben to give up goods over an exchange that was between him and Ana. He must keep
        // both earthquakes.
        cy.stream.sendAttackResultTo(ben.id, {
          id: crypto.randomUUID(),
          kind: 'exchange_shortfall',
          sourceAttackId: id,
          goods: ['earthquake'],
        });
        await pass(500);
        return players.map((player) => sheetOf(player).items);
      });
      expect(items).toEqual([BEN_ITEMS, ANA_ITEMS, ['ice_boot']]);
    },
    SLOW_TEST_MS,
  );

  test(
    'an exchange with a player who falls before answering is undone',
    async () => {
      const items = await page.evaluate(async () => {
        const { startMatch, announce, use, pass, sheetOf } = window.attackBench;
        const [ana] = await startMatch('duel', 'sound', { seats: 3 });
        use(ana, 'vs_object_exchange');
        await pass(500);
        // Ben is out half a second into the exchange. Ana's goods must be released and her card
        // returned.
        announce(({ players }) => Object.assign(players[1], { status: 'eliminated' }));
        await pass(16_000);
        return sheetOf(ana).items;
      });
      expect(items).toEqual([...ANA_ITEMS, 'vs_object_exchange']);
    },
    SLOW_TEST_MS,
  );
});
