/*
 * Checks how the bot reads a match, what it thinks cards and items are worth and when it acts on
 * that. The situation and valuation tests call the functions with fixed numbers, while the
 * decision tests replace the valuation with simple values and move a clock by hand. Each builder
 * starts from quiet defaults, so a test only names what differs. The fakes log commands but do not
 * carry them out, so a used item stays in the list.
 */
import { expect, test } from 'vitest';
import type { InventoryItem } from '../../inventory/types';
import { drawnBoard } from '../board/board-drawing.fixture';
import type { CardDefinition } from '../cards/types';
import type { BotLevel } from '../engine/types';
import type { JackpotReel, JackpotRound } from '../rewards/jackpot/jackpot-types';
import { botSkill } from './bot-skills';
import { type BotDecisionDeps, createAdminBotDecisionSession } from './decision-session';
import { type BotRival, type BotSituationDeps, createAdminBotSituation } from './situation';
import { type BotOwnState, createAdminBotValuation } from './valuation';

/**
 * Top 7 is the highest row that still gives a danger of 0, as (7 - 7) / 7.
 */
const RIVAL: BotRival = {
  top: 7,
  occupied: 0,
  cols: 8,
  danger: 0,
  score: 0,
  xp: 0,
  xpMax: 1500,
  health: null,
  missions: [],
  items: [],
  cards: [],
};

function createSituation(own: Partial<BotSituationDeps> = {}) {
  return createAdminBotSituation({
    getGrid: () => drawnBoard('. a\n= b'),
    isBoardClearTarget: (cell) => !cell?.fixed,
    isVersus: () => true,
    // There is no summary here, only a selected player, so the rival is read from the streamed
    // board.
    getStream: () => ({ selected: () => 'ann' }),
    getOpponentSample: () => null,
    getOpponentIntel: () => null,
    isVersusRevealActive: () => false,
    getCols: () => 8,
    getScore: () => 0,
    isDeathmatchMode: () => false,
    getDeathmatchHealth: () => 0,
    getDeathmatchMaxHealth: () => 0,
    ...own,
  });
}

test('the board is read by what can move on it', () => {
  const { boardRisk } = createSituation();
  // The fixed cell at 13:0 is counted as occupied, but it can neither be cleared nor set the top.
  // The top is the a in row 12, and (7 - 12) / 7 is cut off at 0.
  expect(boardRisk()).toEqual({ top: 12, occupied: 3, clearable: 2, danger: 0 });
  // Without a block that can move, the top is the number of rows, 14, one past the last.
  expect(boardRisk(drawnBoard('.'))).toMatchObject({ top: 14, danger: 0 });
  expect(boardRisk(drawnBoard('a\n'.repeat(14)))).toMatchObject({ top: 0, danger: 1 });
});

test('a rival is known by its board, and by what a card reveals', () => {
  const revealed = new Set<string>();
  // The activity sits in an object so that the test can change it later; the sample is built anew
  // at each read and picks it up.
  const frame = { activity: 0 };
  const { readOpponent } = createSituation({
    // With 14 rows, the row is floor(7 - y / 64). Entity 1 has y = 416, which gives floor(0.5),
    // row 0; entity 3 has y = -32, which gives floor(7.5), row 7. Entity 2 is a spark of a link
    // and entity 4 would lie in row -2, so two blocks remain.
    getOpponentSample: () => ({
      current: {
        meta: [6, 14, 3, 4200, frame.activity, 300, 1500],
        entities: new Map([
          [1, [1, 'circle', 32, 7 * 64 - 32]],
          [2, [2, 'match:ff00aa', 0, 0]],
          [3, [3, 'circle', 0, -32]],
          [4, [4, 'circle', 0, 9 * 64]],
        ]),
      },
    }),
    getOpponentIntel: () => ({ items: ['potion'], cards: [{}], missions: [] }),
    isVersusRevealActive: (family) => revealed.has(family),
  });
  // Items and cards come out empty although the intel holds both, because neither reveal is active
  // yet.
  expect(readOpponent()).toEqual({
    ...RIVAL,
    top: 0,
    occupied: 2,
    cols: 6,
    danger: 1,
    score: 4200,
    xp: 300,
  });
  revealed.add('vs_reveal_items');
  expect(readOpponent()).toMatchObject({ items: ['potion'], cards: [] });
  // Only activity 0 counts as playing; any other value makes the rival unknown, even with a full
  // board in the sample.
  frame.activity = 1;
  expect(readOpponent()).toBeNull();
});

