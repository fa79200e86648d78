import { SKULL_TYPE } from '../../../rules/block-table';
import type { BoardCell, SceneObject } from '../../board/types';

export interface AnvilSkullContactDeps {
  /** A piece sent by a versus rival dies alone; true when this one did. */
  resolveVersusInvaderSkullDeath(anvil: BoardCell, skull: BoardCell): boolean;
  skullShieldCount(): number;
  isProtectedObject(skull: SceneObject | null): boolean;
  triggerSkullGameOver(skull: SceneObject | null): void;
}

/** What follows when an anvil rests on a skull. Answers whether the contact was dealt with. */
export type AnvilSkullContact = (skullObj: SceneObject | null, anvil?: BoardCell | null) => boolean;

export function createAnvilSkullContact(deps: AnvilSkullContactDeps): AnvilSkullContact {
  return (skullObj, anvil = null) => {
    const skull = { type: SKULL_TYPE, obj: skullObj } as BoardCell;
    if (anvil && deps.resolveVersusInvaderSkullDeath(anvil, skull)) return true;
    if (deps.skullShieldCount() > 0 || deps.isProtectedObject(skullObj)) return false;
    deps.triggerSkullGameOver(skullObj);
    return true;
  };
}
