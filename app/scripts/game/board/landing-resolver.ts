import { STEAMPUNK_GEAR_TURNS } from '../../rules/block-catalog';
import {
  HOOK_TYPE,
  isBoardCollectibleType,
  isFixedEditorBlockType,
  JOKER_TYPE,
  METAL_TYPE,
  MISTERY_TYPE,
  PORTAL_TYPE,
  SAND_TYPE,
} from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import type { FallingPiece } from '../piece/types';
import { dieOnSkull, standsOnDeadlySkull } from './contacts/skull';
import { wakeCursedStatue } from './contacts/statue';
import { coopLandingPacket, keepOrientation, landedCell } from './landing-cell';
import type { LandingServices, LandingState } from './landing-services';
import { joinChain, ownChainOf } from './matching/joined-chains';
import type { MatchWaveOptions } from './matching/match-wave';
import type { BoardCell, CascadeState, GridPosition, SecretMatch } from './types';

export interface LandingResolver {
  /**
   * Turns the falling piece into a cell of the board and resolves its turn. Unless the piece stays in play
   * or the game ends, the turn is then finished, or a cascade carries it on, or a special block has taken it over.
   */
  land(): void;
  /** Whether the falling piece may take its slot. If not, it stays in play above what lies there, or the game is over. */
  hasSlot(): boolean;
}

/** One landing while it is being resolved. */
interface Landing extends GridPosition {
  state: LandingState;
  piece: FallingPiece;
  cell: BoardCell;
  pushedDuringFall: boolean;
  secretMatches: SecretMatch[];
  /** Cells that a gear has turned in this landing. */
  rotatedAnchors: GridPosition[];
  rotationAnimations: unknown[];
}

