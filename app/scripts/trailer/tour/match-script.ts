/*
 * Lays out the staged match as a row of timers, all set at once. The rival's moves are invented
 * packets handed to receiveAttack, while the player's cards are used through the inventory ports.
 * Timers aren't cleared here; each one asks when it fires whether the tour is still current.
 */
import type { TourContext } from '../trailer-types';
import type { MatchScriptPorts } from './tour-ports';

export const TRAILER_VS_CARDS: readonly string[] = Object.freeze([
  'vs_parasite_swarm',
  'vs_wallup',
  'vs_piece_rain',
  'vs_hallucinations',
  'vs_magic_mirror',
]);

export const MATCH_SCRIPT_MS = 20_000;
const CARDS_END_MS = 19_500;
const CARD_RETRY_MS = 100;

/** Blow for blow: the rival's attacks are made up, the player's cards are really played. */
export function scheduleMatchScript(
  api: MatchScriptPorts,
  context: TourContext,
  receiveAttack: (attack: object) => unknown,
): void {
  // Half a second short of the script's length, so that card retries end before the stage does.
  const deadline = api.now() + CARDS_END_MS;

  function after(ms: number, act: () => unknown): void {
    context.timeout(() => context.isCurrent() && act(), ms);
  }

  // The fields come last, so an id among them replaces the random one; invade() needs this for its
  // portal.
  const incoming = (kind: string, fields: object) => receiveAttack({ id: api.randomUUID(), kind, ...fields });

  // The place is looked up on each try, since the inventory may have shifted. A card that isn't
  // there is given up; one that was refused is tried again after 100 ms.
  function playCard(id: string): void {
    if (api.now() > deadline) return;
    const index = api.items().indexOf(id);
    if (index >= 0 && !api.useItem(index)) after(CARD_RETRY_MS, () => playCard(id));
  }

  // One portal and one piece, tied together by the shared ids. Started at 13,700 ms, the piece
  // enters at 14,500, is steered at 15,100 and drops at 16,200, ahead of the card at 17,400.
  function invade(): void {
    const portalId = api.randomUUID();
    const piece = { portalId, pieceId: api.randomUUID() };
    incoming('invasion_open', { id: portalId, portalId, maxPieces: 1 });
    after(800, () => incoming('invasion_piece', { ...piece, typeId: 'bomb', row: 5, side: 'right' }));
    after(1400, () => incoming('invasion_control', { ...piece, action: 'target_col', col: 3 }));
    after(2500, () => incoming('invasion_control', { ...piece, action: 'hard_drop' }));
  }

  after(700, () => incoming('parasite_swarm', { boosted: true }));
  after(2300, () => playCard('vs_wallup'));
  after(4600, () => incoming('wallup', { wallRows: api.wallRows(2) }));
  after(6900, () => playCard('vs_piece_rain'));
  after(9100, () => incoming('hallucinations', { durationSeconds: 15 }));
  after(11_500, () => playCard('vs_parasite_swarm'));
  after(13_700, invade);
  after(17_400, () => playCard('vs_hallucinations'));
}
