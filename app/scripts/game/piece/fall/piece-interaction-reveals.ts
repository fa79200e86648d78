import type { MysteryRevealSession } from '../../blocks/mystery/reveal';
import type { GravityBlocker } from '../../board/types';

export interface MysteryStepsDeps {
  running(): boolean;
  pieceFalls(): boolean;
  wallRising(): boolean;
  boardSettled(): boolean;
  /** Slots that the falling piece and the blocks that it pushes keep from falling in. */
  pieceBlockers(): readonly GravityBlocker[];
  pushedBlockers(): readonly GravityBlocker[];
  session: Pick<MysteryRevealSession, 'reveals' | 'start'>;
}

/** When mystery blocks open: near the falling piece, or as a step of a board at rest. */
export interface MysterySteps {
  nearPiece(): boolean;
  whenSettled(): boolean;
}

export function createMysterySteps(deps: MysteryStepsDeps): MysterySteps {
  return {
    nearPiece() {
      if (deps.wallRising() || !deps.running() || !deps.pieceFalls()) return false;
      return deps.session.start({
        deferMatchUntilCurrentLands: true,
        gravityBlockers: [...deps.pieceBlockers(), ...deps.pushedBlockers()],
      });
    },
    whenSettled() {
      if (!deps.running() || deps.pieceFalls()) return false;
      if (deps.session.reveals.length > 0 || !deps.boardSettled()) return false;
      return deps.session.start();
    },
  };
}
