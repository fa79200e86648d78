import { afterAll, afterEach, beforeAll, inject } from 'vitest';
import { type OnlineGame, type OnlineGameOptions, startOnlineGame } from './online-game.fixture';

export { accountOf, type OnlineGame, type PlayerPage } from './online-game.fixture';

/** Gives the tests of a file a service and a browser of their own. A test's pages close when it ends. */
export function useOnlineGame(options?: OnlineGameOptions): () => OnlineGame {
  let game: OnlineGame;
  beforeAll(async () => {
    game = await startOnlineGame(inject('builtPage'), options);
  });
  afterEach(() => game?.closePages());
  afterAll(() => game?.close());
  return () => game;
}
