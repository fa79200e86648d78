import type { ScoreRow } from './record-types';

/** Also the board of a record that names none. */
export const CAMPAIGN_BOARD = 'campaign';
const SURVIVAL_BOARD = 'survival';

export const boardOf = ({ worldId }: Pick<ScoreRow, 'worldId'>): string => worldId || CAMPAIGN_BOARD;

const numberOf = (value: unknown): number => Number(value) || 0;

/** The best first. Of equal ones the older leads; who survived longer leads before that. */
export function inBoardOrder(worldId: string, rows: readonly ScoreRow[]): ScoreRow[] {
  const isSurvival = worldId === SURVIVAL_BOARD;
  return [...rows].sort(
    (a, b) =>
      numberOf(b.score) - numberOf(a.score) ||
      (isSurvival ? numberOf(b.durationSeconds) - numberOf(a.durationSeconds) : 0) ||
      numberOf(a.createdAt) - numberOf(b.createdAt),
  );
}
