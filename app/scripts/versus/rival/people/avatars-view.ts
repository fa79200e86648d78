/*
 * Draws the watched rival's portrait between up to two neighbours and wires the clicks on the
 * portraits and switch buttons. `render` turns the challenge into a list of rivals and stops if a
 * signature of what it shows equals the last one drawn. Otherwise it picks the rival to show,
 * fills or empties the three seats, sets up the switches, and then calls for the stats and the
 * quick messages. Places are not part of the signature, so a changed place reaches the badges
 * through `syncPlacementBadges`. The signature is the only state kept between calls.
 */
import { formatElo } from '../../../rules/versus/elo-format';
import type { Challenge } from '../../../rules/wire/challenge';
import { participantCard } from './participant-name';
import {
  allPortraits,
  emptyPortrait,
  fillPortrait,
  PORTRAIT,
  pictureOf,
  type Rival,
  showPlace,
} from './portrait';

export interface VersusOpponentAvatarsDeps {
  document: Document;
  getLocalUserId(): string | null | undefined;
  getSelectedOpponentId(): string | null | undefined;
  watchOpponent(id: string): unknown;
  /** The player's piece is on its way into a rival's board, and the view stays on that rival. */
  isInvasionOutbound(): boolean;
  getLanguage(): string;
  getPlacement(playerId: string): { place: number } | null | undefined;
  /** −1 to the previous rival, 1 to the next. */
  switchOpponent(direction: number): unknown;
  playAdvanceSound(): void;
  renderStats(): void;
  restoreQuickMessages(): void;
}

/** The watched rival's portrait between those of the neighbours, with their places. */
export interface VersusOpponentAvatarsView {
  /** Cheap while nothing that it shows has changed: it is called for every board sample. */
  render(challenge: Challenge | null | undefined): void;
  syncPlacementBadges(challenge: Challenge | null | undefined): void;
  /** Takes the click actions away; the next `render` draws everything again. */
  release(): void;
}

const SWITCH = '.versus-opponent-switch';

/** In the match's order. */
function rivalsOf(challenge: Challenge | null | undefined, ownId: string | null | undefined): Rival[] {
  // A player without a card is left out, and so is the local player. Any status but 'alive' counts
  // as out.
  return (challenge?.match?.players ?? []).flatMap(({ id, status }) => {
    const card = participantCard(challenge, id);
    return card && id !== ownId ? [{ card, alive: status === 'alive' }] : [];
  });
}

function rivalToShow(rivals: Rival[], selectedId: string): Rival | undefined {
  const selected = rivals.find(({ card }) => card.id === selectedId);
  // A living selection wins, then the first living rival. If nobody lives, the selection stays,
  // and an unknown one gives way to the first rival. With a, b and c, and the selected a out, b is
  // shown.
  return selected?.alive ? selected : (rivals.find(({ alive }) => alive) ?? selected ?? rivals[0]);
}

/** Left and right. Three rivals stand in a ring, two in a row. */
function neighbours(rivals: Rival[], shown: Rival): [Rival | undefined, Rival | undefined] {
  const at = rivals.indexOf(shown);
  // In a row, index −1 or one past the end gives undefined, which empties that seat. In the ring
  // of a, b and c with a shown, `at(-1)` puts c on the left and index 1 puts b on the right.
  return rivals.length < 3
    ? [rivals[at - 1], rivals[at + 1]]
    : [rivals.at(at - 1), rivals[(at + 1) % rivals.length]];
}

