import type { TrailerCapture } from '../../game/bot/automated-play-types';

/** Stands in for the film of the game's best scenes until it is built: none is ever shot. */
export const createTrailerCapture = (): TrailerCapture => ({
  active: false,
  start: async () => {},
  stop() {},
  cancel() {},
  prepareVersusBoard() {},
  timeout() {},
});
