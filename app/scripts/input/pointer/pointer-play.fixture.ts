/*
 * Wires the mouse session, the aim controller, a key session, a gamepad session and the canvas
 * pointer handler to one falling piece, so that a test can send pointer events and watch the
 * piece. An event goes from point() through a bare EventTarget to the pointer handler, which is
 * given the mouse session, and that session moves the piece through the bench. Bench, aim
 * controller and mouse session need each other, so they are tied together by arrow functions that
 * look the others up when called. Time is the bench's own clock, and repeating timers fire only
 * inside run().
 */
import { type PieceBenchOptions, pieceBench } from '../../game/piece/piece.fixture';
import { ANVIL_TYPE, PORTAL_TYPE } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { HALF_HEIGHT, slotX, slotY } from '../../rules/slot-center';
import { createGamepadGameplaySession } from '../gamepad/gamepad-gameplay';
import { createHeldGameplayInputSession } from '../held-gameplay-input';
import { createGameplayCanvasPointerController } from './gameplay-canvas-pointer';
import { createMouseAimController, type MouseAimControllerDeps } from './mouse-aim-controller';
import { createMouseGameplaySession, type MouseGameplayDeps } from './mouse-gameplay';

/** Pixels per cell of the pretended stage; its first column begins at the left edge. */
export const CELL_PX = 50;
/**
 * About 16.67 ms; run() never advances the game by more than this at once.
 */
const FRAME_MS = 1000 / 60;

interface Repeating {
  callback: () => void;
  periodMs: number;
  /**
   * Measured on bench.rules.timeMs, not on the wall clock.
   */
  nextAt: number;
}

/** A page's element, as far as the guide needs one. */
function elementDouble() {
  const classes = new Set<string>();
  return {
    classList: {
      add: (name: string) => void classes.add(name),
      remove: (name: string) => void classes.delete(name),
      contains: (name: string) => classes.has(name),
      // Needs the wanted state each time and, unlike the DOM's own toggle, gives nothing back.
      toggle: (name: string, on: boolean) => void (on ? classes.add(name) : classes.delete(name)),
    },
    attributes: {} as Record<string, string>,
    setAttribute(name: string, value: string) {
      // Writes through "this", so it has to be called as a method of the element.
      this.attributes[name] = value;
    },
    toggleAttribute(name: string, wanted: boolean) {
      if (wanted) this.attributes[name] = '';
      else delete this.attributes[name];
    },
    removeAttribute(name: string) {
      delete this.attributes[name];
    },
    isConnected: true,
    children: [] as unknown[],
    getTotalLength: () => 0,
    getBoundingClientRect: () => ({ left: 0, top: 0, right: 0, bottom: 0, width: 0, height: 0 }),
  };
}