// Without v the summary says nothing of the board, so it reads as empty: top 14 and no blocks. The
// width is taken from the own board, and the score falls back to that of the rank.
test('a bot knows of a human only the rank', () => {
  const getStream = () => ({ opponentSummary: () => ({ rank: { score: 900 } }) });
  expect(createSituation({ getStream }).readOpponent()).toMatchObject({
    top: 14,
    occupied: 0,
    cols: 8,
    score: 900,
  });
  // Outside versus the answer is null before the stream is even looked at.
  expect(createSituation({ getStream, isVersus: () => false }).readOpponent()).toBeNull();
});

// Three of four missions give 0.5 * 0.75 = 0.375. A lead only counts when it exceeds 3000, so 3001
// is the smallest score that adds 0.15. For health, the bot lacks 0.75 and the rival nothing,
// which gives 0.4 * 0.75 = 0.3.
test.each<[string, Partial<BotRival>, number]>([
  ['none', {}, 0],
  ['missions', { missions: [{ kind: 'any', count: 4, completed: 3 }] }, 0.375],
  ['a lead', { score: 3001 }, 0.15],
  ['health', { health: { current: 100, max: 100 } }, 0.3],
])('pressure by %s', (_, rival, pressure) => {
  // Deathmatch is on in all four cases, yet it adds nothing to the first three, because RIVAL has
  // no health.
  const { opponentPressure } = createSituation({
    isDeathmatchMode: () => true,
    getDeathmatchHealth: () => 25,
    getDeathmatchMaxHealth: () => 100,
  });
  expect(opponentPressure({ ...RIVAL, ...rival })).toBeCloseTo(pressure);
  // Null is not replaced by the default parameter, so this asks about having no rival instead of
  // reading one.
  expect(opponentPressure(null)).toBe(0);
});

const OWN: BotOwnState = {
  xpValue: 0,
  xpMax: 1500,
  isUnlimitedTime: false,
  timeLeftMs: 60_000,
  isDeathmatch: false,
  deathmatchHealth: 0,
  deathmatchMaxHealth: 0,
  missionsComplete: false,
  cols: 8,
  expandZoneMaxCols: 10,
  itemCount: 0,
  queuedItemCount: 0,
  scoreX2Count: 0,
  scoreX2Max: 3,
  luckCount: 0,
  grid: drawnBoard('K .'),
  iceBootActive: false,
  hookShieldActive: false,
  hasLockedSecret: false,
  isVersus: false,
  parasiteCount: 0,
  activeCardCount: 0,
  isSkullNext: false,
};
/**
 * Valuations use this low board unless a case passes another one.
 */
const CALM = { top: 13, occupied: 4, clearable: 4, danger: 0 };

/**
 * The same risk serves as the board's own reading and as the argument of inventoryValue, so the
 * two cannot contradict each other. Every reveal counts as active, which is why another
 * vs_reveal_items card is worth little.
 */
function valuate(state: Partial<BotOwnState> = {}, risk = CALM) {
  const valuation = createAdminBotValuation({
    state: () => ({ ...OWN, ...state }),
    isVersusRevealActive: () => true,
    boardRisk: () => risk,
    opponentPressure: () => 0.5,
  });
  return {
    card: (card: Partial<CardDefinition>, rival: BotRival | null = null) =>
      valuation.upgradeValue({ id: '', label: '', desc: '', ...card }, rival),
    item: (item: InventoryItem, rival: BotRival | null = null) => valuation.inventoryValue(item, rival, risk),
  };
}

// The state can turn a card around: score_x2_5 falls from 68 to 33 when the count reaches
// scoreX2Max, which is 3, and vs_expandzone drops below zero once the board has its full 10
// columns. An attack is worth 53 against a rival and 35 without one.
test.each<[string, Partial<CardDefinition>, Partial<BotOwnState>, BotRival | null, number]>([
  ['one level', { id: 'bull_1', duration: 1 }, {}, null, 38],
  ['the whole game', { id: 'centinel_perm', duration: 0 }, {}, null, 53],
  ['for the inventory', { id: 'potion_grant', duration: 0, inventory: true }, {}, null, 35],
  ['a creature', { id: 'zira', duration: 1, collectible: true }, {}, null, 110],
  ['double score', { id: 'score_x2_5', duration: 5 }, {}, null, 68],
  ['too much of it', { id: 'score_x2_5', duration: 5 }, { scoreX2Count: 3 }, null, 33],
  ['experience', { id: 'xp_plus_1', duration: 1 }, { xpValue: 900 }, null, 54],
  ['a wider board', { id: 'vs_expandzone', inventory: true }, { cols: 10 }, null, -25],
  ['a theft', { id: 'vs_steal_item', inventory: true }, {}, { ...RIVAL, items: ['potion'] }, 59],
  ['an attack without a rival', { id: 'vs_reverse', inventory: true }, {}, null, 35],
  ['an attack', { id: 'vs_reverse', inventory: true }, {}, RIVAL, 53],
  ['a secret already known', { id: 'vs_reveal_items', duration: 1 }, {}, null, 13],
  ['no room for it', { id: 'potion_grant', inventory: true }, { itemCount: 9 }, null, 7],
])('a card is worth it: %s', (_, card, state, rival, value) => {
  expect(valuate(state).card(card, rival)).toBe(value);
});

