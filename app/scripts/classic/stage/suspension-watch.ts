/*
 * Folds several signs from the page into one boolean. Attribute observers and two window events
 * lead to the same function, which combines the current DOM with three remembered flags and
 * reports the result. Unchanged results are reported too, so the receiver has to compare them with
 * its own state. The caller's signal ends the listeners and the observers together.
 */
import { findStartScreen } from '../../menu/child-screens';
import { LOBBY_OPEN } from '../../runtime/start-screen';
import type { ClassicStageDeps } from './stage-types';

type Watching = Pick<ClassicStageDeps, 'window' | 'document'> & { signal: AbortSignal };

export function watchAttribute(
  { window, signal }: Watching,
  element: Element,
  name: string,
  check: () => void,
): void {
  const observer = new window.MutationObserver(check);
  observer.observe(element, { attributes: true, attributeFilter: [name] });
  // A MutationObserver takes no signal, so it is disconnected by hand. The signal must still be
  // live here, since one that has already aborted fires no event.
  signal.addEventListener('abort', () => observer.disconnect());
}

/** Says, often more than once, whether the lobby, a challenge room or a game has taken over the start screen. */
export function watchSuspension(page: Watching, report: (suspended: boolean) => void): void {
  const { window, document, signal } = page;
  const startScreen = findStartScreen(document);
  let roomActive = false;
  let matchStarting = false;
  let enteredMatch = false;

  function syncSuspension(): void {
    const inGameplay =
      startScreen?.style.display === 'none' || document.body.matches('.versus-mode, .coop-mode');
    // `enteredMatch` still holds the previous call's answer here, so the room flag falls only on
    // the step out of gameplay. Updating it before this test would lose that step.
    if (inGameplay) matchStarting = false;
    else if (enteredMatch) roomActive = false;
    enteredMatch = inGameplay;
    const inLobby = startScreen?.classList.contains(LOBBY_OPEN) ?? false;
    report(inLobby || roomActive || matchStarting || inGameplay);
  }

  function onRoom(event: Event): void {
    roomActive = Boolean((event as Event & { detail?: { active?: boolean } | null }).detail?.active);
    syncSuspension();
  }

  function onMatchStarting(): void {
    roomActive = false;
    // Bridges the time between the announcement and the first sign of gameplay in the DOM. Without
    // it, a false could be reported in between and the cabinet would come back for a moment.
    matchStarting = true;
    syncSuspension();
  }

  window.addEventListener('quorravel:challenge-room', onRoom, { signal });
  window.addEventListener('quorravel:challenge-started', onMatchStarting, { signal });
  if (startScreen)
    for (const name of ['style', 'class']) watchAttribute(page, startScreen, name, syncSuspension);
  watchAttribute(page, document.body, 'class', syncSuspension);
  // The lobby may have opened while the cabinet's code was on its way.
  syncSuspension();
}
