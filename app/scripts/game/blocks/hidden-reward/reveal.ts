import { isHourglassType, POTION_TYPE, SECRET_GOGGLES_TYPE } from '../../../rules/block-table';
import type { BlockType, BoardCell, GridSlot, SceneObject, ScenePoint } from '../../board/types';
import { isHiddenRewardContainerCell } from './containers';

export interface HiddenRewardRevealDeps {
  /** Told of every destruction that the player earns something for. */
  onDestroyed?(cell: BoardCell): void;
  potionAvailable(): boolean;
  gogglesAvailable(): boolean;
  isUnlimitedTime(timeMs: number | null | undefined): boolean;
  levelTimeMs(): number | null | undefined;
  createBlock(type: BlockType): SceneObject;
  cellPos(row: number, col: number): ScenePoint;
  addToScene(object: SceneObject): void;
  setCell(row: number, col: number, cell: BoardCell): void;
  getCell?(row: number, col: number): GridSlot | undefined;
}

export interface HiddenRewardReveal {
  /**
   * Puts what a destroyed container hid into its slot. False when there was nothing: the caller then
   * empties the slot. `eligible` says whether the cell was a container, if the caller has changed it since;
   * a passive destruction earns the player nothing.
   */
  reveal(
    row: number,
    col: number,
    cell: BoardCell,
    eligible?: boolean,
    options?: { passive?: boolean },
  ): boolean;
}

export function createHiddenRewardRevealSession(api: HiddenRewardRevealDeps): Readonly<HiddenRewardReveal> {
  function isLost(type: BlockType): boolean {
    if (type === POTION_TYPE) return !api.potionAvailable();
    if (type === SECRET_GOGGLES_TYPE) return !api.gogglesAvailable();
    return isHourglassType(type) && api.isUnlimitedTime(api.levelTimeMs());
  }

  return Object.freeze<HiddenRewardReveal>({
    reveal(row, col, cell, eligible = isHiddenRewardContainerCell(cell), { passive = false } = {}) {
      if (!passive) api.onDestroyed?.(cell);
      const type = cell.hiddenRewardType;
      if (!eligible || typeof type !== 'number' || !Number.isInteger(type) || type < 0 || isLost(type)) {
        return false;
      }
      const obj = api.createBlock(type);
      const { x, y, z = 0 } = api.cellPos(row, col);
      obj.position.set(x, y, z);
      api.addToScene(obj);
      api.setCell(row, col, { type, kind: 'block', obj, _freshHiddenReward: true });

      // A block that the designer set above the container stays up there instead of falling on the reward.
      const above = api.getCell?.(row - 1, col);
      if (cell._authoredLevelCell && above?._authoredLevelCell && above.gravity === true) {
        above.gravity = false;
      }
      return true;
    },
  });
}
