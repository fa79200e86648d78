import { BOARD_ROWS } from '../../../rules/board-tuning';
import type { BlockType, BoardCell, Grid, GridPosition, MatchGroup, SecretMatch } from '../types';

export interface MatchDetectorDeps {
  getGrid(): Grid;
  rows?: number;
  getCols(): number;
  isMatchableCell(row: number, col: number): boolean;
  /** A cell's rotation within 0 to 359 degrees. */
  normalizedRotation(cell: BoardCell): number;
  /** The type's points in the block table, nothing when it has none. */
  blockPoints(type: BlockType): number | undefined;
}

export interface MatchDetector {
  /** The cross of like, equally turned cells through this cell. */
  anchoredMatchGroup(row: number, col: number): MatchGroup | null;
  /** The cross that there would be if the cells were turned alike; null when they are. */
  theoreticalOrientationMatchGroup(row: number, col: number): MatchGroup | null;
  /** The cross of every cell that has one, in reading order of their centres. */
  collectAnchoredMatchGroups(): MatchGroup[];
  /** With an anchor, the largest cross that holds it; without, all crosses that don't overlap, largest first. */
  findMatchGroups(anchor?: GridPosition | null): MatchGroup[];
  findMatchGroupsForAnchors(anchors: readonly GridPosition[]): MatchGroup[];
  /** Diamonds that hold one of the anchors; without anchors, all of the board. */
  findSecretMatchesForAnchors(anchors?: readonly GridPosition[] | null): SecretMatch[];
}

export const SECRET_MATCH_SCORE_MULTIPLIER = 25;

/** Up, right, down, left, as [row, col]. */
export const SECRET_MATCH_RING_OFFSETS = [
  [-1, 0],
  [0, 1],
  [1, 0],
  [0, -1],
] as const;

/** Up, down, left, right. */
const CROSS_DIRECTIONS = [
  { rowStep: -1, colStep: 0 },
  { rowStep: 1, colStep: 0 },
  { rowStep: 0, colStep: -1 },
  { rowStep: 0, colStep: 1 },
] as const;

const holds = (group: readonly GridPosition[], { row, col }: GridPosition): boolean =>
  group.some((position) => position.row === row && position.col === col);

/** Settles most cells of a board without the whole rule. */
function touchesItsType(grid: Grid, row: number, col: number): boolean {
  const cells = grid[row];
  const type = cells?.[col]?.type;
  if (type === undefined) return false;
  return (
    (col > 0 && cells[col - 1]?.type === type) ||
    cells[col + 1]?.type === type ||
    (row > 0 && grid[row - 1][col]?.type === type) ||
    grid[row + 1]?.[col]?.type === type
  );
}

// The sort is stable: groups of equal size keep their order.
const largestFirst = (a: MatchGroup, b: MatchGroup): number => b.length - a.length;

