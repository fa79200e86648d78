import type { QueuedWrite } from '../rules/profile-progress';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { withQueuedCards } from './queued-writes';

/** What is used of a player's profile. */
export interface CollectorProfile {
  ownedCards?: readonly string[];
  [field: string]: unknown;
}

/** A write to the player's account, as it is sent or queued. */
interface CollectibleWrite {
  queueType: 'userCollectible';
  method: 'POST';
  body: { cardId: string };
}

export interface CollectiblePersistenceDeps extends Pick<RuntimeEnvironment, 'startTimeout'> {
  user(): { sub?: string } | null | undefined;
  ownedCards(): readonly string[];
  profileState(): CollectorProfile | null;
  setProfileState(profile: CollectorProfile): void;
  cacheProfile(profile: CollectorProfile): void;
  /** Awards what the collection has earned. */
  unlockAchievements(ownedCards: readonly string[]): unknown;
  editorApi(): string;
  /** Sends a write, or keeps it until it can be sent: then the answer is a 202. */
  send(
    url: string,
    write: CollectibleWrite & { interactive: false },
  ): Promise<Pick<Response, 'ok' | 'status' | 'json'>>;
  enqueue(write: CollectibleWrite & { url: string }): void;
  flush(): unknown;
  /** The writes of all players that still wait. */
  queuedWrites(): readonly Pick<QueuedWrite, 'userSub' | 'queueType' | 'body'>[];
}

export interface CollectiblePersistence {
  /** Makes the card the player's at once, then tells the backend. False without a signed-in player or a card. */
  save(cardId: string): Promise<boolean>;
}

const QUEUED = 202;
const RETRY_DELAY_MS = 250;

export function createCollectiblePersistence(deps: CollectiblePersistenceDeps): CollectiblePersistence {
  function own(ownedCards: readonly string[]): void {
    const profile = { ...deps.profileState(), ownedCards };
    deps.setProfileState(profile);
    deps.cacheProfile(profile);
  }

  async function flushQuietly(): Promise<void> {
    try {
      await deps.flush();
    } catch {
      // The write stays in the queue.
    }
  }

  return {
    async save(cardId) {
      const sub = deps.user()?.sub;
      if (!sub || !cardId) return false;
      const isStillSignedIn = () => deps.user()?.sub === sub;

      const ownedCards = [...new Set([...deps.ownedCards(), cardId])];
      own(ownedCards);
      deps.unlockAchievements(ownedCards);

      const url = `${deps.editorApi()}/user/collectibles`;
      const write: CollectibleWrite = { queueType: 'userCollectible', method: 'POST', body: { cardId } };
      const answer = await deps.send(url, { ...write, interactive: false }).catch(() => null);
      // The queue writes down whoever is signed in now: another player must not get the card.
      if (!isStillSignedIn()) return true;
      if (!answer?.ok) {
        deps.enqueue({ url, ...write });
        deps.startTimeout(() => void flushQuietly(), RETRY_DELAY_MS);
        return true;
      }
      if (answer.status === QUEUED) return true;

      const confirmed = (await answer.json().catch(() => null))?.ownedCards;
      if (Array.isArray(confirmed) && isStillSignedIn()) {
        own(withQueuedCards(confirmed, deps.queuedWrites(), sub));
      }
      return true;
    },
  };
}
