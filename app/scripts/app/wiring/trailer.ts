import { createLazyRuntimeResource } from '../../runtime/lazy-runtime-resource';
import type { TrailerCapture } from '../../trailer/trailer-types';
import type { GamePorts } from '../ports/game-ports';

export interface TrailerPorts {
  _trailerCapture: TrailerCapture;
  _startTrailerCapture: TrailerCapture['start'];
  _cancelTrailerCaptureState: TrailerCapture['cancel'];
  _trailerSceneTimeout: TrailerCapture['timeout'];
}

/** The one door to the trailer, whose code is loaded when a capture is first asked for. */
export function createTrailerPorts(game: GamePorts): TrailerPorts {
  const trailer = createLazyRuntimeResource({
    loadModule: () => import('../assemblies/trailer/trailer-composition'),
    create: (module): TrailerCapture => module.createTrailerComposition(game),
  });

  const capture = Object.freeze<TrailerCapture>({
    get active() {
      return trailer.current()?.active ?? false;
    },
    async start(forcePresentation) {
      // A capture starts only from the menu, which would move on to the Hall of Fame while the code loads.
      game._attractorStop();
      try {
        await (await trailer.load())?.start(forcePresentation);
      } finally {
        if (!capture.active) game._attractorReset();
      }
    },
    stop: () => trailer.current()?.stop(),
    cancel() {
      const loaded = trailer.current();
      if (loaded) loaded.cancel();
      else trailer.reset();
    },
    prepareVersusBoard: () => trailer.current()?.prepareVersusBoard(),
    timeout: (callback, delay) => (trailer.current()?.timeout ?? game.startTimeout)(callback, delay),
  });

  return {
    _trailerCapture: capture,
    _startTrailerCapture: capture.start,
    _cancelTrailerCaptureState: capture.cancel,
    _trailerSceneTimeout: capture.timeout,
  };
}
