import { findStartScreen } from '../../menu/child-screens';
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
  signal.addEventListener('abort', () => observer.disconnect());
}

/** Says, often more than once, whether a challenge room or a game has taken over the start screen. */
export function watchSuspension(page: Watching, report: (suspended: boolean) => void): void {
  const { window, document, signal } = page;
  const startScreen = findStartScreen(document);
  let roomActive = false;
  let matchStarting = false;
  let enteredMatch = false;

  function syncSuspension(): void {
    const inGameplay =
      startScreen?.style.display === 'none' || document.body.matches('.versus-mode, .coop-mode');
    if (inGameplay) matchStarting = false;
    else if (enteredMatch) roomActive = false;
    enteredMatch = inGameplay;
    report(roomActive || matchStarting || inGameplay);
  }

  function onRoom(event: Event): void {
    roomActive = Boolean((event as Event & { detail?: { active?: boolean } | null }).detail?.active);
    syncSuspension();
  }

  function onMatchStarting(): void {
    roomActive = false;
    matchStarting = true;
    syncSuspension();
  }

  window.addEventListener('quorravel:challenge-room', onRoom, { signal });
  window.addEventListener('quorravel:challenge-started', onMatchStarting, { signal });
  if (startScreen) watchAttribute(page, startScreen, 'style', syncSuspension);
  watchAttribute(page, document.body, 'class', syncSuspension);
}
