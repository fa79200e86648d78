import {
  BOARD_FLIP_TYPE,
  isBoardCollectibleType,
  MISTERY_TYPE,
  SKULL_TYPE,
} from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import type { GravityOptions } from '../../board/gravity/runtime';
import { chooseSpawnColumn } from '../../board/spawn/spawn-column';
import type {
  BlockType,
  BoardLevelState,
  CascadeState,
  GameBoard,
  GravityBlocker,
  SceneObject,
  SecretReward,
} from '../../board/types';
import type { RunMode } from '../../engine/types';
import type { LookaheadQueues, NextPieceChoices } from '../spawn/next-piece-choices';
import { boardHoldsFlip } from '../spawn/single-board-flip';
import { createFallingPiece } from '../spawn/spawn-piece';
import type {
  FallingPiece,
  HorizontalInputState,
  MoveDirection,
  NextPieceChoice,
  PieceDetails,
} from '../types';

export interface PieceSpawnServices {
  gameBoard: GameBoard;
  boardLevelState: BoardLevelState;
  runMode: Pick<RunMode, 'running' | 'versus' | 'demo' | 'coop'>;
  nextChoices: Pick<
    NextPieceChoices,
    'type' | 'lucky' | 'details' | 'setNextType' | 'setNextChoice' | 'pushLookaheadChoice'
  >;
  horizontal: Pick<HorizontalInputState, 'currentLastDir' | 'clearBuffer'>;
  lookahead(): LookaheadQueues;
  cols(): number;
  coopPlayerIndex(): number;
  /** The co-op partner's falling piece. */
  coopPeerPiece(): { type: BlockType } | null | undefined;
  /** Whether the player's piece is alive on a rival's board. */
  pieceIsAbroad(): boolean;

  missionsComplete(): boolean;
  completeFinishedMissionsBeforeResume(reason: string): void;
  /** The next choice of the level's sequence. */
  adminBotConsumeForecastChoice(): NextPieceChoice;
  adminBotEnsureForecastChoices(): void;
  /** A standard symbol of the level. */
  fallbackSpawnType(): BlockType;
  randomMysteryRevealType(): BlockType;
  triggerGameOver(): void;

  createBlockGroup(type: BlockType, details: PieceDetails): SceneObject;
  createGhostGroup(type: BlockType, details: PieceDetails): SceneObject;
  addToScene(obj: SceneObject): void;
  setBoardFlipInterval(obj: SceneObject, intervalMs: number | undefined): void;
  /** The look of a piece that luck has chosen. */
  attachLuckyHalo(obj: SceneObject): void;
  syncBrickRewardOverlay(piece: FallingPiece): void;
  refreshNextDisplay(options: { animateAdvance: boolean }): void;

  heldDirection(): MoveDirection;
  startHeldMove(dir: MoveDirection): void;
  moveLeft(fromBuffer: boolean): void;
  moveRight(fromBuffer: boolean): void;
  syncHeldFastDrop(): void;
  syncMouseFastDropForCurrent(): void;

  onPieceSpawned(): void;
  beginCoopPiece(obj: SceneObject, playerIndex: number): void;
  coopBroadcastPieceState(force: boolean): void;
}

export interface TurnEndServices {
  releasePendingDeathmatchTripleRewards(): unknown;
  /** True when something was released. */
  releasePendingSecretRewards(blockers: readonly GravityBlocker[]): boolean;
  secretRewardsNeedResolution(cascade: CascadeState | null): boolean;
  currentGravityBlockers(): readonly GravityBlocker[];
  pushedGravityHoldBlockers(): readonly GravityBlocker[];
  boardGravitySettledReady(): boolean;
  newCascadeState(gained: number): CascadeState;
  applyGravity(options: GravityOptions): boolean;
  deactivateUnsupportedCursedStatues(): void;
  updateGearIndicators(): void;
  /** True when a crate gives way; it then owns the end of the turn. */
  triggerWoodenCrateCollapse(): boolean;
  /** True when a hazard owns the next piece. */
  applyPendingSurvivalHazard(): boolean;
}

export interface PieceTurnController {
  /** Whether the piece took an item in this turn, or carried blocks: the board settles before the next piece comes. */
  boardItemCollectedThisTurn: boolean;
  markBoardItemCollected(): void;
  /** False when there can't be a new piece now. */
  spawnBlock(options?: { forceCenter?: boolean }): boolean;
  /** True when the board has something left to do; undefined when no game runs. */
  resolveTurnEndBoardEffects(): boolean | undefined;
  finishTurnWithLavaHeatOrSpawn(): void;
}

