import { MathUtils } from 'three';
import type { GamePorts } from '../../../app/ports/game-ports';
import type { GameBoard } from '../../board/types';
import { findFrontMesh } from './front-mesh';

export type PieceTurnPorts = Pick<GamePorts, '_setBlockVisualRotation' | '_setGearIndicatorOnCell'>;

/** For a falling piece whose objects were made anew. Only equally turned blocks link, so its turn has to show. */
export function showPieceTurn(
  game: PieceTurnPorts,
  { current, ghostObj }: Pick<GameBoard, 'current' | 'ghostObj'>,
): void {
  if (!current?._rotation) return;
  for (const obj of [current.obj, ghostObj]) {
    if (!obj) continue;
    game._setBlockVisualRotation(obj, findFrontMesh(obj), MathUtils.degToRad(current._rotation));
    game._setGearIndicatorOnCell({ type: current.type, obj }, true);
  }
}
