import type { BlockType, Grid } from '../../app/scripts/game/board/types';
import type { Mission } from '../../app/scripts/game/outcome/types';
import {
  ANVIL_TYPE,
  BOMB_TYPE,
  blockIdToIndex,
  configuredStandardTypes,
  HOOK_TYPE,
  ICE_TYPE,
  isBoardCollectibleType,
  JOKER_TYPE,
  METAL_TYPE,
  NORMAL_BLOCK_COUNT,
  PORTAL_TYPE,
  SAND_TYPE,
  SKULL_TYPE,
} from '../../app/scripts/rules/block-table';
import { matchKind } from '../../app/scripts/rules/link-scoring';

export interface Situation {
  grid: Grid;
  /** What falls, and in which column it is now. */
  piece: { type: BlockType; col: number; rotation: number };
  next: BlockType;
  missions: readonly Mission[];
  /** How many symbols the level has. */
  typeCount: number;
  mayTurn: boolean;
}

export interface Landing {
  col: number;
  /** Quarter turns before it lands. */
  turns: number;
}

/** Somebody who plays. */
export interface TrialPlayer {
  thinkMs: number;
  moveMs: number;
  /** Sends the piece down once it is in its column. */
  dropsFast: boolean;
  /** How often a piece ends up one column beside where it was meant to go. */
  slips: number;
  choose(situation: Situation, random: () => number): Landing;
}

/** Empty, a solid that stays, a solid that falls, or a symbol with its angle: those link when they are equal. */
type Slot = number;
type Board = Slot[][];
const EMPTY = 0;
const FIXED = -1;
const LOOSE = -2;
const ANGLES = 4;
const symbol = (type: BlockType, rotation = 0): Slot => type * ANGLES + rotation / 90 + 1;
const typeOf = (slot: Slot): BlockType => Math.floor((slot - 1) / ANGLES);

const LINKS = new Set([BOMB_TYPE, SKULL_TYPE, PORTAL_TYPE, HOOK_TYPE]);
const canLink = (type?: BlockType): type is BlockType =>
  type !== undefined && ((type >= 0 && type < NORMAL_BLOCK_COUNT) || LINKS.has(type));

/** Treasure counts as free room: whoever touches it takes it. */
const read = (grid: Grid): Board =>
  grid.map((row) =>
    row.map((cell) => {
      if (!cell || isBoardCollectibleType(cell.type)) return EMPTY;
      if (!cell.fixed && canLink(cell.type)) return symbol(cell.type, cell._rotation);
      return cell.fixed || cell.gravity === false ? FIXED : LOOSE;
    }),
  );

const topOf = (board: Board, col: number): number => {
  const row = board.findIndex((slots) => slots[col] !== EMPTY);
  return row < 0 ? board.length : row;
};

type Place = readonly [row: number, col: number];
const ARMS = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
] as const;

function crossThrough(board: Board, row: number, col: number): Place[] {
  const own = board[row]![col]!;
  const cross: Place[] = [[row, col]];
  if (own <= 0) return cross;
  for (const [down, right] of ARMS) {
    for (let r = row + down, c = col + right; board[r]?.[c] === own; r += down, c += right)
      cross.push([r, c]);
  }
  return cross;
}

/** The largest cross that holds this place. */
function linkAt(board: Board, row: number, col: number): Place[] {
  return crossThrough(board, row, col)
    .map(([r, c]) => crossThrough(board, r, c))
    .reduce((best, cross) => (cross.length > best.length ? cross : best));
}

function settle(board: Board): void {
  for (let col = 0; col < board[0]!.length; col++) {
    let floor = board.length - 1;
    for (let row = floor; row >= 0; row--) {
      const slot = board[row]![col]!;
      if (slot === EMPTY) continue;
      if (slot !== FIXED && floor > row) {
        board[floor]![col] = slot;
        board[row]![col] = EMPTY;
        floor--;
      } else floor = row - 1;
    }
  }
}

/** What links of this size and symbol are worth, as the missions stand. */
function worth(missions: readonly Mission[], size: number, type: BlockType): number {
  if (size < 2) return 0;
  const kind = matchKind(size);
  let best = 0;
  for (const mission of missions) {
    if (mission.completed >= mission.count) continue;
    const isBlock = mission.kind === 'block';
    if (isBlock && blockIdToIndex(mission.blockIdx) !== type) continue;
    const wanted = isBlock ? mission.linkSize : mission.kind;
    if (wanted !== kind && wanted !== 'any') continue;
    best = Math.max(best, (isBlock ? 16 : 10) + (kind === 'simple' ? 0 : kind === 'double' ? 8 : 20));
  }
  return best;
}

