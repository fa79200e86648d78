/*
 * Checks the special-block settings of an imported package and returns a fresh, normalised copy.
 * The loop follows the game's own table of specials, so each id listed there must be present,
 * while ids unknown to it are ignored and never reach the result. The percentages are summed on
 * the way, and the total is then held against 100 and against the declared chance.
 */
import { SPECIAL_SPAWN_WEIGHTS } from '../../rules/special-spawn-odds';
import { _editorJsonImportNumber, demand, type Fields, numberOf } from './fields';

const ROUNDING_SLACK = 0.0001;
/** How far the declared chance may be from the sum. */
const CHANCE_SLACK = 0.1001;

const isObject = (value: unknown): value is Fields => typeof value === 'object' && value !== null;

export function _editorJsonImportSpecials(
  source: Fields,
  label: string,
  roundPercent: (value: number) => number,
) {
  const { allowedSpecials: switches, specialSpawnPercents: percents } = source;
  demand(isObject(switches) && isObject(percents), `${label}: missing special block configuration`);

  const allowedSpecials: Record<string, boolean> = {};
  const specialSpawnPercents: Record<string, number> = {};
  // Cut to one decimal after each step so that float error cannot pile up: 0.1 + 0.2 gives
  // 0.30000000000000004 and is kept as 0.3.
  let sum = 0;
  for (const { id } of SPECIAL_SPAWN_WEIGHTS) {
    const allowed = switches[id];
    demand(typeof allowed === 'boolean', `${label}: allowedSpecials.${id} must be boolean`);
    const given = _editorJsonImportNumber(percents[id], `${label} specialSpawnPercents.${id}`, {
      min: 0,
      max: 100,
      integer: false,
    });
    const percent = roundPercent(given);
    demand(
      Math.abs(given - percent) <= ROUNDING_SLACK,
      `${label}: ${id} probability must use at most one decimal`,
    );
    demand(allowed || percent === 0, `${label}: inactive special "${id}" must have 0%`);
    allowedSpecials[id] = allowed;
    specialSpawnPercents[id] = percent;
    // Not by roundPercent, which would hide a sum above 100.
    sum = Math.round((sum + percent) * 10) / 10;
  }

  demand(sum <= 100 + ROUNDING_SLACK, `${label}: special probabilities exceed 100%`);
  // With a sum of 12.1 a declared 12 passes; with 12.2 it does not.
  demand(
    Math.abs(numberOf(source.specialSpawnChance) - sum) <= CHANCE_SLACK,
    `${label}: specialSpawnChance does not match the probability sum`,
  );
  return { allowedSpecials, specialSpawnPercents, specialSpawnChance: Math.round(sum) };
}
