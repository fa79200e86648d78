/*
 * Builds two small boards from drawings, has one adopt the other's description, and compares
 * grids, retold descriptions and scene contents. The first board's tell passes through JSON, so
 * undefined fields are gone before adoptBoard reads them, as they would be after a real trip. The
 * black hole field is a real one on each side, so its cores have to be synced before its states
 * can be read or changed.
 */
import { Group, Object3D } from 'three';
import { expect, it } from 'vitest';
import { createBlackHoleField } from '../../blocks/black-hole/field';
import { drawnBoard, drawnCell, expectBoard } from '../../board/board-drawing.fixture';
import type { SceneObject } from '../../board/types';
import { createCoopBoardCopy } from './board-copy';

const nothing = (): void => {};

/** One player's board. Each core is named after the order in which it was drawn. */
function board(drawing: string, sizes: readonly number[] = []) {
  const grid = drawnBoard(drawing);
  const scene = new Group().add(...grid.flat().flatMap((cell) => cell?.obj ?? []));
  const show = (obj: SceneObject) => {
    scene.add(obj);
    return obj;
  };
  const removeSceneObject = (obj: SceneObject) => void obj.removeFromParent();
  const holes = createBlackHoleField({
    getGrid: () => grid,
    getRows: () => grid.length,
    getCols: () => grid[0].length,
    consume: ({ obj }) => removeSceneObject(obj),
    removeSegment: ({ obj }) => removeSceneObject(obj),
    createSegment: (_row, _col, core) => ({
      ...{ kind: 'black_hole', fixed: true, _blackHoleSegment: true, _blackHoleOwner: core },
      obj: show(new Object3D()),
    }),
  });
  const cores = grid.flat().filter((cell) => cell?.kind === 'black_hole');
  // Like numbers make like holes: the first core of either drawing is "hole 0", so the copy can
  // recognise it even where the two boards have it in different places.
  for (const [at, core] of cores.entries())
    Object.assign(core!, { _coopCellId: `hole ${at}`, _blackHoleInitialSize: sizes[at] });
  holes.syncCores();
  const copy = createCoopBoardCopy({
    grid: () => grid,
    cols: () => grid[0].length,
    blackHoles: () => holes,
    identities: {
      ensureBoardCellIds() {
        for (const cell of grid.flat()) if (cell) cell._coopCellId ??= 'block';
      },
    },
    createPeerCell: ({ type }) => {
      const cell = drawnCell(type < 0 ? '@' : 'a');
      show(cell.obj);
      return cell;
    },
    clearLavaHeatBeforeRemoval: nothing,
    removeSceneObject,
    setOwnershipHalo: nothing,
  });
  /** What the partner gets to read. */
  const tell = (): object[] => JSON.parse(JSON.stringify(copy.describeBoard()));
  return { grid, scene, holes, copy, tell };
}

const HOLES = '@ . . . a\n. . . . .\n. @ . . a';

it.each([
  ['moved', '. . . a a\n. . @ . .\n. a . . @'],
  ['never seen', 'a a . . .\n. . . . .\n. . . . .'],
  ['too many', '@ . @ . @\n. . . . .\n@ . @ . @'],
])('black holes that are %s here take place, square and count from the partner', (_, drawing) => {
  const [host, guest] = [board(HOLES, [2, 1]), board(drawing)];
  // A count that the guest can't have reached by itself, so equal descriptions at the end prove
  // that it has travelled.
  host.holes.states()[1][1].absorbed = 9;

  guest.copy.adoptBoard(host.tell());
  guest.holes.syncCores();

  expectBoard(guest.grid, '@ @ . . a\n@ @ . . .\n. @ . . a');
  expect(guest.tell()).toEqual(host.tell());
  // Compares in both directions: an object left over from a removed cell fails here, and so does a
  // cell whose object never reached the scene.
  expect(new Set(guest.scene.children)).toEqual(
    new Set(guest.grid.flat().flatMap((cell) => cell?.obj ?? [])),
  );
});

// The guest's clock stands at 29000 ms in each case. It drops to 0 where the host tells of 3
// absorbed or of size 2, and runs on where the two differ by place alone.
it.each([
  ['has eaten there', 3, 1, 0],
  ['has grown there', 0, 2, 0],
  ['lies elsewhere', 0, 1, 29_000],
])('a black hole that %s eats no second time here', (_, absorbed, size, elapsedMs) => {
  const [host, guest] = [board('@ . .\n. . .', [size]), board('. . .\n@ . .')];
  host.holes.states()[0][1].absorbed = absorbed;
  guest.holes.states()[0][1].elapsedMs = 29_000;
  guest.copy.adoptBoard(host.tell());
  expect(guest.holes.states()[0][1]).toMatchObject({ absorbed, size, elapsedMs });
});

const BEYOND = { id: 'x', row: 13, col: 1, top: 13, left: 1, size: 2 };

it.each([
  ['an older game, which tells of none', {}, '@ . .\n. . a'],
  ['a square beyond the board', { holes: [BEYOND] }, '. . .\n. . a'],
])('from %s come no black holes', (_, holes, expected) => {
  const [host, guest] = [board('. . .\n. . a'), board('@ . .\n. . .')];
  // Replaces the first entry, which carries the holes. Without a list the guest keeps its own
  // hole; with a list whose one square is refused, its own goes and none comes.
  guest.copy.adoptBoard([holes, ...host.tell().slice(1)]);
  expectBoard(guest.grid, expected);
});
