/*
 * Joins the level intro, automated play and the start of the game into one object. The three need
 * one another: automated play starts games and shows intros, and the start is given the operations
 * of both. The ring is opened by functions that look up their target only when called, so nothing
 * built here may start a game or show an intro before the factory returns.
 */
import { createAutomatedPlayComposition } from '../../../game/bot/automated-play-composition';
import type { AutomatedPlayComposition } from '../../../game/bot/automated-play-types';
import { launchCoordinatorServices } from '../../../game/launch/launch-coordinator-services';
import { launchPreparationServices } from '../../../game/launch/launch-preparation-services';
import { launchRuntimeActions, launchRuntimeState } from '../../../game/launch/launch-runtime-state';
import type { GameplayStart } from '../../../game/launch/start-coordinator';
import { SURVIVAL_WORLD_REF } from '../../../game/survival/survival-world';
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import { extendPorts } from '../../../runtime/extend-ports';
import type { LaunchRuntimePorts } from '../engine/gameplay-engine-assembly-parts';
import type { LaunchRuntimeParts } from './launch-runtime-composition-parts';
import { createLevelIntroComposition, type LevelIntroComposition } from './level-intro-composition';
import { createGameplayStartComposition } from './start-composition';

/** The road from "play" to the first falling piece, and everyone who plays without a player. */
export interface LaunchRuntimeComposition extends AutomatedPlayComposition, LevelIntroComposition {
  startGame: GameplayStart['start'];
  /** Answers what the launcher answers. */
  startSurvivalMode(): unknown;
}

export function createLaunchRuntimeComposition(
  api: LaunchRuntimePorts,
  parts: LaunchRuntimeParts,
): LaunchRuntimeComposition {
  // The start is the last to be built, yet automated play needs it first. This function finds it
  // at the time of the call; called during construction, it would throw.
  const startGame: GameplayStart['start'] = (...details) => gameplayStart.start(...details);

  // The two intro operations are forwarded by name, because the intro itself is created only after
  // automated play.
  const automatedPlayPorts = extendPorts(api, {
    ...createDeferredDomainCalls(() => levelIntro, ['_cancelLevelIntro', 'showLevelIntro']),
    startGame,
    _demoMatchPlan: api._demoBoardEvaluation.matchPlan,
    _demoNeighborScore: api._demoBoardEvaluation.neighborScore,
  });
  const automatedPlay: AutomatedPlayComposition = createAutomatedPlayComposition(automatedPlayPorts);

  const levelIntro: LevelIntroComposition = createLevelIntroComposition(api);

  // Should both offer the same name, the intro's member wins, as it is spread last. The returned
  // object keeps the same order.
  const ports = extendPorts(api, { ...automatedPlay, ...levelIntro });
  const gameplayStart: GameplayStart = createGameplayStartComposition({
    // Gathered anew whenever the start asks for it, whereas the actions, preparation and
    // coordinator services beside it are built once.
    runtimeState: () => launchRuntimeState(ports),
    runtimeActions: launchRuntimeActions(ports),
    preparation: launchPreparationServices(ports, parts),
    coordinator: launchCoordinatorServices(ports),
  });

  return {
    ...automatedPlay,
    ...levelIntro,
    startGame,
    // Does not pass through startGame: it hands the launcher the survival world, level 1 and the
    // survival option directly.
    startSurvivalMode: () =>
      api._launchPreparedGameplay({
        worldRef: SURVIVAL_WORLD_REF,
        startLevel: 1,
        options: { survival: true },
      }),
  };
}
