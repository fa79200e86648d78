import { BOARD_ROWS } from '../../rules/board-tuning';
import type { Grid, GridSlot } from '../board/types';

/** How full a board is. */
export interface BoardRisk {
  /** The row of the highest block that can move; the number of rows without one. */
  top: number;
  occupied: number;
  /** Cells that the board clear item would take. */
  clearable: number;
  /** 0 while the upper half is free, 1 when a block lies in the highest row. */
  danger: number;
}

export interface RivalMission {
  kind: string;
  count: number;
  completed: number;
}

/** What the match tells of a rival. Items and cards only come with the card that reveals them. */
interface RivalIntel {
  health?: { current: number; max: number } | null;
  missions?: readonly RivalMission[];
  /** Kinds of items, and "card:" with a card's id. */
  items?: readonly string[];
  cards?: readonly unknown[];
}

/** The rival as a player could know it. */
export interface BotRival extends Required<RivalIntel>, Omit<BoardRisk, 'clearable'> {
  cols: number;
  score: number;
  xp: number;
  xpMax: number;
}

/** What one bot knows of another. Without `v`, it tells nothing of the board. */
interface RivalSummary {
  v?: number;
  top?: number;
  occupied?: number;
  cols?: number;
  score?: number;
  xp?: number;
  xpMax?: number;
  rank?: { score?: number } | null;
  intel?: RivalIntel | null;
}

/** The stream between the players of a match. Only a bot's own offers a summary. */
export interface RivalStream {
  opponentSummary?(): RivalSummary | null | undefined;
  selected?(): unknown;
}

/** A rival's board as it is streamed. */
export interface RivalSample {
  current?: {
    /** Columns, rows, level, score, activity, experience and what fills its bar. */
    meta: readonly (number | undefined)[];
    /** Id, sprite, x, y and more; y in 1/64 of a cell, from the centre up. */
    entities: ReadonlyMap<unknown, readonly unknown[]>;
  } | null;
}

export interface BotSituationDeps {
  getGrid(): Grid;
  isBoardClearTarget(cell: GridSlot): boolean;
  isVersus(): boolean;
  getStream(): RivalStream | null | undefined;
  getOpponentSample(): RivalSample | null | undefined;
  getOpponentIntel(): RivalIntel | null | undefined;
  /** The bot holds a card of this family that reveals something. */
  isVersusRevealActive(family: string): boolean;
  getCols(): number;
  getScore(): number;
  isDeathmatchMode(): boolean;
  getDeathmatchHealth(): number;
  getDeathmatchMaxHealth(): number;
}

export interface BotSituation {
  boardRisk(board?: Grid): BoardRisk;
  /** Null without a rival, or while nothing is known of it. */
  readOpponent(): BotRival | null;
  /** How close the rival is to winning, from 0 to 1. */
  opponentPressure(rival?: BotRival | null): number;
}

const SAFE_ROWS = 7;
const PLAYING = 0;
const PRESSURE = { byMissions: 0.5, byScore: 0.15, byHealth: 0.4 } as const;
const SCORE_LEAD = 3000;

const danger = (top: number): number => Math.max(0, (SAFE_ROWS - top) / SAFE_ROWS);

const atLeast = (least: number, value: unknown): number => Math.max(least, Number(value) || 0);

const lacking = (current: number, max: number): number => (max > 0 ? 1 - current / max : 0);

/** Neither the frame of the board nor the sparks of a link are blocks. */
const isBlockSprite = (sprite: unknown): boolean =>
  typeof sprite === 'string' && sprite !== '' && sprite !== '__base' && !sprite.startsWith('match:');

export function createAdminBotSituation(deps: BotSituationDeps): BotSituation {
  function boardRisk(board = deps.getGrid()): BoardRisk {
    let top = board.length;
    let occupied = 0;
    let clearable = 0;
    board.forEach((cells, row) => {
      for (const cell of cells) {
        if (!cell) continue;
        occupied++;
        if (!cell.fixed) top = Math.min(top, row);
        if (deps.isBoardClearTarget(cell)) clearable++;
      }
    });
    return { top, occupied, clearable, danger: danger(top) };
  }

  function readSummary(summary: RivalSummary): BotRival {
    const { health = null, missions = [], items = [], cards = [] } = summary.intel ?? {};
    const hasBoard = summary.v === 1;
    const top = hasBoard ? atLeast(0, summary.top) : BOARD_ROWS;
    return {
      top,
      occupied: hasBoard ? atLeast(0, summary.occupied) : 0,
      cols: atLeast(1, summary.cols || deps.getCols()),
      danger: danger(top),
      score: atLeast(0, summary.score ?? summary.rank?.score),
      xp: atLeast(0, summary.xp),
      xpMax: atLeast(1, summary.xpMax),
      health,
      missions,
      items,
      cards,
    };
  }

  function readBoard(): BotRival | null {
    const frame = deps.getOpponentSample()?.current;
    if (!frame) return null;
    const [cols, rows = 0, , score, activity = PLAYING, xp, xpMax] = frame.meta;
    if (activity !== PLAYING) return null;
    const height = rows || BOARD_ROWS;
    let top = height;
    let occupied = 0;
    for (const [, sprite, , y] of frame.entities.values()) {
      const row = Math.floor(height / 2 - Number(y) / 64);
      if (!isBlockSprite(sprite) || !(row >= 0 && row < height)) continue;
      occupied++;
      top = Math.min(top, row);
    }
    const { health = null, missions = [], items = [], cards = [] } = deps.getOpponentIntel() ?? {};
    return {
      top,
      occupied,
      cols: atLeast(1, cols),
      danger: danger(top),
      score: atLeast(0, score),
      xp: atLeast(0, xp),
      xpMax: atLeast(1, xpMax),
      health,
      missions,
      items: deps.isVersusRevealActive('vs_reveal_items') ? items : [],
      cards: deps.isVersusRevealActive('vs_reveal_cards') ? cards : [],
    };
  }

  function readOpponent(): BotRival | null {
    if (!deps.isVersus()) return null;
    const stream = deps.getStream();
    const summary = stream?.opponentSummary?.();
    if (summary) return readSummary(summary);
    return stream?.selected?.() ? readBoard() : null;
  }

  function healthPressure({ health }: BotRival): number {
    if (!deps.isDeathmatchMode() || !health || !(health.max > 0)) return 0;
    const own = lacking(deps.getDeathmatchHealth(), deps.getDeathmatchMaxHealth());
    return Math.max(0, own - lacking(health.current, health.max));
  }

  return {
    boardRisk,
    readOpponent,
    opponentPressure(rival = readOpponent()) {
      if (!rival) return 0;
      const progress = rival.missions.map(({ completed, count }) => completed / Math.max(1, count));
      const pressure =
        PRESSURE.byMissions * Math.max(0, ...progress) +
        (rival.score > deps.getScore() + SCORE_LEAD ? PRESSURE.byScore : 0) +
        PRESSURE.byHealth * healthPressure(rival);
      return Math.min(1, Math.max(0, pressure));
    },
  };
}
