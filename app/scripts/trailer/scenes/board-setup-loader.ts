import { createLazyRuntimeResource, type LazyRuntimeResource } from '../../runtime/lazy-runtime-resource';
import type { TrailerBoardSetup, TrailerBoardSetupDeps } from './board-setup';

export interface TrailerBoardSetupLoaderDeps {
  loadModule(): Promise<typeof import('./board-setup')>;
  dependencies(): TrailerBoardSetupDeps;
}

/** The board can be staged only between a capture's start and its cancel. */
export const createTrailerBoardSetupLoader = ({
  loadModule,
  dependencies,
}: TrailerBoardSetupLoaderDeps): LazyRuntimeResource<TrailerBoardSetup> =>
  createLazyRuntimeResource({
    loadModule,
    create: (module) => module.createTrailerBoardSetup(dependencies()),
  });
