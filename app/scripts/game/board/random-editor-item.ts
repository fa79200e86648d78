/*
 * Picks a block type at random, in proportion to its weight, among the types that the level can
 * use. The selector first filters by what is permitted, then by the caller's exclusions, and
 * finally walks the running sum of weights up to the roll. The limits of the level are read anew
 * on each call, so one selector serves changing levels.
 */
import type { BlockType } from './types';

export interface RandomEditorItemDeps {
  weights: readonly (readonly [BlockType, number])[];
  types: readonly BlockType[];
  levelTimeMs(): number | null | undefined;
  isHourglassType(type: unknown): boolean;
  isUnlimitedTimeMs(timeMs: number | null | undefined): boolean;
  /** False refuses a type that the running game has no use for. */
  isAllowedType?(type: BlockType): boolean;
}

export interface RandomEditorItemOptions {
  excludeTypes?: ReadonlySet<BlockType> | readonly BlockType[] | null;
  random?(): number;
}

export type RandomEditorItemType = (options?: RandomEditorItemOptions) => BlockType;

/** The function answers an item for the running level, −1 when the level has use for none. */
export function createRandomEditorItemSelector(deps: RandomEditorItemDeps): RandomEditorItemType {
  return ({ excludeTypes, random = Math.random } = {}) => {
    const excluded = new Set(excludeTypes ?? []);
    const timeless = deps.isUnlimitedTimeMs(deps.levelTimeMs());
    const isAllowed = (type: BlockType): boolean =>
      deps.isAllowedType?.(type) !== false && !(timeless && deps.isHourglassType(type));

    const allowed = deps.weights.filter(([type]) => isAllowed(type));
    let candidates = allowed.filter(([type, weight]) => weight > 0 && !excluded.has(type));
    // Exclusions give way when they leave nothing, while the level's own limits stay in force.
    // Zero weights can come back here, which is why the total is tested next.
    if (candidates.length === 0) candidates = allowed;
    const total = candidates.reduce((sum, [, weight]) => sum + weight, 0);
    const firstAllowed = deps.types.find(isAllowed) ?? -1;
    if (!(total > 0)) return firstAllowed;

    // The clamp keeps the roll below the total, and NaN counts as 0. With weights 3 and 1, a
    // random value of 0.75 rolls 3: the first sum, 3, is not greater, so the second type wins.
    const roll = Math.min(0.999999999999, Math.max(0, Number(random()) || 0)) * total;
    let reached = 0;
    for (const [type, weight] of candidates) {
      reached += weight;
      if (reached > roll) return type;
    }
    return candidates.at(-1)?.[0] ?? firstAllowed;
  };
}
