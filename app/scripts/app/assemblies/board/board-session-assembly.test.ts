/*
 * Tests the assembled board session on a bench that supplies the ports and a level made of given
 * cells. The cases lay out and clear the board, end versus attacks with the level, and try out
 * lava, statues and rotation. Several replace a port after the session is built, which works only
 * because the session looks ports up when it needs them. Cells are keyed by row and column, as in
 * '13,0', and boards are compared as drawings.
 */
import { type BoxGeometry, type Mesh, type MeshStandardMaterial, Texture } from 'three';
import { describe, expect, it } from 'vitest';
import { expectBoard } from '../../../game/board/board-drawing.fixture';
import type { BoardCell } from '../../../game/board/types';
import { blockLook } from '../../../game/render/block-look';
import { FRONT_SIDE } from '../../../game/render/fixed-block-visuals';
import { BOMB_TYPE, PORTAL_TYPE, POTION_TYPE } from '../../../rules/block-table';
import type { BoardSessionAssemblyPorts } from '../../ports/board-session';
import { createBoardSessionBench } from './board-session.fixture';

describe('the board of a level', () => {
  it('is laid out, cleared, and laid out anew at another width', () => {
    // The circle in column 7 lies outside the first width of six, so it must be missing from the
    // first drawing. The black hole of size 2 at row 12, column 4 fills four squares, rows 12 to
    // 13 and columns 4 to 5.
    const { session, board, dimensions, scene, startLevel, spawn } = createBoardSessionBench({
      cells: {
        '13,0': 'lava',
        '12,0': { type: 'ice', hiddenReward: 'goldbag' },
        '13,1': 'secret_goggles',
        '13,2': 'potion',
        '12,4': { type: 'black_hole', blackHoleSize: 2 },
        '13,7': 'circle',
      },
    });
    startLevel();
    expectBoard(
      board.grid,
      `
      I(Gb) . .  . @ @
      ~()   . Po . @ @
    `,
    );
    // The potion laid out at row 13, column 2 is recorded as unique for the level. The goggles
    // leave an empty square and no record.
    expect([...session._levelUniqueHiddenRewards]).toEqual([POTION_TYPE]);

    // A falling piece is added and cleared first, so the empty scene further down proves that
    // neither the piece nor the board's cells left an object behind.
    spawn(0);
    session.clearCurrent();
    expect(board.current).toBeNull();
    session.resetGrid();
    expectBoard(board.grid, '. . . . . .');
    expect(scene.children).toEqual([]);
    expect(session._blackHoleField.states()).toEqual([]);

    // With eight columns the circle at column 7 fits and is drawn as `a`. The rest must come out
    // as before, which shows that the reset left nothing in the way.
    dimensions.cols = 8;
    startLevel();
    expectBoard(
      board.grid,
      `
      I(Gb) . .  . @ @ . .
      ~()   . Po . @ @ . a
    `,
    );
  });

  it('offers secret goggles as soon as the player owns the guide of an official world', () => {
    const { session, ports } = createBoardSessionBench();
    const guide = { id: 'guide', label: 'Guide', desc: '' };
    // The guide belongs to `w3` alone, so the answer also depends on the session passing the
    // active world's key.
    ports._ownedSecretGuide = (world) => (world === 'w3' ? guide : null);
    ports._activeLegendaryWorldKey = () => 'w3';
    expect(session._secretGogglesAvailableForActiveLevel()).toBe(true);
    // The guide is still owned here; leaving the official campaign is enough to take the goggles
    // away.
    ports._isOfficialCampaignCardSession = () => false;
    expect(session._secretGogglesAvailableForActiveLevel()).toBe(false);
  });
});

