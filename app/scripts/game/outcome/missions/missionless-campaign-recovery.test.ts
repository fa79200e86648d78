/*
 * Feeds the recovery a snapshot of a level that lost its missions, then varies one field at a
 * time. The mocks show whether the missions were reset and what was logged.
 */
import { expect, test, vi } from 'vitest';
import {
  createMissionlessCampaignRecovery,
  type MissionlessCampaignSnapshot,
} from './missionless-campaign-recovery';

/**
 * Flags that aren't named here stay undefined and count as false, so this snapshot alone is enough
 * to start a repair.
 */
const LOST = { running: true, missionsCount: 0, levelConfig: { globalLevel: 3 } };

function bench(change: Partial<MissionlessCampaignSnapshot>, resetMissions = vi.fn()) {
  const logger = { warn: vi.fn(), error: vi.fn() };
  const recovery = createMissionlessCampaignRecovery({
    read: () => ({ ...LOST, ...change }) as MissionlessCampaignSnapshot,
    resetMissions,
    updateUI() {},
    logger,
  });
  return { recovery, resetMissions, logger };
}

test('a campaign level without missions gets them back', () => {
  const { recovery, logger } = bench({});
  expect(recovery.repairIfNeeded()).toBe(true);
  expect(logger.warn).toHaveBeenCalledWith('Restored missing campaign objectives', 3);
});

// Each row spoils one condition, which must be enough to stop the repair before anything is reset.
test.each<Partial<MissionlessCampaignSnapshot>>([
  { missionsCount: 1 },
  { held: true },
  { onlineWorld: true },
  { transitionStarted: true },
  { completionVisible: true },
])('but not while %o', (change) => {
  const { recovery, resetMissions } = bench(change);
  expect(recovery.repairIfNeeded()).toBe(false);
  expect(resetMissions).not.toHaveBeenCalled();
});

test('a repair that fails is left to the next frame', () => {
  const { recovery, logger } = bench(
    {},
    vi.fn().mockImplementation(() => {
      // The throw is caught inside the recovery: the caller sees only false and may simply call
      // again.
      throw new Error('no data');
    }),
  );
  expect(recovery.repairIfNeeded()).toBe(false);
  expect(logger.error).toHaveBeenCalledWith('Campaign objective recovery failed', expect.anything());
});
