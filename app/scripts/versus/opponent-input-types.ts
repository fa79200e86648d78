/*
 * Declares the contracts between the parts that let a player look at, aim at and steer into a
 * rival's board by gamepad or pointer. Nothing here runs; it is types alone. Each `Deps` interface
 * lists what a part is handed, and the interface beside it what that part offers in return. Much
 * of the state is reached through functions instead of plain values, so an implementation can ask
 * again whenever it needs the present state. The outbound piece appears in both the pointer and
 * the aim contracts, and a transfer plan tells them by which side it leaves.
 */
import type { GamePorts } from '../app/ports/game-ports';
import type { BlockType } from '../game/board/types';
import type { FallingPiece } from '../game/piece/types';
import type { StagePoint } from '../game/render/stage-projection';
import type { MouseAimControllerDeps } from '../input/pointer/mouse-aim-controller';
import type { opponentAimCellBlocked, opponentAimLandingRow } from './rival/board/aim-geometry';
import type { BoardEntity, BoardMeta, BoardSample, BoardStreamState } from './stream/board-frame';

/** The player's own piece on its way into a rival's board. */
export interface OutboundInvasion {
  phase: string;
  activePieceId?: string | null;
  activePieceType?: BlockType;
  activePieceSide?: string | null;
  /**
   * May be missing as well as null, so readers have to allow for both before they use `col` and
   * `row`.
   */
  activePieceSnapshot?: { col: number; row: number } | null;
  pointerTargetCol?: number | null;
  /** The piece on its way through the portal. */
  crossingVisual?: { obj?: { position: { x: number; y: number } } | null } | null;
}

/** By which edge of the own board the piece leaves, and where it goes. */
export interface VersusTransferPlan {
  side: 'left' | 'right';
  targetCol: number;
  entryCol: number;
}

export interface VersusGamepadRoutesDeps {
  pauseMenuOpen(): boolean;
  buttonEdge(pad: Gamepad, index: number): boolean;
  buttonPressed(pad: Gamepad, index: number): boolean;
  hidePauseMenu(): void;
  activatePauseItem(): void;
  setPauseMenuInputMode(mode: 'keyboard'): void;
  scrollPauseActiveCards(direction: number): boolean;
  pauseSelect(index: number): void;
  pauseSelectedIndex(): number;
  playAdvanceSound(): void;
  menuDirKey(): string;
  setMenuDirKey(key: string): void;
  menuRepeatAt(): number;
  setMenuRepeatAt(at: number): void;
  isVersus(): boolean;
  /**
   * The direction is −1 or 1, with no 0 for staying, so a caller asks only when there is a step to
   * make.
   */
  activateOpponentSwitch(direction: -1 | 1): boolean;
  markGameplayInput(): void;
}

/** The controller in a match: its side menu, and which rival is shown. */
export interface VersusGamepadRoutes {
  handleLiveMenu(pad: Gamepad, now: number): boolean;
  handleOpponentSwitch(pad: Gamepad): boolean;
}

export interface VersusOpponentPointerDeps {
  /**
   * A function, while `rows` is a plain number: the column count can be asked anew at any time,
   * the row count is handed over once.
   */
  cols(): number;
  rows: number;
  camHeight: number;
  hardDropMinDistancePx: number;
  hardDropMaxDurationMs: number;
  now(): number;
  remoteMeta(): BoardMeta | undefined;
  displayedCols(now: number, cols: number): number;
  outbound(): OutboundInvasion | null;
  isRunning(): boolean;
  isTouchPointer(event: PointerEvent): boolean;
  setPointerInputActive(): void;
  sendControl: GamePorts['_sendVersusInvasionControl'];
  transferPlan(targetCol: number): VersusTransferPlan;
  /** True when the piece is on its way. */
  moveIntoOpponent(side: VersusTransferPlan['side']): boolean;
}

/** Aims and steers with the pointer on the picture of a rival's board. */
export interface VersusOpponentPointerController {
  bind(canvas: HTMLCanvasElement | null): void;
  release(): void;
  /** −1 outside the board. */
  columnAtClientPoint(canvas: HTMLCanvasElement, clientX: number, clientY: number): number;
  clearHover(): void;
  /** The column under the pointer, −1 for none. */
  readonly pointerCol: number;
}

export interface VersusOpponentAimRouteDeps {
  document: Document;
  getOutbound(): OutboundInvasion | null;
  getOpponentSample(): BoardSample | null;
  getPointerCol(): number;
  isRunning(): boolean;
  getCurrent(): FallingPiece | null;
  currentY(): number;
  normalFallCellsPerSecond(): number;
  latestInvader(state: BoardStreamState): BoardEntity | null;
  transferPlan(targetCol: number): VersusTransferPlan;
  displayedCols(now: number, cols: number): number;
  /**
   * Typed with `typeof` from the aim geometry, so a signature changed there carries over to here
   * without a second edit.
   */
  landingRow: typeof opponentAimLandingRow;
  cellBlocked: typeof opponentAimCellBlocked;
  canvasPointToStage(canvas: HTMLCanvasElement, canvasX: number, canvasY: number): StagePoint | null;
  stagePointFromWorld(x: number, y: number): StagePoint;
  rowsFallback: number;
  camHeight: number;
  colsFallback(): number;
  halfWidth(): number;
}

export interface VersusOpponentAimRoute {
  /**
   * The signature is taken from the dependencies of the mouse aim controller, so the two can't
   * drift apart.
   */
  predict: MouseAimControllerDeps['predictOpponentRoute'];
}

export interface OpponentCanvasPoint extends Pick<GamePorts, 'clientToBodyPoint' | 'rectToBodyRect'> {
  canvas: HTMLCanvasElement;
  canvasX: number;
  canvasY: number;
  stage: HTMLElement | null;
}

/**
 * `state`, `running` and `cols` are values as of the moment this is built, while `current` is
 * asked anew, so a piece that changes between two moves is read through it.
 */
export interface VersusPointerTransfer {
  state: OutboundInvasion | null;
  running: boolean;
  current(): FallingPiece | null;
  cols: number;
  moveRight(): void;
  moveLeft(): void;
}
