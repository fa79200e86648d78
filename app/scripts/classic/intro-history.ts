/** Whether anybody on this machine has reached the DOS game's menu. */
export interface ClassicIntroHistory {
  hasSeen(): boolean;
  markSeen(): void;
  reset(): void;
}

const INTRO_SEEN_KEY = 'qv_classic_intro_seen_v1';

/** With a store that fails, the intro simply plays again. */
export function createClassicIntroHistory(holder: {
  readonly persistentStore: Storage;
}): ClassicIntroHistory {
  function attempt<Result>(use: (store: Storage) => Result): Result | undefined {
    try {
      return use(holder.persistentStore);
    } catch {
      return undefined;
    }
  }

  return Object.freeze<ClassicIntroHistory>({
    hasSeen: () => attempt((store) => store.getItem(INTRO_SEEN_KEY)) === '1',
    markSeen: () => attempt((store) => store.setItem(INTRO_SEEN_KEY, '1')),
    reset: () => attempt((store) => store.removeItem(INTRO_SEEN_KEY)),
  });
}
