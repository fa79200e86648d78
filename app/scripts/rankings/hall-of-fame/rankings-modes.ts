import type { RankingsMode } from './hall-of-fame-types';

/** In the order in which they follow each other. */
export const RANKINGS_MODES: readonly RankingsMode[] = [
  'scores',
  'survival',
  'elo',
  'coop',
  'community',
  'classic',
];

/** By what a record calls its mode. */
const RECORD_RANKINGS_MODES: ReadonlyMap<string, RankingsMode> = new Map([
  ['campaign', 'scores'],
  ['scores', 'scores'],
  ['versus', 'elo'],
  ['elo', 'elo'],
  ['coop', 'coop'],
  ['survival', 'survival'],
  ['classic', 'classic'],
]);

export const rankingsModeForRecord = (recordMode: string): RankingsMode | null =>
  RECORD_RANKINGS_MODES.get(recordMode) ?? null;

export const isRankingsMode = (mode: unknown): mode is RankingsMode =>
  RANKINGS_MODES.some((known) => known === mode);

/** The board so many places further on, around the end. */
export function rankingsModeBeside(mode: RankingsMode, step: number): RankingsMode {
  const count = RANKINGS_MODES.length;
  return RANKINGS_MODES[(RANKINGS_MODES.indexOf(mode) + step + count) % count]!;
}
