/*
 * Renews presence and repairs statuses on two intervals, with one early sync shortly after the
 * start. A page that comes back into view, regains its connection or is restored catches up at
 * once, while going offline stops the socket and leaving withdraws the session. The returned
 * function ends the listeners through one shared signal and the timers through their handles.
 */
import type { LobbyContext } from './lobby-context';
import { PRESENCE_LEASE_MS } from './lobby-session';
import { STATUS_CHECK_MS } from './players/friend-statuses';

const FIRST_SYNC_MS = 3000;

/** Keeps presence and statuses alive for as long as the page is. Returns the release. */
export function startLobbyUpkeep({
  bridge: { environment },
  session,
  statuses,
  socket,
}: LobbyContext): () => void {
  const { window, document } = environment;
  const listeners = new AbortController();
  const { signal } = listeners;

  function catchUp(): void {
    void session.syncSession(true);
    // A hidden page skips this, as refreshStatuses returns without asking while the document is
    // hidden.
    if (!document.hidden) statuses.scheduleSync();
  }

  const presence = environment.startInterval(() => void session.syncSession(), PRESENCE_LEASE_MS);
  const repair = environment.startInterval(() => statuses.repair(socket.connected()), STATUS_CHECK_MS);
  const firstSync = environment.startTimeout(() => void session.syncSession(), FIRST_SYNC_MS);
  document.addEventListener('visibilitychange', catchUp, { signal });
  window.addEventListener('online', catchUp, { signal });
  window.addEventListener('offline', () => socket.stop(), { signal });
  // A first load also fires pageshow, but with persisted false; firstSync serves that case.
  window.addEventListener('pageshow', ({ persisted }) => persisted && catchUp(), { signal });
  window.addEventListener('pagehide', session.withdraw, { signal });

  return () => {
    listeners.abort();
    environment.cancelInterval(presence);
    environment.cancelInterval(repair);
    environment.cancelTimeout(firstSync);
  };
}
