import { specialIdOf, specialTiles } from '../config/specials/tiles';
import { enclosing } from '../events';
import { chipsOf, missionList } from '../missions/chip-record';
import { findAll, findOne, isUsable, MISSION_CHIP, SPECIAL_TILE } from './elements';

/** The buttons on a mission and on a special, by what they do. */
const PARTS = ['.chip-edit', '.chip-remove', '[data-prob-delta="-1"]', '[data-prob-delta="1"]'];

export const missionPlace = (element: Element): number =>
  chipsOf(missionList(element.ownerDocument)).findIndex((chip) => chip.contains(element));

/** The same special, or the mission that now has this place; without any, what adds one. */
function ownerNow({ ownerDocument }: Element, tile: HTMLElement | null, place: number): HTMLElement | null {
  if (tile)
    return specialTiles(ownerDocument).find((other) => specialIdOf(other) === specialIdOf(tile)) ?? null;
  const chips = chipsOf(missionList(ownerDocument));
  return chips[place] ?? chips.at(-1) ?? ownerDocument.getElementById('cfg-add-mission');
}

/**
 * Who gets the highlight of a control that was taken away, drawn anew or hidden: its like, then its neighbour, then
 * the last of the stops before it. `place` is that of its mission.
 */
export function successorOf(
  element: HTMLElement,
  stops: readonly HTMLElement[],
  place: number,
): HTMLElement | null {
  const tile = enclosing(element, SPECIAL_TILE);
  if (!tile && !enclosing(element, MISSION_CHIP)) {
    return stops.slice(0, Math.max(0, stops.indexOf(element))).findLast(isUsable) ?? null;
  }
  const owner = ownerNow(element, tile, place);
  if (!owner) return null;
  const part = PARTS.find((selector) => element.matches(selector));
  const parts = part ? [findOne(owner, part), ...findAll(owner, 'button')] : [];
  return [...parts, owner].find(isUsable) ?? null;
}
