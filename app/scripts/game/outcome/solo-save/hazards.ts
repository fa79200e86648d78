/*
 * Keeps the hazards and rival attacks that still affect the player, and puts them back into the
 * live objects. Attack values are picked by a filter rather than a list of names: operations and
 * running scene attacks are passed over, and all else is captured. Restoring ends the current rain
 * and hallucinations first, then overwrites attack values and refills the queues in place.
 */
import type { ObstacleRainSnapshot } from '../../piece/obstacle-rain-types';
import type { RunStateOwners } from '../run-state-owners';

const ATTACK_QUEUES = ['wallQueue', 'shrinkZoneQueue', 'messQueue'] as const;
type AttackQueues = Record<(typeof ATTACK_QUEUES)[number], unknown[]>;

/** Attacks that hold scene objects, and aren't kept. */
const RUNNING_ATTACKS: readonly string[] = ['wallRise', 'shrinkZone', 'mess'];

export interface SavedHazardsDeps extends Pick<RunStateOwners, 'pieceRain' | 'hallucinations'> {
  /** What hazards and rivals do to the player. Its operations are passed over. */
  attacks: object;
  attackQueues: AttackQueues;
}

/** Older saves may lack any of them. */
export interface SavedHazards {
  pieceRain?: ObstacleRainSnapshot;
  hallucinationSeconds?: number;
  attacks?: Record<string, unknown>;
  attackQueues?: Partial<AttackQueues>;
}

/** What is being done to the player, and goes on when the game comes back. */
export interface SavedHazardsSession {
  capture(): SavedHazards;
  restore(saved: SavedHazards): void;
}

/**
 * One level deep: a list that grows after capture doesn't change the save, but its entries are
 * still shared.
 */
const copyOf = (value: unknown): unknown => (Array.isArray(value) ? [...value] : value);

export function createSavedHazards(deps: SavedHazardsDeps): SavedHazardsSession {
  // Used for both directions, so a name that isn't captured can't be written back either.
  const lasting = (attacks: object) =>
    Object.entries(attacks).filter(
      ([name, value]) => typeof value !== 'function' && !RUNNING_ATTACKS.includes(name),
    );

  return {
    capture() {
      const { wallQueue, shrinkZoneQueue, messQueue } = deps.attackQueues;
      return {
        pieceRain: deps.pieceRain?.capture(),
        hallucinationSeconds: deps.hallucinations.secondsRemaining || 0,
        attacks: Object.fromEntries(lasting(deps.attacks).map(([name, value]) => [name, copyOf(value)])),
        attackQueues: {
          wallQueue: [...wallQueue],
          shrinkZoneQueue: [...shrinkZoneQueue],
          messQueue: [...messQueue],
        },
      };
    },
    restore(saved) {
      const { attacks, attackQueues, hallucinations, pieceRain } = deps;
      pieceRain?.stop();
      pieceRain?.restore(saved.pieceRain);
      hallucinations.clear();
      // After the clear, a missing or zero time leaves no hallucination.
      if ((saved.hallucinationSeconds ?? 0) > 0) hallucinations.restore(saved.hallucinationSeconds as number);
      const known = lasting(attacks).map(([name]) => name);
      // Names the live attack state lacks are dropped. A live value that the save lacks stays as
      // it is.
      const kept = Object.entries(saved.attacks ?? {}).filter(([name]) => known.includes(name));
      Object.assign(attacks, Object.fromEntries(kept));
      for (const name of ATTACK_QUEUES) {
        const queue = attackQueues[name];
        // Emptied and filled in one step without replacing the array, so whoever holds the queue
        // sees the new entries. A queue missing from the save ends up empty.
        queue.splice(0, queue.length, ...(saved.attackQueues?.[name] ?? []));
      }
    },
  };
}
