/*
 * Describes, in types alone, the part of the live game that is captured, emptied and put back
 * around a versus match. Most members are narrowed to the few methods used for this, often a trio
 * that takes a snapshot, clears the live state and restores it. The checkpoint works on these
 * objects in place: the references are read-only, but several of their fields are written.
 */
import type { Object3D } from 'three';
import type { JackpotSounds } from '../../audio/cues/jackpot-sounds';
import type { BombEarthquakeQueue } from '../../game/blocks/bomb/earthquake-queue';
import type { PotionLevelCompletion } from '../../game/blocks/potion-level-completion';
import type { BoardClearSession } from '../../game/board/board-clear';
import type { BoardGravitySession } from '../../game/board/gravity/session';
import type { PushedBoardState } from '../../game/board/pushed-board';
import type { BoardDimensions, GameBoard } from '../../game/board/types';
import type { CardRuntimeState } from '../../game/cards/card-runtime-state';
import type { BlockDeathEffects } from '../../game/effects/block-death-effects';
import type { BombBlastOverlay } from '../../game/effects/specials/bomb-blast-overlay';
import type { RunMode, RunProgress } from '../../game/engine/types';
import type { RunStateOwners } from '../../game/outcome/run-state-owners';
import type { MissionState } from '../../game/outcome/types';
import type { HorizontalInputState } from '../../game/piece/types';
import type { ExperienceState } from '../../game/rewards/experience/experience-state';
import type { HudAwardsSession } from '../../game/rewards/hud/hud-awards';
import type { JackpotRoundController } from '../../game/rewards/jackpot/jackpot-round-controller';
import type { JackpotRuntimeState } from '../../game/rewards/jackpot-runtime-state';
import type { GameplayLaunchRequest } from '../../game/stage/gameplay-launcher';
import type { WorldRunContent } from '../../game/stage/world-run-content';

/** The live game, under the names of its ports. Every member is read when it is used. */
export interface InterruptedGameRuntime {
  readonly document: Pick<Document, 'body' | 'getElementById'>;
  /**
   * Captured objects leave this scene during the match and are added again afterwards.
   */
  readonly scene: Object3D;
  /** Releases its resources too. */
  removeSceneObject(object: Object3D): void;

  /**
   * Restoring clears versus, coop and paused here before the pause menu opens.
   */
  readonly _runMode: RunMode;
  readonly _runProgress: RunProgress;
  /**
   * The online content goes into the snapshot and is handed to the launcher when the level starts
   * again.
   */
  readonly _worldRunContent: Pick<WorldRunContent, 'onlineWorld'>;
  /**
   * Null when the level belongs to no known world; the reference is then taken from the online
   * content or the level's configuration.
   */
  _activeWorldLevelInfo(level: number): { world: GameplayLaunchRequest['worldRef'] } | null;

  /**
   * Its grid, current piece and ghost are exchanged by assignment, while the board object itself
   * stays the same.
   */
  readonly _gameBoard: GameBoard;
  /**
   * The width is written on restore if the saved rows differ from the launched level.
   */
  readonly _boardDimensions: Pick<BoardDimensions, 'cols'>;
  /**
   * Its objects are read at capture, let go by detach and handed back by restore.
   */
  readonly _bombBlastOverlay: Pick<BombBlastOverlay, 'objects' | 'detach' | 'restore'>;
  /**
   * Emptied and refilled in place, as the array itself cannot be exchanged through this port.
   */
  readonly dyingBlocks: BlockDeathEffects['dyingBlocks'];
  readonly _boardClearSession: Pick<BoardClearSession, 'state' | 'reset' | 'restore'>;
  /**
   * Together with resetGrid, removes what the launched level brought along, before the saved board
   * is assigned.
   */
  clearCurrent(): void;
  resetGrid(): void;
  /**
   * Needed on restore only when the number of columns has changed.
   */
  buildGridVisuals(): void;

  readonly _rankingDuration: RunStateOwners['ranking'];
  readonly _gameTimerSession: RunStateOwners['timer'];
  readonly _levelIntroTimeBonus: RunStateOwners['introBonus'];
  readonly _boardGravitySession: Pick<BoardGravitySession, 'remaining' | 'restoreRemaining'>;
  readonly _jackpotSounds: Pick<JackpotSounds, 'snapshotReels' | 'detachReels' | 'restoreReels'>;
  readonly _potionLevelCompletion: Pick<
    PotionLevelCompletion<never>,
    'snapshotToken' | 'restoreToken' | 'reset'
  >;

  readonly _lavaHeatVisuals: RunStateOwners['lavaVisuals'];
  readonly _horizontalMotionState: Pick<HorizontalInputState, 'snapshot' | 'reset' | 'restore'>;
  readonly _pushedBoardState: Pick<PushedBoardState, 'snapshot' | 'reset' | 'restore'>;
  readonly _bombEarthquakeQueue: Pick<BombEarthquakeQueue, 'snapshot' | 'restore'>;
  readonly _cardState: Pick<CardRuntimeState, 'snapshot' | 'detach' | 'restore'>;
  readonly _legendaryResonance: RunStateOwners['resonance'];
  /**
   * Just the release is needed here; the saved hazards ask for more of the same object, which the
   * composition adds to its type.
   */
  readonly _versusAttackState: { release(): void };
  readonly _gameplayHelperSession: RunStateOwners['helpers'];
  readonly _xpState: Pick<ExperienceState, 'snapshot' | 'restore' | 'rewardTimer' | 'returnPayment'>;
  _awardUpgradeCard(options: { silent: true }): boolean;
  readonly _levelCompletionState: { dismissed: boolean };
  readonly _survivalProgress: RunStateOwners['survivalProgress'];
  readonly _survivalHazards: RunStateOwners['survivalHazards'];
  readonly _bombDrought: RunStateOwners['bombDrought'];
  readonly _campaignEndgameStats: RunStateOwners['campaignStats'];
  readonly _missionState: Pick<MissionState, 'currentMissions'>;
  readonly _inventoryState: { detach(): void };
  readonly _jackpotRuntimeState: Pick<JackpotRuntimeState, 'clearRound'>;
  /**
   * A suspended round is resumed only after paused has been lifted, and before the pause menu
   * opens.
   */
  readonly _jackpotRoundController: Pick<JackpotRoundController, 'suspend' | 'resumeSuspended'>;
  readonly _skullDeathSequence: { cancel(): unknown };
  readonly _xpFlowSession: { release(): void };

  /**
   * Called after the coop flag has been cleared, and before the displays are refreshed.
   */
  _resetCoopRuntime(): void;
  /**
   * Set to false on restore, so that no open pause of the match is carried into the solo game.
   */
  readonly _pauseSessionController: { versusPauseOpen: boolean };
  _clearVersusQuickMessagesUI(): void;
  /**
   * Gets the value that was captured with the game, not a fixed one.
   */
  _setSocialGameplaySession(active: boolean): unknown;
  /**
   * The counter is cleared before the score is synced, so the display starts from the score of the
   * solo run.
   */
  readonly _hudAwards: Pick<HudAwardsSession, 'clearScoreCounter' | 'syncScore'>;
  readonly _gameplayHudController: { setScore(score: number): unknown };
  _updateXPUI(): void;
  _updateItemsPanel(): void;
  refreshNextDisplay(): void;
  /**
   * Restoring passes true, because the score has been set just before.
   */
  updateUI(options: { preserveScore: boolean }): void;
  _updateRankDisplay(): void;
  /**
   * Runs after the displays have been refreshed, and before paused is lifted.
   */
  onResize(): void;
  showPauseMenu(options: { force: boolean; source: string }): unknown;
}
