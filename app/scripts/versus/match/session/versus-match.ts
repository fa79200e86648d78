/*
 * Keeps the local player's part in one match at a time. Challenge snapshots come in through
 * `ingest` and losses seen on this page through `eliminate`; both lead to `render`, which shows
 * the result, waits for an announcement or leaves. The shared state is the one `stay` record:
 * entering makes it, leaving drops it, and a pulse that was awaiting its answer compares its own
 * record with `stay` before it goes on. Two sets of ids outlive a stay, so that a match once left
 * is not entered again and a result is delivered once.
 */
import {
  cancelDeathAnnouncement,
  DEATH_ANNOUNCEMENT_MS,
  deathAnnouncementRemainingMs,
  showDeathAnnouncement,
} from '../../../game/outcome/game-over/death-announcement';
import { isAnnouncedCause, isTransportLoss } from '../../../game/outcome/game-over/death-causes';
import type { Challenge, LastRank } from '../../../rules/wire/challenge';
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import { createVersusMatchResultView } from '../result/result-view';
import { noteLeftMatch } from './left-match';
import { cardOf, type Death, hasMissedStart, isCoopMatch, newestDeath, playerOf } from './match-reading';
import type { LeaveOptions, LocalLoss, VersusMatch, VersusMatchBridge } from './versus-match-types';

export const MATCH_HEARTBEAT_MS = 10_000;
/**
 * The timer looks each second whether ten have passed since the last pulse. A pulse sent out of
 * turn, by a loss or by the `online` event, therefore moves the next one instead of adding to it.
 */
const PRESENCE_CHECK_MS = 1000;
const BUTTON_A = 0;
const BUTTON_B = 1;

/** One stay in one match. An answer that comes after the player has left touches only this dead record. */
interface Stay {
  challenge: Challenge;
  /**
   * Set once per stay, ahead of the service's word. From then on `isPlaying` is false, and each
   * pulse sends this loss instead of a heartbeat while the challenge stays `started`.
   */
  localLoss: LocalLoss | null;
  localCause: string;
  /** Taken when the player died; the game is cleared soon after. */
  lastRank: LastRank;
  pulsing: boolean;
  /**
   * A loss that came while a pulse was under way; `pulse` sends it as soon as that one has ended.
   */
  lossQueued: boolean;
  /**
   * Null means that a pulse is due at once: none was sent yet, or a queued loss is waiting.
   */
  lastPulseAt: number | null;
  stopped: boolean;
  /** The result waits until then, for a death's announcement. */
  revealAt: number;
}

