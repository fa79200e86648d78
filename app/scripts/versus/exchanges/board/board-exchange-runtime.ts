/*
 * Connects the board builder and the swap session to the running game. For the builder it says how
 * the old board is let go and how cells, holes and width are put in place; for the session it says
 * when a swap may start, what freezes, how the frame changes its width and when play goes on. An
 * incoming attack goes to the session, which answers with the player's own board or nothing, and
 * nothing is reported as busy. Board, width and run state stay in the ports, shared with the rest
 * of the game, so they are read at each call.
 */
import { Group, MathUtils } from 'three';
import type { GamePorts } from '../../../app/ports/game-ports';
import { blackHoleBounds } from '../../../game/blocks/black-hole/bounds';
import { showPieceTurn } from '../../../game/blocks/gear/piece-turn';
import { cancelHookSteals } from '../../../game/blocks/hook-steal-end';
import { typeOfCell } from '../../../game/board/cell-type';
import type { Grid } from '../../../game/board/types';
import { clipToBoard } from '../../../game/effects/board-turn-clip';
import { dressPiece } from '../../../game/piece/piece-dress';
import { blockLook } from '../../../game/render/block-look';
import {
  BLOCK_DEFS,
  isFixedEditorBlockType,
  PORTAL_TYPE,
  UNKNOWN_BLOCK_TYPE,
} from '../../../rules/block-table';
import { BOARD_ROWS, MAX_BOARD_COLS, MIN_BOARD_COLS } from '../../../rules/board-tuning';
import { activeChallenge } from '../../../runtime/lobby-window';
import type { ExchangeBusy } from '../exchange-types';
import { createVersusBoardExchangeBoard, type VersusBoardExchangeBoard } from './board-exchange-board';
import type { BoardExchangeSnapshot, HoleRecord } from './board-exchange-model';
import { createVersusBoardExchangeSession, type VersusBoardExchangeSession } from './board-exchange-session';

const EXCHANGE_CARD = 'vs_board_exchange';
const RESIZING_CLASS = 'versus-board-exchange-resizing';

/** Two players swap their boards. */
export interface VersusBoardExchangeRuntime {
  readonly board: VersusBoardExchangeBoard;
  readonly session: VersusBoardExchangeSession;
  /** The rival's attack: answers the player's own board when the swap begins. */
  applyAttack(attackId: string, board: unknown): { board: BoardExchangeSnapshot } | ExchangeBusy;
  /** Takes back an exchange that the rival didn't answer. False when there is none. */
  restoreFailed(pending: { attackId: string }): boolean;
  /** Ends everything without resuming play. */
  clearState(): void;
}

/** What a swap freezes, takes apart and builds anew; read live. */
export type VersusBoardExchangePorts = Pick<
  GamePorts,
  | 'CAM_H'
  | '_blackHoleField'
  | '_blackHoleVisuals'
  | '_blockVisuals'
  | '_boardFlipActive'
  | '_bombBlastOverlay'
  | '_boardDimensions'
  | '_boardGravitySession'
  | '_boardGravityView'
  | '_boardLevelState'
  | '_bombBlastOverlay'
  | '_clearAllLavaHeatVisuals'
  | '_clearPhysicalKeyboardGameplayHolds'
  | '_clearVersusParasiteState'
  | '_cursedStatueRefreshTexture'
  | '_gameBoard'
  | '_gearAnimations'
  | '_hookShieldView'
  | '_hudAwards'
  | '_invalidateAdminBotPlanAfterBoardChange'
  | '_markBoardGravityMotion'
  | '_mysteryRevealSession'
  | '_playGate'
  | '_resetGameplayInputState'
  | '_returnUnusedVersusAttackCard'
  | '_runMode'
  | '_setBlockVisualRotation'
  | '_setGearIndicatorOnCell'
  | '_startNextVersusMessAttack'
  | '_startNextVersusShrinkZoneAttack'
  | '_startNextVersusWallAttack'
  | '_updateGearIndicators'
  | '_versusParasiteSession'
  | '_versusPendingAttacks'
  | '_versusPieceRain'
  | '_versusWallAttackCanStart'
  | 'applyPosTilt'
  | 'buildGridVisuals'
  | 'cellPos'
  | 'clearCurrent'
  | 'createBlockGroup'
  | 'createFixedObstacleGroup'
  | 'createGhostGroup'
  | 'document'
  | 'gridVisuals'
  | 'isHiddenRewardContainerCell'
  | 'isMysteryCell'
  | 'onResize'
  | 'performance'
  | 'removeSceneObject'
  | 'scene'
  | 'syncBrickRewardOverlay'
  | 'window'
>;

/**
 * Play must already be frozen, since the board has neither a piece nor cells after this. The
 * effects and sessions are ended while the grid still stands, so those that look at its cells can
 * still find them; the grid goes last.
 */
