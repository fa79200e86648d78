import type { CardDefinition } from '../../cards/types';
import { helperVersion } from '../intros/seen-helpers';
import type { SecretHint } from './secret-hints';

export interface GameplayHelperSnapshot {
  pendingUpgradeTip: CardDefinition | null;
  pendingSecretHint: SecretHint | null;
  lastSecretHintIndex: number;
  /** Helper keys with the version that was shown: plain pairs, which a saved game can hold. */
  presented: [key: string, version: number][];
}

/** Which hints the running game has given, and which still wait to be given. */
export interface GameplayHelperSession {
  /** The card whose tip waits for the end of the card choice. */
  pendingUpgradeTip: CardDefinition | null;
  pendingSecretHint: SecretHint | null;
  /** −1 before the first of the game. */
  lastSecretHintIndex: number;
  /** True also when the player has put it away for good in an earlier game. */
  hasShown(key: string, version?: number): boolean;
  markPresented(key: string, version?: number): void;
  /** Draws a hint, never the same one twice in a row. */
  randomSecretHint(hints: readonly SecretHint[], random?: () => number): SecretHint | null;
  /** Draws the hint that will be shown next; false when one waits already, or there is none. */
  queueSecretHint(hints: readonly SecretHint[], random?: () => number): boolean;
  releasePending(): void;
  clearPresented(): void;
  /** For a new game. */
  reset(): void;
  snapshot(): GameplayHelperSnapshot;
  restore(saved?: Partial<GameplayHelperSnapshot>): void;
}

export interface GameplayHelperSessionDeps {
  hasSeenHelper(key: string, version: number): boolean;
}

export function createGameplayHelperSession(deps: GameplayHelperSessionDeps): GameplayHelperSession {
  let presented = new Map<string, number>();

  const session: GameplayHelperSession = {
    pendingUpgradeTip: null,
    pendingSecretHint: null,
    lastSecretHintIndex: -1,

    hasShown(key, version = 1) {
      if (!key) return false;
      return deps.hasSeenHelper(key, version) || (presented.get(key) ?? 0) >= version;
    },

    markPresented(key, version = 1) {
      if (key) presented.set(key, Math.max(presented.get(key) ?? 0, helperVersion(version)));
    },

    randomSecretHint(hints, random = Math.random) {
      const count = hints.length;
      if (count === 0) return null;
      let index = Math.min(count - 1, Math.floor(random() * count));
      if (count > 1 && index === session.lastSecretHintIndex) {
        index = (index + 1 + Math.floor(random() * (count - 1))) % count;
      }
      session.lastSecretHintIndex = index;
      return hints[index] ?? null;
    },

    queueSecretHint(hints, random) {
      if (session.pendingSecretHint) return false;
      session.pendingSecretHint = session.randomSecretHint(hints, random);
      return session.pendingSecretHint !== null;
    },

    releasePending() {
      session.pendingUpgradeTip = null;
      session.pendingSecretHint = null;
    },

    clearPresented() {
      presented.clear();
    },

    reset() {
      session.restore();
    },

    snapshot: () => ({
      pendingUpgradeTip: session.pendingUpgradeTip,
      pendingSecretHint: session.pendingSecretHint,
      lastSecretHintIndex: session.lastSecretHintIndex,
      presented: [...presented],
    }),

    restore(saved = {}) {
      session.pendingUpgradeTip = saved.pendingUpgradeTip ?? null;
      session.pendingSecretHint = saved.pendingSecretHint ?? null;
      session.lastSecretHintIndex = saved.lastSecretHintIndex ?? -1;
      presented = new Map(saved.presented);
    },
  };
  return session;
}
