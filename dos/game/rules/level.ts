/** The level being played: its entry of LEVELS.DAT, as it stands in the file. */
import {
  CLASSIC_COLUMNS,
  CLASSIC_DEFAULT_SPEED,
  CLASSIC_ROWS,
  LEVEL_ENTRY_BYTES,
} from '../../../app/scripts/rules/classic/dos-formats.ts';

export const levelEntry = new Uint8Array(LEVEL_ENTRY_BYTES);

/** 0 for a level without a clock. */
export function levelSeconds(): number {
  return levelEntry[0];
}

export function levelTarget(): number {
  return levelEntry[2];
}

export function levelSpawnColumn(): number {
  return levelEntry[4];
}

/** The tiles 1 to this fall: so skulls come from 9 on, bombs from 13, and at the very end stones, ice and bricks. */
export function levelPool(): number {
  return levelEntry[6];
}

export function levelSpeed(): number {
  return levelEntry[7] || CLASSIC_DEFAULT_SPEED;
}

export function levelTile(player: number, column: number, row: number): number {
  return levelEntry[8 + (player * CLASSIC_ROWS + row) * CLASSIC_COLUMNS + column];
}
