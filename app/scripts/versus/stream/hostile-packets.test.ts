/*
 * Feeds randomly damaged data to the board decoder, the intel check and a whole stream, and checks
 * that only well-formed values come out. The three tests share `corrupt`, which swaps values of a
 * valid message for entries of POISON. Fixed seeds make each run repeat the same sequence, so a
 * failure can be reproduced.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { seededRandom } from '../../rules/seeded-random';
import { decodeBoard, encodeBoard, validEntity } from './board-codec';
import type { BoardStreamState } from './board-frame';
import { interpolateEntity } from './entity-motion';
import { type IntelCardDefs, normalizeIntel } from './intel-check';
import { block, frameOf, matchOf, playing } from './stream.fixture';

// The last test counts the timers left over, which needs the fake ones.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Wrong types, numbers out of range, names found on Object.prototype, and objects that throw when
 * turned into text because their toString can't be called.
 */
const POISON: unknown[] = [
  null,
  true,
  -1,
  0,
  0.5,
  513,
  1e308,
  '',
  'constructor',
  '__proto__',
  '<img onerror>',
  [],
  [[]],
  {},
  { toString: 1, valueOf: 1 },
  [{ toString: 1 }],
  { length: 1e9 },
];

/** A copy in which some values, at any depth, are poison. */
function corrupt(value: unknown, random: () => number): unknown {
  // Drawn before going deeper, so a whole packet may be replaced at once. A message of 17 values
  // passes without a swap about half the time, as 0.96 ** 17 is near 0.5.
  if (random() < 0.04) return POISON[Math.floor(random() * POISON.length)];
  if (Array.isArray(value)) return value.map((entry) => corrupt(entry, random));
  if (typeof value !== 'object' || !value) return value;
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, corrupt(entry, random)]));
}

it('keeps a watcher in step with a random board, and takes nothing undrawable of its corrupted packets', () => {
  const random = seededRandom(7);
  let held: BoardStreamState | null = null;
  let refused = 0;
  for (let sequence = 1; sequence <= 2000; sequence++) {
    // Each id is missing from about a fifth of the frames, so entities come and go between
    // packets.
    const entities = [1, 2, 3, 4]
      .filter(() => random() < 0.8)
      .map((id) => block(id, Math.floor(random() * 20), random() < 0.7 ? 0 : -64));
    const encoded = encodeBoard(frameOf(sequence * 80, ...entities), held, sequence, random() < 0.1);
    if (!encoded) continue;
    // Decoded against the same held state as the intact packet below, but not kept: the damage of
    // one round must not reach the next.
    const taken = decodeBoard(corrupt(encoded.packet, random), held);
    if (!taken) refused++;
    for (const entity of taken?.entities.values() ?? [])
      expect(validEntity(interpolateEntity(null, entity, 0.5))).toBe(true);
    // The trip through JSON gives the decoder what a channel would carry, not the encoder's own
    // objects.
    held = decodeBoard(JSON.parse(JSON.stringify(encoded.packet)), held);
    expect(held).toEqual(encoded.state);
  }
  // Guards the test itself: if the damage were rarely noticed, the checks above would prove
  // little.
  expect(refused).toBeGreaterThan(500);
});

it('lets only known names and plain numbers of corrupted intel through', () => {
  const cards: IntelCardDefs = [
    { id: 'luck', asset: 'a' },
    { id: 'wall', asset: 'b', attackKind: 'wallup', inventory: true, consumable: true },
  ];
  const told = {
    cards: [{ id: 'luck', remaining: 2, seconds: 3 }],
    effects: [{ id: 'wall', remaining: 1, status: true }],
    items: ['potion', 'card:wall'],
    missions: [
      { kind: 'block', count: 3, completed: 1, blockIdx: 'bomb', linkSize: 'air' },
      { kind: 'combo', count: 1, completed: 0, comboSize: 3 },
    ],
    health: { current: 4, max: 5 },
  };
  expect(normalizeIntel({ v: 1, ...told }, cards)).toEqual(told);
  expect(normalizeIntel({ v: 1, ...told, health: { current: 5, max: 4 } }, cards)).toBeNull();
  // One entry more than MAX_INTEL_ENTRIES refuses the whole payload.
  expect(normalizeIntel({ v: 1, ...told, items: Array(65).fill('potion') }, cards)).toBeNull();
  const random = seededRandom(11);
  for (let run = 0; run < 3000; run++) {
    // Health may rightly be null, so it is taken out and written as 0 before the search for
    // "null".
    const { health, ...lists } = normalizeIntel(corrupt({ v: 1, ...told }, random), cards) ?? {};
    // JSON writes NaN and Infinity as null, and ":-" finds a negative number behind a key.
    expect(JSON.stringify([lists, health ?? 0])).not.toMatch(/<|constructor|proto|toString|null|:-/);
  }
});

it('survives any message, and hands on only well-formed attacks of living rivals', async () => {
  const { stream, bridge, receive, channels, watchedBy } = playing(
    matchOf(['me', 'ann', 'bot:1', 'out'], ['out']),
  );
  watchedBy('ann');
  stream.setCapture((now) => frameOf(now, block(1)));
  const random = seededRandom(3);
  const pick = <Value>(values: Value[]) => values[Math.floor(random() * values.length)];
  for (let run = 1; run <= 3000; run++) {
    const kind = pick([
      'attack',
      'attack_result',
      'board',
      'intel',
      'offer',
      'answer',
      'candidate',
      'resync',
      'close',
    ]);
    // The slice of two moves on with the run; at 15 it reaches the last two, so each of the 17
    // poisons gets its turn.
    const payload = pick<unknown>([
      { id: 'a', kind: 'mess' },
      encodeBoard(frameOf(run, block(1)), null, run)?.packet,
      ...POISON.slice(run % 16, (run % 16) + 2),
    ]);
    const from = pick(['ann', 'ann', 'bot:1', 'out', 'me', 'stranger']);
    const type = pick([
      'stream.message',
      'stream.message',
      'stream.watch',
      'match.event',
      'bot.attack',
      'bot.attack_result',
      'attack.notice',
    ]);
    // A message that became a primitive as a whole is wrapped, and null becomes an empty object,
    // so `receive` still gets an object.
    receive(
      Object(
        corrupt(
          {
            type,
            from,
            watcherId: from,
            targetId: 'me',
            watchId: pick(['watch', '0-0-0-0-1']),
            connectionId: from,
            kind,
            payload,
          },
          random,
        ),
      ),
    );
    channels.at(-1)?.open();
    channels
      .at(-1)
      ?.onmessage?.({ data: pick(['{', 7, JSON.stringify(corrupt({ k: kind, p: payload }, random))]) });
    stream.tick(Date.now());
    // Lets waiting promise callbacks run before the next message.
    await Promise.resolve();
  }
  // Equality works both ways: "out", "me" and "stranger" must not get through, and real attacks
  // must.
  expect(new Set(bridge.onAttack.mock.calls.map(([, { from }]) => from))).toEqual(new Set(['ann', 'bot:1']));
  expect(
    bridge.onAttack.mock.calls.every(([{ id, kind }]) => typeof id === 'string' && typeof kind === 'string'),
  ).toBe(true);
  stream.reset();
  expect(vi.getTimerCount()).toBe(0);
});