/** What it is worth that the next symbol could link so many: it may also wait for a larger link. */
const promise = (missions: readonly Mission[], size: number, type: BlockType): number =>
  Math.max(
    worth(missions, size, type),
    worth(missions, size + 1, type) * 0.4,
    size + 1 < 4 ? worth(missions, size + 2, type) * 0.15 : 0,
  );

const COMBO_WORTH = 30;

/** The shortest cascade that a mission still asks for. */
const comboWanted = (missions: readonly Mission[]): number =>
  missions.reduce(
    (least, { kind, comboSize = 2, completed, count }) =>
      kind === 'combo' && completed < count ? Math.min(least, comboSize) : least,
    Number.POSITIVE_INFINITY,
  );

interface Outcome {
  board: Board;
  gain: number;
}

/** Lets a symbol land here, with everything that follows. */
function land(before: Board, row: number, col: number, slot: Slot, missions: readonly Mission[]): Outcome {
  const board = before.map((slots) => [...slots]);
  board[row]![col] = slot;
  let gain = 0;
  let links = [linkAt(board, row, col)].filter(({ length }) => length > 1);
  let waves = 0;
  while (links.length) {
    waves++;
    for (const link of links) {
      const [r, c] = link[0]!;
      gain += worth(missions, link.length, typeOf(board[r]![c]!)) + 1;
    }
    for (const [r, c] of links.flat()) board[r]![c] = EMPTY;
    settle(board);
    links = [];
    const taken = new Set<string>();
    for (let r = 0; r < board.length; r++) {
      for (let c = 0; c < board[0]!.length; c++) {
        const link = crossThrough(board, r, c);
        if (link.length < 2 || link.some((at) => taken.has(String(at)))) continue;
        for (const at of link) taken.add(String(at));
        links.push(link);
      }
    }
  }
  if (waves >= comboWanted(missions)) gain += COMBO_WORTH * waves;
  return { board, gain };
}

/** How well the board stands for what may come: room, and links that wait for their last symbol. */
function outlook(board: Board, missions: readonly Mission[], typeCount: number): number {
  const cols = board[0]!.length;
  const tops = Array.from({ length: cols }, (_, col) => topOf(board, col));
  let value = 0;
  for (const top of tops) {
    const height = board.length - top;
    value -= height * height * 0.12 + (height > 9 ? (height - 9) * 12 : 0);
  }
  const wantsCombo = Number.isFinite(comboWanted(missions));
  // One cascade that stands ready is enough: whoever hoards them fills the board.
  let cascade = 0;
  for (const type of configuredStandardTypes(typeCount)) {
    let best = 0;
    for (let col = 0; col < cols; col++) {
      const row = tops[col]! - 1;
      if (row < 1) continue;
      board[row]![col] = symbol(type);
      const { length } = crossThrough(board, row, col);
      board[row]![col] = EMPTY;
      if (length < 2) continue;
      best = Math.max(best, promise(missions, length, type) + 2);
      if (wantsCombo) cascade = Math.max(cascade, land(board, row, col, symbol(type), missions).gain);
    }
    value += (best * 3) / (typeCount + 2);
  }
  return value + (cascade * 3) / (typeCount + 2);
}

/** What it means to land on this, beyond the room that it takes. */
function footing(grid: Grid, row: number, col: number, type: BlockType): number {
  const below = grid[row + 1]?.[col];
  if (!below) return 0;
  if (below.type === SKULL_TYPE) return type === SKULL_TYPE ? 0 : -1000;
  if (below.type === ICE_TYPE) return -12;
  if (below.type === PORTAL_TYPE && type !== PORTAL_TYPE) return -10;
  if (below.kind === 'cursed_statue') return -10;
  return below.kind === 'lava' ? -2 : 0;
}

/** What the piece may count as when it has landed. */
function faces({ piece, mayTurn }: Situation, board: Board, row: number, col: number): [Slot, number][] {
  if (piece.type === JOKER_TYPE) {
    const near = ARMS.map(([down, right]) => board[row + down]?.[col + right] ?? EMPTY).filter((s) => s > 0);
    return near.length ? near.map((slot) => [slot, 0]) : [[LOOSE, 0]];
  }
  if (!canLink(piece.type)) return [[LOOSE, 0]];
  const turns = mayTurn ? [0, 1, 2, 3] : [0];
  return turns.map((turn) => [symbol(piece.type, (piece.rotation + turn * 90) % 360), turn]);
}