export function createMatchDetector(deps: MatchDetectorDeps): MatchDetector {
  const { rows = BOARD_ROWS } = deps;

  /** No two of the results share a cell; the earlier candidate wins. */
  function withoutOverlaps<Candidate>(
    candidates: Iterable<Candidate | null>,
    cellsOf: (candidate: Candidate) => readonly GridPosition[],
  ): Candidate[] {
    const cols = deps.getCols();
    const taken = new Set<number>();
    const accepted: Candidate[] = [];
    for (const candidate of candidates) {
      if (!candidate) continue;
      const cells = cellsOf(candidate);
      if (cells.some(({ row, col }) => taken.has(row * cols + col))) continue;
      for (const { row, col } of cells) taken.add(row * cols + col);
      accepted.push(candidate);
    }
    return accepted;
  }

  function crossThrough(row: number, col: number, anyRotation: boolean): MatchGroup | null {
    const grid = deps.getGrid();
    if (!touchesItsType(grid, row, col) || !deps.isMatchableCell(row, col)) return null;
    const cols = deps.getCols();
    const center = grid[row]?.[col] as BoardCell;
    const rotation = deps.normalizedRotation(center);
    let group: MatchGroup | null = null;
    for (const { rowStep, colStep } of CROSS_DIRECTIONS) {
      for (let r = row + rowStep, c = col + colStep; ; r += rowStep, c += colStep) {
        if (r < 0 || r >= rows || c < 0 || c >= cols) break;
        const cell = grid[r]?.[c];
        // The type first: it settles most neighbours without the whole rule.
        if (!cell || cell.type !== center.type || !deps.isMatchableCell(r, c)) break;
        if (!anyRotation && deps.normalizedRotation(cell) !== rotation) break;
        group ??= [{ row, col }];
        group.push({ row: r, col: c });
      }
    }
    return group;
  }

  const anchoredMatchGroup = (row: number, col: number): MatchGroup | null => crossThrough(row, col, false);

  function collectAnchoredMatchGroups(): MatchGroup[] {
    const groups: MatchGroup[] = [];
    const cols = deps.getCols();
    for (let row = 0; row < rows; row++) {
      for (let col = 0; col < cols; col++) {
        const group = anchoredMatchGroup(row, col);
        if (group) groups.push(group);
      }
    }
    return groups;
  }

  /** In reading order. Runs are straight, so only centres in the anchor's row and column come into question. */
  function crossesHolding(anchor: GridPosition): MatchGroup[] {
    const groups: MatchGroup[] = [];
    const lastCol = deps.getCols() - 1;
    for (let row = 0; row < rows; row++) {
      const ownRow = row === anchor.row;
      const to = ownRow ? lastCol : anchor.col;
      for (let col = ownRow ? 0 : anchor.col; col <= to; col++) {
        const group = anchoredMatchGroup(row, col);
        if (group && holds(group, anchor)) groups.push(group);
      }
    }
    return groups;
  }

  function secretMatchAt(row: number, col: number): SecretMatch | null {
    if (!deps.isMatchableCell(row, col)) return null;
    const grid = deps.getGrid();
    const centerType = grid[row]?.[col]?.type as BlockType;
    const ringType = grid[row - 1]?.[col]?.type;
    if (ringType === undefined || !Number.isInteger(ringType) || ringType === centerType) return null;
    const worth = deps.blockPoints(centerType);
    if (worth === undefined || !Number.isFinite(worth) || worth <= 0) return null;
    const ring = SECRET_MATCH_RING_OFFSETS.map(([r, c]) => ({ row: row + r, col: col + c }));
    if (
      !ring.every((at) => grid[at.row]?.[at.col]?.type === ringType && deps.isMatchableCell(at.row, at.col))
    ) {
      return null;
    }
    const center = { row, col };
    return {
      center,
      ring,
      cells: [center, ...ring],
      centerType,
      ringType,
      points: Math.round(worth * SECRET_MATCH_SCORE_MULTIPLIER),
    };
  }

  function secretMatchCenters(anchors: readonly GridPosition[] | null | undefined): GridPosition[] {
    const lastCol = deps.getCols() - 2;
    const inner = ({ row, col }: GridPosition) => row >= 1 && row <= rows - 2 && col >= 1 && col <= lastCol;
    const centers: GridPosition[] = [];
    if (!anchors?.length) {
      for (let row = 1; row <= rows - 2; row++) {
        for (let col = 1; col <= lastCol; col++) centers.push({ row, col });
      }
      return centers;
    }
    const offer = (center: GridPosition) => {
      if (inner(center) && !holds(centers, center)) centers.push(center);
    };
    for (const { row, col } of anchors) {
      if (!Number.isInteger(row) || !Number.isInteger(col)) continue;
      offer({ row, col });
      // The centres of which the anchor would be the upper, right, lower and left neighbour.
      for (const [r, c] of SECRET_MATCH_RING_OFFSETS) offer({ row: row - r, col: col - c });
    }
    return centers;
  }

  return {
    anchoredMatchGroup,
    theoreticalOrientationMatchGroup(row, col) {
      const group = crossThrough(row, col, true);
      if (!group) return null;
      const grid = deps.getGrid();
      const rotations = group.map((at) => deps.normalizedRotation(grid[at.row]?.[at.col] as BoardCell));
      return rotations.some((rotation) => rotation !== rotations[0]) ? group : null;
    },
    collectAnchoredMatchGroups,
    findMatchGroups(anchor) {
      if (anchor) return crossesHolding(anchor).sort(largestFirst).slice(0, 1);
      return withoutOverlaps(collectAnchoredMatchGroups().sort(largestFirst), (group) => group);
    },
    findMatchGroupsForAnchors(anchors) {
      return withoutOverlaps(anchors.flatMap(crossesHolding).sort(largestFirst), (group) => group);
    },
    findSecretMatchesForAnchors(anchors) {
      const matches = secretMatchCenters(anchors).map(({ row, col }) => secretMatchAt(row, col));
      return withoutOverlaps(matches, (match) => match.cells);
    },
  };
}
