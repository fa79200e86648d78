/*
 * Starts a jackpot on request, once a list of refusals has been passed. `launch` puts one random
 * standard type into a fresh cascade as its target and hands that cascade to `startSequence`. The
 * continuation settles the same cascade's score and only then resumes play.
 */
import type { RandomSource } from '../../../rules/seeded-random';
import type { BlockType, CascadeState } from '../../board/types';

export interface AdminJackpotTestPorts {
  canUseTestingShortcuts(): boolean;
  /** Games without a jackpot. */
  isDeathmatchMode(): boolean;
  isDemoMode(): boolean;
  isRunning(): boolean;
  jackpotUnderWay(): boolean;
  /** Something on the board still resolves, or ends the level. */
  isBoardBusy(): boolean;
  standardTypes(): readonly BlockType[];
  random: RandomSource;
  newCascadeState(): CascadeState;
  startSequence(cascade: CascadeState, continuation: () => void): boolean;
  finalizeCascadeScore(cascade: CascadeState): unknown;
  resumeGameplayIfNotPaused(): void;
}

/** Starts a jackpot for an administrator, where nothing on the board can cross it. */
export interface AdminJackpotTest {
  launch(): boolean;
}

export function createAdminJackpotTest(ports: AdminJackpotTestPorts): AdminJackpotTest {
  // Asked anew at each launch; a single true answer is enough to refuse.
  const isRefused = (): boolean =>
    ports.isDeathmatchMode() ||
    !ports.canUseTestingShortcuts() ||
    !ports.isRunning() ||
    ports.isDemoMode() ||
    ports.jackpotUnderWay() ||
    ports.isBoardBusy();

  return {
    launch() {
      if (isRefused()) return false;
      const types = ports.standardTypes();
      const cascade = ports.newCascadeState();
      // A random number below 1 keeps the index in range: with 6 types, 0.99 gives 5.
      cascade.jackpotTargets.push(types[Math.floor(ports.random() * types.length)]);
      // The answer is that of `startSequence`, so a launch can still fail here.
      return ports.startSequence(cascade, () => {
        ports.finalizeCascadeScore(cascade);
        ports.resumeGameplayIfNotPaused();
      });
    },
  };
}