export function createLandingResolver(services: LandingServices): LandingResolver {
  function freeRowAbove({ grid }: LandingState, row: number, col: number): number {
    let free = row - 1;
    while (free >= 0 && grid[free][col]) free--;
    return free;
  }

  function stayInPlay(piece: FallingPiece): void {
    piece.lockTimer = 0;
    piece.fastDrop = false;
    piece.forceDrop = false;
    piece.landImmediatelyOnBlock = false;
  }

  /** A prize still falling into the slot is caught or makes room. False when there is no room. */
  function clearFallingPrize(state: LandingState, { row, col }: FallingPiece): boolean {
    const prize = state.grid[row][col];
    if (!prize?._secretRewardFallCellsPerSecond || !isBoardCollectibleType(prize.type)) return true;
    if (services._collectBoardItemAt(row, col)) return true;
    const free = freeRowAbove(state, row, col);
    if (free < 0) return false;
    state.grid[free][col] = prize;
    state.grid[row][col] = null;
    services._markBoardGravityLanding(prize, free, col);
    services._markBoardGravityMotion();
    return true;
  }

  /** The slot was taken while the piece came down: it stays in play above, or the game is over. */
  function liftPiece(state: LandingState, piece: FallingPiece): void {
    const free = freeRowAbove(state, piece.row, piece.col);
    if (free < 0) {
      services.triggerGameOver();
      return;
    }
    const center = services.cellPos(free, piece.col);
    piece.row = free;
    piece.vy = center.y;
    piece.obj.position.set(center.x, center.y, center.z ?? 0);
    stayInPlay(piece);
  }

  function takesSlot(state: LandingState, piece: FallingPiece): boolean {
    if (!clearFallingPrize(state, piece)) return false;
    const occupant = state.grid[piece.row][piece.col];
    if (!occupant) return true;
    // The portal that has let the piece out holds the slot until it has closed.
    const isExit = occupant.obj === piece.portalExitObj;
    if (isExit || occupant._boardFlipFall) stayInPlay(piece);
    // A portal that has come down to where the piece waits draws it in.
    else if (!services._tryStartCurrentPortalApproach()) liftPiece(state, piece);
    return false;
  }

  function placePiece(state: LandingState, piece: FallingPiece): Landing {
    const { row, col, obj } = piece;
    services._clearCurrentPushBlockedTilt();
    services.detachLuckyHalo(obj);
    const center = services.cellPos(row, col);
    obj.scale.setScalar(1);
    obj.position.set(center.x, center.y, center.z ?? 0);
    services.applyPosTilt(obj);

    const cell = landedCell(piece, services);
    state.grid[row][col] = cell;
    if (cell.type === MISTERY_TYPE || cell.hiddenRewardType !== undefined) {
      services.syncBrickRewardOverlay(cell);
    }
    return {
      state,
      piece,
      row,
      col,
      cell,
      pushedDuringFall: Boolean(piece.pushDirty),
      secretMatches: [],
      rotatedAnchors: [],
      rotationAnimations: [],
    };
  }

  function tellCoopPartner({ state, piece, cell }: Landing): void {
    if (!state.coopMode) return;
    const { coopLocalPieceId, coopPlayerIndex: owner } = state;
    services._coopEnsureBoardCellIds();
    // A block that a portal has carried is no piece of the player's, and goes on under the name that it had.
    const pieceId = (piece.boardPortalDrop && cell._coopCellId) || coopLocalPieceId;
    cell._coopCellId = `piece:${pieceId}`;
    cell._coopOwnerIndex = owner;
    services._setCoopOwnershipHalo(cell.obj, owner, { falling: false });
    const resolutionId = ownChainOf(state.resolvingCombo)?._coopResolutionId;
    services._coopSend('coop_land', { ...coopLandingPacket(piece, pieceId, owner), resolutionId });
  }

  function wakeStatueBelow({ state, row, col, cell }: Landing): void {
    try {
      wakeCursedStatue(state.grid[row + 1]?.[col], row + 1, col, cell, {
        cursedStatueShield: () => state.cursedStatueShield,
        cursedStatueCanWake: services._cursedStatueCanWake,
        refreshCursedStatueTexture: services._cursedStatueRefreshTexture,
      });
    } catch {
      // A statue that can't wake must not hold up the landing.
    }
  }

  /** Gears turn what rests on them, but never a cell that this landing has just matched. */
  function turnGears(landing: Landing): void {
    const { state, row, col } = landing;
    const protectedMatchCells = new Set(services._landingMatchCellsBeforeGearTurn(row, col));
    for (const match of landing.secretMatches) {
      for (const at of match.cells) protectedMatchCells.add(state.grid[at.row][at.col] as BoardCell);
    }
    try {
      services.advanceSteampunkGearsOnLanding({
        grid: state.grid,
        rows: BOARD_ROWS,
        cols: state.cols,
        turnsPerRotation: STEAMPUNK_GEAR_TURNS,
        portalType: PORTAL_TYPE,
        protectedMatchCells,
        rotationBlocked: state.steampunkGearBlock > 0,
        isRotationActive: services._isGearRotationActiveFor,
        twitch: services._triggerGearTwitchAnim,
        rotate: services._triggerGearRotationAnim,
        rotatedAnchors: landing.rotatedAnchors,
        rotationAnimations: landing.rotationAnimations,
      });
    } catch {
      // A gear that jams must not hold up the landing.
    }
    services._updateGearIndicators();
  }

  /** Mystery blocks nearby open while the piece still counts as falling. Answers whether any is opening. */
  function revealMysteries({ piece }: Landing): boolean {
    if (piece.type !== MISTERY_TYPE) services.revealMysteriesNearCurrent();
    const reveals = services.mysteryReveals();
    if (reveals.length === 0) return false;
    const gravityBlockers = services._pushedGravityHoldBlockers();
    for (const reveal of reveals) {
      reveal.context = { ...reveal.context, deferMatchUntilCurrentLands: true, gravityBlockers };
    }
    return true;
  }

  function takePieceOutOfPlay({ state }: Landing): void {
    if (state.ghostObj) services.removeSceneObject(state.ghostObj);
    services.clearFallingPiece();
  }

  /** True when the death of the landed cell, or of the rival who sent it, has ended the landing. */
  function diesOnSkullBelow({ state, row, col, cell, secretMatches }: Landing): boolean {
    const below = state.grid[row + 1]?.[col];
    if (secretMatches.some(({ center }) => center.row === row + 1 && center.col === col)) return false;
    if (!standsOnDeadlySkull(cell, below, { isSkullLethalVictim: services._isSkullLethalVictim }))
      return false;
    return dieOnSkull(cell, below, {
      resolveVersusInvaderSkullDeath: services._resolveSettledVersusInvaderSkullDeath,
      skullShieldCount: () => state.skullShieldCount,
      isSkullShieldRetained: services.isSkullShieldRetained,
      triggerSkullGameOver: services.triggerSkullGameOver,
    });
  }

  /** A landing goes on with what the player has linked before, as long as that still resolves. */
  const openCascade = ({ state }: Landing): CascadeState =>
    services._tagCoopCascadeState(
      ownChainOf(state.resolvingCombo) ?? services._newCascadeState(),
      state.coopLocalPieceId,
    );

  /** Answers whether the wave found anything. */
  function runWave(cascadeState: CascadeState, where: MatchWaveOptions): boolean {
    const gravityBlockers = services._pushedGravityHoldBlockers();
    const gained = services.processMatchWave({ ...where, cascadeState, gravityBlockers });
    if (gained > 0) services._addCascadeWaveScore(cascadeState, gained);
    return services._cascadeWaveHadMatches(cascadeState, gained);
  }

  /** Hands the turn to the cascade; where one resolves in the background, the next piece comes at once. */
  function continueInCascade({ state }: Landing, cascade: CascadeState): void {
    services.playMatchSound();
    services.setResolvingCombo(joinChain(state.resolvingCombo, cascade));
    if (state.iceAsyncResolution && state.resolvingCombo) {
      services.finishTurnWithLavaHeatOrSpawn();
    }
  }

  /** What a cascade dropped through a portal ends no turn: the cascade goes on and does. */
  const endsTurn = ({ piece, state }: Landing): boolean => !piece.boardPortalDrop || !state.resolvingCombo;

  function finishTurn(landing: Landing): void {
    if (endsTurn(landing)) services.finishTurnWithLavaHeatOrSpawn();
  }

  function transformJoker(landing: Landing, revealing: boolean): void {
    const { state, row, col, cell } = landing;
    if (revealing) services.setPendingMysteryRevealMatch(true);
    const target = services.chooseJokerTargetType(row, col);
    if (target >= 0) {
      services.startJokerTransform(row, col, target, cell.obj);
      return;
    }
    services._killBlockEffect(cell.obj);
    state.grid[row][col] = null;
    finishTurn(landing);
  }

  function openPortal(landing: Landing): void {
    const { row, col, cell } = landing;
    cell.portalSeq = services.nextPortalSeq();
    services.playPortalLandSound();
    const cascade = openCascade(landing);
    if (runWave(cascade, { anchor: { row, col } })) continueInCascade(landing, cascade);
    else services.finishTurnWithLavaHeatOrSpawn();
  }

  function withGearBypass<Result>(cell: BoardCell, ask: () => Result): Result {
    services.setLandingMatchBypassCell(cell);
    try {
      return ask();
    } finally {
      services.setLandingMatchBypassCell(null);
    }
  }

  function matchLanding({ row, col, cell }: Landing, cascade: CascadeState): boolean {
    const wholeBoard = services.pendingMysteryRevealMatch();
    services.setPendingMysteryRevealMatch(false);
    return withGearBypass(cell, () => runWave(cascade, wholeBoard ? {} : { anchor: { row, col } }));
  }

  function matchTurnedCells({ rotatedAnchors, rotationAnimations }: Landing, cascade: CascadeState): boolean {
    const deferred = services._deferMatchesUntilGearAnimationsFinish({
      animations: rotationAnimations,
      cascadeState: cascade,
    });
    return !deferred && rotatedAnchors.length > 0 && runWave(cascade, { anchors: rotatedAnchors });
  }

  function comeToRest(landing: Landing): void {
    const { row, col, cell } = landing;
    withGearBypass(cell, () => services.triggerOrientationMismatchFeedback(row, col));
    if (cell.type === HOOK_TYPE) services.playHookLandSound();
    else if (!services.isSupportedByLava(row, col)) services.playLandSound();
    finishTurn(landing);
  }

  return {
    hasSlot() {
      const state = services.readState();
      return Boolean(state.current && takesSlot(state, state.current));
    },
    land() {
      const state = services.readState();
      const piece = state.current;
      if (!piece) return;

      // A wall that rises under the piece can lift it out of the board.
      if (piece.row < 0) {
        services.triggerGameOver();
        return;
      }
      if (!takesSlot(state, piece)) return;

      const landing = placePiece(state, piece);
      const { row, col, cell } = landing;
      tellCoopPartner(landing);
      keepOrientation(piece, cell, services._normalizedBlockRotation(piece), services._isGearOrientableCell);
      services.setLastPlacedCol(col);
      services._checkLevelSecretPattern();
      wakeStatueBelow(landing);
      landing.secretMatches = services.findSecretMatchesForAnchors([{ row, col }]);
      turnGears(landing);
      const revealing = revealMysteries(landing);
      takePieceOutOfPlay(landing);
      if (diesOnSkullBelow(landing)) return;
      services._tickDeathmatchCardTurns();
      services._rollSurvivalHazardForTurn();

      if (isFixedEditorBlockType(piece.type)) {
        services.playLandSound();
        finishTurn(landing);
      } else if (piece.type === JOKER_TYPE) {
        transformJoker(landing, revealing);
      } else if (piece.type === PORTAL_TYPE) {
        openPortal(landing);
      } else if (piece.type === SAND_TYPE || piece.type === METAL_TYPE) {
        services.resolveSandMetalLandingEffect(row, col, piece.type, cell.obj, {
          pushedDuringFall: landing.pushedDuringFall,
          spawnOnDone: endsTurn(landing),
        });
      } else if (revealing) {
        services.setPendingMysteryRevealMatch(true);
      } else {
        const cascade = openCascade(landing);
        const landingMatched = matchLanding(landing, cascade);
        const gearsMatched = matchTurnedCells(landing, cascade);
        if (landingMatched || gearsMatched) continueInCascade(landing, cascade);
        else comeToRest(landing);
      }
    },
  };
}
