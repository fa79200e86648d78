/*
 * Carries lobby and match events into the running game, and sends social requests to the backend.
 * A start publishes the challenge on the window, announces it with an event and then launches the
 * world; a failed first launch leaves the match and restores the interrupted game. Match updates
 * refresh the published challenge before the game's displays, and prepare a world while its phase
 * asks for it. The handlers share no state of their own: what lasts is on the window or behind the
 * deps.
 */
import type { BackendRequestOptions } from '../../../auth/authenticated-backend-client';
import { isRecord } from '../../../rules/is-record';
import type { Challenge } from '../../../rules/wire/challenge';
import type { RankFields, RankUpdateMessage } from '../../../rules/wire/socket';
import { activeChallenge, forgetMatch, lobbyChallenges, publishedLobby } from '../../../runtime/lobby-window';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import { isFiniteNumber, numberOf, textOf } from '../../stream/wire-values';
import type { SocialRequestOptions } from '../social-request-client';

export interface VersusRuntimeEventsDeps extends Pick<RuntimeEnvironment, 'window' | 'document'> {
  console: Pick<Console, 'error'>;
  detachInterruptedGame(): unknown;
  /** Ends every start that is under way, and closes whatever is open. */
  makeWay(): void;
  restoreInterruptedGame(challenge: Challenge): unknown;
  launchWorld(challenge: Challenge): Promise<unknown>;
  syncConnectionGuard(): unknown;
  receiveRankUpdate(packet: RankUpdateMessage): unknown;
  updateBotOpponentRank(playerId: string, rank: RankFields): unknown;
  cacheCoopMissionCards(challenge: Challenge): unknown;
  syncMissionAssigneeBadges(): unknown;
  updateBotTransport(challenge: Challenge): unknown;
  /** True while the guide blocks the preparing world. */
  syncControlsGuide(challenge: Challenge): boolean;
  /**
   * Null or undefined means there is nothing to wait for, and then no readiness is reported
   * either.
   */
  prepareWorldUi(challenge: Challenge): Promise<unknown> | null | undefined;
  currentUserId(): string | undefined;
  renderOpponentAvatars(challenge: Challenge): unknown;
  renderOpponentStats(): unknown;
  updateRankDisplay(): unknown;
  syncLevelAdvance(challenge: Challenge): unknown;
  /**
   * Optional: an update skips it where it isn't provided.
   */
  syncMapPawns?(challenge: Challenge): unknown;
  stopAttractor(): unknown;
  resetAttractor(): unknown;
  playMenuConfirmSound(): unknown;
  focusMenuAfterReturn(): unknown;
  /** Opens what waits for the player there. */
  backInMenu(): unknown;
  fetch(url: string, options: BackendRequestOptions): Promise<Response>;
  apiBase: string;
}

/** How the lobby and its challenges reach the running game, and the backend. */
export interface VersusRuntimeEvents {
  /** Settles when the first world's launch has succeeded or failed; never rejects. */
  onChallengeStarted(challenge: Challenge): Promise<void>;
  /** The same for a later world. */
  onWorldStarted(challenge: Challenge): Promise<void>;
  onRankUpdate(packet: RankUpdateMessage): void;
  onMatchUpdate(challenge: Challenge): void;
  onOpen(): void;
  onClose(): void;
  onBack(): void;
  /** A refusal fails with `status`, `code`, `retryAfterMs` and `rateLimitScope`. */
  request(path: string, options?: SocialRequestOptions): Promise<unknown>;
}

