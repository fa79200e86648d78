import { extendPorts } from '../../../runtime/extend-ports';
import { opponentAimCellBlocked, opponentAimLandingRow } from './aim-geometry';
import {
  createVersusOpponentCanvasPainter,
  type VersusOpponentCanvasPainter,
  type VersusOpponentPainterDeps,
} from './canvas-painter';
import { opponentSlotCols, resizeVersusOpponentFrame } from './opponent-view';
import { opponentSpriteBlocksFall } from './sprite-name';

export interface VersusOpponentBoardDeps extends Omit<VersusOpponentPainterDeps, 'slotCols' | 'resizeFrame'> {
  /** The width of the level that the rival plays. */
  getLevelCols(): number | null | undefined;
  /** The width of the player's own board. */
  boardCols(): number;
}

/** The rival's board: its picture, and what an aim needs to know of it. */
export interface VersusOpponentBoardDomain {
  readonly painter: VersusOpponentCanvasPainter;
  spriteBlocksFall: typeof opponentSpriteBlocksFall;
  /** False while the view isn't laid out. */
  resizeFrame(cols: number): boolean;
  aimLandingRow: typeof opponentAimLandingRow;
  aimCellBlocked: typeof opponentAimCellBlocked;
}

export function createVersusOpponentBoardDomain(deps: VersusOpponentBoardDeps): VersusOpponentBoardDomain {
  const { document, cameraHeight } = deps;
  const slot = () => ({ document, levelCols: deps.getLevelCols(), fallbackCols: deps.boardCols() });
  const slotCols = () => opponentSlotCols(slot());
  const resizeFrame = (displayedCols: number) =>
    resizeVersusOpponentFrame({ ...slot(), displayedCols, cameraHeight });

  return {
    painter: createVersusOpponentCanvasPainter(extendPorts(deps, { slotCols, resizeFrame })),
    spriteBlocksFall: opponentSpriteBlocksFall,
    resizeFrame,
    aimLandingRow: opponentAimLandingRow,
    aimCellBlocked: opponentAimCellBlocked,
  };
}
