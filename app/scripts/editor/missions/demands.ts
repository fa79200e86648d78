import type { AuthoredMission } from '../../game/outcome/types';
import { editorCellType } from '../../rules/authored-cell-rules';
import {
  BLOCK_DEFS,
  type BlockDef,
  blockIdToIndex,
  blockIndexToId,
  NORMAL_BLOCK_COUNT,
  standardAppearanceRequiredCount,
  UNKNOWN_BLOCK_TYPE,
} from '../../rules/block-table';
import { SPECIAL_SPAWN_WEIGHTS } from '../../rules/special-spawn-odds';
import { MIN_BLOCK_VARIETY } from '../config/model';
import type { EditorLevelSettings } from '../document/types';

// What missions and secrets demand of the rest of a level: enough variety, and specials that really fall.

type MaybeMission = AuthoredMission | null | undefined;
type MaybeVariant = EditorLevelSettings | null | undefined;

const SPAWNABLE_SPECIALS: ReadonlySet<string> = new Set(SPECIAL_SPAWN_WEIGHTS.map(({ id }) => id));

/** The first of these that is a number other than 0, else the full variety. */
export function readVariety(...candidates: unknown[]): number {
  const read = candidates.map((value) => Number.parseInt(String(value), 10)).find(Boolean);
  return Math.min(NORMAL_BLOCK_COUNT, Math.max(MIN_BLOCK_VARIETY, read ?? NORMAL_BLOCK_COUNT));
}

/** Empty for a block that is no spawnable special. */
export function specialIdOf(def: BlockDef | undefined): string {
  const id = def?.special ?? def?.hazard ?? '';
  return SPAWNABLE_SPECIALS.has(id) ? id : '';
}

/** Older levels name the block by its type, as a number or as a text of digits. */
export function missionBlockIndex(mission: MaybeMission): number {
  if (mission?.kind !== 'block') return UNKNOWN_BLOCK_TYPE;
  const block = String(mission.blockIdx);
  return /^-?\d+$/.test(block) ? Number(block) : blockIdToIndex(block);
}

export const missionSpecialId = (mission: MaybeMission): string =>
  specialIdOf(BLOCK_DEFS[missionBlockIndex(mission)]);

export const missionSpecialIds = (missions: readonly AuthoredMission[]): Set<string> =>
  new Set(missions.map(missionSpecialId).filter(Boolean));

/** The smallest variety at which all the standard blocks among these types appear. */
export const varietyFor = (types: readonly number[]): number =>
  Math.max(MIN_BLOCK_VARIETY, ...types.map(standardAppearanceRequiredCount));

/** Of the pattern alone: rewards need not fall. */
export const secretTypes = (variant: MaybeVariant): number[] =>
  Object.values(variant?.secret?.pattern ?? {}).map(editorCellType);

/** In the order of their first use. */
export const secretSpecialIds = (variant: MaybeVariant): Set<string> =>
  new Set(
    secretTypes(variant)
      .map(blockIndexToId)
      .filter((id) => SPAWNABLE_SPECIALS.has(id)),
  );
