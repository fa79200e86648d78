/*
 * Types the seam between the two halves of the engine, with one list of names as its only run-time
 * value. The list is checked against the action half and then turned into the ports that the
 * launch half receives, so the names at run time and the types can't drift apart. Those ports go
 * into the launch factory, and the launch members come out of it.
 */
import type { GameplayEngineAssembly, GameplayEngineAssemblyPorts } from '../../app/ports/gameplay-engine';
import type { GameplayActionAssembly } from './gameplay-action-assembly';
import type { GameplayActionParts, GameplayActionPorts } from './gameplay-action-assembly-parts';

/** What the launch half uses of the action half. None of it exists while the launch half is being built. */
export const actionCallsOfTheLaunch = [
  '_clearBufferedMove',
  '_clearFloatingTexts',
  '_highestPendingCascadeComboMission',
  '_iceInputLocked',
  '_isSkullLethalVictim',
  '_normalizedBlockRotation',
  'cellKey',
  'hideLevelCompleteBanner',
  'isJokerCopiableCell',
  'missionsComplete',
  'moveLeft',
  'moveRight',
  'showFloatingText',
  'spawnBlock',
  'startFastDrop',
  'visualCurrentRow',
] as const satisfies readonly (keyof GameplayActionAssembly)[];

/**
 * Draws its action members from the list above, so a name added there widens this type too.
 * `_horizontalMotionState` is joined on by hand, so code that walks the list won't come across it.
 */
export type LaunchRuntimePorts = GameplayEngineAssemblyPorts &
  Pick<GameplayActionAssembly, (typeof actionCallsOfTheLaunch)[number] | '_horizontalMotionState'>;

/** The road from "play" to the first falling piece, and everyone who plays without a player. */
export interface LaunchRuntimeComposition
  extends Pick<GameplayActionPorts, 'showLevelIntro'>,
    Pick<
      GameplayEngineAssembly,
      | '_adminBotConsumeForecastChoice'
      | '_adminBotEnsureForecastChoices'
      | '_adminBotForecast'
      | '_adminBotModeController'
      | '_botDebugApi'
      | '_botMovement'
      | '_cancelLevelIntro'
      | '_cancelTrailerCaptureState'
      | '_closeControlsIntro'
      | '_continueCreatorLevelHint'
      | '_controlsIntro'
      | '_controlsIntroHelperKey'
      | '_creatorHint'
      | '_cycleAdminBotMode'
      | '_demoExitInput'
      | '_demoRandomCampaignLevel'
      | '_hideCreatorLevelHint'
      | '_infernoIntro'
      | '_infernoVictoryView'
      | '_invalidateAdminBotPlanAfterBoardChange'
      | '_levelIntroSequence'
      | '_levelIntroTimeBonus'
      | '_queueLevelIntroTimeBonus'
      | '_resetAdminBotState'
      | '_restartGameplayDemoLevel'
      | '_setAdminBotLevel'
      | '_setAdminBotMode'
      | '_setDemoMode'
      | '_setDemoPromptVisible'
      | '_showControlsIntro'
      | '_showCreatorLevelHint'
      | '_startGameplayDemo'
      | '_startLevelIntroTimeBonusAnimation'
      | '_startTrailerCapture'
      | '_stopGameplayDemo'
      | '_trailerCapture'
      | '_trailerSceneTimeout'
      | '_updateAdminBot'
      | '_updateAdminBotDecisions'
      | '_updateDemoBot'
      | 'startGame'
      | 'startSurvivalMode'
    > {}

/** What the engine is built from and can't import yet. */
export interface GameplayEngineParts extends GameplayActionParts {
  /**
   * The action members of `api` don't exist yet while this runs. An implementation may keep `api`
   * and call them later, but must not call them or copy them out during the build.
   */
  createLaunchRuntimeComposition(api: LaunchRuntimePorts): LaunchRuntimeComposition;
}
