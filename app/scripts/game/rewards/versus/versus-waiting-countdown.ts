/*
 * Counts down to a moment on the server's clock and then completes the plan it was started for.
 * One session holds one plan at a time, and every tick checks that this plan is still the pending
 * one before it renders or completes anything.
 */
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import type { AdvancePlan } from '../../outcome/types';
import type { VersusLevelCountdown, VersusLevelCountdownDeps } from './versus-waiting-types';

const TICK_MS = 50;

export function createVersusLevelCountdownSession(deps: VersusLevelCountdownDeps): VersusLevelCountdown {
  let timer: TimerHandle | null = null;
  let pending: AdvancePlan | null = null;
  let startAt = 0;
  let shownSeconds = -1;

  function cancel(): void {
    if (timer !== null) deps.cancelInterval(timer);
    timer = null;
    pending = null;
    startAt = 0;
    shownSeconds = -1;
  }

  function tick(): void {
    const plan = pending;
    if (!plan) return;
    const leftMs = startAt - deps.serverNow();
    if (deps.currentPending() !== plan) cancel();
    else if (leftMs <= 0) {
      // Cancelling first leaves the session idle, so a new countdown started from within
      // `complete` isn't wiped out.
      cancel();
      deps.complete(plan);
    } else {
      // Rounded up: 2500 ms show as 3, and the last 50 ms still as 1.
      const seconds = Math.max(1, Math.ceil(leftMs / 1000));
      if (seconds !== shownSeconds) deps.render(seconds);
      shownSeconds = seconds;
    }
  }

  return Object.freeze<VersusLevelCountdown>({
    start(plan, at) {
      if (plan !== deps.currentPending() || plan.versusWorldEnd || !Number.isFinite(at)) return false;
      // A repeated start with the same plan and time leaves the running timer alone.
      if (timer !== null && pending === plan && startAt === at) return true;
      cancel();
      pending = plan;
      startAt = at;
      tick();
      // The tick above may already have completed or dropped the plan; an interval would then have
      // nothing to count.
      if (pending === plan && !plan.versusAdvanceStarted) timer = deps.startInterval(tick, TICK_MS);
      return true;
    },
    cancel,
    get active() {
      return timer !== null;
    },
    get pendingLevel() {
      return pending;
    },
  });
}
