/*
 * Plays whole matches between bots inside a real browser page. A bundled bench is put into the
 * page as an init script, and the tests reach it through window.botArena. Each test opens an arena
 * with a fixed seed, steps it with play until a condition holds or the given time is used up,
 * closes it and hands plain data back to be compared outside the page. All tests share one page
 * and one list of page errors, which is emptied after each of them.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { SKULL_TYPE } from '../app/scripts/rules/block-table';
import type { BotRunnerLobby } from '../app/scripts/versus/bots/runner/runner-lobby';
import type { BotArena } from './bot-arena.fixture';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import { enterMenu, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';

declare global {
  interface Window {
    botArena: BotArena;
  }
}

const openGame = useBrowser();
let page: Page;
let errors: string[];

beforeAll(async () => {
  // The bench has to be bundled first, because the page can't resolve the imports of a TypeScript
  // file.
  const content = await bundleFixture('bot-arena.fixture.ts');
  // An init script runs before the page's own scripts, so it is added to the context before the
  // page opens.
  ({ page, errors } = await openGame(SMALL_WINDOW, '', (context) => context.addInitScript({ content })));
  await enterMenu(page);
  // As most players have it. Animations must not hold up a bot, in whose document they never end.
  await page.emulateMedia({ reducedMotion: 'no-preference' });
}, SLOW_TEST_MS);

// splice(0) empties the shared array as it reads it. An error thus fails the test in which it
// arose and isn't counted again in the next one.
afterEach(() => expect(errors.splice(0)).toEqual([]));

/** A deathmatch in which both bots have a piece to play. */
const openDeathmatch = () =>
  page.evaluateHandle(async () => {
    const bots = ['bot:beginner', 'bot:expert'];
    const arena = await window.botArena.open({ bots, rules: { missionsMode: 'deathmatch' }, seed: 1 });
    // The order of the ids decides the roles: the beginner becomes the rival, the expert the bot
    // under test.
    const [rival, bot] = bots.map(arena.gameOf);
    // Cards and state are only touched once both boards have a current piece. If that never comes
    // about, play ends at its limit of 30.
    await arena.play(() => rival._gameBoard.current && bot._gameBoard.current, 30);
    const give = (id: string) => bot._storeInventoryCard(bot.CARD_DEFS.find((card) => card.id === id)!);
    return { arena, rival, bot, give };
  });

test('a bot keeps its Invader for a skull, and lands that on the board of its rival', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const seen = await (await openDeathmatch()).evaluate(async ({ arena, rival, bot, give }, skull) => {
    // First the bot gets an ordinary piece as its next choice, so that holding the card back is
    // the right answer.
    bot._setNextChoice({ type: 0, lucky: false });
    give('vs_invasion_1');
    // A condition that is never true lets the whole span pass. The card must still be in the
    // inventory afterwards, hence the expected count of 1.
    await arena.play(() => false, 0.5);
    const kept = bot._inventoryState.visible.length;

    // Now the next choice is the skull, and the wait ends as soon as the rival's side has an
    // inbound piece.
    bot._setNextChoice({ type: skull, lucky: false });
    await arena.play(() => rival._versusInvasionState.inbound?.activePiece, 15);
    // The reference to the piece is kept because its column, row and outcome are read after the
    // invasion is over, when the state may no longer point at it.
    const invader = rival._versusInvasionState.inbound?.activePiece;
    // The column is copied as a number now. The piece object changes as it moves, so a later look
    // at it couldn't tell where it came in.
    const entryCol = invader?.col;
    // The invasion is over for the bot when nothing is outbound and it has a piece of its own
    // again, which is also what playsOn reports.
    await arena.play(() => !bot._versusInvasionState.outbound && bot._gameBoard.current, 15);
    arena.close();
    return {
      kept,
      walked: invader?.col !== entryCol,
      outcome: invader?.outcomeReported,
      landed: invader && rival._gameBoard.grid[invader.row][invader.col]?.type,
      playsOn: !bot._versusInvasionState.outbound && bot._gameBoard.current !== null,
    };
  }, SKULL_TYPE);
  expect(seen).toEqual({ kept: 1, walked: true, outcome: 'landed', landed: SKULL_TYPE, playsOn: true });
});

test('a bot plays the cards that need a look at the rival', { timeout: SLOW_TEST_MS }, async () => {
  const seen = await (await openDeathmatch()).evaluate(async ({ arena, rival, bot, give }) => {
    // The width is taken before any card is played, as the measure for a narrowed board.
    const { cols } = rival._boardDimensions;
    // The rival needs experience that can be stolen. The bot counts as having robbed it once its
    // own value is above 400.
    rival._xpState.value = 600;
    give('vs_shrinkzone');
    give('vs_steal_xp');
    // Reads both games anew at each call, so the same function serves as the stop condition and as
    // the final answer.
    const look = () => ({ narrowed: rival._boardDimensions.cols < cols, robbed: bot._xpState.value > 400 });
    await arena.play(() => look().narrowed && look().robbed, 15);
    arena.close();
    return look();
  });
  expect(seen).toEqual({ narrowed: true, robbed: true });
});

