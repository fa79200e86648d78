/*
 * Joins the runtime adapter, the preparation and the coordinator into one frozen start, building
 * the adapter first because the other two take its members.
 */
import {
  createGameplayStartCoordinator,
  type GameplayStart,
  type GameplayStartCoordinatorServices,
} from '../../../game/launch/start-coordinator';
import {
  createGameplayStartPreparation,
  type GameplayStartPreparationServices,
} from '../../../game/launch/start-preparation';
import {
  createGameplayStartRuntimeAdapter,
  type GameplayStartRuntimeActions,
  type GameplayStartRuntimeState,
} from '../../../game/launch/start-runtime-adapter';

export interface GameplayStartCompositionDeps {
  /**
   * A function, so the adapter can ask for the state as it is at each start.
   */
  runtimeState(): GameplayStartRuntimeState;
  runtimeActions: GameplayStartRuntimeActions;
  preparation: GameplayStartPreparationServices;
  coordinator: GameplayStartCoordinatorServices;
}

/** The one way to start a game, in every mode. */
export function createGameplayStartComposition(deps: GameplayStartCompositionDeps): GameplayStart {
  const adapter = createGameplayStartRuntimeAdapter({
    getState: deps.runtimeState,
    actions: deps.runtimeActions,
  });
  // The adapter is spread last, so its members win over services of the same name; the coordinator
  // below follows the same rule.
  const preparation = createGameplayStartPreparation({ ...deps.preparation, ...adapter });
  return Object.freeze(createGameplayStartCoordinator({ ...deps.coordinator, ...preparation, ...adapter }));
}
