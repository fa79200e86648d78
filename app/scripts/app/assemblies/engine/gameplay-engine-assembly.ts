/*
 * Joins the launch half, which starts a game, to the action half, which plays it. Each needs the
 * other, so the launch half is built first with deferred calls into the action half, and the
 * action half then receives the finished launch half among its ports. What leaves the engine is a
 * chosen set: the listed operations plus named sessions, views and constants of either half.
 */
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import { extendPorts } from '../../../runtime/extend-ports';
import { pickMembers } from '../../../runtime/pick-members';
import {
  type GameplayEngineAssembly,
  type GameplayEngineAssemblyPorts,
  gameplayCallsNames,
} from '../../ports/gameplay-engine';
import {
  createLaunchRuntimeComposition,
  type LaunchRuntimeComposition,
} from '../flow/launch-runtime-composition';
import { createGameplayActionAssembly, type GameplayActionAssembly } from './gameplay-action-assembly';
import { actionCallsOfTheLaunch, type GameplayEngineParts } from './gameplay-engine-assembly-parts';

/** The game's engine: first what starts a game, then what happens in it. */
export function createGameplayEngineAssembly(
  api: GameplayEngineAssemblyPorts,
  parts: GameplayEngineParts,
): GameplayEngineAssembly {
  const launch: LaunchRuntimeComposition = createLaunchRuntimeComposition(
    extendPorts(api, {
      // The state of the movement is an object and not an operation, so it cannot go through the
      // deferred calls. The getter puts off reading `action`, which is still unassigned while the
      // launch half is built; reading it that early would throw.
      get _horizontalMotionState() {
        return action._horizontalMotionState;
      },
      ...createDeferredDomainCalls(() => action, actionCallsOfTheLaunch),
    }),
    parts,
  );
  // From this line on the launch half may call into the action half. Nothing built above may do so
  // during its own construction.
  const action: GameplayActionAssembly = createGameplayActionAssembly(extendPorts(api, launch), parts);

  // In the merged object a name present in both halves comes from the action half. The members
  // below are written out with the half they belong to, so a new session or view must be added
  // here to be seen outside the engine.
  return {
    ...pickMembers({ ...launch, ...action }, gameplayCallsNames),
    previewCommunityCampaignEnding: action.previewCommunityCampaignEnding,

    _adminBotForecast: launch._adminBotForecast,
    _adminBotModeController: launch._adminBotModeController,
    _botDebugApi: launch._botDebugApi,
    _botMovement: launch._botMovement,
    _controlsIntro: launch._controlsIntro,
    _creatorHint: launch._creatorHint,
    _demoExitInput: launch._demoExitInput,
    _demoRandomCampaignLevel: launch._demoRandomCampaignLevel,
    _infernoIntro: launch._infernoIntro,
    _infernoVictoryView: launch._infernoVictoryView,
    _levelIntroSequence: launch._levelIntroSequence,
    _levelIntroTimeBonus: launch._levelIntroTimeBonus,
    _restartGameplayDemoLevel: launch._restartGameplayDemoLevel,
    _startGameplayDemo: launch._startGameplayDemo,
    _stopGameplayDemo: launch._stopGameplayDemo,

    BLOCK_COLLISION_EPS: action.BLOCK_COLLISION_EPS,
    BLOCK_COLLISION_HALF: action.BLOCK_COLLISION_HALF,
    BUFFERED_MOVE_DURATION_MS: action.BUFFERED_MOVE_DURATION_MS,
    PUSH_SETTLE_DELAY_MS: action.PUSH_SETTLE_DELAY_MS,
    _anvilChains: action._anvilChains,
    _bombBlastFxActive: action._bombBlastFxActive,
    _bonusSequence: action._bonusSequence,
    _effectResizeSession: action._effectResizeSession,
    _floatingTextQueue: action._floatingTextQueue,
    _hookShieldView: action._hookShieldView,
    _horizontalMotionState: action._horizontalMotionState,
    _jokerTransformSession: action._jokerTransformSession,
    _materialConversionView: action._materialConversionView,
    _mysteryRevealSession: action._mysteryRevealSession,
    _orientationMismatchView: action._orientationMismatchView,
    _pieceTurnController: action._pieceTurnController,
    _portalCloseView: action._portalCloseView,
    _portalTravelerSession: action._portalTravelerSession,
    _pushedBoardState: action._pushedBoardState,
    _transformResolution: action._transformResolution,
  };
}
