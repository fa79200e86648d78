import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import { isSafeInteger } from '../../stream/wire-values';
import type { LobbyContext } from '../lobby-context';
import { isUnauthorized } from '../player-rules';
import { isRenewalDue } from '../renewal';
import type { SocialAnswer } from './player-directory';

export const STATUS_CHECK_MS = 15_000;
const LIVE_REPAIR_MS = 60_000;
const MAX_STATUS_IDS = 24;

/** Keeps the statuses of the selected and the listed players true. The socket's notices only hurry a snapshot. */
export interface FriendStatuses {
  /** All that is asked for in one turn makes one snapshot. */
  scheduleSync(): void;
  /** Asks for a snapshot when the last is old; later while the socket is live. */
  repair(live: boolean): void;
  presenceChanged(playerId: string): Promise<void>;
  /** Gives up the request under way. */
  cancel(): void;
  /** For new credentials. */
  reset(): void;
  release(): void;
}

export function createFriendStatuses(lobby: LobbyContext): FriendStatuses {
  const { state, draft } = lobby;
  const { environment } = lobby.bridge;
  /** The request under way; an answer to any other is late. */
  let current: AbortController | null = null;
  let lastStatus = -Infinity;
  let coalescing: TimerHandle | null = null;

  function cancel(): void {
    current?.abort();
    current = null;
  }

  function scheduleSync(): void {
    if (state.released) return;
    coalescing ??= environment.startTimeout(() => {
      coalescing = null;
      void refreshStatuses(true);
    }, 0);
  }

  function idsOnScreen(): string[] {
    if (!state.screen) return [];
    const area = state.screen.scroll.getBoundingClientRect();
    return [...state.screen.list.querySelectorAll<HTMLElement>('.vs-player')].flatMap((row) => {
      const { top, bottom } = row.getBoundingClientRect();
      return bottom > area.top && top < area.bottom ? (row.dataset.uid ?? []) : [];
    });
  }

  /** False when the answer was too old. */
  function take(answer: SocialAnswer, force: boolean, revisionBefore: number): boolean {
    const countsChanged =
      answer.incomingCount !== state.incoming || (answer.outgoingCount ?? state.outgoing) !== state.outgoing;
    if (!lobby.players.ingest(answer)) return false;
    if (!state.open) return true;
    lobby.list.rebuild();
    lobby.render();
    // An accepted request may leave an older service's counts as they were.
    const legacy = !isSafeInteger(answer.socialRevision) || !answer.relationships;
    if (!force && (state.socialRevision !== revisionBefore || countsChanged || legacy))
      lobby.list.search(0, true);
    return true;
  }

  async function refreshStatuses(force = false): Promise<void> {
    if (state.released || state.capturePlayer || !lobby.session.usable() || environment.document.hidden)
      return;
    if (!force && (!state.open || current)) return;
    cancel();
    const request = new AbortController();
    const { changeEpoch, socialRevision } = state;
    const ids = [...new Set([...draft.opponents, ...idsOnScreen()])].slice(0, MAX_STATUS_IDS);
    current = request;
    lastStatus = environment.performance.now();
    // A new friend who was never loaded shows up without waiting for the snapshot.
    if (force && state.open) lobby.list.search(0, true);

    try {
      const answer = await lobby.players.fetch('/social/status', {
        method: 'POST',
        body: { ids },
        signal: request.signal,
      });
      if (request !== current) return;
      if (changeEpoch !== state.changeEpoch || !take(answer, force, socialRevision)) scheduleSync();
    } catch (error) {
      if (request !== current || !isUnauthorized(error)) return;
      lobby.session.requireAuth();
      lobby.render();
    } finally {
      if (request === current) current = null;
    }
  }

  return {
    scheduleSync,
    cancel,

    repair(live) {
      const everyMs = live ? LIVE_REPAIR_MS : STATUS_CHECK_MS;
      if (isRenewalDue(environment.performance.now(), lastStatus, everyMs)) void refreshStatuses();
    },

    async presenceChanged(playerId) {
      const epoch = state.accountEpoch;
      try {
        const answer = await lobby.players.fetch('/social/status', {
          method: 'POST',
          body: { ids: [playerId] },
        });
        const player = answer.users?.find(({ id }) => id === playerId);
        if (!player || epoch !== state.accountEpoch) return;
        lobby.players.merge([player]);
        lobby.challenges.friendOnline(player);
        lobby.render();
      } catch {
        // A later notice or repair puts it right.
      }
    },

    reset() {
      cancel();
      lastStatus = -Infinity;
    },

    release() {
      cancel();
      environment.cancelTimeout(coalescing);
    },
  };
}