const cardItem = (cardId: string): InventoryItem => ({ type: 'card', cardId, payload: {} });
/**
 * Row 3 gives a danger of (7 - 3) / 7 = 4 / 7.
 */
const HIGH = { top: 3, occupied: 40, clearable: 30, danger: 4 / 7 };

// A value of 0 means that the item has no use at the moment. A potion is worth nothing with 60
// seconds left, but 95 with 17 seconds or on a high board; with unlimited time the 0 milliseconds
// do not count. The parasite guard stays at 0 without a rival, even with two parasites.
test.each<[InventoryItem, Partial<BotOwnState>, BotRival | null, typeof CALM, number]>([
  ['hook_shield', {}, null, CALM, 62],
  ['ice_boot', {}, null, CALM, 0],
  ['potion', {}, null, CALM, 0],
  ['potion', { timeLeftMs: 17_000 }, null, CALM, 95],
  ['potion', { timeLeftMs: 0, isUnlimitedTime: true }, null, CALM, 0],
  ['potion', {}, null, HIGH, 95],
  ['earthquake', {}, null, HIGH, 72],
  [cardItem('vs_parasite_guard'), { parasiteCount: 2 }, null, CALM, 0],
  [cardItem('vs_parasite_guard'), { parasiteCount: 2 }, RIVAL, CALM, 85],
  [cardItem('vs_board_flip'), {}, RIVAL, CALM, 42],
  [
    cardItem('vs_steal_combo_5'),
    {},
    { ...RIVAL, missions: [{ kind: 'duel_combo', count: 4, completed: 2 }] },
    CALM,
    73,
  ],
  [cardItem('vs_magic_mirror'), {}, RIVAL, CALM, 0],
  [cardItem('vs_reverse'), {}, { ...RIVAL, occupied: 6 }, CALM, 50],
  [cardItem('vs_reverse_90'), {}, { ...RIVAL, occupied: 6 }, CALM, 50],
  [cardItem('vs_fallspeed_180'), {}, { ...RIVAL, occupied: 6 }, CALM, 50],
  [
    cardItem('card_dm_health_rare'),
    { isDeathmatch: true, deathmatchHealth: 90, deathmatchMaxHealth: 100 },
    null,
    CALM,
    0,
  ],
])('an item is worth using: %j %j', (item, state, rival, risk, value) => {
  expect(valuate(state, risk).item(item, rival)).toBe(value);
});

/** Everything that waits for a decision, with a clock that the test moves. */
function createDecisions(level: BotLevel, own: Partial<BotDecisionDeps> = {}) {
  const log: string[] = [];
  // The session gets this very object, so a test has to change its fields rather than replace it.
  const intro = { active: false, closing: false, canCloseAt: 0 };
  const decisions = createAdminBotDecisionSession({
    skill: () => botSkill(level),
    random: () => 0.99,
    readOpponent: () => null,
    boardRisk: () => CALM,
    // A card is worth exactly its probability here, so hand(40, 60, 55) sets the three values
    // directly.
    upgradeValue: ({ probability = 0 }) => probability,
    inventoryValue: (item) => (item === 'potion' ? 95 : 40),
    xpDialogReady: () => true,
    xpDialogOpen: () => false,
    cardRoll: () => [],
    xpDialogCycle: () => 1,
    xpRerollsRemaining: () => 0,
    rerollExperienceCards: () => log.push('reroll'),
    selectXPCard: (index) => log.push(`card ${index}`),
    jackpotState: () => null,
    stopJackpotReel: () => log.push('stop'),
    canUseInventory: () => true,
    items: () => [],
    useItem: (index) => log.push(`item ${index}`),
    botActive: () => true,
    demoActive: () => false,
    runnerMode: () => false,
    canUseTestingShortcuts: () => true,
    disableBot: () => log.push('off'),
    specialIntro: () => intro,
    closeSpecialIntro: () => log.push('close'),
    ...own,
  });
  /** What happens until then, with its time. */
  const play = (from: number, to: number) => {
    // The clock moves in steps of 10 and stops before the end: play(0, 1330) makes its last update
    // at 1320.
    for (let now = from; now < to; now += 10) {
      const before = log.length;
      decisions.update(now);
      // Whatever was logged during this update gets its time appended; older entries already have
      // theirs.
      for (let k = before; k < log.length; k++) log[k] += ` ${now}`;
    }
    // Emptying the log keeps the entries of one call out of the next.
    return log.splice(0);
  };
  return { decisions, play, intro };
}

