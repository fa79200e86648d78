import type { BombDroughtSession } from '../blocks/bomb/drought';
import type { BombEarthquakeQueue } from '../blocks/bomb/earthquake-queue';
import type { LavaHeatVisuals } from '../blocks/lava/heat-visuals';
import type { SkullShieldRetention } from '../blocks/skull/shield-retention';
import type { ActiveCard } from '../cards/types';
import type { LevelIntroTimeBonus } from '../launch/intros/level-intro-time-bonus';
import type { ObstacleRain } from '../piece/obstacle-rain-types';
import type { BotForecastSession } from '../piece/spawn/next-piece-forecast';
import type { HorizontalInputState } from '../piece/types';
import type { GameTimerSession } from './clock/level-clock';
import type { SecretRevealView } from './secrets/reward-types';

/**
 * Run state that its owner reads out and takes back itself. A snapshot holds plain data, and what runs against a
 * clock as the time that is left. `restore` takes whatever an older save may hold, and leaves no trace of what
 * was there before.
 */
export interface RunStateOwner<Snapshot extends object = object> {
  snapshot(): Snapshot;
  restore(saved: Partial<Snapshot> | null | undefined): void;
}

/** What a run owns beyond its plain fields. A saved game holds the state of each of them. */
export interface RunStateOwners {
  /** Active cards, the hand on offer, the Oracle's forecast, the cards' counters. */
  cards: RunStateOwner & { readonly activeCards: readonly ActiveCard[] };
  xp: RunStateOwner;
  resonance: RunStateOwner;
  survivalProgress: RunStateOwner;
  survivalHazards: RunStateOwner;
  horizontal: Pick<HorizontalInputState, 'snapshot' | 'restore'>;
  /** What the campaign's ending tells of the whole run. */
  campaignStats: RunStateOwner;
  /** Hints that wait, and those that this game has shown. */
  helpers: RunStateOwner;
  botForecast: Pick<BotForecastSession, 'snapshot' | 'restore'>;
  skullRetention: Pick<SkullShieldRetention, 'snapshot' | 'restore'>;
  bombEarthquake: Pick<BombEarthquakeQueue, 'snapshot' | 'restore'>;
  pieceRain: Pick<ObstacleRain, 'capture' | 'restore' | 'stop'> | null;
  /** The seconds that count for the rankings. */
  ranking: { readonly elapsedSeconds: number; restore(seconds: number): void };
  bombDrought: Pick<BombDroughtSession, 'count' | 'restore'>;
  hallucinations: { readonly secondsRemaining: number; clear(): void; restore(seconds: number): void };
  introBonus: Pick<LevelIntroTimeBonus, 'pendingSeconds' | 'restorePending'>;
  lavaVisuals: Pick<LavaHeatVisuals, 'snapshotPulse' | 'restorePulse'>;
  secretReveal: Pick<SecretRevealView, 'persistentSnapshot' | 'restorePersistent'>;
  /** Which second of the level's clock has been warned of. */
  timer: Pick<GameTimerSession, 'state' | 'restore'>;
}