export function createPieceTurnController(
  services: PieceSpawnServices & TurnEndServices,
): PieceTurnController {
  const { gameBoard, boardLevelState, runMode, nextChoices, horizontal } = services;
  let itemCollected = false;

  function takeNextChoice(): NextPieceChoice {
    const { type, lucky, details } = nextChoices;
    const isSecondFlip =
      type === BOARD_FLIP_TYPE &&
      (services.coopPeerPiece()?.type === BOARD_FLIP_TYPE || boardHoldsFlip(gameBoard.grid));
    return isSecondFlip ? { type: services.fallbackSpawnType(), lucky: false } : { ...details, type, lucky };
  }

  function advanceNextChoice(): void {
    const generated = services.adminBotConsumeForecastChoice();
    const { lookaheadQueue, lookaheadLuckyQueue, lookaheadDetailsQueue } = services.lookahead();
    const nearest = lookaheadQueue.shift();
    if (nearest === undefined) nextChoices.setNextChoice(generated);
    else {
      const lucky = Boolean(lookaheadLuckyQueue.shift());
      nextChoices.setNextType(nearest, lucky, lookaheadDetailsQueue.shift() ?? {});
      nextChoices.pushLookaheadChoice(generated);
    }
    services.adminBotEnsureForecastChoices();
  }

  const spawnColumn = (forceCenter: boolean): number | null =>
    chooseSpawnColumn({
      grid: gameBoard.grid,
      rows: BOARD_ROWS,
      cols: services.cols(),
      lastPlacedCol: boardLevelState.lastPlacedCol,
      forceCenter,
      coopMode: runMode.coop,
      coopPlayerIndex: services.coopPlayerIndex(),
      skullType: SKULL_TYPE,
      isBoardCollectibleType,
    });

  function putIntoPlay(choice: NextPieceChoice, col: number): FallingPiece {
    const obj = services.createBlockGroup(choice.type, choice);
    const piece = createFallingPiece(choice, obj, col, services.cols());
    const ghost = services.createGhostGroup(choice.type, choice);
    ghost.visible = false;
    services.addToScene(piece.obj);
    services.addToScene(ghost);
    gameBoard.current = piece;
    gameBoard.ghostObj = ghost;
    return piece;
  }

  function forgetFreshRewards(): void {
    for (const cells of gameBoard.grid) {
      for (const cell of cells) if (cell?._freshHiddenReward) cell._freshHiddenReward = undefined;
    }
  }

  function dressSpecialPiece(piece: FallingPiece): void {
    if (piece.lucky) services.attachLuckyHalo(piece.obj);
    if (piece.type === BOARD_FLIP_TYPE) services.setBoardFlipInterval(piece.obj, piece.boardFlipIntervalMs);
    if (piece.type === MISTERY_TYPE) piece.mysteryTargetType ??= services.randomMysteryRevealType();
    if (piece.type === MISTERY_TYPE || piece.hiddenRewardType !== undefined) {
      services.syncBrickRewardOverlay(piece);
    }
  }

  /** The player's hands stay on the keys from one piece to the next. */
  function takeUpHeldInput(): void {
    services.syncHeldFastDrop();
    services.syncMouseFastDropForCurrent();
    const dir = services.heldDirection();
    if (dir === 0) return;
    if (dir < 0) services.moveLeft(true);
    else services.moveRight(true);
    services.startHeldMove(dir);
  }

  function ensureResolvingCombo(): true {
    boardLevelState.resolvingCombo ??= services.newCascadeState(0);
    return true;
  }

  /** Rewards fall only onto a board that has come to rest. */
  const waitsForBoard = (rewards: readonly SecretReward[]): boolean =>
    rewards.length > 0 && !services.boardGravitySettledReady();

  function releaseSecretRewards(): boolean {
    return (
      boardLevelState.secretState.pendingRewards.length > 0 &&
      services.releasePendingSecretRewards(services.currentGravityBlockers()) &&
      services.secretRewardsNeedResolution(boardLevelState.resolvingCombo)
    );
  }

  function spawnBlock({ forceCenter = false }: { forceCenter?: boolean } = {}): boolean {
    if (runMode.coop && gameBoard.current) return false;
    if (runMode.versus && services.pieceIsAbroad()) return false;
    if (!runMode.demo && services.missionsComplete()) {
      services.completeFinishedMissionsBeforeResume('spawn');
      return false;
    }
    itemCollected = false;
    horizontal.currentLastDir = 0;
    horizontal.clearBuffer();

    const choice = takeNextChoice();
    advanceNextChoice();
    const col = spawnColumn(forceCenter);
    if (col === null) {
      services.triggerGameOver();
      return false;
    }
    const piece = putIntoPlay(choice, col);
    forgetFreshRewards();
    services.onPieceSpawned();
    if (runMode.coop) services.beginCoopPiece(piece.obj, services.coopPlayerIndex());
    dressSpecialPiece(piece);
    services.refreshNextDisplay({ animateAdvance: true });
    takeUpHeldInput();
    services.coopBroadcastPieceState(true);
    return true;
  }

  /**
   * What hangs comes down before the next piece: it stood on an item that this one took, on a wall that it broke or
   * on blocks that a player has cleared away, or was turned onto it with the board.
   *
   * A piece in play may take and carry more until it lands: a cascade that ends beside it leaves that to its landing.
   */
  function dropWhatHangs(): boolean {
    const collected = itemCollected && !gameBoard.current;
    if (collected) itemCollected = false;
    const blockers = [...services.currentGravityBlockers(), ...services.pushedGravityHoldBlockers()];
    return services.applyGravity({ blockers }) || collected;
  }

  function resolveTurnEndBoardEffects(): boolean | undefined {
    if (!runMode.running) return undefined;
    if (waitsForBoard(boardLevelState.pendingDeathmatchTripleRewards)) return ensureResolvingCombo();
    services.releasePendingDeathmatchTripleRewards();
    if (waitsForBoard(boardLevelState.secretState.pendingRewards)) return ensureResolvingCombo();
    if (releaseSecretRewards()) return ensureResolvingCombo();
    services.deactivateUnsupportedCursedStatues();
    services.updateGearIndicators();
    if (services.triggerWoodenCrateCollapse()) return true;
    return dropWhatHangs() && ensureResolvingCombo();
  }

  return {
    get boardItemCollectedThisTurn() {
      return itemCollected;
    },
    set boardItemCollectedThisTurn(value) {
      itemCollected = Boolean(value);
    },
    markBoardItemCollected() {
      itemCollected = true;
    },
    spawnBlock,
    resolveTurnEndBoardEffects,
    finishTurnWithLavaHeatOrSpawn() {
      if (!runMode.running || resolveTurnEndBoardEffects()) return;
      if (services.applyPendingSurvivalHazard()) return;
      spawnBlock();
    },
  };
}
