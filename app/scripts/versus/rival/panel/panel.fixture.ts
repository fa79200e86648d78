/*
 * Supplies the panel's tests with small matches, samples and intel, and with a whole intel domain
 * on a fresh page. `rivalPanel` puts spies and simple stubs behind the domain's ports; several of
 * them read one mutable `state` object, so a test changes the clock, cards, ranks or shoulder
 * button after the domain is built and sees the effect at the next call.
 */
import { vi } from 'vitest';
import type { ActiveCard, CardDefinition } from '../../../game/cards/types';
import { mountPauseView, releasePauseView } from '../../../game/outcome/pause/view';
import { createGameplayItems } from '../../../inventory/gameplay-items';
import type { Challenge, PlayerCard } from '../../../rules/wire/challenge';
import { extendPorts } from '../../../runtime/extend-ports';
import { clockedPage } from '../../clocked-page.fixture';
import type { BoardEntity, BoardMeta, BoardSample } from '../../stream/board-frame';
import type { NormalizedIntel } from '../../stream/intel-types';
import type { LiveRankRecord } from '../../stream/live-rank-session';
import { createVersusOpponentIntelDomain, type VersusOpponentIntelDeps } from './intel-domain';

/**
 * The cast hides that these hold just the fields the panel reads. Labels are plain strings, which
 * is why `String` can serve as `cardText` below.
 */
export const CARDS = ['slow', 'bomb'].map((id) => ({
  id,
  label: id,
  asset: `${id}.jpg`,
  rarity: 'rara',
})) as CardDefinition[];

export const player = (id: string) => ({ id }) as PlayerCard;

/** "me" hosts; the others are alive unless they are named as out. */
export function matchOf(rivals: readonly string[], out: readonly string[] = [], mode = 'random'): Challenge {
  // The host is looked up in `out` too, so "me" can be eliminated like the others.
  const players = ['me', ...rivals].map((id) => ({ id, status: out.includes(id) ? 'eliminated' : 'alive' }));
  const match = { players, world: { round: 2, mode } };
  return { id: 'match', host: player('me'), participants: rivals.map(player), match } as Challenge;
}

export const sampleOf = (meta: BoardMeta, entities: readonly BoardEntity[] = []): BoardSample => ({
  previous: null,
  receivedAt: 0,
  current: {
    meta,
    entities: new Map(entities.map((entity) => [entity[0], entity])),
    entityTimes: new Map(),
    sequence: 1,
    time: 0,
  },
});

export const intelOf = (fields: Partial<NormalizedIntel>): NormalizedIntel => ({
  cards: [],
  items: [],
  missions: [],
  health: null,
  ...fields,
});

/** The domain on the test's page, with the side menu mounted and rival "a" watched. */
export function rivalPanel(overrides: Partial<VersusOpponentIntelDeps> = {}) {
  // The view of an earlier test is released before its elements are removed, and the new one is
  // mounted on the emptied body.
  releasePauseView(document);
  document.body.replaceChildren();
  mountPauseView(document);
  const page = clockedPage();
  // Assigned before the domain is built, and readable through the page's window from the start.
  page.window.QuorravelActiveChallenge = matchOf(['a', 'b']);
  const state = { now: 0, cards: [] as ActiveCard[], ranks: new Map<string, LiveRankRecord>(), l1: false };
  const spies = {
    storeLiveRank: vi.fn(),
    updateItemsPanel: vi.fn(),
    consumeKey: vi.fn(),
    markKeyboardInput: vi.fn(),
    markGamepadInput: vi.fn(),
    syncTargetSelection: vi.fn(),
    onLevelContextChanged: vi.fn(),
  };
  const texts = { cardText: String, translate: String };
  const items = createGameplayItems({
    ...texts,
    cardDefinitions: () => CARDS,
    cardDescriptionText: () => '',
    cardDurationLabel: () => '',
    ownsAnyLegendaryCreature: () => false,
  });
  const ports = extendPorts(page, {
    ...spies,
    ...texts,
    now: () => state.now,
    mode: () => ({ versus: true, running: true, paused: false, demo: false }),
    activeCards: () => state.cards,
    cardDefs: () => CARDS,
    cardRarityLabel: () => 'Rare',
    inventoryCardDef: items.cardDefinition,
    inventoryItemMeta: items.itemMeta,
    // Makes the row labels come out in Spanish.
    language: () => 'es',
    // `typeof null` is 'object' too, so a null payload gives empty intel; undefined or a string
    // gives null.
    normalizeIntel: (payload: unknown) => (typeof payload === 'object' ? intelOf({ ...payload }) : null),
    // Button 4 alone follows `state.l1`; any other index reads as not pressed.
    gamepadButtonPressed: (_: unknown, index: number) => index === 4 && state.l1,
    // With all three level lookups empty, no rival level or location resolves unless a test
    // overrides them.
    levelInfo: () => null,
    worldForLevel: () => null,
    baseConfig: () => null,
    liveRankByPlayer: () => state.ranks,
    missionsMode: () => 'campaign' as const,
    duelObjective: () => 'mixed' as const,
    isDeathmatchMode: () => false,
    activeLevelTimeMs: () => 0,
  });
  // Overrides are assigned last and so replace the stubs. They change `ports` itself, before the
  // domain reads it.
  const domain = createVersusOpponentIntelDomain(Object.assign(ports, overrides));
  // Watches "a" without a board sample; a test that needs one has to set it.
  domain.uiSession.setBoard(null, player('a'));
  // Replaces the player's active cards with these ids, each with one level left; called with none,
  // it clears them.
  const hold = (...ids: string[]) => {
    state.cards = ids.map((id) => ({ id, levelsRemaining: 1 }));
  };
  return { ...domain, ...spies, page, state, hold };
}
