/*
 * Carries the current piece through a pair of portals in three phases: it is drawn to the
 * entrance, shrinks away in it and grows again at the exit. The session keeps no state of its own,
 * since the journey lives in the piece's `portalAnim`, and a piece that has one cannot start
 * another approach. A journey begins from a fall, from a sideways move or from the board, where a
 * landed cell is first turned into the current piece. From then on `update` moves it from phase to
 * phase. Without an exit the piece is taken out of play when the entry phase ends.
 */
import { PORTAL_APPROACH_END_SCALE, PORTAL_ROT_SPEED } from '../../../rules/block-catalog';
import { ANVIL_TYPE, MISTERY_TYPE, PORTAL_TYPE } from '../../../rules/block-table';
import { clamp } from '../../../rules/numbers';
import type {
  BlockType,
  BoardCell,
  Grid,
  GridPosition,
  GridSlot,
  SceneObject,
  ScenePoint,
} from '../../board/types';
import type { FallingPiece, MoveDirection, PieceDetails } from '../../piece/types';
import type { PortalCloseView } from './close-view';
import {
  canBoardCellEnterPortal,
  findPortalExit,
  isOpenPortal,
  isPortalEntrance,
  type PortalApproach,
  type PortalPassage,
  type PortalTravel,
  setPortalForeground,
  transferTypeForCell,
} from './travel';

/**
 * The piece and the grid are fetched anew by each helper, so a change must show at once:
 * `resolveBoardEntries` calls `setCurrent`, and `startApproach` then reads that piece back through
 * `current`.
 */
export interface PortalTravelerDeps {
  current(): FallingPiece | null;
  setCurrent(piece: FallingPiece): void;
  clearCurrent(): void;
  ghost(): SceneObject | null;
  clearGhost(): void;
  grid(): Grid;
  wallRiseActive(): boolean;
  hasDeferredPortalRemoval(): boolean;
  /** Whether the game runs without a falling piece and no other special block is at work. */
  canResolveBoardEntries(): boolean;
  applyGravity(): void;
  randomMysteryRevealType(): BlockType;
  boardGravityCellsPerSecond(): number;
  currentFallCellsPerSecond(): number;
  currentY(): number;
  blockRowsAtY(y: number): readonly number[];
  currentTouchedRows(): readonly number[];
  visualCurrentRow(): number;
  /** The player's last sideways direction. */
  lastDirection(): MoveDirection;
  setLastDirection(dir: MoveDirection): void;
  finishTurnWithLavaHeatOrSpawn(): void;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(object: SceneObject): void;
  animatePortalClose: PortalCloseView['start'];
  playPortalEntrySound(): void;
  playPortalExitSound(): void;
  removeSceneObject(object: SceneObject): void;
}

export interface PortalApproachOptions {
  /** Height at which the approach begins. */
  fromY?: number;
  /**
   * Falls back to the current fall speed. Anything below 0.01 is raised to that, so the approach
   * has a finite duration.
   */
  cellsPerSecond?: number;
  fromBoardResolution?: boolean;
}

export interface PortalEntryOptions {
  fromBoardResolution?: boolean;
  /**
   * Has no effect on a piece that the board sent in: that one gets 0 and so no slide after the
   * exit.
   */
  slideDir?: MoveDirection;
  startScale?: number;
}

/** Takes the falling piece, and what board gravity drops on a portal, from one portal to another. */
export interface PortalTravelerSession {
  /** False unless a piece can enter an open portal there. */
  startApproach(entryRow: number, entryCol: number, options?: PortalApproachOptions): boolean;
  /** Draws the piece into a portal that it has reached since it was at `previousY`. */
  tryStartCurrentApproach(previousY?: number): boolean;
  /** The same for a piece that has just moved sideways. */
  checkAtColumn(col: number): boolean;
  startEntry(entryRow: number, entryCol: number, options?: PortalEntryOptions): void;
  /** Moves the travelling piece on; `delta` in seconds. */
  update(delta: number): void;
  /** True when the board has to wait for a portal in this frame. */
  resolveBoardEntries(): boolean;
  setForeground(obj: SceneObject, active: boolean): void;
  transferTypeForCell(cell: GridSlot | undefined): BlockType | null;
  canBoardCellEnterPortal(cell: GridSlot | undefined): boolean;
}

