/** Tells the player on the main menu, once for each account and run, that friends are online. */
import type { ChallengeGameMode } from '../../rules/wire/challenge';
import type { Player } from '../../rules/wire/social';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import { createBannerView } from './banner-view';
import { type FriendsRequest, lookUpOnlineFriends } from './online-friends';

/**
 * Counts just the time in which the countdown runs: a pointer over the banner or a hidden page
 * stops it.
 */
export const DISPLAY_MS = 10_000;
/** The menu makes its entrance first. */
const SHOW_DELAY_MS = 1000;
/**
 * No timer stands behind this. The first sync after the wait plans the next lookup, which then
 * still has SHOW_DELAY_MS to go.
 */
const RETRY_MS = 15_000;

export interface OnlineFriendsBannerBridge {
  readonly environment: Pick<
    RuntimeEnvironment,
    'window' | 'document' | 'performance' | 'startTimeout' | 'cancelTimeout' | 'enqueueMicrotask'
  >;
  /** The start screen. */
  readonly host: HTMLElement;
  user(): { sub?: string } | null | undefined;
  language(): string;
  request: FriendsRequest;
  authenticated(): boolean;
  /** The plain main menu is on screen, with nothing over it. */
  menuActive(): boolean;
  onVisibilityChange?(visible: boolean): void;
  openFriends(mode: ChallengeGameMode): void;
  /**
   * Without this method each friend can be invited; only an exact false blocks.
   */
  canInvite?(friend: Player): boolean;
  invitationBlockedHint?(friend: Player): string;
  inviteFriend(friend: Player, mode: ChallengeGameMode): void;
}

export interface OnlineFriendsBanner {
  /** Brings the banner in line with the account, the menu and the page's visibility. */
  sync(): void;
  /**
   * Rewrites the texts and leaves visibility and countdown alone.
   */
  refreshLanguage(): void;
  visible(): boolean;
  /**
   * Final: a later sync returns at once.
   */
  release(): void;
}

/**
 * The way of a banner: sync plans showTimer, the timer runs lookUp, a list with friends leads to
 * show, and the countdown or the player leads to hide. Each stage checks the conditions again,
 * because account, menu and page can change while it waits.
 */
