/*
 * Shows in the open card dialog which card each player points at, with a line that names the
 * chooser. Each render works from the whole roster and all indexes: it finds or creates a pointer
 * for every player, places it under the card and removes those it did not use. Nothing is
 * remembered between calls except the elements themselves, which are found again by their class
 * names, so rendering the same input twice adds nothing.
 */
import { type PlayerRoster, playerColor, playerPieceAsset } from '../../../rules/versus/player-pieces';

interface PointingPlayer {
  id: string;
  name?: string;
  displayName?: string;
}

export interface PointingRoster extends PlayerRoster {
  host?: PointingPlayer | null;
  participants?: readonly (PointingPlayer | null)[];
}

const ENGLISH = { chooser: 'Choosing', hint: 'Use the arrows to suggest a card' };
const LABELS: Readonly<Record<string, typeof ENGLISH>> = {
  es: { chooser: 'Elige', hint: 'Señala tu recomendación con las flechas' },
  zh: { chooser: '选择者', hint: '使用方向键推荐卡牌' },
};

const MAX_PLAYERS = 4;
/** Pixels between two who point at the same card, and what they leave free of its width. */
const MAX_SPACING = 92;
const CARD_MARGIN = 16;

/**
 * An empty name falls through like a missing one; a player at index 1 without either name becomes
 * `P2`.
 */
const nameOf = (player: PointingPlayer | undefined, index: number): string =>
  player?.name || player?.displayName || `P${index + 1}`;

/** Both breathe in one rhythm, whenever the line was added. */
function breatheWith(title: Element, status: Element): void {
  // `getAnimations` is called only where it exists; without an animation on both elements there is
  // nothing to align.
  const [own] = status.getAnimations?.() ?? [];
  const lead = title.getAnimations?.().at(-1);
  if (!own || !lead) return;
  // The start time is copied once both animations are ready, because a pending one may not have
  // its start time yet.
  Promise.all([own.ready, lead.ready]).then(
    () => {
      own.startTime = lead.startTime;
    },
    () => {
      // The dialog has closed meanwhile.
    },
  );
}

function showStatus(dialog: HTMLElement, text: string): void {
  const title = dialog.querySelector('.xp-dialog-title');
  let status = dialog.querySelector('.coop-choice-status');
  if (!status) {
    status = dialog.ownerDocument.createElement('p');
    status.className = 'coop-choice-status';
    title?.after(status);
  }
  status.textContent = text;
  if (title) breatheWith(title, status);
}

function pointerOf(row: Element, index: number): HTMLElement {
  // Looks in this row only. A player who moves to a card in another row gets a new pointer there,
  // and the old one is removed as stale.
  const present = row.querySelector<HTMLElement>(`.coop-choice-pointer.player-${index}`);
  if (present) return present;
  const pointer = row.ownerDocument.createElement('div');
  pointer.className = `coop-choice-pointer player-${index}`;
  pointer.innerHTML = '<img alt="" draggable="false"><span></span>';
  return row.appendChild(pointer);
}

/** Stands each player's chess piece under the card that they point at. `indexes` are cards, by player. */
export function renderCoopCardPointers(
  document: Document,
  challenge: PointingRoster | null,
  owner: number,
  indexes: readonly number[],
  language: string,
): void {
  const dialog = document.getElementById('xp-modal');
  if (!dialog) return;
  dialog.classList.add('coop-shared-choice');
  // The host comes first and empty places are dropped before counting, so `owner` and `indexes`
  // must number the players in this same order.
  const players = [challenge?.host, ...(challenge?.participants ?? [])]
    .flatMap((player) => player ?? [])
    .slice(0, MAX_PLAYERS);
  // Only the first two letters count: `es-MX` reads as `es`, and a language without an entry gets
  // English.
  const { chooser, hint } = LABELS[language.slice(0, 2)] ?? ENGLISH;
  showStatus(dialog, `${chooser}: ${nameOf(players[owner], owner)}   ${hint}`);

  // A player who has not pointed yet stands with the chooser, or at the first card if the chooser
  // has no index either.
  const pointed = players.map((_, index) => indexes[index] ?? indexes[owner] ?? 0);
  const cards = dialog.querySelectorAll<HTMLElement>('.xp-card');
  // Every pointer counts as stale until a player claims it below. One whose card is missing or
  // hidden is never claimed and goes at the end.
  const stale = new Set(dialog.querySelectorAll('.coop-choice-pointer'));
  for (const [index, player] of players.entries()) {
    const card = cards[pointed[index]];
    if (!card?.parentElement || card.hidden) continue;
    const pointer = pointerOf(card.parentElement, index);
    stale.delete(pointer);
    pointer.classList.toggle('is-chooser', index === owner);
    pointer.dataset.card = String(pointed[index]);
    pointer.dataset.color = playerColor(challenge, player.id);
    pointer.querySelector('img')?.setAttribute('src', playerPieceAsset(challenge, player.id));
    pointer.querySelector('span')?.replaceChildren(nameOf(player, index));

    const beside = [...pointed.keys()].filter((other) => pointed[other] === pointed[index]);
    // On a card 200 wide, two players get min(92, 184 / 2) = 92 and stand at -46 and +46 from its
    // centre. Three get about 61 and stand at -61, 0 and +61.
    const spacing = Math.min(MAX_SPACING, (card.offsetWidth - CARD_MARGIN) / beside.length);
    const offset = (beside.indexOf(index) - (beside.length - 1) / 2) * spacing;
    pointer.style.left = `${card.offsetLeft + card.offsetWidth / 2 + offset}px`;
  }
  for (const pointer of stale) pointer.remove();
}
