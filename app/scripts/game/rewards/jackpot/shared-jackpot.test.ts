/*
 * Plays one jackpot round on two benches, the owner's and the partner's, with no network between
 * them. The payload is made with the owner's policy, read by the same function that checks
 * incoming data, and copied to both screens. The owner's stops are collected in a list, and the
 * test itself hands them to the partner. The last test feeds malformed input to both readers.
 */
import { expect, it } from 'vitest';
import { BLOCK_DEFS } from '../../../rules/block-table';
import { seededRandom } from '../../../rules/seeded-random';
import { createJackpotBench, typeOf } from './jackpot.fixture';
import type { JackpotStopAction } from './jackpot-types';
import { createJackpotSharedConfig, readJackpotStop, readSharedJackpot } from './shared-jackpot';

const checks = { blockDefs: BLOCK_DEFS, isKnownCard: (id: string) => id === 'luck_1' };

/** Both screens of a co-op game, each with the round that the first player has won. */
function createPair() {
  const sent: JackpotStopAction[] = [];
  const dialog = (isOwner: boolean) => ({
    isOwner,
    started: true,
    // Cloned at the moment of sending, so a later change to the action object can't alter what the
    // partner is given.
    action: (action: JackpotStopAction) => sent.push(structuredClone(action)),
  });
  const [owner, partner] = [true, false].map((isOwner) =>
    createJackpotBench({ _coopModal: dialog(isOwner) }),
  );
  const targetType = typeOf('diamond');
  const payload = readSharedJackpot(
    {
      queue: [{ targetType, heldLinkScore: 360 }],
      configs: [createJackpotSharedConfig(owner._jackpotPolicy, targetType, seededRandom(7))],
      effects: { luckCount: 2, activeCards: [{ id: 'luck_1', levelsRemaining: 2 }, { id: '<b>' }] },
    },
    checks,
  )!;
  let ready = 0;
  for (const screen of [owner, partner]) {
    screen.runMode.coop = true;
    screen.held.sequence = {
      ...structuredClone(payload),
      cascadeState: { score: 0, jackpotBonus: 0, jackpotTargets: [] } as never,
      continuation: null,
      trailerAutoPerfect: false,
      rewardNotices: [],
      shared: true,
      spectator: screen === partner,
      roundIndex: 0,
      onReady: () => {
        ready += 1;
      },
    };
    screen._jackpotRoundController.prepareRound();
    screen.pass(1300);
  }
  expect(ready).toBe(2);
  return { owner, partner, sent, payload };
}

it('both players see the reels of the one who plays, and only that one is paid', () => {
  const { owner, partner, sent } = createPair();
  expect(owner.held.round?.started).toBe(false);
  for (const { held, _jackpotMotion: motion } of [owner, partner]) {
    held.sequence!.coopStarted = true;
    motion.activate(held.round!);
  }
  // The partner can't stop a reel itself, so the first entry in `sent` is the owner's first stop.
  expect(partner._jackpotStopNextReel()).toBe(false);

  // Kept before the reels stop, so the payout can be checked on these objects whatever becomes of
  // the sequence.
  const cascades = [owner, partner].map(({ held }) => held.sequence!.cascadeState);
  for (let index = 0; index < 3; index += 1) {
    owner._jackpotStopNextReel('diamond');
    expect(partner._jackpotMotion.applyRemoteStop(sent[index])).toBe(true);
    owner.pass(400);
    partner.pass(400);
  }
  owner.pass(150);
  partner.pass(150);
  // The held 360 grow to 3,600 in all: 360 as score and 3,240 as bonus. The partner logs the same
  // text while its totals stay at zero.
  for (const { log } of [owner, partner]) expect(log).toContain('PERFECT JACKPOT | +3,600 | prize');
  expect(cascades).toMatchObject([
    { score: 360, jackpotBonus: 3240 },
    { score: 0, jackpotBonus: 0 },
  ]);
});

it('a stop must fit the strip', () => {
  const { partner } = createPair();
  const { held, _jackpotMotion: motion } = partner;
  held.sequence!.coopStarted = true;
  const stop = {
    op: 'stop',
    round: 1,
    index: 0,
    phase: 2.2,
    stopAt: 3,
    key: held.round!.reels[0].symbols[3].key,
  };
  // Here stopAt 3 goes with the key of symbols[3]. The round in a stop counts from 1, although
  // roundIndex starts at 0. A refused stop must leave the round unstarted.
  expect(motion.applyRemoteStop({ ...stop, key: 'nothing' })).toBe(false);
  expect(motion.applyRemoteStop({ ...stop, round: 2 })).toBe(false);
  expect(held.round!.started).toBe(false);
  expect(motion.applyRemoteStop(stop)).toBe(true);
  expect(held.round).toMatchObject({ started: true, nextReel: 1 });
});

it('takes from the network only what a round can be', () => {
  const { payload } = createPair();
  expect(payload.effects).toMatchObject({ luckCount: 2, brakeStacks: 0, activeCards: [{ id: 'luck_1' }] });
  const [config] = payload.configs;
  // Each entry spoils one field: not a number, a block beyond the table, one phase where three are
  // needed, more segments than the limit of 4.
  for (const wrong of [
    { speed: Number.NaN },
    { symbolTypes: [9999] },
    { phases: [0.5] },
    { segments: 400 },
  ]) {
    expect(readSharedJackpot({ ...payload, configs: [{ ...config, ...wrong }] }, checks)).toBeNull();
  }
  expect(readSharedJackpot(null, checks)).toBeNull();

  const stop = { op: 'stop', round: 1, index: 2, phase: 1, stopAt: 2, key: 'circle' };
  for (const wrong of [{ index: 3 }, { phase: '1' }, { round: 0.5 }, { stopAt: Number.POSITIVE_INFINITY }]) {
    expect(readJackpotStop({ ...stop, ...wrong })).toBeNull();
  }
  const result = { label: 'JACKPOT', value: 7, state: 'prize', variant: 'evil' };
  // A number as value becomes empty text and an unknown variant becomes undefined, but the outcome
  // survives.
  expect(readJackpotStop({ ...stop, outcome: { tier: 'win', holdMs: 900, result } })?.outcome).toEqual({
    tier: 'win',
    holdMs: 900,
    result: { label: 'JACKPOT', value: '', state: 'prize', variant: undefined },
  });
  // An unknown tier costs only the outcome; the stop itself is still read.
  expect(readJackpotStop({ ...stop, outcome: { tier: 'all', holdMs: 900 } })?.outcome).toBeNull();
});