export function createVersusMatch(bridge: VersusMatchBridge): VersusMatch {
  const { environment } = bridge;
  const { window, document } = environment;
  // A wall clock that is set back would hold up the heartbeats, and lose the match.
  const now = () => environment.performance.now();
  const view = createVersusMatchResultView(bridge, exit);
  // Matches that were left. A late snapshot of one can still deliver its result, but opens no new
  // stay.
  const retiredIds = new Set<string>();
  const finishedIds = new Set<string>();
  let stay: Stay | null = null;
  let presenceTimer: TimerHandle | null = null;
  let revealTimer: TimerHandle | null = null;

  const ownId = (): string => bridge.user()?.sub ?? '';
  const hasStage = (): boolean => document.getElementById('stage') !== null;
  // The local loss counts before the service has confirmed it, so play stops here even while the
  // snapshot still calls the player alive.
  const isPlaying = ({ challenge, localLoss }: Stay): boolean =>
    challenge.state === 'started' && !localLoss && playerOf(challenge, ownId())?.status === 'alive';

  // Several paths lead here for one stay, such as a local loss followed by the finished snapshot.
  // The flag is set before the callback, so `onEliminated` runs once per stay.
  function stopRuntime(current: Stay): void {
    if (current.stopped) return;
    current.stopped = true;
    bridge.onEliminated(current.challenge);
  }

  function deliverResult(challenge: Challenge): void {
    if (challenge.state !== 'finished' || finishedIds.has(challenge.id)) return;
    finishedIds.add(challenge.id);
    bridge.onResult(challenge);
  }

  /** With every loss: the bots of this page may be the only ones left, and need a winner. */
  function botsAtLoss(): { botScores?: Record<string, number> } {
    const botScores = bridge.botScores();
    return Object.keys(botScores).length > 0 ? { botScores } : {};
  }

  // `abandon` exists only on this side: it goes out as `forfeit`, and the cause tells it from a
  // lost connection. Without a loss the action is `heartbeat`, and the empty cause and rank add
  // nothing to the data.
  function report({ challenge, localLoss, localCause, lastRank }: Stay): Promise<unknown> {
    const data = {
      ...(localCause && { cause: localCause }),
      ...lastRank,
      ...(localLoss && botsAtLoss()),
    };
    const action = localLoss === 'abandon' ? 'forfeit' : (localLoss ?? 'heartbeat');
    return bridge.send(action, challenge.id, { data });
  }

  async function pulse(): Promise<void> {
    const current = stay;
    if (current?.challenge.state !== 'started' || current.pulsing) return;
    // Only an explicit `false` counts as offline. Returning before `lastPulseAt` is set keeps the
    // pulse due, so the next check or the `online` event tries again.
    if (environment.navigator.onLine === false) return;
    current.pulsing = true;
    // Taken at the start, so a slow or failed request doesn't shift the rhythm: the next one is
    // due ten seconds after this one began.
    current.lastPulseAt = now();
    try {
      await report(current);
    } catch {
      // The next pulse says it again.
    }
    // The player left, or entered another match, during the wait; what is queued on the old record
    // no longer matters.
    if (stay !== current) return;
    current.pulsing = false;
    if (!current.lossQueued) return;
    current.lossQueued = false;
    // If the pulse below can't go out, being offline, null lets the check a second later try again
    // instead of waiting out the interval.
    current.lastPulseAt = null;
    void pulse();
  }

  function pulseWhenDue(): void {
    // With no pulse yet, the difference is Infinity and passes. With one at 5000 ms, the first
    // check at or after 15000 ms sends the next.
    if (now() - (stay?.lastPulseAt ?? -Infinity) >= MATCH_HEARTBEAT_MS) void pulse();
  }

  const onOnline = (): void => void pulse();

  function onPageHide(): void {
    // The note has to come before `leave`, which drops the stay that `isPlaying` reads. A player
    // who is already out leaves no note.
    if (stay && isPlaying(stay)) noteLeftMatch(environment.windowStore, ownId());
    leave();
  }

  // Brings timer and listeners in line with the state of the match, so it must run after each
  // change of `stay` or of its challenge. The timer handle also tells whether the listeners are
  // attached, which makes repeated calls harmless.
  function syncPresence(): void {
    const wanted = stay?.challenge.state === 'started';
    if (wanted && presenceTimer === null) {
      window.addEventListener('online', onOnline);
      // Not `visibilitychange`: a look at another tab is no surrender.
      window.addEventListener('pagehide', onPageHide);
      presenceTimer = environment.startInterval(pulseWhenDue, PRESENCE_CHECK_MS);
    } else if (!wanted && presenceTimer !== null) {
      window.removeEventListener('online', onOnline);
      window.removeEventListener('pagehide', onPageHide);
      environment.cancelInterval(presenceTimer);
      presenceTimer = null;
    }
  }

  // Without a stage, or for a cause that isn't announced, `revealAt` stays as it is and the result
  // isn't held back.
  function delayResult(current: Stay, death: Death, announce: boolean): void {
    if (!hasStage() || !isAnnouncedCause(death.cause)) return;
    if (announce) {
      void showDeathAnnouncement(document, {
        ...death,
        language: bridge.language(),
        persistConfetti: death.celebrate,
        playSound: () => bridge.playDeathSound(),
        startTimeout: environment.startTimeout,
        cancelTimeout: environment.cancelTimeout,
      });
    }
    // The first death fixes the moment, and a later one doesn't push it back. At 2000 ms with 1500
    // ms left of the announcement, the result waits until 3500 ms; when nothing is left or
    // showing, the full length counts.
    current.revealAt ||= now() + (deathAnnouncementRemainingMs(document) || DEATH_ANNOUNCEMENT_MS);
  }

  function clearRevealTimer(): void {
    environment.cancelTimeout(revealTimer);
    revealTimer = null;
  }

  // Draws the present state, or puts itself off until `revealAt`. Calls during the wait share one
  // timer, and the timer calls back in here, where everything is read afresh.
  function render(): void {
    const current = stay;
    const waitMs = (current?.revealAt ?? 0) - now();
    if (waitMs > 0 && hasStage()) {
      revealTimer ??= environment.startTimeout(() => {
        revealTimer = null;
        render();
      }, waitMs);
      return;
    }
    // A timer can still be running here, when the stay or the stage went away during the wait.
    clearRevealTimer();
    if (current) current.revealAt = 0;
    const isCoop = current !== null && isCoopMatch(current.challenge);
    // A co-op result is handed over only now, after the announcement; `follow` delivers the others
    // at once.
    if (isCoop) deliverResult(current.challenge);
    // Who gives up doesn't wait for the others to finish.
    const hasGone = current?.localLoss === 'abandon' || (isCoop && isTransportLoss(current.localCause));
    // `exit` clears the stay before it renders again, so the nested call finds nobody gone and
    // this doesn't go round in circles.
    if (hasGone && current?.challenge.state !== 'finished') {
      exit();
      return;
    }
    // Delivering a co-op result ends the stay.
    view.render({
      active: stay?.challenge ?? null,
      localLoss: stay?.localLoss ?? null,
      localCause: stay?.localCause ?? '',
    });
  }

  function leave({ notify = true, cause, keepsAnnouncement = false }: LeaveOptions = {}): void {
    const left = stay;
    // Cleared first, because `syncPresence` and `render` below must already see that there is no
    // match.
    stay = null;
    if (left) {
      const { challenge, localLoss } = left;
      retiredIds.add(challenge.id);
      // A match that is still running gets a forfeit even if the player had lost before. The
      // caller's cause wins; otherwise it is `abandon` for one who gave up and `disconnect` for
      // the rest.
      if (notify && challenge.state === 'started') {
        const why = cause ?? (localLoss === 'abandon' ? 'abandon' : 'disconnect');
        const data = { cause: why, ...botsAtLoss() };
        // `keepalive` asks that the request outlive the page, which is going away when
        // `onPageHide` leads here. Nobody waits for the answer, so a failure is dropped.
        bridge.send('forfeit', challenge.id, { data, keepalive: true }).catch(() => {});
      }
    }
    syncPresence();
    if (!keepsAnnouncement) cancelDeathAnnouncement(document);
    render();
  }

  function exit(): void {
    // Read before `leave` drops the stay, since `onExit` still needs the challenge. Without a stay
    // it gets null.
    const challenge = stay?.challenge ?? null;
    if (stay) stopRuntime(stay);
    leave({ cause: stay?.localCause === 'disconnect' ? 'disconnect' : 'abandon' });
    bridge.confirm();
    bridge.onExit(challenge);
  }

  function enter(challenge: Challenge): Stay {
    // Leaving with the defaults also forfeits the former match if that is still running.
    if (stay) leave();
    stay = {
      challenge,
      localLoss: null,
      localCause: '',
      lastRank: {},
      pulsing: false,
      lossQueued: false,
      lastPulseAt: null,
      stopped: false,
      revealAt: 0,
    };
    return stay;
  }

  function follow(current: Stay, challenge: Challenge): void {
    // `newestDeath` compares two snapshots, so the old one is kept before the record takes the
    // new. After a local loss no further death is announced.
    const before = current.challenge;
    current.challenge = challenge;
    const death = before.state === 'started' && !current.localLoss && newestDeath(before, challenge, ownId());
    if (death) delayResult(current, death, true);

    syncPresence();
    bridge.onUpdate(challenge);
    const isOut = playerOf(challenge, ownId())?.status === 'eliminated';
    if (isOut || challenge.state === 'finished') stopRuntime(current);
    if (!isCoopMatch(challenge)) deliverResult(challenge);
    // Comes after `delayResult`, whose `revealAt` it must see, or the result would cover the
    // announcement.
    render();
    // The first snapshot of a stay sends a heartbeat at once instead of waiting for the timer.
    if (current.lastPulseAt === null) void pulse();
  }

  function ingest(challenge: Challenge | null | undefined): void {
    if (!challenge) return;
    const current = stay?.challenge.id === challenge.id ? stay : null;
    // Snapshots may come twice or out of order. At revision 7, another 7 or a 6 is dropped and an
    // 8 goes on.
    if (current && challenge.revision <= current.challenge.revision) return;
    if (current && challenge.state === 'cancelled') {
      stopRuntime(current);
      // The service has ended the match itself, so no forfeit is sent.
      leave({ notify: false });
      bridge.onExit(challenge);
      return;
    }
    // Back in the menu, the player may begin a game of their own, which the end of this match must not touch.
    if (current && hasMissedStart(current.challenge, challenge, ownId())) {
      stopRuntime(current);
      leave({ notify: false });
      bridge.onMissed(challenge);
      return;
    }
    const finished = challenge.state === 'finished';
    if (!challenge.match || !challenge.roster.includes(ownId())) return;
    if (!finished && challenge.state !== 'started') return;

    // An old result still brings its rating, but never ends the match that is being played.
    const historical = retiredIds.has(challenge.id) || (stay !== null && !current && finished);
    // `deliverResult` ignores what isn't finished, so a late `started` snapshot of a match that
    // was left does nothing. One of an unknown match isn't historical: it goes through `enter`,
    // which leaves the present match first.
    if (historical) deliverResult(challenge);
    else follow(current ?? enter(challenge), challenge);
  }

  // Records a loss at once, without waiting for the service. Only the first one in a stay counts;
  // later calls, or calls without a running match, answer false and change nothing.
  function eliminate(action: LocalLoss = 'eliminate', cause = ''): boolean {
    const current = stay;
    if (!current || !isPlaying(current)) return false;
    const { challenge } = current;
    // A `forfeit`, and an `eliminate` that names no cause, both count as `disconnect`.
    const localCause = { abandon: 'abandon', forfeit: 'disconnect', eliminate: cause || 'disconnect' }[
      action
    ];
    current.localLoss = action;
    current.localCause = localCause;
    if (action === 'eliminate') current.lastRank = bridge.ownRank();
    const coopName = isCoopMatch(challenge) ? cardOf(challenge, ownId())?.name : '';
    // A death in play is announced by the game itself.
    delayResult(current, { cause: localCause, coopName, celebrate: false }, isTransportLoss(localCause));
    // While a pulse is under way, the `pulse` call below returns at once; this flag makes the
    // running one send the loss when it ends.
    current.lossQueued = current.pulsing;
    stopRuntime(current);
    void pulse();
    render();
    return true;
  }

  return {
    ingest,
    eliminate,
    leave,
    exit,
    visible: () => view.visible(),
    joined: () => stay !== null,
    refreshLanguage: render,
    canPlay: (id) => stay?.challenge.id === id && isPlaying(stay),
    reset() {
      // Without a match, a death that is being announced belongs to the player's own game, which goes on from there.
      leave({ notify: false, keepsAnnouncement: stay === null });
      // Must follow `leave`, which adds the id of the match just left. After a reset, that match
      // can be entered again.
      retiredIds.clear();
      finishedIds.clear();
    },
    // Answers true when the press is taken. With the result on screen every press is; without it,
    // only B while the view offers an exit, and during play none.
    handleGamepad(_pad, _now, edge) {
      if (bridge.gameplayActive()) return false;
      if (!view.visible()) {
        const leaves = view.offersExit() && edge(BUTTON_B);
        if (leaves) exit();
        return leaves;
      }
      if (edge(BUTTON_A)) view.press({ drops: true });
      else if (edge(BUTTON_B)) view.press();
      return true;
    },
  };
}
