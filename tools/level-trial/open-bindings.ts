import {
  createGameBindings as createRealBindings,
  type GameBindings,
} from '../../app/scripts/app/game-bindings';
import type { GamePorts } from '../../app/scripts/app/ports/game-ports';

/** The game that was built last, as its own parts see it. */
export const opened: { game: GamePorts | null } = { game: null };

/** Stands in for the game's own bindings while a trial is built, so that the trial can look into the game. */
export function createGameBindings(): GameBindings {
  const bindings = createRealBindings();
  opened.game = bindings.game;
  return bindings;
}
