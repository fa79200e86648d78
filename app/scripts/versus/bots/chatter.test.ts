/*
 * Checks when a bot speaks and which line it picks, with the clock, the draw and the delivery in
 * the test's hands. `setup` shares one state object with the director, so what a test writes there
 * decides the next call.
 */
import { expect, test, vi } from 'vitest';
import { trimVersusQuickMessage } from '../../rules/versus/quick-messages';
import {
  botMessageCategoryForAttack,
  chooseVersusBotMessage,
  createVersusBotMessageDirector,
} from './chatter';
import { VERSUS_BOT_MESSAGES } from './chatter-lines';

const PAIR = { scope: 'm:1', botId: 'bot:expert', targetId: 'ana' };

function setup() {
  const state = { time: 0, draw: 0 };
  const emit = vi.fn(() => true);
  const director = createVersusBotMessageDirector({ emit, random: () => state.draw, now: () => state.time });
  const sayAt = (time: number, category: string, change = {}) => {
    state.time = time;
    return director.send({ ...PAIR, category, ...change });
  };
  return { state, emit, director, sayAt };
}

test('every line fits a bubble whole', () => {
  const texts = Object.values(VERSUS_BOT_MESSAGES).flat().flatMap(Object.values);
  // Nine occasions with five lines in three languages; a text used twice would make the set
  // smaller.
  expect(new Set(texts).size).toBe(135);
  expect(texts.map(trimVersusQuickMessage)).toEqual(texts);
});

test('any draw picks a line', () => {
  const { start } = VERSUS_BOT_MESSAGES;
  // 1 is cut to just below 1, which gives index 4 of five lines; -1 and NaN both become 0.
  const picks = [1, -1, Number.NaN].map((draw) => chooseVersusBotMessage('start', () => draw));
  expect(picks).toEqual([start[4], start[0], start[0]]);
  // Every object inherits this name, so a plain lookup would find something; only own keys count.
  expect(chooseVersusBotMessage('constructor')).toBeNull();
});

test('of an invasion only the opening is worth a word', () => {
  const kinds = ['invasion_open', 'invasion_piece', 'wall'];
  const categories = kinds.map((kind) => botMessageCategoryForAttack(kind, 'received'));
  expect(categories).toEqual(['invasionReceive', '', 'attacked']);
});

test.each([
  ['attack', 'attacked', 'ben', 18_000],
  ['attack', 'attacked', 'ana', 25_000],
  ['attack', 'attack', 'ana', 55_000],
  ['attack', 'invasionUse', 'ben', 6000],
  ['attack', 'invasionUse', 'ana', 10_000],
  ['invasionUse', 'invasionUse', 'ana', 30_000],
])('after %s to ana, %s to %s waits %i ms', (first, second, targetId, wait) => {
  const { sayAt } = setup();
  sayAt(0, first, { force: true });
  // The refusal 1 ms early leaves no trace, so it doesn't push back the second try.
  expect([sayAt(wait - 1, second, { targetId }), sayAt(wait, second, { targetId })]).toEqual([false, true]);
});

test('bots speak to humans only, and by chance', () => {
  const { sayAt, state } = setup();
  expect([sayAt(0, 'start', { botId: 'ben' }), sayAt(0, 'start', { targetId: 'bot:x' })]).toEqual([
    false,
    false,
  ]);
  // The draw has to be below the chance: 0.35 fails for an attack at 0.35 and passes for
  // `attacked` at 0.45.
  state.draw = 0.35;
  expect([sayAt(0, 'attack'), sayAt(0, 'attacked')]).toEqual([false, true]);
});

test('a greeting is delivered once in each round', () => {
  const { sayAt, emit } = setup();
  // An undelivered line isn't noted as spoken, so the second try still goes out; the third is
  // refused in spite of `force`.
  emit.mockReturnValueOnce(false);
  const said = ['m:1', 'm:1', 'm:1', 'm:2'].map((scope) => sayAt(0, 'start', { scope, force: true }));
  expect(said).toEqual([false, true, false, true]);
});

test('the first lead only sets the clock', () => {
  const { director, state } = setup();
  // Makes the pause 45,000 + 15,000 ms. It runs from the first lead at 70,000, as the empty
  // relation at 0 sets no clock, and so ends at 130,000.
  state.draw = 0.5;
  const reportAt = (time: number, relation = 'leading') => {
    state.time = time;
    return director.considerRank({ ...PAIR, relation });
  };
  const said = [reportAt(0, ''), reportAt(70_000), reportAt(129_999), reportAt(130_000)];
  expect(said).toEqual([false, false, false, true]);
});