/** Skulls close their column, and pours and obstacles stay: they go where there is little to lose. */
function burden(board: Board, row: number, col: number, type: BlockType): number {
  const height = board.length - row;
  if (type === ANVIL_TYPE) return height * 2 + (board[row + 1]?.[col] === FIXED ? 6 : 0);
  if (type === SAND_TYPE || type === METAL_TYPE) return board[row + 1]?.[col] === FIXED ? 10 : -height * 2;
  const edge = Math.min(col, board[0]!.length - 1 - col);
  if (type === SKULL_TYPE) return -12 - edge * 2;
  return canLink(type) || type === JOKER_TYPE ? 0 : -edge * 2;
}

/** Nobody pushes a piece through a tower. */
function reach(board: Board, from: number): number[] {
  const open = (col: number) => col >= 0 && col < board[0]!.length && topOf(board, col) > 2;
  const cols = [from];
  for (const step of [-1, 1]) for (let col = from + step; open(col); col += step) cols.push(col);
  return cols;
}

/** Knows the rules, looks at the next piece, and plans nothing. */
const seasoned: TrialPlayer = {
  thinkMs: 800,
  moveMs: 150,
  dropsFast: true,
  slips: 0.04,
  choose(situation) {
    const { grid, piece, next, missions, typeCount } = situation;
    const board = read(grid);
    let best: Landing = { col: piece.col, turns: 0 };
    let bestValue = Number.NEGATIVE_INFINITY;
    for (const col of reach(board, piece.col)) {
      const row = topOf(board, col) - 1;
      if (row < 0) continue;
      const ground = footing(grid, row, col, piece.type) + burden(board, row, col, piece.type);
      for (const [slot, turns] of faces(situation, board, row, col)) {
        const { board: after, gain } = land(board, row, col, slot, missions);
        let follow = 0;
        if (canLink(next)) {
          for (let c = 0; c < after[0]!.length; c++) {
            const r = topOf(after, c) - 1;
            if (r < 1 || after[r + 1]?.[c] === symbol(SKULL_TYPE)) continue;
            after[r]![c] = symbol(next);
            const { length } = crossThrough(after, r, c);
            after[r]![c] = EMPTY;
            if (length > 1) follow = Math.max(follow, worth(missions, length, next) + 1);
          }
        }
        const value = ground + gain + follow * 0.8 + outlook(after, missions, typeCount) - turns * 0.1;
        if (value > bestValue) {
          bestValue = value;
          best = { col, turns };
        }
      }
    }
    return best;
  },
};

/** Plays as well, but takes the time that most people take, and makes their mistakes. */
const steady: TrialPlayer = { ...seasoned, thinkMs: 1500, moveMs: 220, slips: 0.08 };

/** Has never played: puts a piece where most like ones lie, when it sees them, and anything else anywhere. */
const newcomer: TrialPlayer = {
  thinkMs: 1300,
  moveMs: 260,
  dropsFast: false,
  slips: 0,
  choose({ grid, piece }, random) {
    const board = read(grid);
    const cols = reach(board, piece.col);
    const sizes = cols.map((col) => {
      const row = topOf(board, col) - 1;
      if (row < 0) return 0;
      board[row]![col] = symbol(piece.type);
      const { length } = crossThrough(board, row, col);
      board[row]![col] = EMPTY;
      return length;
    });
    const largest = Math.max(...sizes);
    const seen = random() < 0.8 ? cols.filter((_, k) => sizes[k] === largest) : cols;
    return { col: seen[Math.floor(random() * seen.length)]!, turns: 0 };
  },
};

/** Puts anything anywhere, and quickly, but never piles up a column to the top. */
const careless: TrialPlayer = {
  thinkMs: 300,
  moveMs: 100,
  dropsFast: true,
  slips: 0,
  choose(situation, random) {
    const board = read(situation.grid);
    const landing = newcomer.choose(situation, random);
    if (topOf(board, landing.col) > 5) return landing;
    const cols = reach(board, situation.piece.col);
    return {
      col: cols.reduce((best, col) => (topOf(board, col) > topOf(board, best) ? col : best)),
      turns: 0,
    };
  },
};

export const TRIAL_PLAYERS = { seasoned, steady, newcomer, careless };
export type TrialPlayerName = keyof typeof TRIAL_PLAYERS;
