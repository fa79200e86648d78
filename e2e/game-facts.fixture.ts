import type { GamePorts } from '../app/scripts/app/ports/game-ports';

// Runs in the page.

/** Names and counts that only tell one game from another. */
const SERIAL = /uid$|seq$|Generation$/i;
const TIME = /(elapsed|left)Ms$/i;

/** Two games are never looked at in the same moment, so times are told in tens of seconds. */
const plain = (value: unknown) =>
  JSON.parse(
    JSON.stringify(value, (name, part) => {
      if (SERIAL.test(name)) return undefined;
      return TIME.test(name) ? Math.round(part / 10_000) : part;
    }),
  );

/** All that a player meets in a game whose first piece has just begun to fall. */
export function factsOf(game: GamePorts) {
  const captured = game._interruptedGameFields.capture();
  // The pieces are drawn by lot, and so is what the boss asks for and does.
  const { nextType, nextTypeLucky, nextDetails, currentMissions, infernoBossState, ...run } = captured;
  const { _xpState: experience, document } = game;
  return {
    run: plain(run),
    missions: game._runMode.inferno ? [] : plain(currentMissions),
    boss: game._runMode.inferno && [game._inferno.phase, game._inferno.health],
    speeds: [game.normalFallCellsPerSecond(), game.boardGravityCellsPerSecond()],
    board: game._gameBoard.grid.map((row) => row.map((cell) => cell?.type ?? cell?.kind ?? '.').join(' ')),
    cards: plain(game._cardState.activeCards),
    experience: [experience.value, experience.threshold, experience.rerollsRemaining],
    suffers: plain(game._versusAttackState),
    health: game._deathmatchRunState.health,
    layout: [...document.body.classList].filter((name) => name.endsWith('-mode')).sort(),
    music: game.ZUZeziz.getCurrentTrack(),
    friendsSee: game._socialPresenceActivity(),
  };
}

export type GameFacts = ReturnType<typeof factsOf>;