function releaseOldBoard(api: VersusBoardExchangePorts): void {
  api._versusPieceRain.stop();
  api.clearCurrent();
  api._blackHoleField.clear();
  api._blackHoleVisuals.clear();
  api._clearAllLavaHeatVisuals();
  api._clearVersusParasiteState();
  api._boardGravityView.reset();
  api._boardGravitySession.reset();
  api._gearAnimations.clear();
  api._mysteryRevealSession.release();
  for (const cell of api._gameBoard.grid.flat()) if (cell) api.removeSceneObject(cell.obj);
  // Emptied at once, so nothing that reads the grid before `setBoard` meets objects that have left
  // the scene.
  api._gameBoard.grid = [];
  // The last column belonged to the old board and may not exist on a narrower one.
  api._boardLevelState.lastPlacedCol = -1;
}

function restoreHoles(api: VersusBoardExchangePorts, holes: readonly HoleRecord[], grid: Grid): void {
  // Before the field is told: the board may settle then, and take the cores elsewhere.
  const records = new Map(holes.map((hole) => [grid[hole.owner[0]][hole.owner[1]], hole]));
  // Gives the cores of the new grid their states. The loop then overwrites these with what was
  // sent, and a core without a record keeps its fresh state.
  api._blackHoleField.syncCores();
  for (const [core, state] of api._blackHoleField.states()) {
    const record = records.get(core);
    if (!record) continue;
    const { size, absorbed, elapsedMs } = record;
    // Taken before the assignment below replaces `state.bounds`: the visuals need both the old and
    // the new extent to grow.
    const fresh = state.bounds;
    // Bounds aren't sent but worked out again from the core's place, its size and the present
    // width, so `setColumns` must have run.
    const bounds = blackHoleBounds(state.row, state.col, size, BOARD_ROWS, api._boardDimensions.cols);
    Object.assign(state, { size, absorbed, elapsedMs, bounds });
    if (size > 1) api._blackHoleVisuals.grow(core, fresh, bounds, { immediate: true });
  }
}

const createLiveBoard = (api: VersusBoardExchangePorts): VersusBoardExchangeBoard =>
  createVersusBoardExchangeBoard({
    rows: BOARD_ROWS,
    minCols: MIN_BOARD_COLS,
    maxCols: MAX_BOARD_COLS,
    typeCount: BLOCK_DEFS.length,
    portalType: PORTAL_TYPE,
    // A function, not a value, because a swap replaces the grid, the width and the piece while
    // this object lives on.
    board: () => ({
      grid: api._gameBoard.grid,
      cols: api._boardDimensions.cols,
      current: api._gameBoard.current,
    }),
    syncHoles: () => api._blackHoleField.syncCores(),
    holeStates: () => api._blackHoleField.states(),
    releaseOldBoard: () => releaseOldBoard(api),
    setColumns(cols) {
      // Set first: neither call below is given a width, so they would otherwise work from the old
      // one.
      api._boardDimensions.cols = cols;
      api.buildGridVisuals();
      api.onResize();
    },
    setBoard(grid) {
      api._gameBoard.grid = grid;
    },
    setCurrent(piece) {
      api._gameBoard.current = piece;
    },
    setGhost(ghost) {
      api._gameBoard.ghostObj = ghost;
    },
    // A kind that has no type of its own still needs one to be drawn, hence the fallback.
    typeForKind: (cell) => typeOfCell(cell) ?? UNKNOWN_BLOCK_TYPE,
    isFixedType: isFixedEditorBlockType,
    createFixedGroup: (type, details) => api.createFixedObstacleGroup(type, details),
    createBlockGroup: (type, details) => api.createBlockGroup(type, details),
    createGhostGroup: (type, details) => api.createGhostGroup(type, details),
    createEmptyGroup: () => new Group(),
    cellPos: (row, col) => api.cellPos(row, col),
    applyPosTilt: (object) => api.applyPosTilt(object),
    addObject: (object) => api.scene.add(object),
    nextPortalSeq: () => api._boardLevelState.nextPortalSeq(),
    syncCellVisual(cell) {
      if (api.isHiddenRewardContainerCell(cell) || api.isMysteryCell(cell)) api.syncBrickRewardOverlay(cell);
      if (cell.kind === 'cursed_statue') api._cursedStatueRefreshTexture(cell);
    },
    dressPiece: (piece) => dressPiece(api, piece),
    turnFace: (object, degrees) =>
      api._setBlockVisualRotation(object, blockLook(object).blockFrontMesh, MathUtils.degToRad(degrees)),
    restoreHoles: (holes, grid) => restoreHoles(api, holes, grid),
    // The grid that is passed in isn't needed, as `setBoard` has stored it by now. The gears and
    // the falling piece's turn depend on the whole board, so they wait until it is complete.
    finishBoard() {
      api._updateGearIndicators();
      showPieceTurn(api, api._gameBoard);
      api._markBoardGravityMotion();
      api._invalidateAdminBotPlanAfterBoardChange();
    },
  });

