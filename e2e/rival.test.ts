/*
 * Plays a deathmatch between two pages and follows experience as it is stolen with a card. Both
 * players go from the lobby through a request, rules and an invitation to a running match. The
 * test then sets the game's state directly and polls both pages, because what happens in one
 * reaches the other only after a while.
 */
import { expect, test } from 'vitest';
import { installFirstContent } from '../server/worlds/first-content';
import { useOnlineGame } from './online.fixture';
import type { PlayerPage } from './online-game.fixture';
import {
  challengeOf,
  chooseRules,
  invite,
  openLobby,
  press,
  RULES,
  rowOf,
  startMatch,
} from './online-match.fixture';
import { PATIENCE, SLOW_TEST_MS } from './played-game.fixture';

const online = useOnlineGame({ prepare: installFirstContent });

/** At once: a menu that waits for the other page starts its demo. */
async function inLobby(name: string): Promise<PlayerPage> {
  const player = await online().open(name);
  await openLobby(player.page);
  return player;
}

/**
 * The steps depend on each other: Ben can accept only what Ana has requested, and the start waits
 * until its button is no longer disabled.
 */
async function deathmatch(): Promise<[PlayerPage, PlayerPage]> {
  const [ana, ben] = await Promise.all([inLobby('Ana'), inLobby('Ben')]);
  await press(ana.page, `${rowOf(ben)} [data-action="request"]`);
  await press(ben.page, '[data-view="requests"]');
  await press(ben.page, `${rowOf(ana)} [data-action="accept"]`);
  await chooseRules(ana.page, RULES.deathmatch);
  await ana.page.keyboard.press('Escape');
  await invite(ana, ben);
  await ana.page.waitForSelector('[data-action="challenge-start"][data-nav-disabled="false"]', PATIENCE);
  await startMatch(ana, ben);
  return [ana, ben];
}

const STOLEN = 300;

/** In whole loots: a link that the falling pieces make by chance adds a little. */
const lootOf = ({ page }: PlayerPage) =>
  page.evaluate((loot) => {
    const {
      _xpState: own,
      _versusOpponentUiSession: rival,
      _pendingVersusXPStealAttacks: thefts,
    } = window.QuorravelTest.game;
    // Rounds down to whole loots of 300: 299 gives 0 and 320 gives 1. The rival's share comes from
    // the latest sample and counts as 0 while there is none.
    return {
      own: Math.floor((own.value + own.pendingValue) / loot),
      rival: Math.floor((rival.sample()?.current?.meta[5] ?? 0) / loot),
      awaited: thefts.size,
    };
  }, STOLEN);

test(
  "a player sees the rival's experience, and steals it with a card",
  async () => {
    const [ana, ben] = await deathmatch();
    await ben.page.evaluate((loot) => {
      window.QuorravelTest.game._xpState.value = loot;
    }, STOLEN);
    // Ana's page must know of Ben's experience before she plays the card.
    await expect.poll(() => lootOf(ana), PATIENCE).toEqual({ own: 0, rival: 1, awaited: 0 });

    await ana.page.evaluate(() => {
      const { game } = window.QuorravelTest;
      game._storeInventoryCard(game.CARD_DEFS.find(({ id }) => id === 'vs_steal_xp')!);
    });
    await ana.page.keyboard.press('1');

    await ben.page.waitForSelector('.versus-attack-popover', { ...PATIENCE, state: 'attached' });
    // Both pages must agree on the outcome, and no theft may still be waiting.
    await expect.poll(() => lootOf(ana), PATIENCE).toEqual({ own: 1, rival: 0, awaited: 0 });
    await expect.poll(() => lootOf(ben), PATIENCE).toEqual({ own: 0, rival: 1, awaited: 0 });

    // Four characters ten times make a text of 40.
    const longest = {
      from: ben.sub,
      text: '祝你好运'.repeat(10),
      challengeId: (await challengeOf(ana.page))?.id,
    };
    await ana.page.evaluate((said) => window.QuorravelTest.game._showVersusQuickMessageBubble(said), longest);
    const bubble = await ana.page.waitForSelector('.versus-quick-bubble', PATIENCE);
    // A bubble that grows upward must not pass the top of the window. A bubble without a box fails
    // here too.
    expect((await bubble.boundingBox())?.y).toBeGreaterThanOrEqual(0);
    expect([...ana.errors, ...ben.errors]).toEqual([]);
  },
  SLOW_TEST_MS,
);
