/*
 * Decides whether luck picks the next piece and which type it then is. One draw is held against a
 * chance that grows with the cards; after that the sources are tried in a fixed order, from a
 * level special through a type that links on the board and a type that missions want to a type
 * lying on top, and the first answer wins. Links are judged by putting a trial piece into the live
 * grid, asking the match detector and restoring the slot. Nothing is remembered between calls:
 * grid, missions and random numbers are read through the dependencies when needed.
 */
import type { MatchKind } from '../../../rules/link-scoring';
import type { Mission } from '../../outcome/types';
import type { NextPieceChoice } from '../../piece/types';
import type { BlockType, BoardCell, Grid, MatchGroup } from '../types';
import type { SpecialRollEntry } from './special-spawn-rules';

export const BASE_PICK_CHANCE = 0.2;
export const EXTRA_CARD_BONUS = 0.1;
export const MAX_PICK_CHANCE = 0.4;
export const LUCK_MAX_STACKS = 3;
/** Added to a container's chance of hiding something, for each luck card that counts. */
export const LUCK_HIDDEN_REWARD_TOTAL_BONUS_PER_CARD = 0.01;
/** Fewer cells than this give luck nothing to work with. */
export const MIN_BOARD_BLOCKS = 8;
export const MISSION_SPECIFIC_BONUS_CHANCE = 0.35;

export interface LuckSpawnRulesDeps {
  getCardCount(): number;
  getGrid(): Grid;
  getCols(): number;
  getRows(): number;
  getMissions(): readonly Mission[];
  activeTypeCount(): number;
  configuredStandardTypes(typeCount: number): readonly BlockType[];
  blockIdToIndex(id: unknown): BlockType;
  anchoredMatchGroup(row: number, col: number): MatchGroup | null;
  matchKind(size: number): MatchKind;
  specialRollPool(): readonly SpecialRollEntry[];
  weightedSpecialType(entries: readonly SpecialRollEntry[], random: () => number): BlockType;
  random(): number;
  normalBlockCount: number;
  skullType: BlockType;
  bombType: BlockType;
  portalType: BlockType;
  hookType: BlockType;
}

export type ExcludedTypes = ReadonlySet<BlockType> | readonly BlockType[] | null | undefined;

export interface BoardCountOptions {
  excluded?: ExcludedTypes;
  /**
   * Null or undefined sets no limit, while an empty list lets nothing be counted.
   */
  onlyTypes?: ExcludedTypes;
  /** Only the topmost cell of each column. */
  accessibleOnly?: boolean;
}

export interface LuckSpawnRules {
  pickChance(): number;
  /** How many cells of each type lie on the board, in the order in which the types are met. */
  boardCounts(options?: BoardCountOptions): Map<BlockType, number>;
  /** How much the missions want the best link that a piece of this type would make. */
  bestVisibleLinkWeight(type: BlockType): number;
  /** A choice that fits the board, or null when luck stays out of it. */
  randomChoice(options?: { excluded?: ExcludedTypes }): NextPieceChoice | null;
}

const KIND_SIZE: Record<MatchKind, number> = { simple: 1, double: 2, triple: 3 };

const isOpen = (mission: Mission): boolean => mission.completed < mission.count;

