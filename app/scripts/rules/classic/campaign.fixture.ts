/*
 * Builds the smallest campaign that validation accepts, with the given fields replacing the
 * defaults in every world. They are cloned for each level, so changing one world leaves the others
 * alone.
 */
import type { ClassicBoard, ClassicCampaign, ClassicLevel } from './campaign-file.ts';

export const emptyClassicBoard = (): ClassicBoard =>
  Array.from({ length: 10 }, () => new Array<number>(8).fill(0));

/** Four worlds of one level each, all alike. */
export const smallClassicCampaign = (level: Partial<ClassicLevel> = {}): ClassicCampaign => ({
  version: 1,
  worlds: [1, 2, 3, 4].map((id) => ({
    id,
    levels: [
      {
        timer: 65,
        target: 10,
        spawnColumn: 3,
        pool: 5,
        boards: [emptyClassicBoard(), emptyClassicBoard()],
        ...structuredClone(level),
      },
    ],
  })),
});
