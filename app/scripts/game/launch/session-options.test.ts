/*
 * Checks the places that a co-op start gives its players, and which runs may count towards the
 * campaign.
 */
import { expect, test } from 'vitest';
import {
  type CampaignProgressContext,
  canTrackCampaignProgress,
  resolveGameplaySession,
} from './session-options';

// Ids are compared as text, so player "12" finds the number 12 at index 1. Without a host id the
// first of the roster is host, and a player who isn't listed gets place 0.
test.each<[object, string, object]>([
  [{ coopRoster: ['7', 12] }, '12', { coopPlayerIndex: 1, coopHostPlayerIndex: 0, coopPeerId: '7' }],
  [
    { coopRoster: [7, 12], coopHostId: 12 },
    '7',
    { coopPlayerIndex: 0, coopHostPlayerIndex: 1, coopPeerId: '12' },
  ],
  [{ coopRoster: ['7', '8'] }, '9', { coopPlayerIndex: 0, coopHostPlayerIndex: 0, coopPeerId: '7' }],
  [{ coop: false, coopRoster: ['7', '8'] }, '8', { coopPlayerIndex: 0, coopPeerId: '' }],
])('%o gives player %s a place', (options, player, place) => {
  expect(resolveGameplaySession({ coop: true, ...options }, player)).toMatchObject(place);
});

test('only an ordinary campaign level that is open counts', () => {
  const run = { campaignWorldMode: 'campaign', globalLevel: 4, unlockedGlobalLevel: 4 };
  const counts = (other: object) => canTrackCampaignProgress({ ...run, ...other } as CampaignProgressContext);
  expect(counts({})).toBe(true);
  // One change each to a run that counts. "x" and undefined both compare as NaN, which makes the
  // level check false.
  const others = [
    { globalLevel: 5 },
    { globalLevel: 'x' },
    { unlockedGlobalLevel: undefined },
    { campaignWorldMode: 'practice' },
    { onlineWorld: {} },
    { videoRecording: true },
  ];
  expect(others.map(counts)).toEqual(others.map(() => false));
});
