import type { GamePorts } from '../app/scripts/app/ports/game-ports';
import type { createTrialClock } from '../tools/level-trial/trial-clock';

/** Lets the page's own tasks run. */
export const breathe = () => new Promise((resolve) => setTimeout(resolve, 0));

/** Builds a whole game that nobody sees, on this clock, and signs the player in to it. */
export async function seatGame(
  playerId: string,
  clock: ReturnType<typeof createTrialClock>,
  frameMs: number,
): Promise<GamePorts> {
  const { overrides, window: own } = await window.runtimeBench.createBotEnvironment();
  let built = false;
  const building = window.QuorravelTest.createRuntime({ ...overrides, ...clock.environment }).finally(() => {
    built = true;
  });
  while (!built) {
    clock.frame(frameMs);
    await breathe();
  }
  await building;
  const { game } = own.QuorravelTest;
  game._identity.googleUser = { sub: playerId } as typeof game._identity.googleUser;
  // Nobody sees the cards, and their pictures would come by the browser's own time.
  Object.defineProperty(game, '_preloadDecodedAssets', { value: async () => {} });
  return game;
}
