import type { GamePorts } from '../../app/scripts/app/ports/game-ports';
import { compactBoardGravity } from '../../app/scripts/game/board/gravity/gravity';
import type { BoardCell, SceneObject } from '../../app/scripts/game/board/types';
import type { FallingPiece } from '../../app/scripts/game/piece/types';
import { slotY } from '../../app/scripts/rules/slot-center';

/** So long the boards must have stood still. */
const REST_MS = 600;
/** Longer than any piece takes, with every dialog on its way. */
const STILL_MS = 90_000;
/** So many changes of the boards are told before a fault. */
const STORY_LENGTH = 6;
/** How far a piece may rise: it is put back into its slot. */
const RISE = 0.6;
/** Less than this of a piece doesn't reach into a slot. */
const TOUCH = 0.05;

/** A block, turned by so many quarters, with what it hides. */
export function drawCell(cell: BoardCell | null): string {
  if (!cell) return '.';
  const { type, kind, resistance = '', _rotation: rotation, hiddenRewardType: hidden } = cell;
  const turned = rotation ? `^${rotation / 90}` : '';
  return `${type ?? kind?.slice(0, 2)}${resistance}${turned}${typeof hidden === 'number' ? `+${hidden}` : ''}`;
}

export const drawBoard = ({ _gameBoard }: GamePorts): string[] =>
  _gameBoard.grid.map((row) => row.map((cell) => drawCell(cell).padEnd(7)).join(''));

/** Two boards side by side, without the rows in which nothing lies. */
export function drawBoards([board, other = board]: string[][]): string[] {
  return board.flatMap((row, at) => {
    if (!/[^. ]/.test(row + other[at])) return [];
    return `${at}\t${row}${other === board ? '' : `${row === other[at] ? '|' : '≠'} ${other[at]}`}`;
  });
}

export const isAtRest = (game: GamePorts): boolean =>
  !game._hasPendingBoardResolution() && game.boardGravitySettledReady();

/** What gravity would still move: it lies on nothing, neither a block nor a piece. */
function hangingBlocks(game: GamePorts): SceneObject[] {
  const { grid } = game._gameBoard;
  const peer = game._coopPeerPieceSession.piece;
  const hanging: SceneObject[] = [];
  compactBoardGravity({
    grid: grid.map((row) => row.map((cell) => cell && { ...cell })),
    rows: grid.length,
    cols: game._boardDimensions.cols,
    blockers: [...game._currentGravityBlockers(), ...(peer ? [peer] : [])],
    beforeMove: ({ obj }) => void hanging.push(obj),
  });
  return hanging;
}

/** What one game shows that none may show. */
function createGameWatch(game: GamePorts) {
  const blocks = new Set<SceneObject>();
  let piece: FallingPiece | null = null;
  let height = 0;
  /** What hung at the last rest, and over which piece. */
  let hanging = new Map<SceneObject, FallingPiece | null>();

  const cells = () => game._gameBoard.grid.flat().filter((cell) => cell !== null);

  return {
    inMotion(): string | null {
      const { current, grid } = game._gameBoard;
      const objects = cells().map(({ obj }) => obj);
      if (new Set(objects).size < objects.length) return 'a block lies in two places';
      for (const obj of objects) blocks.add(obj);
      const rises = current && current === piece && current.vy > height + RISE;
      // Something has come into the slot that the piece was falling into.
      const obstacle = rises && grid[Math.ceil(slotY(0) - height - TOUCH)]?.[current.col];
      piece = current;
      // A portal carries the piece up, and so does a turn of the board. Two pieces push each other apart.
      const isCarried = current?.portalAnim || game._boardFlipActive() || game._coopPeerPieceSession.piece;
      height = isCarried ? Number.POSITIVE_INFINITY : (current?.vy ?? 0);
      return rises && (!obstacle || obstacle.portalClosing) ? 'a piece rises over nothing' : null;
    },
    atRest(): string | null {
      const objects = cells().map(({ obj }) => obj);
      if (objects.some((obj) => !obj.parent)) return 'a block is not seen';
      const held = new Set([...objects, game._gameBoard.current?.obj]);
      for (const obj of blocks) {
        if (!obj.parent) blocks.delete(obj);
        else if (!held.has(obj)) return 'a block is seen that the board has lost';
      }
      // What an item takes away leaves blocks in the air until the turn ends.
      const { current } = game._gameBoard;
      hanging = new Map(hangingBlocks(game).map((obj) => [obj, hanging.get(obj) ?? current]));
      return [...hanging.values()].some((since) => since !== current) ? 'a block hangs' : null;
    },
  };
}

/** Looks at a game, or at two on one board, for what none may show. */
export interface TrialWatch {
  /** Once a frame. Answers the first fault, with the boards. */
  look(): string | null;
  /** How often the boards have come to rest and been looked over. */
  readonly rests: number;
}

export function createTrialWatch(
  games: readonly GamePorts[],
  now: () => number,
  isWireQuiet: () => boolean,
): TrialWatch {
  const watches = games.map(createGameWatch);
  let lookedOver = 0;
  /** For the reader of a fault: how the boards came to this. */
  const story: string[] = [];
  let looks = '';
  let restingSince = now();
  let isLookedOver = false;
  let lastPieces = games.map((game) => game._gameBoard.current);
  let lastPieceAt = now();

  const tellPiece = ({ _gameBoard: { current } }: GamePorts) =>
    current ? `${current.type} at ${current.row},${current.col}` : 'none';
  const tellMoment = () => `${Math.round(now())} ms, falling: ${games.map(tellPiece).join(' | ')}`;

  function findFault(boards: string[][]): string | null {
    for (const watch of watches) {
      const fault = watch.inMotion();
      if (fault) return fault;
    }
    const pieces = games.map((game) => game._gameBoard.current);
    if (pieces.some((piece, at) => piece !== lastPieces[at])) lastPieceAt = now();
    lastPieces = pieces;
    if (now() - lastPieceAt > STILL_MS) return 'play stands still';

    const seen = boards.join();
    const rests = isWireQuiet() && games.every((game) => game._runMode.running && isAtRest(game));
    if (!rests || seen !== looks) {
      restingSince = now();
      isLookedOver = false;
    }
    looks = seen;
    if (isLookedOver || now() - restingSince < REST_MS) return null;
    isLookedOver = true;
    lookedOver++;
    if (new Set(boards.map(String)).size > 1) return 'the boards differ';
    return watches.map((watch) => watch.atRest()).find(Boolean) ?? null;
  }

  return {
    get rests() {
      return lookedOver;
    },
    look() {
      const boards = games.map(drawBoard);
      if (boards.join() !== looks) {
        story.push([tellMoment(), ...drawBoards(boards)].join('\n'));
        if (story.length > STORY_LENGTH) story.shift();
      }
      const fault = findFault(boards);
      return fault && [...story, `${tellMoment()}: ${fault}`].join('\n');
    },
  };
}