/** Pointers on the canvas of a real falling piece, for tests. */
export function pointerPlayBench(
  drawing: string,
  { aim: aimDeps, ...options }: PieceBenchOptions & { aim?: Partial<MouseAimControllerDeps> } = {},
) {
  const elements = new Map<string, ReturnType<typeof elementDouble>>();
  // Makes an element when its id is first asked for and gives the same one ever after, so what the
  // controllers set on it is what the bench's readers find.
  const element = (id: string) => {
    if (!elements.has(id)) elements.set(id, elementDouble());
    return elements.get(id)!;
  };
  // Done before the controllers are built, so that each arrow layer already holds one child when
  // they look it up.
  for (const layer of ['mouse-aim', 'versus-opponent-aim']) {
    element(`${layer}-arrows`).children.push(elementDouble());
  }
  const document = { getElementById: element, body: element('body') } as unknown as Document;
  const repeating = new Map<number, Repeating>();
  let handles = 0;
  const calls: string[] = [];
  const isDropHeld = { value: false };

  // The defaults stand before the options, so a test can override them. The ports are merged after
  // that, so a test that passes one port keeps the two mouse ports unless it names them.
  const bench = pieceBench(drawing, {
    piece: 'a',
    dropMs: 1000,
    ...options,
    ports: {
      // The mouse session is declared further down. Reading it inside the arrow function is fine
      // once this function has run that far, but calling this port while the bench is still being
      // built would throw.
      _stopClickMove: () => mouse.stopClickMove(),
      _syncMouseFastDropForCurrent: () => mouse.syncFastDropForCurrent(),
      ...options.ports,
    },
  });
  const { modes } = bench;
  const { gameBoard } = bench.rules;
  // Read from the grid on each call, so a grid that is swapped for one of another width is
  // followed.
  const cols = (): number => gameBoard.grid[0].length;
  const no = (): boolean => false;

  const aim = createMouseAimController({
    document,
    rows: BOARD_ROWS,
    cols,
    halfWidth: () => cols() / 2,
    halfHeight: HALF_HEIGHT,
    portalType: PORTAL_TYPE,
    anvilType: ANVIL_TYPE,
    bufferedMoveDurationMs: 300,
    clickMoveIntervalMs: 80,
    getCamera: () => ({}),
    getCurrent: () => gameBoard.current,
    getGrid: () => gameBoard.grid,
    currentY: bench.currentY,
    cellBlocksCurrentAt: bench.cellBlocksCurrentAt,
    canMoveCurrentToAtY: bench.canMoveCurrentToAtY,
    blockRowsAtY: bench.blockRowsAtY,
    cellPos: (row, col) => ({ x: slotX(col, cols()), y: slotY(row) }),
    // Moves the origin from the middle of the board to its top left corner and turns y downwards.
    // With 10 columns, x = -4.5 becomes (-4.5 + 5) * 50 = 25 px, the same place that point() uses
    // for column 0.
    stagePointFromWorld: (x, y) => ({ x: (x + cols() / 2) * CELL_PX, y: (HALF_HEIGHT - y) * CELL_PX }),
    clientToBodyPoint: (x, y) => ({ x, y }),
    rectToBodyRect: (rect) => rect,
    isPushEffectEnabled: bench._isPushEffectEnabled,
    downHeld: () => isDropHeld.value,
    fastDropPointerId: () => mouse.fastDropPointerId,
    hoverCol: () => mouse.hoverCol,
    currentFallCellsPerSecond: () => bench.currentFallCellsPerSecond(),
    normalFallCellsPerSecond: bench.normalFallCellsPerSecond,
    isRunning: () => modes.running,
    isPaused: () => modes.paused,
    isDemo: () => modes.demo,
    isAdminBot: () => modes.adminBot,
    earthquakeActive: no,
    bombEarthquakeActive: no,
    predictOpponentRoute: () => null,
    mountView() {},
    releaseView() {},
    ...aimDeps,
  });

  const timers: Pick<MouseGameplayDeps, 'startInterval' | 'cancelInterval'> = {
    startInterval(callback, periodMs = 0) {
      // The first call comes one full period after the start, never at once. Handles count up from
      // 1 and aren't used twice, so an old handle can't cancel a newer timer.
      repeating.set(++handles, { callback, periodMs, nextAt: bench.rules.timeMs + periodMs });
      return handles;
    },
    // A handle that is already gone is ignored. A callback may cancel its own timer, since a Map
    // allows deleting while run() walks through it.
    cancelInterval: (handle) => void repeating.delete(handle!),
  };
  const mouse = createMouseGameplaySession({
    ...timers,
    document,
    cols,
    clickMoveIntervalMs: 80,
    now: () => bench.rules.timeMs,
    current: () => gameBoard.current,
    isRunning: () => modes.running,
    isAdminBot: () => modes.adminBot,
    downHeld: () => isDropHeld.value,
    startFastDrop: bench.startFastDrop,
    hardDrop: bench.hardDrop,
    moveLeft: () => bench.moveLeft(),
    moveRight: () => bench.moveRight(),
    setPortalSlideDirFromInput: bench._setPortalSlideDirFromInput,
    predictMouseAimRoute: aim.predictRoute,
    setMouseAimGuideVisible: aim.setVisible,
  });

  // Shared by the key and gamepad sessions, so either can end the walk that a click began.
  const steering = {
    moveLeft: bench.moveLeft,
    moveRight: bench.moveRight,
    stopClickMove: mouse.stopClickMove,
  };
  const keys = createHeldGameplayInputSession({
    ...timers,
    ...steering,
    isRunning: () => modes.running,
    repeatMs: 120,
  });
  const controller = createGamepadGameplaySession({
    ...steering,
    horizontalDirection: bench._versusHorizontalInputDirection,
    clearBlockedHorizontal() {},
    setPortalSlideDir: bench._setPortalSlideDirFromInput,
    horizontalRepeatMs: 120,
    setDropHeld() {},
    startFastDrop: bench.startFastDrop,
    stopFastDrop() {},
    syncHeldFastDrop() {},
    moveItemSelection() {},
  });

  // It has no setPointerCapture; capturePointer() asks for that method with optional calls and so
  // does nothing here.
  const canvas = new EventTarget();
  const pointer = createGameplayCanvasPointerController({
    mouse,
    cols,
    isRunning: () => modes.running,
    isDemoMode: () => modes.demo,
    isAdminBot: () => modes.adminBot,
    clientToBodyPoint: (x) => ({ x }),
    colFromClientX: aim.colFromClientX,
    horizontalTargetCol: bench._versusHorizontalInputTargetCol,
    canRotateCurrentBlock: () => true,
    rotateCurrentBlockClockwise: () => void calls.push('turn'),
    setPointerInputActive() {},
    showPauseMenu: () => void calls.push('pause'),
  });
  pointer.bind(canvas as HTMLElement);

  return {
    bench,
    mouse,
    aim,
    pointer,
    modes,
    calls,
    isDropHeld,
    /** One step to the left, by another device. */
    stepLeft: {
      key() {
        // No game time passes between press and release, so the 120 ms repeat can't come due and
        // the piece isn't moved by a timer.
        keys.startMove(-1);
        bench.moveLeft();
        keys.stopMove();
      },
      controller() {
        controller.handleHorizontal(-1, bench.rules.timeMs);
        // Direction 0 lets go at the same moment as the push, which keeps the 120 ms repeat from
        // coming due.
        controller.handleHorizontal(0, bench.rules.timeMs);
      },
    },
    // The class name is the value of POINTER_AIMS_CLASS, so the two have to stay equal.
    isPointerAiming: (): boolean => element('body').classList.contains('gameplay-mouse-active'),
    isGuideShown: (): boolean => element('mouse-aim-guide').classList.contains('active'),
    /** The path that the guide shows. */
    shownPath: (): string => element('mouse-aim-edge').attributes.d,
    /** What a pointer does over a column, `y` px down the window. True when the page is not to react. */
    point(type: string, col: number, details: Partial<PointerEvent> = {}): boolean {
      // Without cancelable, preventDefault() would have no effect and point() would always return
      // false. The pointer's fields are laid over a plain Event, with the details last, so a test
      // can replace any default, such as the pointer type.
      const event = new Event(`pointer${type}`, { cancelable: true });
      const pointerEvent = Object.assign(event, {
        pointerId: 1,
        pointerType: 'mouse',
        isPrimary: true,
        button: type === 'move' ? -1 : 0,
        clientX: (col + 0.5) * CELL_PX,
        clientY: 0,
        ...details,
      });
      // dispatchEvent() gives false when a listener has prevented the default, hence the negation.
      return !canvas.dispatchEvent(pointerEvent);
    },
    /** Lets the game run for so long, frame by frame. */
    run(ms: number): void {
      // The last frame is cut to what is left: run(40) makes two frames of 16.67 ms and one of
      // 6.67 ms. The small tolerance keeps a rounding remainder from adding another frame.
      for (let left = ms; left > 1e-6; left -= FRAME_MS) {
        // The fall takes seconds, and it comes before the timers, so their callbacks act on the
        // piece where this frame has left it.
        bench.fallFor(Math.min(FRAME_MS, left) / 1000);
        for (const timer of repeating.values()) {
          if (bench.rules.timeMs + 1e-6 < timer.nextAt) continue;
          // Counts on from the due time instead of the present one, so lateness doesn't add up: an
          // 80 ms timer started at 0 fires in the frame that ends at 83.3 and is next due at 160.
          // A timer fires at most once per frame. One that a callback starts is visited in the
          // same pass, but waits for its own period.
          timer.nextAt += timer.periodMs;
          timer.callback();
        }
      }
    },
  };
}
