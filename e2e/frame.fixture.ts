import type { GamePorts } from '../app/scripts/app/ports/game-ports';

// Runs in the page before its own scripts. Frames are made by hand here, one after the other, on a clock of
// their own: what one costs doesn't depend on how fast this machine draws.

/** What the frames of one measurement have cost, all together but for the garbage. */
export interface FrameCounts {
  frames: number;
  /** What a frame leaves for the garbage collector. */
  bytesPerFrame: number;
  drawCalls: number;
  textureUploads: number;
  /** Compiled while a game runs, each of them is a jerk. */
  shaders: number;
}

/** `idle`: the piece hangs over a resting board. `busy`: every piece links, and blocks break and fall. */
export type Situation = 'menu' | 'idle' | 'busy';

const FRAMES_PER_ROUND = 10;
const ROUNDS = 60;
/** Where a piece has just come in, in scene units. */
const TOP = 6.3;

const realNow = performance.now.bind(performance);
let handNow: number | null = null;
performance.now = () => handNow ?? realNow();

const counts = { drawCalls: 0, textureUploads: 0, shaders: 0 };
const gl = WebGL2RenderingContext.prototype as unknown as Record<string, (...values: unknown[]) => unknown>;

function count(kind: keyof typeof counts, name: string): void {
  const call = gl[name]!;
  gl[name] = function (...values) {
    counts[kind]++;
    return call.apply(this, values);
  };
}
count('textureUploads', 'texImage2D');
count('textureUploads', 'texSubImage2D');
count('shaders', 'linkProgram');
// Drawing in software takes longer than everything else together, and says nothing.
gl.drawArrays = gl.drawElements = () => {
  counts.drawCalls++;
};

const usedBytes = () =>
  (performance as unknown as { memory: { usedJSHeapSize: number } }).memory.usedJSHeapSize;

/** Sends the piece down on one of its kind. */
function link({ _gameBoard: board, startFastDrop }: GamePorts, sent: WeakSet<object>): void {
  const piece = board.current;
  if (!piece || sent.has(piece)) return;
  sent.add(piece);
  const below = board.grid.find((row) => row[piece.col])?.[piece.col];
  if (below?.type !== undefined) piece.type = below.type;
  startFastDrop();
}

/** Stops the game's clock for good and makes its next frames by hand, until something holds the game. */
function play(game: GamePorts, situation: Situation, frameMs: number): FrameCounts {
  game._appFrameScheduler.stop();
  handNow = realNow();
  const sent = new WeakSet<object>();
  // Full experience would ask for a card.
  game._xpState.threshold = Number.POSITIVE_INFINITY;
  const goesOn = () => situation === 'menu' || (game._runMode.running && !game._runMode.paused);

  const bytes: number[] = [];
  Object.assign(counts, { drawCalls: 0, textureUploads: 0, shaders: 0 });
  while (bytes.length < ROUNDS && goesOn()) {
    const usedBefore = usedBytes();
    for (let frame = 0; frame < FRAMES_PER_ROUND; frame++) {
      if (situation === 'idle' && game._gameBoard.current) game._gameBoard.current.vy = TOP;
      if (situation === 'busy') link(game, sent);
      handNow += frameMs;
      game.loop(handNow);
    }
    bytes.push(usedBytes() - usedBefore);
  }
  handNow = null;
  const rounds = bytes.length;
  if (rounds === 0) throw new Error(`The game stood still: ${situation}`);
  // The middle round: garbage may have been collected in another.
  const middle = bytes.sort((a, b) => a - b)[rounds >> 1]!;
  return { frames: rounds * FRAMES_PER_ROUND, bytesPerFrame: middle / FRAMES_PER_ROUND, ...counts };
}

const bench = { play };
export type FrameBench = typeof bench;

Object.assign(window, { frameBench: bench });
