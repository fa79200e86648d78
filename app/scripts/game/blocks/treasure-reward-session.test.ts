/*
 * Checks how treasures are paid and announced, against a session whose collaborators are mostly
 * recorders. `rewards` builds the session and returns shared logs: `calls` keeps the order of
 * outgoing calls as plain strings, `notices` the queued notices, and `flights` the arrival
 * callbacks that a test runs by hand. That split lets a test look at things between the payment
 * and the landing of its flight. Score and clock live in `state`, which the session changes
 * through its deps.
 */
import { describe, expect, it } from 'vitest';
import {
  CHEST_JEWELS_TYPE,
  GOLDBAG_TYPE,
  HOURGLASS_BRONZE_TYPE,
  HOURGLASS_SILVER_TYPE,
  SKULL_TYPE,
} from '../../rules/block-table';
import type { FloatingNotice } from '../effects/floating-notice-element';
import { createTreasureRewardSession, type TreasureRewardDeps } from './treasure-reward-session';

/**
 * `own` is spread last, so a test replaces single deps, for example the game mode, and keeps the
 * recorders for the rest.
 */
function rewards(own: Partial<TreasureRewardDeps<string>> = {}) {
  const calls: string[] = [];
  const notices: FloatingNotice[] = [];
  const flights: (() => void)[] = [];
  const state = { score: 0, timeLeftMs: 5000 };
  // Joins name and arguments with spaces, so `note('bonus')(90)` logs `bonus 90`, and a call
  // without arguments logs the bare name.
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      void calls.push([name, ...values].join(' '));
  // Logs the start of a flight and keeps its callback unrun; nothing lands until the test calls
  // `flights[0]()`.
  const fly =
    (name: string) =>
    (amount: number, x: number, y: number, onArrive: () => void): void => {
      calls.push(`${name} ${amount} ${x} ${y}`);
      flights.push(onArrive);
    };
  const session = createTreasureRewardSession<string>({
    addScore(points) {
      state.score += points;
    },
    isDemoMode: () => false,
    isDeathmatchMode: () => false,
    sendDeathmatchDamage: note('damage'),
    updateUI: ({ preserveScore }) => void calls.push(`ui ${preserveScore}`),
    updateRankDisplay: () => {},
    cellPos: (row, col) => ({ x: col, y: -row }),
    showScoreGain: fly('points'),
    revealScoreAtArrival: note('reveal'),
    flushScoreArrivalPoints: () => {},
    showTimeGain: fly('time'),
    pulseTimeArrival: note('pulse'),
    startTimeBonusAnimation: note('bonus'),
    steamAchievement: note('achievement'),
    isUnlimitedTime: () => false,
    timeLeftMs: () => state.timeLeftMs,
    setTimeLeftMs(ms) {
      state.timeLeftMs = ms;
    },
    updateTimerUI: () => {},
    updateTimeWarning: () => {},
    showFloatingText: note('text'),
    queueNotice: (notice) => void notices.push(notice),
    drainNotices: () => {},
    showItemPickup: note('item'),
    language: () => 'en',
    translate: (key) => (key === 'block.hourglass_silver.label' ? 'Silver Hourglass' : key),
    locale: () => 'en-US',
    blockAssetUrl: ({ id }) => `${id}.png`,
    onAward: note('award'),
    ...own,
  });
  return { session, state, calls, notices, flights };
}

describe('a treasure', () => {
  it('counts at once and is seen to count when its flight lands', () => {
    const { session, state, calls, flights } = rewards({ isDeathmatchMode: () => true });
    // The skull has no chest reward, so its points come out as 0 and it adds neither score nor a
    // call to what follows.
    expect([session.awardGoldBag(3, 2), session.awardTreasureChest(SKULL_TYPE, 0, 0)]).toEqual([true, false]);
    expect(state.score).toBe(1000);
    expect(calls).toEqual(['damage 1000', 'ui true', 'points 1000 2 -3', 'award goldbag']);
    flights[0]();
    expect(calls.at(-1)).toBe('reveal 1000');
  });

  it('of time reaches the clock with its flight', () => {
    const { session, calls, flights } = rewards();
    expect([session.awardHourglass(HOURGLASS_SILVER_TYPE, 1, 1), session.awardHourglass(0, 1, 1)]).toEqual([
      true,
      false,
    ]);
    // The pulse and the bonus are absent here because only the arrival callback makes them.
    expect(calls).toEqual(['time 90 1 -1', 'achievement HOURGLASS', 'award hourglass_silver']);
    flights[0]();
    expect(calls.slice(3)).toEqual(['pulse', 'bonus 90']);
  });

  it.each([
    ['en', HOURGLASS_SILVER_TYPE, 'SILVER HOURGLASS', '+90s', 'item notice-silver'],
    ['es', HOURGLASS_SILVER_TYPE, 'RELOJ DE PLATA', '+90s', 'item notice-silver'],
    ['en', CHEST_JEWELS_TYPE, 'BLOCK.CHEST_JEWELS.LABEL', '+25,000', 'item notice-gold'],
    ['es', GOLDBAG_TYPE, 'BLOCK.GOLDBAG.LABEL', '+1,000', 'item notice-gold'],
  ])('is announced in %s: %d as %s %s', (lang, type, text, reward, kind) => {
    const { session, notices } = rewards({ language: () => lang });
    session.showTreasurePickup(type, { x: 1, y: 2 });
    session.showTreasurePickup(SKULL_TYPE);
    expect(notices).toHaveLength(1);
    expect(notices[0]).toMatchObject({ text, reward, kind, pickup: { source: { x: 1, y: 2 } } });
  });

  it('won in the jackpot round is announced then, and its time flies', () => {
    const { session, calls, notices } = rewards();
    session.flushJackpotRewardNotices([
      { kind: 'item', value: 'potion' },
      { kind: 'treasure', value: GOLDBAG_TYPE },
      { kind: 'treasure', value: HOURGLASS_BRONZE_TYPE },
    ]);
    // Only the hourglass flies, 60 seconds from the fixed spot; it and the gold bag make the two
    // notices, and no `award` is logged on this path.
    expect([calls, notices.length]).toEqual([['item potion', 'time 60 0 0.35'], 2]);
  });
});

it.each([
  [false, {}, 35000, 1],
  [false, { silent: true }, 35000, 0],
  [true, {}, 5000, 0],
])('time from a card counts at once (no time limit: %s, %j)', (unlimited, options, timeLeftMs, texts) => {
  const { session, state, calls } = rewards({ isUnlimitedTime: () => unlimited });
  session.addTimeSeconds(30, options);
  // Negative seconds are clamped to 0 and end the call, so a limited clock stays at 5000 + 30 ×
  // 1000 = 35000 and no second text appears.
  session.addTimeSeconds(-5);
  expect([state.timeLeftMs, calls.length]).toEqual([timeLeftMs, texts]);
});