describe('attacks on the board', () => {
  // Listed in alphabetical order, because the test compares this list with the sorted names of the
  // resets that ran.
  const lasting = [
    '_resetVersusFallSpeedAttackForLevel',
    '_resetVersusHideNextForLevel',
    '_resetVersusReverseControlsForLevel',
    '_resetVersusTimeSpeedAttackForLevel',
  ] as const;

  // Only the solo run ends the four lasting attacks. The wall attack is cleared in all three
  // modes, but versus keeps its queue.
  it.each([
    { mode: 'solo', ended: lasting, clearQueue: true },
    { mode: 'versus', ended: [], clearQueue: false },
    { mode: 'inferno', ended: [], clearQueue: true },
  ])('end with the level as the run wants it: $mode', ({ mode, ended, clearQueue }) => {
    const { session, ports, runMode } = createBoardSessionBench();
    runMode.versus = mode === 'versus';
    runMode.inferno = mode === 'inferno';
    const reset: string[] = [];
    const wallOptions: unknown[] = [];
    // Each port is replaced by one that notes its own name, so the test sees which resets ran and
    // not what they do.
    for (const name of lasting) ports[name] = () => void reset.push(name);
    ports._clearVersusWallAttackState = (options: unknown) => void wallOptions.push(options);
    session.resetGrid();
    expect(reset.sort()).toEqual(ended);
    expect(wallOptions).toEqual([{ clearQueue }]);
  });
});

describe('special blocks on the session’s board', () => {
  it('burn by the lava clock, which stands still without a falling piece', () => {
    const { session, board, calls, levelState, startLevel, spawn } = createBoardSessionBench({
      cells: { '13,0': 'lava', '12,0': 'bomb' },
    });
    startLevel();
    // Without a falling piece the same step of 12 neither burns anything nor moves the clock.
    expect(session._updateLavaHeatTimer(12)).toBe(false);
    expect(levelState.lavaHeatElapsedMs).toBe(0);
    spawn(0);
    expect(session._updateLavaHeatTimer(12)).toBe(true);
    // The burn does not put the clock back to zero: 2000 is left on it after the step of 12.
    expect(levelState.lavaHeatElapsedMs).toBe(2000);
    expect(calls).toContain('detonateBombCellByAnvil');
    // The bench notes the detonation in `calls` without carrying it out, so the bomb is still on
    // the grid.
    expect(board.grid[12][0]?.type).toBe(BOMB_TYPE);
  });

  it('show the face of an awake statue', () => {
    const { session, board, pictures, startLevel } = createBoardSessionBench({
      cells: { '13,0': 'cursed_statue' },
    });
    // The pictures are set before the level starts, because the statue is expected to show the
    // plain one as soon as it is laid out.
    pictures.cursedStatue = new Texture();
    pictures.cursedStatueAwakened = new Texture();
    startLevel();
    const [statue] = board.grid[13] as [BoardCell];
    // The brick has a list of materials, one for each side, and the picture is checked on the
    // front.
    const { material } = blockLook(statue.obj).brickMesh as Mesh<BoxGeometry, MeshStandardMaterial[]>;
    expect(material[FRONT_SIDE].map).toBe(pictures.cursedStatue);
    statue._curseActive = true;
    // The flag is set by hand, so the refresh has to be called for the face to follow it.
    session._cursedStatueRefreshTexture(statue);
    expect(material[FRONT_SIDE].map).toBe(pictures.cursedStatueAwakened);
  });

  it('turn with the player where a gear stands, and on a rival’s board', () => {
    const { session, ports, startLevel, spawn } = createBoardSessionBench({
      cells: { '13,0': 'steampunk_gear' },
    });
    startLevel();
    const piece = spawn(0);
    expect(session._rotateCurrentBlockClockwise()).toBe(true);
    // One clockwise turn adds 90 degrees; the gear on the board is what lets this piece turn.
    expect(piece._rotation).toBe(90);

    const sent: string[] = [];
    // `push` returns the new length, so this port notes the action and reports success.
    ports._sendVersusInvasionControl = (action: string) => sent.push(action) > 0;
    const outbound = { phase: 'controlling', activePieceId: 'p1', activePieceType: PORTAL_TYPE };
    ports._versusInvasionState = { outbound } as BoardSessionAssemblyPorts['_versusInvasionState'];
    // While the player controls a piece on the rival's board, that piece's type decides, and a
    // portal cannot be turned.
    expect(session._canRotateCurrentBlock()).toBe(false);
    // Changes the object that the port already holds, so the session must read the type afresh.
    outbound.activePieceType = BOMB_TYPE;
    expect(session._rotateCurrentBlockClockwise()).toBe(true);
    // The turn went out as an action, and the player's own piece stayed at 90 instead of going on
    // to 180.
    expect([sent, piece._rotation]).toEqual([['rotate'], 90]);
  });
});