export function createVersusOpponentAvatarsView(deps: VersusOpponentAvatarsDeps): VersusOpponentAvatarsView {
  const { document } = deps;
  let drawnSignature = '';

  function findPanel() {
    const panel = document.querySelector<HTMLElement>('.versus-opponent-stats');
    const [center, left, right] = ['center', 'left', 'right'].map((slot) =>
      panel?.querySelector<HTMLButtonElement>(`${PORTRAIT}.is-${slot}`),
    );
    const name = panel?.querySelector('.versus-opponent-stats-name');
    // All or nothing: with one element missing, `render` returns before it stores a signature, so
    // a later call still draws once the panel is complete.
    return panel && center && left && right && name ? { panel, center, left, right, name } : null;
  }

  function seat(portrait: HTMLButtonElement, rival: Rival | undefined, pressed: boolean, click: () => void) {
    if (rival) fillPortrait(portrait, rival, { pressed, elo: formatElo(rival.card.elo, deps.getLanguage()) });
    else emptyPortrait(portrait);
    // Null also takes away the click of whoever sat here before.
    portrait.onclick = rival?.alive ? click : null;
    showPlace(portrait, rival && deps.getPlacement(rival.card.id)?.place);
  }

  function renderSwitches(panel: HTMLElement, multiple: boolean, locked: boolean): void {
    for (const button of panel.querySelectorAll<HTMLButtonElement>(SWITCH)) {
      button.hidden = false;
      button.disabled = !multiple || locked;
      button.setAttribute('aria-disabled', String(button.disabled));
      button.onclick = multiple ? () => void deps.switchOpponent(Number(button.dataset.direction)) : null;
    }
  }

  function render(challenge: Challenge | null | undefined): void {
    const parts = findPanel();
    if (!parts) return;
    const rivals = rivalsOf(challenge, deps.getLocalUserId());
    const selectedId = deps.getSelectedOpponentId() ?? '';
    const locked = deps.isInvasionOutbound();
    // Whatever `render` comes to show must be listed here too, or a change in it alone would not
    // be drawn.
    const signature = JSON.stringify([
      challenge?.id ?? '',
      selectedId,
      deps.getLanguage(),
      locked,
      rivals.map(({ card, alive }) => [card.id, alive, card.name, pictureOf(card), card.elo]),
    ]);
    if (signature === drawnSignature) return;
    drawnSignature = signature;

    const { panel, center, left, right, name } = parts;
    const shown = rivalToShow(rivals, selectedId);
    panel.hidden = !shown;
    if (!shown) return;
    // The selection follows the portrait when the selected rival is out or unknown. If it changes
    // here, the stored signature still holds the old id, so the next `render` draws once more.
    if (shown.alive && shown.card.id !== selectedId) deps.watchOpponent(shown.card.id);

    const multiple = rivals.filter(({ alive }) => alive).length > 1;
    panel.classList.toggle('has-multiple-targets', multiple);
    panel.classList.toggle('is-invasion-view-locked', locked);

    const watch = (rival: Rival | undefined) => () => {
      // Asked again at the click, because an invasion may have started since this portrait was
      // drawn.
      if (!rival || deps.isInvasionOutbound()) return;
      deps.watchOpponent(rival.card.id);
      render(challenge);
      deps.playAdvanceSound();
    };
    const [before, after] = neighbours(rivals, shown);
    seat(center, shown, true, () => void deps.switchOpponent(1));
    seat(left, before, false, watch(before));
    seat(right, after, false, watch(after));
    name.textContent = shown.card.name ?? '';
    renderSwitches(panel, multiple, locked);
    deps.renderStats();
    // Comes after the seats: `fillPortrait` removes the bubbles of a portrait that changes its
    // player, and they can find their sender again only by the new `data-uid`.
    deps.restoreQuickMessages();
  }

  function syncPlacementBadges(challenge: Challenge | null | undefined): void {
    for (const portrait of allPortraits(document)) {
      // Goes by the player written on each portrait, not by the order of the match. A hidden
      // portrait matches nobody, so its badge is hidden as well.
      const player = challenge?.match?.players.find(
        ({ id }) => !portrait.hidden && id === portrait.dataset.uid,
      );
      showPlace(portrait, player && deps.getPlacement(player.id)?.place);
    }
  }

  function release(): void {
    // Clicks are set only while drawing. Without this reset an unchanged match would be skipped
    // and the buttons would stay without their actions.
    drawnSignature = '';
    for (const button of document.querySelectorAll<HTMLElement>(`${PORTRAIT}, ${SWITCH}`))
      button.onclick = null;
  }

  return { render, syncPlacementBadges, release };
}
