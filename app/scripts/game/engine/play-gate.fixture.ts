import type { PlayGate } from './play-gate';
import type { RunMode } from './types';

/** A game that nothing but its pause holds. */
export const openPlayGate = (
  runMode: Pick<RunMode, 'running'> & Partial<Pick<RunMode, 'paused'>>,
): PlayGate => ({
  isHeld: () => runMode.paused === true,
  isHeldBy: () => false,
  setRunning(running) {
    runMode.running = running;
    return running;
  },
});
