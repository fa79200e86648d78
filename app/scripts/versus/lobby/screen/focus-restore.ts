import type { LobbyContext } from '../lobby-context';
import type { VersusLobbyView } from '../view/lobby-view';
import { all } from './screen-parts';

/** Notes the selected control before rows and slots are replaced. What it returns selects its successor. */
export function rememberFocus(
  { focus, state, challenges }: LobbyContext,
  screen: VersusLobbyView,
): () => void {
  const before = focus.selected();
  if (!before) return () => {};
  const { uid, action } = before.dataset;
  const first = (scope: Element | null | undefined) => focus.controls(scope ?? null)[0];
  const isSame = ({ dataset }: HTMLElement) => dataset.uid === uid && dataset.action === action;
  /** "Start" rather than "Cancel challenge": the next press must take nothing back. */
  const roomFallback = () => {
    const controls = focus.controls(screen.$('.vs-room-challenge'));
    return controls.find(({ dataset }) => dataset.action === 'challenge-start') ?? controls[0] ?? screen.back;
  };

  if (screen.roomSlots.contains(before)) {
    const slot = [...screen.roomSlots.children].findIndex((node) => node.contains(before));
    return () => {
      // A control that waits for the service stays selected: the next press mustn't land on "Cancel challenge".
      const candidates = challenges.busy()
        ? all(screen.roomSlots, 'button')
        : focus.controls(screen.roomSlots);
      focus.reselect(candidates.find(isSame) ?? first(screen.roomSlots.children[slot]) ?? roomFallback());
    };
  }

  if (screen.list.contains(before) || screen.message.contains(before)) {
    const index = [...screen.list.children].findIndex((row) => row.contains(before));
    // The marks of a row carry no id of their own.
    const player = before.closest<HTMLElement>('.vs-player')?.dataset.uid;
    return () => {
      const rows = all(screen.list, '.vs-player');
      const ofPlayer = focus.controls(rows.find((row) => row.dataset.uid === player) ?? null);
      focus.reselect(
        ofPlayer.find(isSame) ??
          ofPlayer[0] ??
          first(rows[index]) ??
          first(screen.list) ??
          first(screen.message) ??
          all(screen.root, `[data-view="${state.view}"]`)[0],
      );
    };
  }

  return () => {
    if (focus.selected() !== before || focus.enabled(before)) return;
    const waitsForService =
      before.closest('.vs-room-challenge') && !before.closest('[hidden]') && challenges.busy();
    if (!waitsForService) focus.reselect(before.closest('.vs-room') ? roomFallback() : focus.controls()[0]);
  };
}
