/** Launches a match's first world at the server's time, so that every board begins at the same moment. */
import type { Challenge } from '../../rules/wire/challenge';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import type { ChallengeContext } from './challenge-state';
import type { ChallengeNotice } from './notice/challenge-notice';

/** Long enough for the countdown's 0 to be painted before the world takes the thread. */
const LAUNCH_DELAY_MS = 120;
const COUNTDOWN_TICK_MS = 100;

export interface ChallengeLaunch {
  arm(challenge: Challenge): void;
  disarm(challengeId: string): void;
  reset(): void;
}

export function createChallengeLaunch(
  context: ChallengeContext,
  notice: Pick<ChallengeNotice, 'render' | 'closeRoom'>,
): ChallengeLaunch {
  const { bridge } = context;
  const { environment } = bridge;
  // Waits for `launchAt`, one for each challenge. `delays` holds the short pauses that follow;
  // `disarm` doesn't reach those, so `launch` checks the challenge once more.
  const timers = new Map<string, TimerHandle>();
  const delays = new Set<TimerHandle>();
  let ticker: TimerHandle | null = null;

  function stopTicker(): void {
    environment.cancelInterval(ticker);
    ticker = null;
  }

  // Ends its own interval once nothing is launching, so `disarm` needn't stop it.
  function tick(): void {
    if (context.starting()?.stage === 'launching') notice.render();
    else stopTicker();
  }

  // Asked both when the time has come and after the pause, since the room may have changed or been
  // forgotten in between.
  function launchable(id: string): Challenge | null {
    const { records, launched } = context.account();
    const challenge = records.get(id);
    return challenge?.state === 'started' && context.canPlay(id) && !launched.has(id) ? challenge : null;
  }

  function beginLaunch(id: string): void {
    timers.delete(id);
    const { launching } = context.account();
    if (!launchable(id) || launching.has(id)) return;
    // Marks the id through the pause and the start of the world, so that a timer armed anew by a
    // later snapshot can't begin a second launch.
    launching.add(id);
    notice.render();
    const delay = environment.startTimeout(() => {
      delays.delete(delay);
      void launch(id);
    }, LAUNCH_DELAY_MS);
    delays.add(delay);
  }

  async function launch(id: string): Promise<void> {
    const account = context.account();
    const challenge = launchable(id);
    if (!challenge) {
      account.launching.delete(id);
      notice.render();
      return;
    }
    try {
      await bridge.onStarted(challenge);
    } catch {
      // Whoever launches the world recovers from its failure; it must only not be launched twice.
    }
    if (account.signal.aborted) return;
    account.launching.delete(id);
    // Reached after a failed start as well, so a failure isn't tried again from here.
    account.launched.add(id);
    account.dismissed.set(id, challenge.revision);
    notice.closeRoom();
    notice.render();
  }

  function disarm(id: string): void {
    environment.cancelTimeout(timers.get(id));
    timers.delete(id);
  }

  return {
    disarm,
    arm({ id, launchAt = 0 }) {
      disarm(id);
      // With `launchAt` 50,000 and a server clock at 47,500 the wait is 2500 ms. A time already
      // past, or none at all, gives 0, and the launch begins at once.
      const wait = Math.max(0, launchAt - context.serverNow());
      timers.set(
        id,
        environment.startTimeout(() => beginLaunch(id), wait),
      );
      ticker ??= environment.startInterval(tick, COUNTDOWN_TICK_MS);
    },
    reset() {
      // Cancels the pauses too, which `disarm` leaves running.
      for (const timer of [...timers.values(), ...delays]) environment.cancelTimeout(timer);
      timers.clear();
      delays.clear();
      stopTicker();
    },
  };
}
