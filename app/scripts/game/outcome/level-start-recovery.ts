import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';

/** From the start of a level until somebody looks whether it plays. */
const LEVEL_START_RECOVERY_MS = 6000;
const LEVEL_START_RETRY_MS = 1000;

export interface LevelStartRecoveryDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  /** The start still waits for its first piece. */
  isWaiting(): boolean;
  /** The player went away, or a piece falls already. */
  isObsolete(): boolean;
  drop(): void;
  /** Nothing that belongs before the first piece shows. */
  canRecover(): boolean;
  recover(): void;
  logger: Pick<Console, 'error'>;
}

/** Wakes a level whose intro never ended. */
export interface LevelStartRecovery {
  schedule(): void;
  cancel(): void;
}

export function createLevelStartRecovery(deps: LevelStartRecoveryDeps): LevelStartRecovery {
  let timer: TimerHandle | null = null;
  /** Something showed at the last look, so that the intro may only just have begun. */
  let wasHeld = false;

  function cancel(): void {
    deps.cancelTimeout(timer);
    timer = null;
  }

  function scheduleIn(delayMs: number): void {
    cancel();
    timer = deps.startTimeout(check, delayMs);
  }

  function schedule(): void {
    wasHeld = false;
    scheduleIn(LEVEL_START_RECOVERY_MS);
  }

  function check(): void {
    timer = null;
    if (!deps.isWaiting()) return;
    try {
      if (deps.isObsolete()) deps.drop();
      else if (!deps.canRecover()) {
        wasHeld = true;
        scheduleIn(LEVEL_START_RETRY_MS);
      } else if (wasHeld) schedule();
      else deps.recover();
    } catch (error) {
      deps.logger.error('Campaign level start recovery failed', error);
      if (deps.isWaiting()) scheduleIn(LEVEL_START_RETRY_MS);
    }
  }

  return { cancel, schedule };
}
