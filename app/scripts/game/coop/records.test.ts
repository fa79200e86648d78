/*
 * Checks what a co-op match keeps in memory between packets: the ids of events, the players'
 * cards, and hints that the partner opened or closed. Each test fills one of these stores, then
 * replaces or resets it and looks for leftovers.
 */
import { expect, test, vi } from 'vitest';
import { createCoopHelperMailbox } from './dialogs/helper-mailbox';
import { createCoopMissionPlayerCards } from './mission-player-cards';
import { createCoopRuntimeState } from './runtime-state';

test('an event counts once, until 256 newer ones have come', () => {
  const state = createCoopRuntimeState();
  // The method is passed on without its object, so it must not depend on `this`. An empty id is
  // refused and not stored.
  expect(['', 'first', 'first'].map(state.rememberEvent)).toEqual([false, true, false]);
  // With 'first' that makes 257 ids, one too many, so the oldest goes and 'first' is taken for new
  // again.
  for (let index = 0; index < 256; index += 1) state.rememberEvent(`event ${index}`);
  expect(state.resolvedEvents.size).toBe(256);
  expect(state.rememberEvent('first')).toBe(true);

  state.peerId = 'partner';
  state.reset();
  expect([state.peerId, state.resolvedEvents.size]).toEqual(['', 0]);
});

test('keeps a match’s players, and lets the player’s own name win', () => {
  const cards = createCoopMissionPlayerCards();
  const options = { hostPlayerIndex: 0, localId: 'b', localName: ' Bea ', localAvatar: '' };
  const challenge = {
    id: 'c1',
    gameMode: 'coop',
    roster: ['a', 'b'],
    host: { id: 'a', publicName: 'Ada' },
    participants: [{ id: 'b', name: 'old', picture: 'b.png' }],
  };
  expect(cards.cache({ ...challenge, gameMode: 'duel' }, options)).toBe(false);
  expect(cards.cache(challenge, options)).toBe(true);
  expect(cards.roleCard('host')).toMatchObject({ id: 'a', name: 'Ada' });
  // The local name wins and loses its spaces, while the empty local avatar leaves 'b.png' in
  // place.
  expect(cards.roleCard('guest')).toMatchObject({ id: 'b', name: 'Bea', avatar: 'b.png' });

  // A new match with an incomplete roster must not show the cards of the last one.
  cards.cache({ id: 'c2', gameMode: 'coop', roster: ['x'] }, { hostPlayerIndex: 0 });
  expect([cards.roleCard('host'), cards.roleCard('guest')]).toEqual([null, null]);
});

test('a hint that the partner has closed closes as soon as it opens, unless the match is over', () => {
  const queue: (() => void)[] = [];
  const mailbox = createCoopHelperMailbox({ enqueueMicrotask: (work) => void queue.push(work) });
  const close = vi.fn();
  mailbox.rememberClose('gear');
  expect([mailbox.notifyOpened('xp', close), mailbox.notifyOpened('gear', close)]).toEqual([false, true]);
  // The close waits for a microtask, so the hint has finished opening before it is closed.
  expect(close).not.toHaveBeenCalled();
  queue.shift()?.();
  expect(close).toHaveBeenCalledExactlyOnceWith('gear');

  const open = vi.fn();
  const keys = Array.from({ length: 9 }, (_, index) => `hint ${index}`);
  // The ninth hint finds the queue full and is refused.
  expect(keys.filter((key) => mailbox.queueOpen(key, { key }))).toHaveLength(8);
  // While another hint is open, nothing is taken from the queue.
  expect(mailbox.drain(true, 'another', open)).toBe(false);
  expect(mailbox.drain(true, '', open)).toBe(true);
  queue.shift()?.();
  expect(open).toHaveBeenCalledExactlyOnceWith({ key: 'hint 0' });
  mailbox.drain(true, '', open);
  // The reset comes after the next opening was scheduled, and the microtask that still runs must
  // not open it.
  mailbox.reset();
  queue.shift()?.();
  expect(open).toHaveBeenCalledTimes(1);
});
