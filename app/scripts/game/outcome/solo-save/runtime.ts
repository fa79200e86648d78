import type { BombEarthquakeSnapshot } from '../../blocks/bomb/earthquake-queue';
import type { BotLevel, RunMode } from '../../engine/types';
import type { ObstacleRainSnapshot } from '../../piece/obstacle-rain-types';
import type { HorizontalInputSnapshot } from '../../piece/types';
import type { RunStateOwners } from '../run-state-owners';
import type { SecretRevealView } from '../secrets/reward-types';

const ATTACK_QUEUES = ['wallQueue', 'shrinkZoneQueue', 'messQueue'] as const;
type AttackQueues = Record<(typeof ATTACK_QUEUES)[number], unknown[]>;

/** Attacks that hold scene objects. A game isn't saved while one of them runs. */
const RUNNING_ATTACKS: readonly string[] = ['wallRise', 'shrinkZone', 'mess'];

export interface SoloRuntimePorts
  extends Pick<
    RunStateOwners,
    | 'timer'
    | 'introBonus'
    | 'pieceRain'
    | 'hallucinations'
    | 'bombEarthquake'
    | 'horizontal'
    | 'campaignStats'
    | 'helpers'
    | 'lavaVisuals'
    | 'secretReveal'
    | 'botForecast'
  > {
  runMode: Pick<RunMode, 'survival' | 'adminBot' | 'adminBotLevel'>;
  /** What hazards and rivals do to the player. Its operations are passed over. */
  attacks: object;
  attackQueues: AttackQueues;
  isAdminModeActive(): boolean;
  setAdminBotMode(on: boolean, options: { announce: boolean }): void;
}

/** Clocks, effects and queues beside the board. Older saves may lack any of them. */
export interface SavedAuxiliaryState {
  timer?: ReturnType<RunStateOwners['timer']['state']>;
  introBonusSeconds?: number;
  pieceRain?: ObstacleRainSnapshot;
  hallucinationSeconds?: number;
  bombQueue?: BombEarthquakeSnapshot;
  horizontal?: HorizontalInputSnapshot;
  attacks?: Record<string, unknown>;
  attackQueues?: Partial<AttackQueues>;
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
  const { runMode, pieceRain, attackQueues } = ports;
  const attacks = ports.attacks as Record<string, unknown>;
  const attackKeys = Object.keys(attacks).filter(
    (key) => typeof attacks[key] !== 'function' && !RUNNING_ATTACKS.includes(key),
  );

  function restoreAttacks(saved: SavedAuxiliaryState): void {
    for (const key of attackKeys) {
      if (saved.attacks && Object.hasOwn(saved.attacks, key)) attacks[key] = saved.attacks[key];
    }
    for (const name of ATTACK_QUEUES) {
      const queue = attackQueues[name];
      queue.splice(0, queue.length, ...(saved.attackQueues?.[name] ?? []));
    }
  }

  return Object.freeze<SoloRuntimeCheckpoint>({
    capture: () => ({
      timer: { ...ports.timer.state() },
      introBonusSeconds: ports.introBonus.pendingSeconds,
      pieceRain: pieceRain?.capture(),
      hallucinationSeconds: ports.hallucinations.secondsRemaining || 0,
      bombQueue: ports.bombEarthquake.snapshot(),
      horizontal: ports.horizontal.snapshot(),
      attacks: Object.fromEntries(attackKeys.map((key) => [key, attacks[key]])),
      attackQueues: {
        wallQueue: [...attackQueues.wallQueue],
        shrinkZoneQueue: [...attackQueues.shrinkZoneQueue],
        messQueue: [...attackQueues.messQueue],
      },
      campaignStats: runMode.survival ? null : ports.campaignStats.snapshot(),
      helpers: ports.helpers.snapshot(),
      lavaPulse: ports.lavaVisuals.snapshotPulse(),
      secretReveal: ports.secretReveal.persistentSnapshot(),
      botForecast: ports.botForecast.snapshot(),
      adminBotLevel: runMode.adminBotLevel,
      adminBot: runMode.adminBot,
    }),
    restore(saved) {
      if (!saved) return;
      ports.timer.restore(saved.timer ?? { lastWarningSecond: null, hurryActive: false });
      pieceRain?.stop();
      pieceRain?.restore(saved.pieceRain);
      ports.hallucinations.clear();
      if ((saved.hallucinationSeconds ?? 0) > 0) {
        ports.hallucinations.restore(saved.hallucinationSeconds as number);
      }
      runMode.adminBotLevel = saved.adminBotLevel || 'expert';
      if (saved.adminBot && ports.isAdminModeActive()) ports.setAdminBotMode(true, { announce: false });
      ports.introBonus.restorePending(saved.introBonusSeconds);
      ports.bombEarthquake.restore(saved.bombQueue?.remainingMs, saved.bombQueue?.resonanceSteps);
      ports.horizontal.restore(saved.horizontal);
      restoreAttacks(saved);
      if (!runMode.survival && saved.campaignStats) ports.campaignStats.restore(saved.campaignStats);
      ports.helpers.restore(saved.helpers ?? {});
      ports.lavaVisuals.restorePulse(saved.lavaPulse);
      ports.secretReveal.restorePersistent(saved.secretReveal);
      ports.botForecast.restore(saved.botForecast);
    },
  });
}
