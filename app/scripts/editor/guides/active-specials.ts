import type { SpecialPercents } from '../config/model';
import { isActiveTile, specialIdOf, specialTiles, tilePercent } from '../config/specials/tiles';

export interface ActiveSpecialsSources {
  document: Document;
  /** The selected level's active specials, as it stores them. */
  configuredSpecialPercents(): SpecialPercents;
  roundSpecialPercent(value: unknown): number;
}

/** What the panel's tiles say, and without any the level. Specials at 0 % are among them. */
export function activeSpecials(sources: ActiveSpecialsSources): SpecialPercents {
  const tiles = specialTiles(sources.document).filter(isActiveTile);
  const percents =
    tiles.length > 0
      ? tiles.map((tile) => [specialIdOf(tile), tilePercent(tile)] as const)
      : Object.entries(sources.configuredSpecialPercents());
  return Object.fromEntries(percents.map(([id, percent]) => [id, sources.roundSpecialPercent(percent)]));
}
