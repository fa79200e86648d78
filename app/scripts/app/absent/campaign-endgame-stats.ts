/*
 * Every write is dropped, both telemetry marks answer false and a snapshot is an empty object, so
 * restoring one brings no totals back.
 */
import type { CampaignEndgameStats } from '../../campaign/campaign-endgame-runtime-domain';

const nothing = (): void => {};

/** Nobody sums up the campaign yet. */
export const createCampaignEndgameStats = (_: { storage: Storage }): CampaignEndgameStats => ({
  selectScope: nothing,
  reset: nothing,
  levelStarted: nothing,
  addXP: nothing,
  addLink: nothing,
  addCombo: nothing,
  addItem: nothing,
  useItem: nothing,
  addCard: nothing,
  markTelemetryStarted: () => false,
  markTelemetryCompleted: () => false,
  snapshot: () => ({}),
  restore: nothing,
});
