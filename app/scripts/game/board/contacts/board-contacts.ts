import type { BoardContactDeps } from './gate';
import { type BoardIceContactSession, createBoardIceContactSession } from './ice';
import { type BoardLandingContactSession, createBoardLandingContactSession } from './landing';

export interface BoardContactRuntime {
  landing: BoardLandingContactSession;
  ice: BoardIceContactSession;
}

/** What happens when a cell that gravity moved arrives: on a skull, on a cursed statue, on ice. */
export function createBoardContactRuntime(deps: BoardContactDeps): BoardContactRuntime {
  const landing = createBoardLandingContactSession(deps);
  return { landing, ice: createBoardIceContactSession(deps, landing.markGravityLanding) };
}
