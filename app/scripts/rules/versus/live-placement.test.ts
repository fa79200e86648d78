/*
 * Checks the order of a live ranking and the cases in which no place may be told. `placeOf` builds
 * a match of three in round 1, in which the own player stands at level 3 with 100 points and 50
 * health, and each case changes only what it is about.
 */
import { expect, test } from 'vitest';
import { calculateVersusLivePlacement, type LiveRank } from './live-placement';

const told = (score: number, more: Partial<LiveRank> = {}): LiveRank => ({
  challengeId: 'c',
  round: 1,
  level: 3,
  score,
  ...more,
});

function placeOf(
  ranks: Record<string, LiveRank>,
  players: object[] = [
    { id: 'me', status: 'alive' },
    { id: 'bo', status: 'alive' },
    { id: 'cy', status: 'alive' },
  ],
  more: object = {},
) {
  // Only "bo" has a rating of his own. The others fall back to 300, so at 100 points each he leads
  // and "me" comes second.
  return calculateVersusLivePlacement({
    challenge: { id: 'c', host: { id: 'bo', elo: 900 }, match: { world: { round: 1 }, players } },
    ownId: 'me',
    playerId: 'me',
    liveRanks: new Map(Object.entries(ranks)),
    level: 3,
    score: 100,
    health: 50,
    ...more,
  });
}

/**
 * "cy" went out after "bo" and so ranks above him, whatever points "bo" has told.
 */
const OUT = [
  { id: 'me', status: 'alive' },
  { id: 'bo', status: 'out', eliminationOrder: 1 },
  { id: 'cy', status: 'out', eliminationOrder: 2 },
];

test.each<[string, ReturnType<typeof placeOf>, number | null]>([
  ['more points lead', placeOf({ bo: told(200), cy: told(50) }), 2],
  ['a better rating decides', placeOf({ bo: told(100), cy: told(100) }), 2],
  ['a rival who hasn’t told hides the place', placeOf({ bo: told(200) }), null],
  ['so does one of another round', placeOf({ bo: told(200), cy: told(5, { round: 0 }) }), null],
  ['and one on another level', placeOf({ bo: told(200), cy: told(5, { level: 4 }) }), null],
  ['who is out is behind, and hides nothing', placeOf({ bo: told(9e5) }, OUT), 1],
  ['the later out leads', placeOf({ bo: told(9e5) }, OUT, { playerId: 'cy' }), 2],
  [
    'health counts before points',
    placeOf({ bo: told(5, { health: 60 }), cy: told(900, { health: 10 }) }, undefined, {
      deathmatchMode: true,
    }),
    2,
  ],
  ['nobody is alone in a match', placeOf({}, [{ id: 'me', status: 'alive' }]), null],
])('%s', (_, placement, place) => {
  // A missing placement is compared as null, since the function answers null and not a place of 0.
  expect(placement?.place ?? null).toBe(place);
});
