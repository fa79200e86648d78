/*
 * Earns experience for the time a player waits for the others, then pours it into the bar in
 * steps. The order is `start`, `settle`, `startTransfer`: a wait that still runs would write to
 * the same `earned` that the transfer counts down. `cancel` ends both phases and forgets the
 * amount.
 */
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import type { VersusWaitXPDeps, VersusWaitXPSession } from './versus-waiting-types';

const XP_PER_SECOND = 10;
const CLOCK_MS = 250;

const TRANSFER = { step: 10, maxSteps: 6, startMs: 60, intervalMs: 100, settleMs: 180 } as const;

/**
 * Only whole seconds count: 12900 ms give 120. Negative or unreadable input gives 0.
 */
const forElapsed = (ms: number): number => Math.floor(Math.max(0, Number(ms) || 0) / 1000) * XP_PER_SECOND;

export function createVersusWaitXPSession(deps: VersusWaitXPDeps): VersusWaitXPSession {
  let clock: TimerHandle | null = null;
  let transfer: TimerHandle | null = null;
  /** Steps of an earlier transfer find another number here. */
  let transfers = 0;
  /** 0 while nothing is counted. */
  let startedAt = 0;
  // What the wait has earned so far; during a transfer, what is still to be poured.
  let earned = 0;
  let isFinal = false;

  function stopClock(): void {
    if (clock !== null) deps.cancelInterval(clock);
    clock = null;
    startedAt = 0;
  }

  function cancelTransfer(): void {
    // A step that runs in spite of the cancelled timeout sees the new number and stops.
    transfers++;
    if (transfer !== null) deps.cancelTimeout(transfer);
    transfer = null;
    deps.clearPulses();
  }

  function cancel(): void {
    stopClock();
    cancelTransfer();
    earned = 0;
    isFinal = false;
  }

  function update(now: number): number {
    if (startedAt === 0 || isFinal || !deps.isPending()) return earned;
    const next = forElapsed(now - startedAt);
    if (next !== earned) {
      earned = next;
      deps.render(earned, 'xp-wait-pulse');
    }
    return earned;
  }

  /** Moves one step into the bar. */
  function pour(step: number): void {
    earned -= step;
    deps.render(earned, 'xp-transfer-pulse');
    const { previousXP, currentXP, wrapped } = deps.stageXP(step);
    if (wrapped) deps.animateWrap(previousXP, currentXP);
    deps.pulseHUD();
    deps.playTick();
  }

  return Object.freeze<VersusWaitXPSession>({
    forElapsed,
    start() {
      cancel();
      if (!deps.isPending()) return false;
      deps.render(0);
      if (deps.opponentsFinished()) {
        // With nobody left to wait for, the result is fixed at 0 and `settle` answers it at once.
        isFinal = true;
        return false;
      }
      startedAt = deps.now();
      clock = deps.startInterval(() => update(deps.now()), CLOCK_MS);
      return true;
    },
    update,
    settle() {
      if (isFinal) return earned;
      // Catches a second that was completed since the last tick. It must come before `stopClock`,
      // which clears the start time.
      update(deps.now());
      stopClock();
      isFinal = true;
      return earned;
    },
    startTransfer(total, done) {
      cancelTransfer();
      earned = Math.max(0, Math.round(Number(total) || 0));
      deps.render(earned);
      if (earned === 0) return false;

      const { step, maxSteps, startMs, intervalMs, settleMs } = TRANSFER;
      // Rounded up to a multiple of 10 so that 6 steps are enough: 130 gives 30, 610 gives 110,
      // and 40 stays at the minimum of 10.
      const stepSize = Math.max(step, Math.ceil(earned / maxSteps / step) * step);
      // Read after `cancelTransfer` has raised the number, so it stands for this transfer alone.
      const own = transfers;
      const next = (): void => {
        if (own !== transfers) return;
        if (earned === 0) {
          transfer = null;
          done();
          return;
        }
        pour(Math.min(stepSize, earned));
        // The last step is followed by one longer pause; the call after it finds `earned` at 0 and
        // reports `done`.
        transfer = deps.startTimeout(next, earned > 0 ? intervalMs : settleMs);
      };
      transfer = deps.startTimeout(next, startMs);
      return true;
    },
    cancelTransfer,
    cancel,
    get earned() {
      return earned;
    },
    get active() {
      return clock !== null || transfer !== null;
    },
  });
}