export function createOnlineFriendsBanner(bridge: OnlineFriendsBannerBridge): OnlineFriendsBanner {
  const { environment, host } = bridge;
  const { window, document, performance } = environment;
  const view = createBannerView(document);
  const { element } = view;
  // Its signal takes all listeners off at once, and also tells sync that the banner has been
  // released.
  const listeners = new window.AbortController();
  const observer = new window.MutationObserver(sync);

  // Accounts whose lookup got a full answer, even one without friends. A failed or abandoned
  // lookup adds nothing, so a later sync may try again.
  const checked = new Set<string>();
  let account: string | null = null;
  let friends: Player[] = [];
  let lookup: AbortController | null = null;
  let showTimer: TimerHandle | null = null;
  // On the clock of performance.now(); 0 means that there is nothing to wait for.
  let retryAt = 0;
  // Set only while time is running. During a pause it is null, and remainingMs holds what is left.
  let countdown: { timer: TimerHandle; deadline: number } | null = null;
  let remainingMs = DISPLAY_MS;
  let hovered = false;
  // Once true, the countdown stays off until the next show.
  let interacted = false;

  const signedIn = () => bridge.user()?.sub || null;
  // The comparison of accounts covers the time between a change of account and the sync that
  // notices it.
  const mayShow = () =>
    account !== null && account === signedIn() && bridge.authenticated() && bridge.menuActive();
  const visible = () => !element.hidden;
  const onlyFriend = () => (friends.length === 1 ? friends[0] : undefined);
  const isBlocked = (friend: Player) => bridge.canInvite?.(friend) === false;

  function refreshLanguage(): void {
    const friend = onlyFriend();
    view.write({
      language: bridge.language(),
      names: friends.map(({ name }) => name),
      blockedHint: friend && isBlocked(friend) ? (bridge.invitationBlockedHint?.(friend) ?? '') : null,
    });
  }

  // Turns the deadline back into a remainder: paused 4000 ms after the show, a deadline of 10000
  // leaves 6000. A second call changes nothing, as countdown is already null.
  function pauseCountdown(): void {
    if (!countdown) return;
    environment.cancelTimeout(countdown.timer);
    remainingMs = Math.max(0, countdown.deadline - performance.now());
    countdown = null;
  }

  // May be called at any moment. It starts a timer only if none is running, the banner can be
  // seen, and neither pointer, focus nor an earlier press holds it.
  function resumeCountdown(): void {
    if (countdown || !visible() || document.hidden) return;
    if (hovered || interacted || element.contains(document.activeElement)) return;
    countdown = {
      timer: environment.startTimeout(hide, remainingMs),
      deadline: performance.now() + remainingMs,
    };
  }

  function show(): void {
    refreshLanguage();
    remainingMs = DISPLAY_MS;
    interacted = false;
    element.hidden = false;
    // Read after the banner has been unhidden, so that a pointer already resting on its place
    // holds the countdown from the start.
    hovered = element.matches(':hover');
    bridge.onVisibilityChange?.(true);
    resumeCountdown();
  }

  function hide(): void {
    // Needed even when the timer itself called hide: a countdown left in place would keep the next
    // show from starting its own.
    pauseCountdown();
    hovered = false;
    // Keeps onVisibilityChange to real changes, as sync calls hide again and again while the menu
    // is away.
    if (!visible()) return;
    element.hidden = true;
    element.querySelector<HTMLElement>(':focus')?.blur();
    bridge.onVisibilityChange?.(false);
  }

  // Ends either stage, the delay or the running request. Clearing lookup at once lets the next
  // sync plan a new one before the old request has settled.
  function cancelLookup(): void {
    environment.cancelTimeout(showTimer);
    showTimer = null;
    lookup?.abort();
    lookup = null;
  }

  async function lookUp(): Promise<void> {
    // The timer has fired. If its handle stayed, sync would take a lookup for planned and start no
    // other.
    showTimer = null;
    const ownId = account;
    if (!ownId || !mayShow() || document.hidden) return;
    const attempt = new window.AbortController();
    lookup = attempt;
    const wanted = () => !attempt.signal.aborted && signedIn() === ownId;
    try {
      const found = await lookUpOnlineFriends(bridge.request, ownId, attempt.signal, wanted);
      // The menu may have gone during the request. The account is not marked as checked then, so
      // the friends are looked up afresh when the menu returns.
      if (!found || !wanted() || !mayShow() || document.hidden) return;
      checked.add(ownId);
      friends = found;
      if (friends.length > 0) show();
    } catch {
      // A request that was cancelled may reject too, but that is no failure and costs no waiting
      // time.
      if (wanted()) retryAt = performance.now() + RETRY_MS;
    } finally {
      // After a cancellation a newer attempt may already stand here, and it must not be cleared by
      // the older one.
      if (lookup === attempt) lookup = null;
    }
  }

  /** Asked at each sync: the menu and the notice may be built after the banner. */
  function watchSurroundings(): void {
    const menu = document.getElementById('start-menu');
    const notice = document.getElementById('versus-challenge-notice');
    if (menu) observer.observe(menu, { attributeFilter: ['class'], attributes: true });
    if (notice) observer.observe(notice, { attributeFilter: ['hidden', 'class'], attributes: true });
  }

  function sync(): void {
    if (listeners.signal.aborted) return;
    watchSurroundings();
    // Comes before all else, so that friends, the retry time and a running lookup of one account
    // do not pass to the next.
    if (signedIn() !== account) {
      cancelLookup();
      hide();
      account = signedIn();
      friends = [];
      retryAt = 0;
    }
    // Leaving the menu ends the banner, while a hidden page, in the branch below, merely pauses
    // it: on return it goes on with the time it had left.
    if (!account || !mayShow()) {
      cancelLookup();
      hide();
    } else if (document.hidden) {
      cancelLookup();
      pauseCountdown();
    } else if (visible()) {
      resumeCountdown();
    } else if (!checked.has(account) && !lookup && showTimer === null && performance.now() >= retryAt) {
      showTimer = environment.startTimeout(lookUp, SHOW_DELAY_MS);
    }
  }

  // A click may come before sync has noticed a change, so the conditions are checked again. One
  // friend is invited directly; with several, the friends list opens for the chosen mode.
  function act(mode: ChallengeGameMode): void {
    if (!mayShow()) {
      sync();
      return;
    }
    const friend = onlyFriend();
    // The banner stays open here, with the hint that refreshLanguage wrote.
    if (friend && isBlocked(friend)) return;
    hide();
    if (friend) bridge.inviteFriend(friend, mode);
    else bridge.openFriends(mode);
  }

  function setHovered(over: boolean): void {
    hovered = over;
    if (over) pauseCountdown();
    else resumeCountdown();
  }

  // After this, the banner goes only by a button, Escape, the loss of the menu or account, or
  // release.
  function keepForGood(): void {
    interacted = true;
    pauseCountdown();
  }

  function onKey(event: KeyboardEvent): void {
    // Keeps the key from listeners further up the page, which would otherwise act on it as well.
    event.stopPropagation();
    keepForGood();
    if (event.key === 'Escape') hide();
  }

  const options = { signal: listeners.signal };
  element.addEventListener('pointerenter', () => setHovered(true), options);
  element.addEventListener('pointerleave', () => setHovered(false), options);
  element.addEventListener('pointercancel', () => setHovered(false), options);
  element.addEventListener('pointerdown', keepForGood, options);
  element.addEventListener('focusin', keepForGood, options);
  element.addEventListener('focusout', () => environment.enqueueMicrotask(resumeCountdown), options);
  element.addEventListener('keydown', onKey, options);
  view.actions.versus.addEventListener('click', () => act('versus'), options);
  view.actions.coop.addEventListener('click', () => act('coop'), options);
  view.dismiss.addEventListener('click', hide, options);
  document.addEventListener('visibilitychange', sync, options);
  observer.observe(host, { attributeFilter: ['class', 'style'], attributes: true });
  watchSurroundings();
  host.append(element);

  return {
    sync,
    refreshLanguage,
    visible,
    release() {
      // First, so that nothing below can set off sync again. The hide that follows still reports
      // the change if the banner was visible.
      listeners.abort();
      observer.disconnect();
      cancelLookup();
      hide();
      element.remove();
      checked.clear();
      friends = [];
    },
  };
}
