// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import type { OpponentEffectsRequest } from '../../../game/cards/active-effects-runtime';
import type { VersusOpponentIntelDeps } from './intel-domain';
import { collectOpponentActiveEffects } from './opponent-effects';
import { CARDS, intelOf, player, rivalPanel, sampleOf } from './panel.fixture';

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
/**
 * Gives the kind and text of each visible row in document order. The expected order differs from
 * the one in statsPanel's markup, so these tests also hold the view to rearranging its rows.
 */
const shownStats = () =>
  all('[data-stat]:not([hidden])').map((row) => `${row.dataset.stat} ${row.textContent}`);

function statsPanel(overrides?: Partial<VersusOpponentIntelDeps>) {
  const panel = rivalPanel(overrides);
  const rows = ['score', 'xp', 'points-progress', 'combo-progress', 'missions', 'health', 'time'].map(
    (kind) => `<div data-stat="${kind}"><b class="versus-opponent-stat-value"></b></div>`,
  );
  // Replaces the whole body after the panel is built, which works as long as the view looks its
  // rows up when it renders. It also drops what an earlier test left behind.
  document.body.innerHTML = `<div class="versus-opponent-stats"><div class="versus-opponent-stats-list">${rows.join('')}</div></div>`;
  return panel;
}

it('shows life, experience, time and score in a timed deathmatch', () => {
  const { uiSession } = statsPanel({ isDeathmatchMode: () => true, language: () => 'es' });
  // The score 2500 gets the Spanish dot, and 65_000 ms is one minute and five seconds.
  uiSession.setBoard(sampleOf([8, 14, 1, 2500, 0, 1, 4, 65_000, 90_000]), player('a'));
  uiSession.setIntel({ health: { current: 3, max: 20 } });
  // 3 of 20 is 15%.
  expect(shownStats()).toEqual(['health 15%', 'xp 25%', 'time 01:05', 'score 2.500']);
  expect(all('.is-critical-health')).toHaveLength(1);
  // Health of 0 loses the critical mark, which is meant for a rival who is low but not yet at
  // nothing.
  uiSession.setIntel({ health: { current: 0, max: 20 } });
  expect(all('.is-critical-health')).toHaveLength(0);
});

it("falls back on the rival's rank, but only on this round's", () => {
  const { state, renderStats } = statsPanel({ missionsMode: () => 'duel' });
  // Holds no combo progress and no xp, hence their dashes below.
  const rank = { challengeId: 'match', round: 2, receivedAt: 0, score: 7, pointsProgress: 1_500_000 };
  state.ranks.set('a', rank);
  renderStats();
  expect(shownStats()).toEqual(['points-progress 100%', 'combo-progress —', 'xp —', 'score 7']);
  // Changes the object already in the map, so the round alone accounts for the values that vanish.
  rank.round = 1;
  renderStats();
  expect(shownStats()).toEqual(['points-progress —', 'combo-progress —', 'xp —', 'score —']);
});

it('reveals what the cards allow, stacked, and nothing unknown', () => {
  const { uiSession, reveal, hold, renderIntel } = rivalPanel();
  const thumbs = (row: string) =>
    all(`#pause-opponent-${row}-row > *`).map((it) => it.title + it.textContent);
  // Three slow cards make one thumb marked ×3, and the id without a definition is dropped.
  const cards = ['slow', 'nothing', 'slow', 'slow'].map((id) => ({ id, remaining: 1 }));
  // Every plain object inherits a member called constructor, so a careless lookup would take this
  // unknown item for a known one.
  uiSession.setIntel({ cards, items: ['potion', 'card:bomb', 'constructor'] });
  expect(all('#pause-opponent-intel[hidden]')).toHaveLength(1);
  expect(reveal.items()).toEqual([]);

  hold('vs_reveal_cards_perm');
  renderIntel();
  expect([thumbs('cards'), thumbs('items')]).toEqual([['slow · Rare×3'], []]);
  // The reveal counts single cards, so the one thumb stands for three entries.
  expect([reveal.items().length, reveal.label()]).toEqual([3, 'pause.opponentCards']);

  hold('vs_reveal_items');
  renderIntel();
  expect([thumbs('cards'), thumbs('items')]).toEqual([[], ['block.potion.label', 'bomb']]);
  expect(all('[aria-label="Inventario del rival"] .rarity-rara')).toHaveLength(1);
  // With the reveal still held, missing intel shows a dash and not an empty row.
  uiSession.setIntel(null);
  expect(thumbs('items')).toEqual(['—']);
});

/**
 * receivedAt stays 0, so the cases depend on the arrival time of the effects alone.
 */
const rankAt = (effectsReceivedAt: number) => ({
  challengeId: 'match',
  round: 1,
  receivedAt: 0,
  effectsReceivedAt,
  effects: [{ id: 'bomb', remaining: 0, seconds: 5, status: true as const }],
});

// The intel arrives at 1000. At 1300 the 10 seconds have run down by 0.3 to 9.7; at 3000 they
// stand at 9.5, as at most half a second is taken off. A rank from 1000 wins the tie, one from 999
// loses.
it.each<[string, Partial<OpponentEffectsRequest>, string[]]>([
  ['run on after the intel', { now: 1300 }, ['slow.jpg 9.7']],
  ['wait after half a second', { now: 3000 }, ['slow.jpg 9.5']],
  ['follow a rank that is as new', { rank: rankAt(1000) }, ['bomb.jpg 5']],
  ['pass over an older rank', { rank: rankAt(999) }, ['slow.jpg 10']],
  ["ignore another rival's intel", { selectedId: 'b' }, []],
])("the rival's effects %s", (_, request, expected) => {
  // The pending bomb must stay out: bomb.jpg is expected only where the rank brings it.
  const effects = collectOpponentActiveEffects({
    selectedId: 'a',
    intelPlayerId: 'a',
    intel: intelOf({
      cards: [
        { id: 'slow', remaining: 0, seconds: 10 },
        { id: 'bomb', remaining: 1, pending: true },
      ],
    }),
    receivedAt: 1000,
    now: 1000,
    rank: undefined,
    cardDefs: CARDS,
    cardText: String,
    translate: String,
    durationLabel: () => '',
    ...request,
  });
  expect(effects.map(({ asset, secondsRemaining }) => `${asset} ${secondsRemaining}`)).toEqual(expected);
});
