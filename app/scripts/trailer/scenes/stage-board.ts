import { typeOfCell } from '../../game/board/cell-type';
import type {
  BlockType,
  BoardCell,
  Grid,
  GridPosition,
  SceneObject,
  ScenePoint,
} from '../../game/board/types';

export interface StageBoardDeps {
  getGrid(): Grid;
  clearLavaHeatBeforeCellRemoval(cell: BoardCell): unknown;
  removeSceneObject(obj: SceneObject): unknown;
  createBlockGroup(type: BlockType): SceneObject;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(obj: SceneObject): unknown;
  scene: Pick<SceneObject, 'add'>;
}

/** The live board, edited past all rules: nothing falls, links or scores. */
export interface StageBoard {
  readonly rows: number;
  readonly cols: number;
  /** Null outside the board, too. */
  at(row: number, col: number): BoardCell | null;
  remove(row: number, col: number): void;
  /** Replaces what stands there. */
  place(row: number, col: number, type: BlockType): BoardCell;
  /** Empties the column from the top down to the row above this one. */
  clearAbove(row: number, col: number): void;
  /** From the floor upwards, leaving a piece room to steer. Each cell is read when its turn comes. */
  find(type: BlockType, lastCol: number): Generator<GridPosition & { cell: BoardCell }, void>;
}

const HIGHEST_STAGED_ROW = 4;

export function createStageBoard(deps: StageBoardDeps): StageBoard {
  const at = (row: number, col: number) => deps.getGrid()[row]?.[col] ?? null;

  function put(row: number, col: number, cell: BoardCell | null): void {
    const line = deps.getGrid()[row];
    if (line) line[col] = cell;
  }

  function remove(row: number, col: number): void {
    const cell = at(row, col);
    if (!cell) return;
    deps.clearLavaHeatBeforeCellRemoval(cell);
    if (cell.obj) deps.removeSceneObject(cell.obj);
    put(row, col, null);
  }

  return {
    get rows() {
      return deps.getGrid().length;
    },
    get cols() {
      return deps.getGrid()[0]?.length ?? 0;
    },
    at,
    remove,
    place(row, col, type) {
      remove(row, col);
      const cell = { type, obj: deps.createBlockGroup(type) };
      const { x, y } = deps.cellPos(row, col);
      cell.obj.position.set(x, y, 0);
      cell.obj.scale.setScalar(1);
      deps.applyPosTilt(cell.obj);
      deps.scene.add(cell.obj);
      put(row, col, cell);
      return cell;
    },
    clearAbove(row, col) {
      for (let above = 0; above < row; above++) remove(above, col);
    },
    *find(type, lastCol) {
      for (let row = deps.getGrid().length - 1; row >= HIGHEST_STAGED_ROW; row--) {
        for (let col = 1; col <= lastCol; col++) {
          const cell = at(row, col);
          if (cell && typeOfCell(cell) === type) yield { row, col, cell };
        }
      }
    },
  };
}
