import type { GamePorts } from '../app/scripts/app/ports/game-ports';

// Runs in the page before its own scripts. Frames are made by hand here, one after the other, on a clock of
// their own: what one costs doesn't depend on how fast this machine draws.

/** What one frame costs on average. */
export interface FrameCost {
  milliseconds: number;
  /** Left for the garbage collector. */
  bytes: number;
  drawCalls: number;
  textureUploads: number;
  /** Compiled in all the frames together. Each can be seen as a jerk. */
  shaders: number;
}

/** `idle`: the piece hangs over a resting board. `busy`: every piece links, and blocks break and fall. */
export type Situation = 'menu' | 'idle' | 'busy';

const FRAMES_PER_ROUND = 10;
const WARM_UP_ROUNDS = 60;
const ROUNDS = 60;
/** Where a piece has just come in, in scene units. */
const TOP = 6.3;

const realNow = performance.now.bind(performance);
let handNow: number | null = null;
performance.now = () => handNow ?? realNow();

const counts = { drawCalls: 0, textureUploads: 0, shaders: 0 };
const gl = WebGL2RenderingContext.prototype as unknown as Record<string, (...values: unknown[]) => unknown>;

function count(kind: keyof typeof counts, names: readonly string[], runs = true): void {
  for (const name of names) {
    const call = gl[name]!;
    gl[name] = function (...values) {
      counts[kind]++;
      return runs ? call.apply(this, values) : undefined;
    };
  }
}
// Drawing in software takes longer than everything else together, and says nothing.
count('drawCalls', ['drawArrays', 'drawElements', 'drawArraysInstanced', 'drawElementsInstanced'], false);
count('textureUploads', ['texImage2D', 'texSubImage2D', 'compressedTexSubImage2D']);
count('shaders', ['linkProgram']);

const usedBytes = () =>
  (performance as unknown as { memory: { usedJSHeapSize: number } }).memory.usedJSHeapSize;

/** The middle one: the machine may have been busy elsewhere, or collected garbage, during another. */
const middle = (values: number[]): number => values.sort((a, b) => a - b)[values.length >> 1] ?? 0;

/** Sends the piece down on one of its kind. */
function link({ _gameBoard: board, startFastDrop }: GamePorts, sent: WeakSet<object>): void {
  const piece = board.current;
  if (!piece || sent.has(piece)) return;
  sent.add(piece);
  const below = board.grid.find((row) => row[piece.col])?.[piece.col];
  if (below?.type !== undefined) piece.type = below.type;
  startFastDrop();
}

/** Stops the game's clock for good and makes its next frames by hand. */
function measure(game: GamePorts, situation: Situation, frameMs: number): FrameCost {
  game._appFrameScheduler.stop();
  handNow = realNow();
  const sent = new WeakSet<object>();
  // Full experience would ask for a card.
  game._xpState.threshold = Number.POSITIVE_INFINITY;
  const goesOn = () => situation === 'menu' || (game._runMode.running && !game._runMode.paused);

  function playRound(): void {
    for (let frame = 0; frame < FRAMES_PER_ROUND; frame++) {
      if (situation === 'idle' && game._gameBoard.current) game._gameBoard.current.vy = TOP;
      if (situation === 'busy') link(game, sent);
      handNow! += frameMs;
      game.loop(handNow!);
    }
  }

  // The engine first has to see what is worth its while.
  if (situation !== 'busy') for (let round = 0; round < WARM_UP_ROUNDS; round++) playRound();

  const times: number[] = [];
  const bytes: number[] = [];
  Object.assign(counts, { drawCalls: 0, textureUploads: 0, shaders: 0 });
  while (times.length < ROUNDS && goesOn()) {
    const usedBefore = usedBytes();
    const startedAt = realNow();
    playRound();
    times.push(realNow() - startedAt);
    bytes.push(usedBytes() - usedBefore);
  }
  handNow = null;
  const frames = times.length * FRAMES_PER_ROUND;
  return {
    milliseconds: middle(times) / FRAMES_PER_ROUND,
    bytes: middle(bytes) / FRAMES_PER_ROUND,
    drawCalls: counts.drawCalls / frames,
    textureUploads: counts.textureUploads / frames,
    shaders: counts.shaders,
  };
}

const bench = { measure };
export type FrameBench = typeof bench;

Object.assign(window, { frameBench: bench });
