/*
 * Runs installErrorContext on a hand-built game, catches the provider it registers and inspects
 * what that provider reports.
 */
import { expect, test } from 'vitest';
import { buildCommunityCampaignRun } from '../../community/runs/campaign-run';
import type { GamePorts } from '../ports/game-ports';
import { installErrorContext } from './error-context';

test('an error in a community campaign names the campaign, not the world of its level', () => {
  // Stands in until a provider is registered. If none were, the empty object would fail the match
  // at the end.
  let context = (): object => ({});
  const worlds = ['a', 'b', 'c', 'd'].map((worldId) => ({ worldId, levels: [{ id: `${worldId}1` }] }));
  const setContextProvider = (provide: typeof context) => {
    context = provide;
  };
  // The display value 'none' takes the provider past its early return, and 'forest' is the world
  // key that must lose to the campaign's id.
  installErrorContext({
    window: { QuorravelErrorReporter: { setContextProvider } },
    document: { getElementById: () => ({ style: { display: 'none' } }) },
    _identity: { googleUser: null, steamUser: null },
    _runMode: {},
    _runProgress: { activeLevelConfig: { id: 'b1', worldKey: 'forest' }, score: 5 },
    _worldRunContent: { onlineWorld: buildCommunityCampaignRun({ campaignId: '7', worlds }, String) },
    _currentHighscoreDurationSeconds: () => 9,
  } as unknown as GamePorts);
  expect(context()).toMatchObject({ mode: 'community', world: 'community-campaign:7', level: 'b1' });
});
