/*
 * Collects the clocks, effects and queues beside the board into one record and hands each part
 * back to its owner. The hazards session's fields are spread into the same flat record, and on
 * restore it picks its own out of the whole. Most owners get undefined when an older save lacks
 * their part; the timer, the helpers and the bot level get a fallback here. The run's survival
 * flag must be right before restoring, as it decides whether campaign stats are taken.
 */
import type { BombEarthquakeSnapshot } from '../../blocks/bomb/earthquake-queue';
import type { BotLevel, RunMode } from '../../engine/types';
import type { HorizontalInputSnapshot } from '../../piece/types';
import type { RunStateOwners } from '../run-state-owners';
import type { SecretRevealView } from '../secrets/reward-types';
import { createSavedHazards, type SavedHazards, type SavedHazardsDeps } from './hazards';

export interface SoloRuntimePorts
  extends SavedHazardsDeps,
    Pick<
      RunStateOwners,
      | 'timer'
      | 'introBonus'
      | 'bombEarthquake'
      | 'horizontal'
      | 'campaignStats'
      | 'helpers'
      | 'lavaVisuals'
      | 'secretReveal'
      | 'botForecast'
    > {
  runMode: Pick<RunMode, 'survival' | 'adminBot' | 'adminBotLevel'>;
  isAdminModeActive(): boolean;
  setAdminBotMode(on: boolean, options: { announce: boolean }): void;
}

/** Clocks, effects and queues beside the board. Older saves may lack any of them. */
export interface SavedAuxiliaryState extends SavedHazards {
  timer?: ReturnType<RunStateOwners['timer']['state']>;
  introBonusSeconds?: number;
  bombQueue?: BombEarthquakeSnapshot;
  horizontal?: HorizontalInputSnapshot;
  /**
   * Null for a survival run, which has no campaign stats to keep.
   */
  campaignStats?: object | null;
  helpers?: object;
  lavaPulse?: number;
  secretReveal?: ReturnType<SecretRevealView['persistentSnapshot']>;
  botForecast?: object;
  adminBotLevel?: BotLevel;
  adminBot?: boolean;
}

export interface SoloRuntimeCheckpoint {
  capture(): SavedAuxiliaryState;
  restore(saved: SavedAuxiliaryState | null | undefined): void;
}

export function createSoloRuntimeCheckpoint(ports: SoloRuntimePorts): Readonly<SoloRuntimeCheckpoint> {
  const { runMode } = ports;
  // The ports include what the hazards need, so they are passed on whole.
  const hazards = createSavedHazards(ports);

  return Object.freeze<SoloRuntimeCheckpoint>({
    capture: () => ({
      timer: { ...ports.timer.state() },
      introBonusSeconds: ports.introBonus.pendingSeconds,
      bombQueue: ports.bombEarthquake.snapshot(),
      horizontal: ports.horizontal.snapshot(),
      ...hazards.capture(),
      campaignStats: runMode.survival ? null : ports.campaignStats.snapshot(),
      helpers: ports.helpers.snapshot(),
      lavaPulse: ports.lavaVisuals.snapshotPulse(),
      secretReveal: ports.secretReveal.persistentSnapshot(),
      botForecast: ports.botForecast.snapshot(),
      adminBotLevel: runMode.adminBotLevel,
      adminBot: runMode.adminBot,
    }),
    restore(saved) {
      // No save at all leaves every owner untouched, hazards included.
      if (!saved) return;
      // The fallback is a timer that has given no warning yet.
      ports.timer.restore(saved.timer ?? { lastWarningSecond: null, hurryActive: false });
      hazards.restore(saved);
      // Set before the bot is switched on below, so the saved level is already in place by then.
      runMode.adminBotLevel = saved.adminBotLevel || 'expert';
      // A saved bot comes back only while admin mode is active, and without an announcement. A
      // save without one doesn't switch off a bot that is running.
      if (saved.adminBot && ports.isAdminModeActive()) ports.setAdminBotMode(true, { announce: false });
      ports.introBonus.restorePending(saved.introBonusSeconds);
      ports.bombEarthquake.restore(saved.bombQueue?.remainingMs, saved.bombQueue?.resonanceSteps);
      ports.horizontal.restore(saved.horizontal);
      // Both sides must agree: the present run isn't survival, and the save has stats.
      if (!runMode.survival && saved.campaignStats) ports.campaignStats.restore(saved.campaignStats);
      ports.helpers.restore(saved.helpers ?? {});
      ports.lavaVisuals.restorePulse(saved.lavaPulse);
      ports.secretReveal.restorePersistent(saved.secretReveal);
      ports.botForecast.restore(saved.botForecast);
    },
  });
}