test('a bot learns of its rival only what its card reveals', { timeout: SLOW_TEST_MS }, async () => {
  const known = await (await openDeathmatch()).evaluate(async ({ arena, rival, bot }) => {
    // The rival now has one item and one active card, so the intel shows 1 for whatever is
    // revealed and 0 for what stays hidden.
    rival._awardItem('earthquake', { silent: true });
    rival._applyCard(rival.CARD_DEFS.find(({ id }) => id === 'vs_magic_mirror')!);
    const { stream } = bot.window.QuorravelVersusLobby as BotRunnerLobby;
    const learned: Record<string, object> = {};
    for (const id of ['', 'vs_reveal_items_perm', 'vs_reveal_cards_perm']) {
      // Replacing the active cards, instead of adding one, keeps the reveal of one round from
      // leaking into the next.
      bot._replaceVersusActiveCards(id ? [{ id, levelsRemaining: 0 }] : []);
      // Time has to pass before the summary is read, so that it can reflect the cards of this
      // round.
      await arena.play(() => false, 3);
      const { items, cards } = stream.opponentSummary()!.intel!;
      learned[id] = { items: items.length, cards: cards.length };
    }
    arena.close();
    return learned;
  });
  expect(known).toEqual({
    '': { items: 0, cards: 0 },
    vs_reveal_items_perm: { items: 1, cards: 0 },
    vs_reveal_cards_perm: { items: 0, cards: 1 },
  });
});

test('a bot that has its cards dealt anew takes one and plays on', { timeout: SLOW_TEST_MS }, async () => {
  const seen = await (await openDeathmatch()).evaluate(async ({ arena, bot }) => {
    const xp = bot._xpState;
    // One point below the threshold, so that the bot's next gain opens the card dialog.
    xp.value = xp.threshold - 1;
    // The reroll may only be asked for when the dialog is open, no reroll animation runs and the
    // dealt cards are there.
    await arena.play(() => xp.dialogOpen && !xp.rerollAnimating && bot._cardState.pendingCardRoll.length, 40);
    // Exactly one reroll is granted, so the expected 0 at the end proves that it was spent.
    xp.rerollsRemaining = 1;
    // Not awaited here: the play call on the next line moves the arena on until the dialog has
    // closed.
    void bot._rerollExperienceCards();
    await arena.play(() => !xp.dialogOpen, 15);
    arena.close();
    return { rerolls: xp.rerollsRemaining, open: xp.dialogOpen };
  });
  expect(seen).toEqual({ rerolls: 0, open: false });
});

test('at the bell the healthier wins, and who launched late gets no more time', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const seen = await page.evaluate(async () => {
    const bots = ['bot:beginner', 'bot:expert'];
    const arena = await window.botArena.open({ bots, rules: { missionsMode: 'deathmatch' }, seed: 1 });
    const games = bots.map(arena.gameOf);
    // The second game, that of the expert, is the one held up.
    const [, late] = games;
    // As on a computer that is slow to load its game.
    const loading = late.document.createElement('div');
    loading.id = 'loading-screen';
    late.document.body.append(loading);
    // The arena runs for 20 with the loading screen in place, which gives the other game a chance
    // to get ahead.
    await arena.play(() => false, 20);
    loading.remove();
    await arena.play(() => late._gameBoard.current, 60);
    await arena.play(() => false, 1);
    // Copied before the clocks are changed below, since the test compares how far the two had
    // drifted apart.
    const timesLeft = games.map(({ _gameplayTiming: timing }) => timing.timeLeftMs);
    // Takes the same amount from both clocks, so their difference stays. With 90000 and 90150
    // left, 89000 is taken from each, which leaves 1000 and 1150.
    for (const { _gameplayTiming: timing } of games) timing.timeLeftMs -= Math.min(...timesLeft) - 1000;
    // Leaves the late bot a single point of health, so the other one must be the healthier at the
    // bell.
    late._deathmatchRunState.damage(late._deathmatchRunState.health - 1);
    await arena.play(() => false, 30);
    arena.close();
    return { late: timesLeft[1] - timesLeft[0], match: arena.challenge.match };
  });
  // The difference may have either sign, and less than 200 ms of it is accepted.
  expect(Math.abs(seen.late)).toBeLessThan(200);
  expect(seen.match?.result?.winnerId).toBe('bot:beginner');
  expect(seen.match?.players[1].reason).toBe('timeout');
});

test('three bots race through a world, and the first at its end wins', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const match = await page.evaluate(async () => {
    const arena = await window.botArena.open({
      bots: ['bot:beginner', 'bot:intermediate', 'bot:expert'],
      rules: { missionsMode: 'campaign', campaignRaceMode: 'world' },
      seed: 1,
      worldId: 2,
    });
    const leader = arena.gameOf('bot:intermediate');
    // The condition is used as a hook here. It returns undefined on every path and so never stops
    // the play, but at each check it may push the leader one level on.
    await arena.play(() => {
      const open = leader._missionState.currentMissions.filter(({ completed, count }) => completed < count);
      // Between levels there may be no open mission, no running game or no piece. Advancing then
      // would act on a level that isn't being played, so the hook waits for a later check.
      if (open.length === 0 || !leader._runMode.running || !leader._gameBoard.current) return;
      // Raising completed to count closes the mission. The filter above then finds nothing open
      // until new missions are there.
      for (const mission of open) mission.completed = mission.count;
      leader._gameplayTiming.timeLeftMs = 2000;
      leader.advanceLevelFromMissions();
    }, 300);
    arena.close();
    return arena.challenge.match;
  });
  expect(match?.result?.winnerId).toBe('bot:intermediate');
  // The second player is the leader, who must have completed as many levels as the world has.
  expect(match?.players[1].completedLevels).toBe(match?.world.levelCount);
});