/**
 * Floor for scales and for the approach distance, so that neither reaches zero.
 */
const SMALLEST = 0.001;
/**
 * Holds for the entry and for the exit alike, so a full passage takes 0.9 s after the approach.
 */
const PASSAGE_SECONDS = 0.45;
const SHORTEST_APPROACH_SECONDS = 0.12;
/**
 * Lets a cell from the board go in at its own speed: one unit at 20 per second takes 0.05 s, which
 * the limit for the player's piece would stretch to 0.12 s.
 */
const SHORTEST_BOARD_APPROACH_SECONDS = 1 / 60;
const ENTRY_SPIN = 3 * PORTAL_ROT_SPEED;

/**
 * Capped at 1 because the last frame of a phase usually overshoots its duration.
 */
const progressOf = ({ elapsed, duration }: PortalTravel): number => Math.min(1, elapsed / duration);

export function createPortalTravelerSession(deps: PortalTravelerDeps): PortalTravelerSession {
  // A row or column outside the grid gives null, so callers may pass rows that a piece only partly
  // touches.
  const entranceAt = (row: number, col: number): BoardCell | null => {
    const cell = deps.grid()[row]?.[col];
    return isPortalEntrance(cell) ? cell : null;
  };

  /** The piece, if it is free to enter a portal. Portals themselves never do. */
  function freePiece(): FallingPiece | null {
    const piece = deps.current();
    return piece && !piece.portalAnim && piece.type !== PORTAL_TYPE ? piece : null;
  }

  // A last direction of 0 counts as none and gives way to the piece's `iceDir`, then to 0.
  const pieceDirection = ({ iceDir }: FallingPiece): MoveDirection =>
    deps.lastDirection() || ((iceDir ?? 0) as MoveDirection);

  function removeGhost(): void {
    const ghost = deps.ghost();
    if (ghost) deps.removeSceneObject(ghost);
    deps.clearGhost();
  }

  // The flag shuts the portal for every later search at once, although its cell stays in the grid
  // until the animation ends. Its gravity goes off because the removal is announced with the row
  // and column recorded here, which would no longer fit a cell that had moved.
  function closePortal(portal: BoardCell, gridRow: number, gridCol: number): void {
    portal.portalClosing = true;
    portal.gravity = false;
    deps.animatePortalClose(portal.obj, { gridRow, gridCol, deferGridRemoval: true });
  }

  function startApproach(entryRow: number, entryCol: number, options: PortalApproachOptions = {}): boolean {
    const piece = deps.current();
    if (!piece || piece.portalAnim || !entranceAt(entryRow, entryCol)) return false;
    const { obj } = piece;
    const fromBoardResolution = Boolean(options.fromBoardResolution);
    const fromY = options.fromY ?? deps.currentY();
    const { x: toX, y: toY } = deps.cellPos(entryRow, entryCol);
    const speed = Math.max(0.01, options.cellsPerSecond ?? deps.currentFallCellsPerSecond());
    const distance = Math.max(SMALLEST, Math.abs(fromY - toY));
    const shortest = fromBoardResolution ? SHORTEST_BOARD_APPROACH_SECONDS : SHORTEST_APPROACH_SECONDS;

    // `vy` holds the height at which the piece is drawn, not a speed. Row and column already name
    // the portal's cell while the piece is still on its way there.
    Object.assign(piece, { row: entryRow, col: entryCol, vy: fromY });
    obj.position.y = fromY;
    setPortalForeground(obj, true);
    // The duration follows from distance and speed: 3 units at 10 per second take 0.3 s, while 3
    // units at 60 per second would take 0.05 s and are held to 0.12 s for the player's piece.
    piece.portalAnim = {
      phase: 'approach',
      elapsed: 0,
      duration: Math.max(shortest, distance / speed),
      entryRow,
      entryCol,
      fromX: obj.position.x,
      fromY,
      toX,
      toY,
      zoneStartY: toY + 1,
      startScale: Math.max(SMALLEST, obj.scale.x),
      endScale: PORTAL_APPROACH_END_SCALE,
      fromBoardResolution,
      slideDir: fromBoardResolution ? 0 : pieceDirection(piece),
    };
    removeGhost();
    return true;
  }

  function startEntry(entryRow: number, entryCol: number, options: PortalEntryOptions = {}): void {
    const piece = deps.current();
    const entry = entranceAt(entryRow, entryCol);
    if (!piece || !entry) return;
    const fromBoardResolution = Boolean(options.fromBoardResolution || piece.boardPortalDrop);
    // The exit is settled now and kept as a position. `moveToExit` looks at that cell again, since
    // it may have changed while the piece was vanishing.
    const exit = findPortalExit(deps.grid(), entryRow, entryCol);
    setPortalForeground(piece.obj, true);
    closePortal(entry, entryRow, entryCol);
    removeGhost();
    deps.playPortalEntrySound();
    piece.portalAnim = {
      phase: 'enter',
      elapsed: 0,
      duration: PASSAGE_SECONDS,
      startScale: Math.max(SMALLEST, options.startScale ?? piece.obj.scale.x),
      exitRow: exit?.row ?? null,
      exitCol: exit?.col ?? null,
      slideDir: fromBoardResolution ? 0 : (options.slideDir ?? pieceDirection(piece)),
      fromBoardResolution,
    };
  }

  function updateApproach(piece: FallingPiece, approach: PortalApproach): void {
    const { obj } = piece;
    const { fromX, fromY, toX, toY, zoneStartY, startScale, endScale } = approach;
    const progress = progressOf(approach);
    const y = fromY + (toY - fromY) * progress;
    // Runs from 0 one unit above the portal's centre to 1 at the centre. Half a unit above it is
    // 0.5, and the smooth curve below then gives 0.25 * 2 = 0.5, halfway between the two scales.
    const zone = clamp((zoneStartY - y) / (zoneStartY - toY), 0, 1);
    piece.vy = y;
    obj.position.x = fromX + (toX - fromX) * progress;
    obj.position.y = y;
    obj.scale.setScalar(startScale + (endScale - startScale) * zone * zone * (3 - 2 * zone));
    deps.applyPosTilt(obj);
    if (progress < 1) return;

    // Must be cleared before `startEntry`, which sets it again only if the portal is still an
    // entrance. The check afterwards relies on that to tell a refusal from a success.
    piece.portalAnim = null;
    startEntry(approach.entryRow, approach.entryCol, {
      fromBoardResolution: approach.fromBoardResolution,
      slideDir: approach.slideDir,
      startScale: endScale,
    });
    // The portal has gone in the meantime: the piece falls on as it came.
    if (!piece.portalAnim) showAsBefore(piece);
  }

  function showAsBefore({ obj }: FallingPiece): void {
    obj.scale.setScalar(1);
    obj.rotation.z = 0;
    setPortalForeground(obj, false);
  }

  // Only the player's piece ends a turn here. One that the board sent in just leaves the place of
  // the current piece empty.
  function leavePlay(piece: FallingPiece, passage: PortalPassage): void {
    setPortalForeground(piece.obj, false);
    deps.removeSceneObject(piece.obj);
    deps.clearCurrent();
    if (!passage.fromBoardResolution) deps.finishTurnWithLavaHeatOrSpawn();
  }

  // If the exit portal is no longer open, the piece still comes out at its position, and merely no
  // second portal is closed.
  function moveToExit(piece: FallingPiece, passage: PortalPassage, { row, col }: GridPosition): void {
    const portal = deps.grid()[row]?.[col];
    if (isOpenPortal(portal)) {
      closePortal(portal, row, col);
      piece.portalExitObj = portal.obj;
    }
    const { x, y } = deps.cellPos(row, col);
    Object.assign(piece, { row, col, vy: y });
    piece.obj.position.set(x, y, piece.obj.position.z);
    setPortalForeground(piece.obj, true);
    // The same passage object goes on with its old duration. The spin reached so far is kept so
    // that the exit can unwind it to zero without a jump.
    Object.assign(passage, { phase: 'exit', elapsed: 0, exitStartRot: piece.obj.rotation.z });
    deps.playPortalExitSound();
  }

  function updateEntry(piece: FallingPiece, passage: PortalPassage, delta: number): void {
    const { obj } = piece;
    const progress = progressOf(passage);
    // Shrinks fast at first: halfway through, a quarter of the starting scale is left.
    obj.scale.setScalar(Math.max(SMALLEST, passage.startScale * (1 - progress) ** 2));
    obj.rotation.z += delta * ENTRY_SPIN;
    if (progress < 1) return;
    const { exitRow: row, exitCol: col } = passage;
    if (row === null || col === null) leavePlay(piece, passage);
    else moveToExit(piece, passage, { row, col });
  }

  function updateExit(piece: FallingPiece, passage: PortalPassage): void {
    const { obj } = piece;
    const progress = progressOf(passage);
    // Opens fast and settles slowly. Halfway through it is 1 - 0.125 = 0.875, so the piece has
    // 87.5% of its size and an eighth of its spin left.
    const eased = 1 - (1 - progress) ** 3;
    const { x, y } = deps.cellPos(piece.row, piece.col);
    obj.position.set(x, y, obj.position.z);
    obj.scale.setScalar(Math.max(SMALLEST, eased));
    obj.rotation.z = (passage.exitStartRot ?? 0) * (1 - eased);
    deps.applyPosTilt(obj);
    if (progress < 1) return;

    showAsBefore(piece);
    // A direction of 0 leaves the player's last direction as it was.
    if (passage.slideDir !== 0) {
      deps.setLastDirection(passage.slideDir);
      piece.iceDir = passage.slideDir;
    }
    piece.portalAnim = null;
    piece.lockTimer = 0;
  }

  const holdsEntrance = (col: number): boolean => {
    const grid = deps.grid();
    for (let row = 0; row < grid.length; row++) {
      if (isPortalEntrance(grid[row][col])) return true;
    }
    return false;
  };

  /** A cell that gravity has just brought to rest on an open portal, the lowest first. */
  function findBoardEntry(): (GridPosition & { cell: BoardCell }) | null {
    const grid = deps.grid();
    // Stops before row 0, because a portal in the top row has no cell above it. The position
    // returned is the portal's, while the cell is the one resting on it.
    for (let row = grid.length - 1; row > 0; row--) {
      for (let col = 0; col < grid[row].length; col++) {
        const cell = grid[row - 1][col];
        if (!cell?._landedByBoardGravity || !isPortalEntrance(grid[row][col])) continue;
        if (canBoardCellEnterPortal(cell)) return { row, col, cell };
      }
    }
    return null;
  }

  // Carries over what the cell knows beyond its type. A missing or zero anvil strength becomes 1,
  // whereas a mystery target of 0 is kept and only a missing one is drawn at random.
  function travelDetails(type: BlockType, cell: BoardCell): PieceDetails & Partial<FallingPiece> {
    if (type === ANVIL_TYPE) {
      return { anvilStrength: cell.anvilStrength || 1, _anvilSettledOn: cell._anvilSettledOn };
    }
    if (type === MISTERY_TYPE) {
      return { mysteryTargetType: cell.mysteryTargetType ?? deps.randomMysteryRevealType() };
    }
    return {};
  }

  return {
    startApproach,
    tryStartCurrentApproach(previousY) {
      const piece = freePiece();
      if (!piece || !holdsEntrance(piece.col)) return false;
      const y = deps.currentY();
      // Takes in the rows of both heights and all between them. With rows 4 and 5 before and 8 and
      // 9 now, 4 to 9 are searched from the top. If neither height touches a row, the loop never
      // runs.
      const rows = [...deps.blockRowsAtY(previousY ?? y), ...deps.blockRowsAtY(y)];
      const lastRow = Math.max(...rows);
      for (let row = Math.min(...rows); row <= lastRow; row++) {
        if (!entranceAt(row, piece.col)) continue;
        // With the centre at 5, a piece now at 5.4 starts from 5.4. One that fell from 7 to 3
        // starts from 6, as the start is at most one unit above the centre.
        const center = deps.cellPos(row, piece.col).y;
        // A fast piece may have crossed the whole cell in one frame: it is drawn in from where it was.
        const fromY = Math.min(y > center ? y : (previousY ?? y), center + 1);
        return startApproach(row, piece.col, { fromY, cellsPerSecond: deps.currentFallCellsPerSecond() });
      }
      return false;
    },
    checkAtColumn(col) {
      const piece = freePiece();
      if (!piece) return false;
      // The order is a preference: the piece's own row wins over the row where it is seen, and
      // that over the other rows it touches.
      const rows = [piece.row, deps.visualCurrentRow(), ...deps.currentTouchedRows()];
      const row = rows.find((at) => entranceAt(at, col));
      if (row === undefined) return false;
      return startApproach(row, col, {
        fromY: deps.currentY(),
        cellsPerSecond: deps.currentFallCellsPerSecond(),
      });
    },
    startEntry,
    update(delta) {
      const piece = deps.current();
      const travel = piece?.portalAnim;
      if (!piece || !travel) return;
      // Time is added before the phase is handled, and one call handles one phase. A phase that
      // begins here makes its first step in the next call.
      travel.elapsed += delta;
      if (travel.phase === 'approach') updateApproach(piece, travel);
      else if (travel.phase === 'enter') updateEntry(piece, travel, delta);
      else updateExit(piece, travel);
    },
    resolveBoardEntries() {
      if (deps.wallRiseActive()) return false;
      // Comes before the search for a new entry, so no further cell goes in while a used portal
      // still stands in the grid.
      if (deps.hasDeferredPortalRemoval()) return true;
      if (!deps.canResolveBoardEntries()) return false;
      const entry = findBoardEntry();
      if (!entry) return false;

      const { row, col, cell } = entry;
      const { obj } = cell;
      const type = transferTypeForCell(cell) as BlockType;
      // The place is emptied before gravity runs, so that what stood above can move down. The
      // scene object stays, because it becomes the piece's own.
      deps.grid()[row - 1][col] = null;
      deps.applyGravity();
      obj.scale.setScalar(Math.max(SMALLEST, obj.scale.x));
      // Must come before `startApproach`, which works on the current piece. `boardPortalDrop`
      // makes `startEntry` treat the piece as the board's even without the option.
      deps.setCurrent({
        row,
        col,
        type,
        obj,
        vy: obj.position.y,
        lockTimer: 0,
        fastDrop: false,
        forceDrop: false,
        spawnAge: 1,
        iceControlLocked: false,
        iceDir: deps.lastDirection(),
        lucky: false,
        boardPortalDrop: true,
        portalSourceCell: cell,
        ...travelDetails(type, cell),
      });
      deps.applyPosTilt(obj);
      return startApproach(row, col, {
        fromY: obj.position.y,
        cellsPerSecond: deps.boardGravityCellsPerSecond(),
        fromBoardResolution: true,
      });
    },
    setForeground: setPortalForeground,
    transferTypeForCell,
    canBoardCellEnterPortal,
  };
}
