import type { BoardCell, SceneObject } from '../board/types';

export interface BrickDamageDeps {
  removeSceneObject(obj: SceneObject): void;
  createDamagedBrick(look: Pick<BoardCell, 'brickColor'>): SceneObject;
  addToScene(obj: SceneObject): void;
  /** Shows again what the brick hides. */
  syncBrickRewardOverlay(cell: BoardCell): void;
}

/** Hits that are left of a brick after so many more. */
export const brickHealthAfter = ({ resistance = 2 }: BoardCell, damage: number): number =>
  resistance - damage;

/** Puts a cracked brick in the place of the whole one. */
export function crackBrick(cell: BoardCell, resistance: number, deps: BrickDamageDeps): void {
  const cracked = deps.createDamagedBrick({ brickColor: cell.brickColor });
  cracked.position.copy(cell.obj.position);
  cracked.rotation.copy(cell.obj.rotation);
  deps.removeSceneObject(cell.obj);
  cell.obj = cracked;
  cell.resistance = resistance;
  deps.addToScene(cracked);
  deps.syncBrickRewardOverlay(cell);
}
