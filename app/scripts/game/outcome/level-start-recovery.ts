import type { RuntimeEnvironment, TimerHandle } from '../../app/runtime-environment-types';

/** From the start of a level until somebody looks whether it plays. */
export const LEVEL_START_RECOVERY_MS = 6000;
export const LEVEL_START_RETRY_MS = 1000;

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

  function cancel(): void {
    deps.cancelTimeout(timer);
    timer = null;
  }

  function scheduleIn(delayMs: number): void {
    cancel();
    timer = deps.startTimeout(check, delayMs);
  }

  function check(): void {
    timer = null;
    if (!deps.isWaiting()) return;
    try {
      if (deps.isObsolete()) deps.drop();
      else if (deps.canRecover()) deps.recover();
      else scheduleIn(LEVEL_START_RETRY_MS);
    } catch (error) {
      deps.logger.error('Campaign level start recovery failed', error);
      if (deps.isWaiting()) scheduleIn(LEVEL_START_RETRY_MS);
    }
  }

  return { cancel, schedule: () => scheduleIn(LEVEL_START_RECOVERY_MS) };
}
