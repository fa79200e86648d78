import { SKULL_TYPE } from '../../../rules/block-table';
import type { BoardCell, GridSlot, SceneObject } from '../types';

export interface SkullContactDeps {
  /** Whether this cell dies on that skull. */
  isSkullLethalVictim(cell: BoardCell, skull: BoardCell): boolean;
  /** A piece sent by a versus rival dies alone; true when this one did. */
  resolveVersusInvaderSkullDeath(cell: BoardCell, skull: BoardCell): boolean;
  skullShieldCount(): number;
  isSkullShieldRetained(skull: BoardCell): boolean;
  triggerSkullGameOver(skull: SceneObject): void;
}

export function standsOnDeadlySkull(
  cell: BoardCell,
  below: GridSlot | undefined,
  deps: Pick<SkullContactDeps, 'isSkullLethalVictim'>,
): below is BoardCell {
  return Boolean(below) && below?.type === SKULL_TYPE && deps.isSkullLethalVictim(cell, below);
}

/** What follows when a cell stands on a skull that kills it. False when a shield spares it. */
export function dieOnSkull(
  cell: BoardCell,
  skull: BoardCell,
  deps: Omit<SkullContactDeps, 'isSkullLethalVictim'>,
): boolean {
  if (deps.resolveVersusInvaderSkullDeath(cell, skull)) return true;
  if (deps.skullShieldCount() > 0 || deps.isSkullShieldRetained(skull)) return false;
  deps.triggerSkullGameOver(skull.obj);
  return true;
}
