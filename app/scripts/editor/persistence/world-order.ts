import { ANSWER_LIMIT_MS, type FetchWorlds, jsonRequest, worldUrl } from './world-requests';

export interface WorldPlace {
  worldId: string;
  /** From 0. */
  order: number;
}

/** Stops at the first refusal. */
export async function saveWorldOrder(
  changedWorlds: readonly WorldPlace[],
  { fetchWorlds, worldsApi }: { fetchWorlds: FetchWorlds; worldsApi: string },
): Promise<void> {
  for (const { worldId, order } of changedWorlds) {
    const response = await fetchWorlds(worldUrl(worldsApi, worldId), {
      ...jsonRequest('PUT', { order }),
      answerWithinMs: ANSWER_LIMIT_MS,
    });
    if (response.ok) continue;
    const text = await response.text().catch(() => '');
    throw new Error(`World order update failed (${response.status})${text ? `: ${text}` : ''}`);
  }
}

export interface WorldOrderSaveDeps {
  /** Takes its turn at once: whoever reads the places waits for the turns. */
  save(changedWorlds: WorldPlace[]): Promise<void>;
  reload(): unknown;
  isScreenActive(): boolean;
  logError(error: unknown): void;
}

export interface WorldOrderSave {
  /** Stores the places that changed, after every save queued before. Never rejects. */
  queue(worldIds: readonly string[], previousWorldIds: readonly string[]): Promise<void>;
  /** A save that fails from now on no longer reloads the list. */
  invalidate(): void;
}

export function createWorldOrderSave(deps: WorldOrderSaveDeps): WorldOrderSave {
  let generation = 0;

  async function store(changed: WorldPlace[], queuedIn: number): Promise<void> {
    try {
      await deps.save(changed);
    } catch (error) {
      deps.logError(error);
      if (queuedIn === generation && deps.isScreenActive()) await deps.reload();
    }
  }

  return {
    async queue(worldIds, previousWorldIds) {
      const changed = worldIds
        .map((worldId, order) => ({ worldId, order }))
        .filter(({ worldId, order }) => previousWorldIds[order] !== worldId);
      if (changed.length > 0) await store(changed, generation).catch(() => {});
    },
    invalidate() {
      generation += 1;
    },
  };
}
