/*
 * Turns a live board into a snapshot and a snapshot back into a live board, reaching the game only
 * through the functions it is given. Both ways pass the same check, so what is sent has met the
 * rules that the receiver's bounds apply. Building goes cell by cell, then links black hole
 * segments to their cores, then installs the grid, the falling piece and the holes, in that order.
 * It keeps no board state of its own and asks for the live board each time.
 */
import { restoreBoardFlipTiming } from '../../../game/blocks/board-flip/timing';
import type { BlockType, BoardCell, Grid, SceneObject, ScenePoint } from '../../../game/board/types';
import type { FallingPiece } from '../../../game/piece/types';
import { blockLook } from '../../../game/render/block-look';
import {
  type BoardExchangeBounds,
  type BoardExchangeSnapshot,
  type CellRecord,
  captureBoardExchangeSnapshot,
  type HoleRecord,
  type LiveBoard,
  normalizeBoardExchangeSnapshot,
  type PieceRecord,
} from './board-exchange-model';

type CreateGroup = (type: BlockType, details: { brickColor?: string }) => SceneObject;

export interface VersusBoardExchangeBoardDeps extends BoardExchangeBounds {
  portalType: BlockType;
  board(): Pick<LiveBoard, 'grid' | 'cols' | 'current'>;
  syncHoles(): void;
  holeStates(): LiveBoard['holeStates'];
  releaseOldBoard(): void;
  setColumns(cols: number): void;
  setBoard(grid: Grid): void;
  setCurrent(piece: FallingPiece | null): void;
  setGhost(ghost: SceneObject): void;
  typeForKind(cell: CellRecord): BlockType;
  isFixedType(type: BlockType): boolean;
  createFixedGroup: CreateGroup;
  createBlockGroup: CreateGroup;
  createGhostGroup: CreateGroup;
  createEmptyGroup(): SceneObject;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(object: SceneObject): void;
  addObject(object: SceneObject): void;
  nextPortalSeq(): number;
  syncCellVisual(cell: BoardCell): void;
  /** Shows the falling piece's luck and what it hides. */
  dressPiece(piece: FallingPiece): void;
  /** Only equally turned blocks link, so the turn has to show. */
  turnFace(object: SceneObject, degrees: number): void;
  restoreHoles(holes: readonly HoleRecord[], grid: Grid): void;
  finishBoard(grid: Grid): void;
}

export interface VersusBoardExchangeBoard {
  /** Null while the board can't be sent. */
  capture(): BoardExchangeSnapshot | null;
  /** The snapshot that came from outside, null when it isn't valid. */
  normalize(raw: unknown): BoardExchangeSnapshot | null;
  /** Those of the cells, row by row, then the falling piece's. */
  objects(): SceneObject[];
  /** Builds the snapshot's board in the place of the live one, and answers its objects. */
  replace(raw: unknown): SceneObject[];
}

/**
 * An invader's block earns for its owner only on the board that was invaded, and a hook's loss that was on its way
 * arrives only there: here the hook would wait for it for good.
 */
function withoutTies<Fields extends object>(record: Fields): Fields {
  // Matches by prefix, so a new field that begins with `_versusInvasion` is dropped too, without a
  // change here.
  const own = Object.entries(record).filter(
    ([name]) => !name.startsWith('_versusInvasion') && name !== '_hookStealWaiting',
  );
  return Object.fromEntries(own) as Fields;
}

