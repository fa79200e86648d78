/*
 * Holds the arithmetic of the parasites: which cells can carry one, what one drain is worth, and
 * how a limited amount is shared out. The worth comes from the score that a linked pair of the
 * host's type would bring. Nothing here changes a parasite or the board; the results go back to
 * the caller.
 */
import type { BlockType, BoardCell, GridSlot } from '../../game/board/types';
import type { BlockDef } from '../../rules/block-table';
import type { Parasite } from './parasite-types';

export interface ParasiteRulesDeps {
  blockDefs: readonly BlockDef[];
  normalBlockCount: number;
  /** Specials that link like symbols. Read at call time. */
  matchableSpecials(): ReadonlySet<string>;
  isFixedType(type: BlockType): boolean;
  groupScore(size: number, points: number): number;
  linkMultiplier(size: number): number;
  drainShare: number;
  boostMultiplier: number;
}

export interface ParasiteTransfer {
  entry: Parasite;
  amount: number;
}

/** What all parasites of one swarm took together. */
export interface ParasiteGroup {
  attackerId: string;
  sourceAttackId: string;
  amount: number;
}

export interface ParasiteRules {
  /** Only what scores can be drained. */
  isHostCell(cell: GridSlot | undefined): boolean;
  drainPointsForHost(host: BoardCell | null | undefined, boosted?: boolean): number;
  requested(entries: readonly Parasite[]): number;
  /** Shares out what there was to take, the first come first. */
  allocate(
    entries: readonly Parasite[],
    acceptedAmount: number,
  ): { transfers: ParasiteTransfer[]; groups: ParasiteGroup[] };
}

export function createVersusParasiteRules(deps: ParasiteRulesDeps): Readonly<ParasiteRules> {
  const pointsOf = (type: BlockType | undefined): number => {
    // A missing type looks up index −1, which holds no definition, and so becomes 0 like any value
    // that isn't a positive finite number.
    const points = Number(deps.blockDefs[type ?? -1]?.points);
    return Number.isFinite(points) && points > 0 ? points : 0;
  };

  function linksLikeSymbol(type: BlockType): boolean {
    // Types below this count are ordinary symbols. Those above need a hazard or special that is in
    // the matchable set.
    if (type < deps.normalBlockCount) return true;
    const { hazard, special } = deps.blockDefs[type] ?? {};
    return [hazard, special].some((mechanic) => mechanic && deps.matchableSpecials().has(mechanic));
  }

  function isHostCell(cell: GridSlot | undefined): boolean {
    const type = cell?.type;
    // Fixed cells and types that aren't whole numbers from 0 up are refused before the type is
    // used as an index. At the end the block's object must also have a parent, as a parasite takes
    // its place from it.
    if (!cell || cell.fixed || type === undefined || !Number.isInteger(type) || type < 0) return false;
    return (
      !deps.isFixedType(type) && linksLikeSymbol(type) && pointsOf(type) > 0 && Boolean(cell.obj?.parent)
    );
  }

  function drainPointsForHost(host: BoardCell | null | undefined, boosted = false): number {
    const points = pointsOf(host?.type);
    if (points === 0) return 0;
    const pairScore = deps.groupScore(2, points) * deps.linkMultiplier(2);
    // The boost comes after the rounding. With a pair score of 20, a share of 0.25 and a boost of
    // 2, a drain takes 5, or 10 when boosted. A host with points gives at least 1 before the
    // boost.
    return Math.max(1, Math.round(pairScore * deps.drainShare)) * (boosted ? deps.boostMultiplier : 1);
  }

  // The value stored at the attack comes first; without one it is worked out from the present
  // host. Without a host either, the worth is 0.
  const worth = (entry: Parasite): number =>
    Math.max(0, Math.round(entry.drainPoints || drainPointsForHost(entry.host)));

  return Object.freeze({
    isHostCell,
    drainPointsForHost,
    requested: (entries: readonly Parasite[]) => entries.reduce((sum, entry) => sum + worth(entry), 0),
    allocate(entries: readonly Parasite[], acceptedAmount: number) {
      // Fractions are cut off, and a negative or unreadable amount becomes 0, which gives empty
      // lists.
      let remaining = Math.max(0, Math.floor(acceptedAmount) || 0);
      const transfers: ParasiteTransfer[] = [];
      const groups: ParasiteGroup[] = [];
      for (const entry of entries) {
        // With three parasites worth 5 each and 8 accepted, the first gets 5, the second 3, and
        // the third ends the loop.
        const amount = Math.min(worth(entry), remaining);
        if (amount === 0) break;
        remaining -= amount;
        transfers.push({ entry, amount });
        const { attackerId, sourceAttackId } = entry;
        // Both ids have to match, so two swarms of the same attacker are added up apart.
        const group = groups.find(
          (known) => known.attackerId === attackerId && known.sourceAttackId === sourceAttackId,
        );
        if (group) group.amount += amount;
        else groups.push({ attackerId, sourceAttackId, amount });
      }
      return { transfers, groups };
    },
  });
}