export function createLuckSpawnRules(deps: LuckSpawnRulesDeps): LuckSpawnRules {
  const linkingSpecials: ReadonlySet<BlockType> = new Set([
    deps.skullType,
    deps.bombType,
    deps.portalType,
    deps.hookType,
  ]);
  const isMatchable = (type: BlockType): boolean =>
    (type >= 0 && type < deps.normalBlockCount) || linkingSpecials.has(type);

  const openMissions = (): Mission[] => deps.getMissions().filter(isOpen);
  const missionType = (mission: Mission): BlockType => Math.trunc(deps.blockIdToIndex(mission.blockIdx));

  function pickChance(): number {
    const cards = deps.getCardCount();
    if (!(cards > 0)) return 0;
    const stacks = Math.min(LUCK_MAX_STACKS, cards);
    // One card gives 0.2, two give 0.3, three or more give 0.4.
    return Math.min(MAX_PICK_CHANCE, BASE_PICK_CHANCE + Math.max(0, stacks - 1) * EXTRA_CARD_BONUS);
  }

  function eligibleTypes(excluded: ExcludedTypes): Set<BlockType> {
    const out = new Set(excluded ?? []);
    return new Set(deps.configuredStandardTypes(deps.activeTypeCount()).filter((type) => !out.has(type)));
  }

  // Goes down from the top to the first filled cell. An empty column yields the row count, so one
  // less is the floor; a full column yields 0, so one less is no row at all.
  function topRow(col: number): number {
    const grid = deps.getGrid();
    const rows = deps.getRows();
    let row = 0;
    while (row < rows && !grid[row]?.[col]) row++;
    return row;
  }

  function boardCounts({
    excluded,
    onlyTypes,
    accessibleOnly = true,
  }: BoardCountOptions = {}): Map<BlockType, number> {
    const grid = deps.getGrid();
    const rows = deps.getRows();
    const cols = deps.getCols();
    const eligible = eligibleTypes(excluded);
    const wanted = onlyTypes ? new Set(onlyTypes) : null;
    const counts = new Map<BlockType, number>();
    const count = (cell: BoardCell | null | undefined) => {
      // Fixed cells and types outside the eligible standard ones are left out. On top of a column
      // they still hide what lies beneath, so that column adds nothing.
      if (!cell || cell.fixed || cell.type === undefined || !eligible.has(cell.type)) return;
      if (!wanted || wanted.has(cell.type)) counts.set(cell.type, (counts.get(cell.type) ?? 0) + 1);
    };
    if (accessibleOnly) {
      for (let col = 0; col < cols; col++) {
        const row = topRow(col);
        // Nothing can land on a column that reaches the top row, so its top cell does not count as
        // accessible.
        if (row > 0) count(grid[row]?.[col]);
      }
    } else {
      for (let row = 0; row < rows; row++) {
        for (let col = 0; col < cols; col++) count(grid[row]?.[col]);
      }
    }
    return counts;
  }

  // Adds up what each open mission gives for a link of this kind, then a fixed share for the kind.
  // A triple with a block mission for this type in any size gives 18 * 3 + 14 = 68. With no
  // mission at all a triple still weighs 14 and a double 9, but a pair 0.
  function pendingLinkWeight(kind: MatchKind, type: BlockType, missions: readonly Mission[]): number {
    const size = KIND_SIZE[kind];
    let weight = 0;
    for (const mission of missions) {
      if (mission.kind === 'block') {
        if (missionType(mission) !== type) continue;
        if (mission.linkSize === kind) weight += 42;
        else if (mission.linkSize === 'any') weight += 18 * size;
      } else if (mission.kind === kind) weight += 26;
      else if (mission.kind === 'any') weight += 10 * size;
      else if (mission.kind === 'combo' && kind !== 'simple') weight += 4;
    }
    if (kind === 'triple') return weight + 14;
    if (kind === 'double') return weight + 9;
    return weight > 0 ? weight + 3 : 0;
  }

  /** Pairs come about by themselves: luck makes one only for a mission that asks for it. */
  const pairIsWanted = (type: BlockType, missions: readonly Mission[]): boolean =>
    missions.some((mission) => {
      if (mission.kind !== 'block') return mission.kind === 'simple' || mission.kind === 'any';
      return missionType(mission) === type && (mission.linkSize === 'simple' || mission.linkSize === 'any');
    });

  /** The link that a piece of this type would make in this slot; the board is left as it was. */
  function linkSizeAt(row: number, col: number, type: BlockType): number {
    const slots = deps.getGrid()[row];
    if (!slots) return 0;
    const before = slots[col] ?? null;
    // The detector reads the live grid, so the trial piece has to lie in it during the call.
    slots[col] = { type } as BoardCell;
    try {
      return deps.anchoredMatchGroup(row, col)?.length ?? 0;
    } finally {
      // Done in a finally block, so the trial piece goes away even if the detector throws.
      slots[col] = before;
    }
  }

  function bestVisibleLinkWeight(type: BlockType): number {
    if (!isMatchable(type)) return 0;
    const missions = openMissions();
    const cols = deps.getCols();
    let best = 0;
    for (let col = 0; col < cols; col++) {
      const landingRow = topRow(col) - 1;
      const size = landingRow < 0 ? 0 : linkSizeAt(landingRow, col, type);
      if (size === 0) continue;
      const kind = deps.matchKind(size);
      if (kind === 'simple' && !pairIsWanted(type, missions)) continue;
      best = Math.max(best, pendingLinkWeight(kind, type, missions));
    }
    return best;
  }

  // Picks in proportion to weight. With weights 4 and 4 and a draw of 0.9 the roll starts at 7.2,
  // falls to 3.2 and then below zero, so the second type wins. Without a positive weight it
  // returns null and takes no draw.
  function weightedPick(weights: ReadonlyMap<BlockType, number>): BlockType | null {
    const entries = [...weights].filter(([, weight]) => weight > 0);
    const first = entries[0];
    if (!first) return null;
    let roll = deps.random() * entries.reduce((total, [, weight]) => total + weight, 0);
    for (const [type, weight] of entries) {
      roll -= weight;
      if (roll <= 0) return type;
    }
    // A rounding error can leave the roll just above zero after the last entry.
    return first[0];
  }

  // The clamp covers a draw of exactly 1; an empty list gives index −1 and therefore null.
  const uniformPick = (types: readonly BlockType[]): BlockType | null =>
    types[Math.min(types.length - 1, Math.floor(deps.random() * types.length))] ?? null;

  function visibleLinkType(accessible: ReadonlyMap<BlockType, number>): BlockType | null {
    const weights = new Map<BlockType, number>();
    for (const [type, count] of accessible) {
      const weight = bestVisibleLinkWeight(type);
      // A type that lies on three tops and would make a double nobody asked for weighs 9 + 3 = 12.
      if (weight > 0) weights.set(type, weight + Math.max(1, count));
    }
    return weightedPick(weights);
  }

  /** The level's specials at their usual total chance, but rather those that would link. */
  function configuredSpecialType(excluded: ExcludedTypes): BlockType | null {
    const out = new Set(excluded ?? []);
    const entries = deps.specialRollPool().filter(({ type }) => !out.has(type));
    const chance = entries.reduce((total, { percent }) => total + percent, 0) / 100;
    if (entries.length === 0 || deps.random() >= chance) return null;
    // The chance has already been drawn, so these weights only shift the shares among the
    // specials. A link raises an entry at most fivefold: 6 percent with a link of weight 9 become
    // 6 * 3.25 = 19.5.
    const weighted = entries.map((entry) => ({
      ...entry,
      weight: entry.percent * (1 + Math.min(4, bestVisibleLinkWeight(entry.type) / 4)),
    }));
    return deps.weightedSpecialType(weighted, deps.random);
  }

  function missionWantedType(accessible: ReadonlyMap<BlockType, number>, excluded: ExcludedTypes) {
    const eligible = eligibleTypes(excluded);
    const blockMissions = openMissions().filter((mission) => mission.kind === 'block');
    const wanted = [...new Set(blockMissions.map(missionType))].filter((type) => eligible.has(type));
    if (wanted.length === 0 || deps.random() >= MISSION_SPECIFIC_BONUS_CHANCE) return null;
    // Wanted types that lie on top go first, in proportion to how often they do; if there are
    // none, each wanted type is equally likely.
    const visible = new Map([...accessible].filter(([type]) => wanted.includes(type)));
    return weightedPick(visible) ?? uniformPick(wanted);
  }

  const anyStandardType = (excluded: ExcludedTypes): BlockType | null =>
    uniformPick([...eligibleTypes(excluded)].filter(isMatchable));

  function luckyType(excluded: ExcludedTypes): BlockType | null {
    const special = configuredSpecialType(excluded);
    if (special !== null) return special;
    // Excluded types, fixed cells and specials do not count towards the minimum. The special above
    // is drawn before this test, so it can come on an almost empty board too.
    const onBoard = boardCounts({ excluded, accessibleOnly: false });
    const total = [...onBoard.values()].reduce((sum, count) => sum + count, 0);
    if (total < MIN_BOARD_BLOCKS) return null;
    const accessible = boardCounts({ excluded });
    if (accessible.size === 0) return anyStandardType(excluded);
    return (
      visibleLinkType(accessible) ??
      missionWantedType(accessible, excluded) ??
      weightedPick(accessible) ??
      anyStandardType(excluded)
    );
  }

  return {
    pickChance,
    boardCounts,
    bestVisibleLinkWeight,
    randomChoice({ excluded } = {}) {
      const chance = pickChance();
      // A chance of 0 returns before the draw and so uses up no random number.
      if (chance <= 0 || deps.random() >= chance) return null;
      const type = luckyType(excluded);
      return type === null ? null : { type, lucky: true };
    },
  };
}