export function createVersusBoardExchangeBoard(api: VersusBoardExchangeBoardDeps): VersusBoardExchangeBoard {
  const normalize = (raw: unknown) => normalizeBoardExchangeSnapshot(raw, api);

  function objects(): SceneObject[] {
    const { grid, current } = api.board();
    // Empty cells and a missing piece are skipped, so the list can be shorter than the board. The
    // ghost isn't part of it.
    return [...grid.flat(), current].flatMap((occupant) => (occupant ? [occupant.obj] : []));
  }

  function show(object: SceneObject, { x, y, z = 0 }: ScenePoint): void {
    object.position.set(x, y, z);
    api.applyPosTilt(object);
    api.addObject(object);
  }

  function createCellObject(record: CellRecord, type: BlockType): SceneObject {
    // A segment still gets an object, though an empty one, so code that goes through `obj` needs
    // no exception for it.
    if (record._blackHoleSegment) return api.createEmptyGroup();
    const details = { brickColor: record.brickColor };
    return api.isFixedType(type) ? api.createFixedGroup(type, details) : api.createBlockGroup(type, details);
  }

  function buildCell(record: CellRecord, row: number, col: number): BoardCell {
    // The fields named here don't go onto the cell: the glow and the flip clock are put on the
    // object below, and `_owner` is only a position, which `linkSegments` turns into a reference.
    const { _owner, _visualLuckyGlow, boardFlipIntervalMs, boardFlipRemainingMs, ...fields } =
      withoutTies(record);
    const type = record.type ?? api.typeForKind(record);
    const obj = createCellObject(record, type);
    blockLook(obj).typeIdx = type;
    if (_visualLuckyGlow) blockLook(obj).luckyGlow = true;
    show(obj, api.cellPos(row, col));
    restoreBoardFlipTiming(obj, { boardFlipIntervalMs, boardFlipRemainingMs });
    if (record._rotation) api.turnFace(obj, record._rotation);

    const cell: BoardCell = { ...fields, obj };
    // A null type only says that the kind decides, so it is removed. Black hole cells keep theirs
    // as null.
    if (cell.type === null && cell.kind !== 'black_hole') delete cell.type;
    // Overwrites the number that came with the record: that one was counted on the other board and
    // could clash with this board's own sequence.
    if (cell.type === api.portalType) cell.portalSeq = api.nextPortalSeq();
    api.syncCellVisual(cell);
    return cell;
  }

  // Needs the finished grid, since a segment can come before its core. With the core at [5, 4] and
  // a segment at [4, 3], the segment is built a row earlier, when there is nothing to point at
  // yet.
  function linkSegments(records: BoardExchangeSnapshot['cells'], grid: Grid): void {
    grid.forEach((cells, row) => {
      cells.forEach((cell, col) => {
        const owner = records[row][col]?._owner;
        const core = owner && grid[owner[0]][owner[1]];
        // The check of a snapshot proves only that `_owner` lies on the board. A slot that holds
        // no black hole leaves the segment without an owner.
        if (cell?._blackHoleSegment && core?.kind === 'black_hole') cell._blackHoleOwner = core;
      });
    });
  }

  function buildPiece(record: PieceRecord): FallingPiece {
    const { rotationZ, _visualLuckyGlow, boardFlipRemainingMs, ...fields } = withoutTies(record);
    const details = { brickColor: record.brickColor };
    const obj = api.createBlockGroup(record.type, details);
    // The check lets any scalar through here, so text that isn't a number, or a missing turn,
    // becomes 0.
    obj.rotation.z = Number(rotationZ) || 0;
    obj.scale.setScalar(1);
    restoreBoardFlipTiming(obj, record);
    // `vy` replaces the height of the row, so a piece caught between two rows appears where it was
    // and not snapped to one.
    show(obj, { ...api.cellPos(record.row, record.col), y: record.vy });

    const ghost = api.createGhostGroup(record.type, details);
    ghost.visible = false;
    api.addObject(ghost);
    api.setGhost(ghost);
    // These come after the copied fields and win over them: drops and the lock timer start afresh,
    // whatever the sender's piece was doing.
    const piece = { ...fields, obj, fastDrop: false, forceDrop: false, lockTimer: 0, spawnAge: 1 };
    api.dressPiece(piece);
    return piece;
  }

  return Object.freeze<VersusBoardExchangeBoard>({
    normalize,
    objects,

    capture() {
      // Comes before the states are read, so that they match the cores now on the grid.
      api.syncHoles();
      const live = { ...api.board(), rows: api.rows, holeStates: api.holeStates() };
      // Goes through the same check as a foreign board, which also cuts every tie to live objects.
      // A board that is too long as text gives null here.
      return normalize(captureBoardExchangeSnapshot(live));
    },

    replace(raw) {
      // Checked before anything is released, so an invalid snapshot throws while the live board is
      // still whole.
      const snapshot = normalize(raw);
      if (!snapshot) throw new Error('Invalid Board Exchange snapshot');
      api.releaseOldBoard();
      // Comes before the cells are built, so that whatever depends on the width while they are
      // placed finds the new one.
      api.setColumns(snapshot.cols);
      const grid = snapshot.cells.map((records, row) =>
        records.map((record, col) => record && buildCell(record, row, col)),
      );
      linkSegments(snapshot.cells, grid);
      api.setBoard(grid);
      api.setCurrent(snapshot.current ? buildPiece(snapshot.current) : null);
      api.restoreHoles(snapshot.holes, grid);
      api.finishBoard(grid);
      return objects();
    },
  });
}
