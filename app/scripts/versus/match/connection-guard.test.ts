/*
 * Checks when a lost connection costs a player the match, using fake timers to stop one
 * millisecond short of the grace period. Each case changes one circumstance just before the end
 * and counts the forfeits.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createVersusConnectionGuard, VERSUS_CONNECTION_LOSS_GRACE_MS } from './connection-guard';
import { timers } from './match.fixture';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The bot is there so that a match without a living human rival can be told from an empty one.
 */
const outage = () => ({
  connected: false,
  id: 'c',
  state: 'started',
  match: { players: ['me', 'rival', 'bot:1'].map((id) => ({ id, status: 'alive' })) },
});

test.each<[string, (game: ReturnType<typeof outage>) => unknown, number]>([
  ['nothing changes', () => {}, 1],
  ['the socket is back', (game) => Object.assign(game, { connected: true }), 0],
  ['the match is over', (game) => Object.assign(game, { state: 'finished' }), 0],
  ['another match runs', (game) => Object.assign(game, { id: 'd' }), 0],
  ['the player is out', (game) => Object.assign(game.match.players[0], { status: 'eliminated' }), 0],
  ['only a bot is left', (game) => Object.assign(game.match.players[1], { status: 'eliminated' }), 0],
])('seven seconds after the first report of an outage, when %s', (_, change, forfeits) => {
  const game = outage();
  const eliminateForfeit = vi.fn();
  const guard = createVersusConnectionGuard({
    ...timers,
    graceMs: VERSUS_CONNECTION_LOSS_GRACE_MS,
    activeChallenge: () => game,
    ownPlayerId: () => 'me',
    isVersusMode: () => true,
    isConnected: () => game.connected,
    eliminateForfeit,
  });
  guard.sync();
  vi.advanceTimersByTime(6999);
  // A repeated report must not restart the period: the forfeit is still due at 7000 ms, not at
  // 13999.
  guard.handleConnectionState(false);
  expect(eliminateForfeit).not.toHaveBeenCalled();
  change(game);
  vi.advanceTimersByTime(1);
  expect(eliminateForfeit).toHaveBeenCalledTimes(forfeits);
  // Whatever the outcome, the period is over and leaves nothing running.
  expect(guard.pending).toBe(false);
});