/** Whether the board turns, or a statue casts its curse: neither could end on the other board. */
const isChanging = (api: VersusBoardExchangePorts): boolean =>
  api._boardFlipActive() ||
  api._gameBoard.grid.flat().some((cell) => cell?._curseCasting || cell?._cursePending);

export function createVersusBoardExchangeRuntime(api: VersusBoardExchangePorts): VersusBoardExchangeRuntime {
  const frame = () => api.document.getElementById('game-frame');
  const board = createLiveBoard(api);
  // The board's functions are spread first, so the `objects` below replaces the board's own for
  // the session. `runtime.board` keeps the plain one.
  const session = createVersusBoardExchangeSession({
    ...board,
    // Parasites and the pieces of a piece rain aren't in the grid, so they are added here;
    // otherwise the session wouldn't know of them.
    objects() {
      const objects = [...board.objects(), ...api._versusParasiteSession.objects()];
      api._versusPieceRain.forEachFallingVisual((object) => objects.push(object));
      return objects;
    },
    canStart: () =>
      api._runMode.versus &&
      Boolean(api._gameBoard.current) &&
      api._versusWallAttackCanStart() &&
      !isChanging(api),
    freeze() {
      // Read before it is switched off, so that the caller learns whether there was play to
      // resume.
      const wasRunning = api._runMode.running;
      api._runMode.running = false;
      api._resetGameplayInputState({ syncGamepadButtons: true });
      if (api._gameBoard.ghostObj) api._gameBoard.ghostObj.visible = false;
      // They show where the blocks are, and wouldn't fly with them.
      const views = { shield: api._hookShieldView, awards: api._hudAwards };
      cancelHookSteals(api._gameBoard.grid, views, api.performance.now());
      api._bombBlastOverlay.release();
      api._blackHoleVisuals.clear();
      // Beside a narrow board, the canvas reaches far beyond the frame.
      clipToBoard(api, api._boardDimensions.cols);
      return wasRunning;
    },
    resume() {
      const { _runMode: mode } = api;
      const challenge = activeChallenge(api.window);
      // A started challenge without a match object counts as going on; only a result ends it. If
      // the challenge ended during the swap, the game stays stopped.
      const matchGoesOn = challenge?.state === 'started' && !challenge.match?.result;
      if (!mode.versus || !matchGoesOn) return;
      // What was held steered a piece that has gone.
      api._clearPhysicalKeyboardGameplayHolds();
      api._playGate.setRunning(true);
    },
    applyPosTilt: (object) => api.applyPosTilt(object),
    beginResize(oldCols, newCols) {
      // Boards of equal width need no resizing class. `endResize` may still remove it, which does
      // nothing when it isn't there.
      if (oldCols !== newCols) frame()?.classList.add(RESIZING_CLASS);
    },
    updateResize(progress, ratio) {
      // Runs from `ratio` to 1. With a ratio of 0.5 the lines are 0.5 wide at progress 0, 0.75
      // halfway and 1 at the end; with a ratio of 2 they go 2, 1.5, 1. The clip never gets
      // narrower than the board: for 10 columns it stays at 10 in the first case and shrinks from
      // 20 to 10 in the second.
      const width = 1 + (ratio - 1) * (1 - progress);
      api.gridVisuals.scale.x = width;
      // A frame that grows is soon wider than the lines.
      clipToBoard(api, api._boardDimensions.cols * Math.max(1, width));
    },
    // Also lifts the clip that `freeze` has set, so it is needed even when the width stayed the
    // same.
    endResize() {
      api.gridVisuals.scale.x = 1;
      clipToBoard(api, null);
      frame()?.classList.remove(RESIZING_CLASS);
    },
    // Attacks of these three kinds that are waiting get their chance to start now that the swap is
    // over.
    onComplete() {
      api._startNextVersusWallAttack();
      api._startNextVersusShrinkZoneAttack();
      api._startNextVersusMessAttack();
    },
  });

  return Object.freeze<VersusBoardExchangeRuntime>({
    board,
    session,
    applyAttack(attackId, incoming) {
      // The own board is what the rival will build, so it has to be sent back. Without one no swap
      // has begun here, and the rival is told that this side is busy.
      const own = session.startReceiver(attackId, incoming);
      return own ? { board: own } : { busy: true };
    },
    restoreFailed({ attackId }) {
      // The card goes back only if the session had this very swap to cancel. For another id
      // nothing changes, and no card is handed out.
      if (!session.cancelSender(attackId)) return false;
      api._returnUnusedVersusAttackCard(EXCHANGE_CARD);
      return true;
    },
    // Clears both the swap in the session and the exchange noted among the pending attacks; with
    // only one of them gone, the other would outlive the state it belongs to.
    clearState() {
      session.clear();
      api._versusPendingAttacks.clearBoardExchange();
    },
  });
}