const hand = (...values: number[]) =>
  values.map((probability, index): CardDefinition => ({ id: `${index}`, label: '', desc: '', probability }));

test('the best card is taken after a while, or the hand is drawn anew', () => {
  const cards = hand(40, 60, 55);
  const expert = createDecisions('expert', { xpDialogOpen: () => true, cardRoll: () => cards });
  // The card worth 60 has index 1. It is taken in the last update of this stretch, so a longer
  // wait would fail the test.
  expect(expert.play(0, 1330)[0]).toBe('card 1 1320');

  const poor = hand(52);
  // Each read counts this down, so only the first one finds a reroll left. The hand stays the same
  // afterwards, and the 52 is then taken for want of a better choice.
  let rerolls = 1;
  const picky = createDecisions('expert', {
    xpDialogOpen: () => true,
    cardRoll: () => poor,
    xpRerollsRemaining: () => rerolls--,
  });
  expect(picky.play(0, 2520)).toEqual(['reroll 1320', 'card 0 2510']);
});

test('an item is used at once, the next one after a pause', () => {
  const items: InventoryItem[] = ['earthquake', 'potion'];
  const { play } = createDecisions('expert', { items: () => items });
  // The potion at index 1 is worth 95 and goes first. It is still in the list after the pause of
  // 730, so it is used again; the earthquake with its 40 is passed over.
  expect(play(0, 1000)).toEqual(['item 1 0', 'item 1 730']);
  // Even alone, an item worth 40 is not used.
  expect(createDecisions('expert', { items: () => ['earthquake'] }).play(0, 1000)).toEqual([]);
});

test('an intro is read before it is closed; a player without rights has no bot', () => {
  const { play, intro } = createDecisions('expert', { items: () => ['potion'] });
  // The intro could be closed from 100 on, but the bot waits until 760. Items are still used in
  // the meantime, so the intro does not hold up the other decisions.
  Object.assign(intro, { active: true, canCloseAt: 100 });
  expect(play(0, 770)).toEqual(['item 0 0', 'item 0 730', 'close 760']);
  // Without the right to testing shortcuts, the very first update switches the bot off.
  expect(createDecisions('expert', { canUseTestingShortcuts: () => false }).play(0, 10)).toEqual(['off 0']);
});

test.each<[BotLevel, string, string]>([
  ['expert', 'the target', 'b'],
  ['beginner', 'another symbol', 'e'],
])('the %s stops a reel on %s', (level, _, expected) => {
  const symbols = [...'abcdefgh'].map((key) => ({ key, kind: 'standard' }));
  // The reel moves by 5 symbols a second, and phase counts symbols, so the target b is due at
  // phase 1 and again at 9.
  const reel = { symbols, phase: 0, speed: 5, spinning: true } as unknown as JackpotReel;
  const round = {
    active: true,
    inputReady: true,
    reels: [reel],
    nextReel: 0,
    stoppedSymbols: [],
    targetKey: 'b',
    reelDeadline: 60_000,
  } as unknown as JackpotRound;
  let stopped = '';
  const { decisions } = createDecisions(level, {
    random: () => 0.1,
    // After the stop there is no round any more, so the reel cannot be stopped twice.
    jackpotState: () => (stopped ? null : round),
    stopJackpotReel() {
      // The symbol nearest to the phase counts, and the reel wraps around: a phase of 9.2 rounds
      // to 9, and 9 % 8 is 1, the b.
      stopped = symbols[Math.round(reel.phase) % symbols.length]!.key;
    },
  });
  // Frames of 16 ms move the phase by 0.08, fine enough to hit a symbol. The limit of 5 seconds
  // ends the loop if the bot does not stop the reel.
  for (let now = 0; now < 5000 && !stopped; now += 16) {
    reel.phase = (reel.speed * now) / 1000;
    decisions.update(now);
  }
  expect(stopped).toBe(expected);
});

// Both items are worth using here, 95 and 80. The potion is still there after its use, as if
// refused, so the earthquake gets the next turn and the potion is tried again only after that.
test('an item that the game refuses does not lock up the others', () => {
  const { play } = createDecisions('expert', {
    items: () => ['earthquake', 'potion'],
    inventoryValue: (item) => (item === 'potion' ? 95 : 80),
  });
  expect(play(0, 1500)).toEqual(['item 1 0', 'item 0 730', 'item 1 1460']);
});