export function createVersusRuntimeEvents(deps: VersusRuntimeEventsDeps): VersusRuntimeEvents {
  const { window, document, console } = deps;

  // Listeners run inside dispatchEvent, so the challenge is set first and they can already read it
  // from the window.
  function begin(eventName: string, challenge: Challenge): void {
    window.QuorravelActiveChallenge = challenge;
    window.dispatchEvent(new window.CustomEvent(eventName, { detail: challenge }));
  }

  /** The others must not wait for a player whose game never began. */
  function giveUp(challenge: Challenge): void {
    const active = activeChallenge(window);
    // A launch can fail after another challenge has become the active one. That one must not be
    // left or forgotten on behalf of the old one.
    if (active && active.id !== challenge.id) return;
    lobbyChallenges(window)?.match?.leave({ notify: true });
    forgetMatch(window);
    deps.restoreInterruptedGame(challenge);
  }

  // Catches nothing itself: a failed launch skips the two refreshes and reaches the caller, which
  // decides whether to give up.
  async function launch(challenge: Challenge): Promise<void> {
    await deps.launchWorld(challenge);
    // Only the started game knows the rules by which the rows are chosen, and the rival may be silent for long.
    deps.renderOpponentStats();
    deps.syncConnectionGuard();
  }

  function prepareWorld(challenge: Challenge): void {
    const world = challenge.match?.world;
    // Called before the phase is looked at, so the guide follows updates in which nothing is
    // prepared as well.
    const blocking = deps.syncControlsGuide(challenge);
    const preparing = world?.phase === 'preparing';
    // Goes on in the preparing phase, or in the playing phase once launchAt is a finite number.
    // Other phases have nothing to prepare.
    if (!preparing && !(world?.phase === 'playing' && isFiniteNumber(challenge.launchAt))) return;
    // Readiness is reported only while preparing, with no guide in the way, and when the server
    // doesn't list the player yet. With readyIds ['ana'], ana prepares her UI again but sends no
    // second report. The value is fixed here, before the preparation has run.
    const reports = preparing && !blocking && !world.readyIds.includes(deps.currentUserId() ?? '');
    // Not awaited by the update. Returning readyWorld's result from the callback lets a rejected
    // report end in the same catch as a failed preparation.
    deps
      .prepareWorldUi(challenge)
      ?.then(() => reports && lobbyChallenges(window)?.readyWorld?.(challenge))
      .catch((error) => console.error('Cooperative content preparation failed', error));
  }

  function setMenuInert(inert: boolean): void {
    const menu = document.getElementById('start-center');
    if (menu) menu.inert = inert;
  }

  return {
    async onChallengeStarted(challenge) {
      try {
        // Comes before the event and before makeWay, so that both find the solo game already
        // detached.
        deps.detachInterruptedGame();
        begin('quorravel:challenge-started', challenge);
        // After the solo game has been put aside, with its own card choice and jackpot.
        deps.makeWay();
        // The lobby closes before the launch is awaited, and is told that a game is starting.
        publishedLobby(window)?.close?.({ startingGame: true });
        await launch(challenge);
      } catch (error) {
        console.error('Versus challenge launch failed', error);
        // Logged first, then given up. The method itself still resolves for a failed launch.
        giveUp(challenge);
      }
    },
    async onWorldStarted(challenge) {
      try {
        begin('quorravel:versus-world-started', challenge);
        await launch(challenge);
      } catch (error) {
        // A later world that fails to launch is only logged. The match is not left, unlike after a
        // failed first launch.
        console.error('Versus world launch failed', error);
      }
    },
    onRankUpdate(packet) {
      deps.receiveRankUpdate(packet);
      // The rank fields are copied one by one, so nothing else in the packet reaches the bot
      // opponent. A field added to the packet must be added here too.
      deps.updateBotOpponentRank(textOf(packet.from), {
        level: packet.level,
        score: packet.score,
        health: packet.health,
        xpProgress: packet.xpProgress,
        missionProgress: packet.missionProgress,
        pointsProgress: packet.pointsProgress,
        comboProgress: packet.comboProgress,
        effects: packet.effects,
        iceBootActive: packet.iceBootActive,
        hookShieldActive: packet.hookShieldActive,
      });
    },
    onMatchUpdate(challenge) {
      // Replaces the published challenge without the event that begin sends, and before the calls
      // below.
      window.QuorravelActiveChallenge = challenge;
      deps.cacheCoopMissionCards(challenge);
      deps.syncMissionAssigneeBadges();
      deps.updateBotTransport(challenge);
      prepareWorld(challenge);
      // A co-op match skips only the avatars; the other refreshes run for both modes.
      if (challenge.gameMode !== 'coop') deps.renderOpponentAvatars(challenge);
      deps.updateRankDisplay();
      deps.syncLevelAdvance(challenge);
      deps.syncMapPawns?.(challenge);
      deps.syncConnectionGuard();
    },
    onOpen() {
      deps.stopAttractor();
      setMenuInert(true);
    },
    onClose() {
      // Must precede the focus call below: an element inside an inert menu can't take the focus.
      setMenuInert(false);
      deps.playMenuConfirmSound();
      deps.focusMenuAfterReturn();
      deps.resetAttractor();
    },
    onBack: () => void deps.backInMenu(),
    // The body is taken out of the options because it is sent as JSON text. The headers and
    // authInteractive come after the spread, so a caller can't override them.
    async request(path, { body, ...options } = {}) {
      const response = await deps.fetch(deps.apiBase + path, {
        ...options,
        headers: { 'Content-Type': 'application/json' },
        authInteractive: false,
        ...(body && { body: JSON.stringify(body) }),
      });
      // An answer that isn't JSON, such as an empty one, becomes an empty object. A successful
      // request without content therefore resolves to {}.
      const answer: unknown = await response.json().catch(() => ({}));
      if (response.ok) return answer;
      // An array or plain text in a refusal could lack the fields read below, so only a record is
      // used. Without one the error still has its status, with no code and a retryAfterMs of 0.
      const refusal = isRecord(answer) ? answer : {};
      throw Object.assign(new Error('Social request failed'), {
        status: response.status,
        code: refusal.code,
        retryAfterMs: numberOf(refusal.retryAfterMs) || 0,
        rateLimitScope: textOf(refusal.rateLimitScope),
      });
    },
  };
}
