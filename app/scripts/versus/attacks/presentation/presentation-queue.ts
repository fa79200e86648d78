import type { EdgeRect } from '../../../runtime/logical-viewport';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { AttackAnswer, AttackKind, AttackOutcome, AttackSource, CheckedAttack } from '../attack-packets';
import type { AttackNotice } from './presentation-view';

interface PresentationJob {
  payload: CheckedAttack;
  context: AttackSource;
  arrivedAt: number;
  resolve(result: AttackOutcome): void;
}

/** The presentation under way. */
export interface PresentationRun {
  /** Null once it has finished. */
  job: PresentationJob | null;
  popover: HTMLElement | null;
  attackNotice: AttackNotice | null;
  /** Where on the screen the card came to rest. */
  attackArrivalClientRect: EdgeRect | null;
  /** 0 between two waits. */
  timer: TimerHandle;
  waitResolve: ((goesOn: boolean) => void) | null;
  cancelled: boolean;
  finished: boolean;
  /** What the attack did, from the moment it has. The attacker hears it even when the rest is cut short. */
  outcome: AttackOutcome | null;
  resultDelivered: boolean;
}

export interface PresentationQueueDeps
  extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout' | 'performance'> {
  run(run: PresentationRun): Promise<void>;
  /** Those at the rivals' portraits. */
  clearNotices(): void;
  removePopovers(): void;
  /** Those over the board. */
  clearIncomingNotices(): void;
}

/** Shows incoming attacks one at a time. */
export interface AttackPresentationQueue {
  /** Settles with what the attack did, or with false when it is dropped before it struck. */
  enqueue(payload: CheckedAttack, context: AttackSource): Promise<AttackAnswer>;
  /** False as soon as the run is cancelled. */
  wait(run: PresentationRun, durationMs: number): Promise<boolean>;
  finish(run: PresentationRun | null, result: AttackAnswer): void;
  /** Lets the reply leave while the run goes on. */
  deliverResult(run: PresentationRun | null, result: AttackAnswer): boolean;
  /** Answers at once that the player is busy, to all of a kind that haven't been shown yet. */
  turnAway(kind: AttackKind): void;
  clear(): void;
  active(): PresentationRun | null;
  queued(): number;
}

export function createAttackPresentationQueue(deps: PresentationQueueDeps): AttackPresentationQueue {
  let waiting: PresentationJob[] = [];
  let active: PresentationRun | null = null;

  async function present(run: PresentationRun): Promise<void> {
    try {
      await deps.run(run);
    } catch (error) {
      console.warn('An attack could not be presented.', error);
      finish(run, false);
    }
  }

  function pump(): void {
    const job = active ? undefined : waiting.shift();
    if (!job) return;
    active = {
      job,
      popover: null,
      attackNotice: null,
      attackArrivalClientRect: null,
      timer: 0,
      waitResolve: null,
      cancelled: false,
      finished: false,
      outcome: null,
      resultDelivered: false,
    };
    void present(active);
  }

  function endWait(run: PresentationRun): void {
    const { timer, waitResolve } = run;
    if (timer) deps.cancelTimeout(timer);
    run.timer = 0;
    run.waitResolve = null;
    waitResolve?.(!run.cancelled && !run.finished);
  }

  function finish(run: PresentationRun | null, result: AttackAnswer): void {
    if (!run || run.finished) return;
    run.finished = true;
    endWait(run);
    run.popover?.remove();
    run.attackNotice = null;
    run.attackArrivalClientRect = null;
    if (active === run) active = null;
    if (!run.resultDelivered) run.job?.resolve(run.outcome ?? result);
    run.job = null;
    pump();
  }

  return {
    enqueue: (payload, context) =>
      new Promise((resolve) => {
        waiting.push({ payload, context, arrivedAt: deps.performance.now(), resolve });
        pump();
      }),
    wait(run, durationMs) {
      if (run.cancelled) return Promise.resolve(false);
      return new Promise((resolve) => {
        run.waitResolve = resolve;
        run.timer = deps.startTimeout(() => endWait(run), durationMs);
      });
    },
    finish,
    deliverResult(run, result) {
      if (!run || run.resultDelivered || run.finished) return false;
      run.resultDelivered = true;
      run.job?.resolve(result);
      return true;
    },
    turnAway(kind) {
      const refused = waiting.filter(({ payload }) => payload.kind === kind);
      waiting = waiting.filter((job) => !refused.includes(job));
      for (const job of refused) job.resolve({ busy: true });
    },
    clear() {
      deps.clearNotices();
      for (const job of waiting.splice(0)) job.resolve(false);
      if (active) active.cancelled = true;
      finish(active, false);
      deps.removePopovers();
      deps.clearIncomingNotices();
    },
    active: () => active,
    queued: () => waiting.length,
  };
}
