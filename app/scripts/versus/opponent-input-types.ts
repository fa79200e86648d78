import type { GamePorts } from '../app/ports/game-ports';
import type { BlockType } from '../game/board/types';
import type { FallingPiece } from '../game/piece/types';
import type { StagePoint } from '../game/render/stage-projection';
import type { MouseAimControllerDeps } from '../input/pointer/mouse-aim-controller';

/** The player's own piece on its way into a rival's board. */
export interface OutboundInvasion {
  phase: string;
  activePieceId?: string | null;
  activePieceType?: BlockType;
  activePieceSide?: string | null;
  activePieceSnapshot?: { col: number; row: number } | null;
  pointerTargetCol?: number | null;
  /** The piece on its way through the portal. */
  crossingVisual?: unknown;
}

/** By which edge of the own board the piece leaves, and where it goes. */
export interface VersusTransferPlan {
  side: 'left' | 'right';
  targetCol: number;
  entryCol: number;
}

/** Of the rival's board, as the stream has sent it. The first value of `meta` is its width. */
export interface OpponentBoardState {
  meta?: readonly number[];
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
  activateOpponentSwitch(direction: -1 | 1): boolean;
  markGameplayInput(): void;
}

/** The controller in a match: its side menu, and which rival is shown. */
export interface VersusGamepadRoutes {
  handleLiveMenu(pad: Gamepad, now: number): boolean;
  handleOpponentSwitch(pad: Gamepad): boolean;
}

export interface VersusOpponentPointerDeps {
  cols(): number;
  rows: number;
  camHeight: number;
  hardDropMinDistancePx: number;
  hardDropMaxDurationMs: number;
  now(): number;
  remoteMeta(): readonly number[] | undefined;
  displayedCols: GamePorts['_versusOpponentDisplayedCols'];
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
  bind(canvas: HTMLElement | null): void;
  release(): void;
  /** −1 outside the board. */
  columnAtClientPoint(canvas: HTMLElement, clientX: number, clientY: number): number;
  clearHover(): void;
  /** The column under the pointer, −1 for none. */
  readonly pointerCol: number;
}

export interface VersusOpponentAimRouteDeps {
  document: Document;
  getOutbound(): OutboundInvasion | null;
  getOpponentSample(): { current?: OpponentBoardState | null } | null | undefined;
  getPointerCol(): number;
  isRunning(): boolean;
  getCurrent(): FallingPiece | null;
  currentY(): number;
  normalFallCellsPerSecond(): number;
  latestInvader(state: OpponentBoardState): unknown;
  transferPlan(targetCol: number): VersusTransferPlan;
  displayedCols: GamePorts['_versusOpponentDisplayedCols'];
  landingRow: GamePorts['_versusOpponentAimLandingRow'];
  cellBlocked: GamePorts['_versusOpponentAimCellBlocked'];
  canvasPointToStage(canvas: HTMLCanvasElement, canvasX: number, canvasY: number): StagePoint | null;
  stagePointFromWorld(x: number, y: number): StagePoint;
  rowsFallback: number;
  camHeight: number;
  colsFallback(): number;
  halfWidth(): number;
}

export interface VersusOpponentAimRoute {
  predict: MouseAimControllerDeps['predictOpponentRoute'];
}

export interface OpponentCanvasPoint extends Pick<GamePorts, 'clientToBodyPoint' | 'rectToBodyRect'> {
  canvas: HTMLCanvasElement;
  canvasX: number;
  canvasY: number;
  stage: HTMLElement | null;
}

export interface VersusPointerTransfer {
  state: OutboundInvasion | null;
  running: boolean;
  current(): FallingPiece | null;
  cols: number;
  moveRight(): void;
  moveLeft(): void;
}
