/*
 * Plays the lava rules on small drawn boards and checks burning, cooling, the heat clock and the
 * glow. The first group drives whole games by seconds or single pulses and reads the grid
 * afterwards. The second gives a block real meshes, so that colours, children and disposed
 * materials can be compared before and after heating. Times are chosen just before or just after a
 * pulse, because heat changes only there.
 */
import { Group, type Material, Mesh, MeshBasicMaterial, type Object3D, PlaneGeometry } from 'three';
import { describe, expect, it } from 'vitest';
import { drawnCell, expectBoard } from '../../board/board-drawing.fixture';
import { blockLook } from '../../render/block-look';
import { clockBlocksBench } from '../clock-blocks.fixture';

const PULSE_SECONDS = 5;

describe('lava', () => {
  it.each([
    ['a block', 'b', 6],
    ['ice', 'I', 3],
    ['a bomb', 'B', 2],
    ['a wooden crate', 'W', 6],
  ])('burns %s after its number of pulses, one later for each card', (_, block, pulses) => {
    for (const insulators of [0, 2]) {
      // The last line of a drawing lands in row 13, so row 12 is the one that stands on the lava.
      const game = clockBlocksBench(`. . . .\n. . . ${block}\n. . . ~`, { insulators });
      // A plain block needs 6 pulses, or 30 seconds; two cards make it 8 pulses, or 40 seconds.
      // The checks fall 0.1 seconds before and after that moment.
      const seconds = (pulses + insulators) * PULSE_SECONDS;
      game.play(seconds - 0.1);
      expect(game.grid()[12][3]).not.toBeNull();
      game.play(0.2);
      expect(game.grid()[12][3]).toBeNull();
    }
  });

  it('never heats obstacles and anvils', () => {
    const { lava } = clockBlocksBench('. . .');
    const burns = (token: string) => lava.eligibleCell(drawnCell(token));
    // `filter` leaves the offending tokens in the list, so a failure names them.
    expect(['#', '%', '#!', '=', '~', 'An', '&', '*', '@'].filter(burns)).toEqual([]);
    expect(['a', 'S', 'B', 'I', 'Sa', 'Me', '?', 'P', 'J', 'K', 'Gb', 'W'].every(burns)).toBe(true);
  });

  it('lets what stood above fall and link, while the piece goes on falling', () => {
    const game = clockBlocksBench('. . c .\n. . b c-\n. . ~ .\n. . = =');
    const piece = game.bench.gameBoard.current;
    // The block burns at 30 seconds, which leaves 2 for the fall and the match.
    game.play(32);
    expectBoard(game.grid(), '. . ~ .\n. . = =');
    expect(game.bench.gameBoard.current).toBe(piece);
    expect(game.bench.score).toBeGreaterThan(0);
  });

  it('leaves what ice and crates hid, and does not heat it before the next piece comes', () => {
    const game = clockBlocksBench('. W(Gb) . I(Gb)\n. ~ . ~');
    // The ice is gone after 15 seconds and the crate after 30, so this is just past both.
    game.play(30.1);
    expectBoard(game.grid(), '. Gb . Gb\n. ~ . ~');
    // Eight more pulses would heat the blocks now lying on lava, were they not waiting for the
    // next piece.
    game.play(40);
    expectBoard(game.grid(), '. Gb . Gb\n. ~ . ~');
  });

  it('skips a block that a bomb of the same pulse has blown up', () => {
    const game = clockBlocksBench('. B b .\n. ~ ~ .');
    const [bomb, block] = [game.grid()[12][1]!, game.grid()[12][2]!];
    // Both stand one pulse short of their limits, 2 for the bomb and 6 for the block, so a single
    // trigger makes them due together.
    bomb._lavaHeat = 1;
    block._lavaHeat = 5;
    expect(game.lava.trigger()).toBe(true);
    expect(game.events).toEqual(['sizzle', 'explosion']);
    // Lava is no match for a blast.
    expectBoard(game.grid(), '. . ~ .');
  });

  it('cools what has left it by one pulse at a time', () => {
    const game = clockBlocksBench('. b . .\n. ~ . =');
    game.play(20.1);
    // `slice` copies the list of rows but not the rows, so the assignments below move the block on
    // the live board.
    const [row] = game.grid().slice(12);
    const block = row[1]!;
    row[3] = block;
    row[1] = null;
    const heats = [block._lavaHeat];
    for (let pulse = 0; pulse < 4; pulse++) {
      game.play(PULSE_SECONDS);
      heats.push(block._lavaHeat);
    }
    // Four pulses have passed after 20.1 seconds. The extra 0.1 keeps each later reading just
    // behind its pulse.
    expect(heats).toEqual([4, 3, 2, 1, 0]);
  });

  it('stands still without a falling piece and keeps its clock', () => {
    const game = clockBlocksBench('. b . .\n. ~ . .');
    game.play(4);
    const { gameBoard, boardLevelState } = game.bench;
    const piece = gameBoard.current;
    gameBoard.current = null;
    game.play(60);
    expect(boardLevelState.lavaHeatElapsedMs).toBeCloseTo(4000);
    gameBoard.current = piece;
    // The 4 seconds kept from before and these 1.1 pass the 5-second mark once.
    game.play(1.1);
    expect(game.grid()[12][1]?._lavaHeat).toBe(1);
  });

  it('counts every interval of a long frame', () => {
    const game = clockBlocksBench('. b . .\n. ~ . .');
    // Twelve seconds hold two whole intervals, and the remaining 2 stay on the clock.
    game.lava.updateTimer(12);
    expect(game.grid()[12][1]?._lavaHeat).toBe(2);
    expect(game.bench.boardLevelState.lavaHeatElapsedMs).toBeCloseTo(2000);
  });
});

describe('the glow of a heated block', () => {
  const depthMaterial = new MeshBasicMaterial({ color: 0x224466 });

  function dressedGame() {
    const game = clockBlocksBench('. b . .\n. ~ . .');
    const block = game.grid()[12][1]!;
    const face = new Mesh(new PlaneGeometry(), new MeshBasicMaterial({ color: 0x336699 }));
    const card = new Mesh(face.geometry, depthMaterial);
    block.obj = new Group().add(face, card);
    // Naming the card here is what lets the tint leave it out; otherwise its material would be
    // reddened along with the face.
    Object.assign(blockLook(block.obj), { blockFrontMesh: face, depthCard: card });
    return { game, block, face };
  }

  it('begins before the first pulse, spares the shared material and leaves no trace', () => {
    const { game, block, face } = dressedGame();
    game.play(4);
    expect(block._lavaHeat).toBeUndefined();
    // Four of the five seconds are over, so the shown heat is easing toward 0.8 while none is
    // stored.
    expect(block._lavaHeatVisual).toBeGreaterThan(0.5);
    expect(face.material.color.getHex()).not.toBe(0x336699);
    expect(depthMaterial.color.getHex()).toBe(0x224466);

    let disposed = 0;
    const glowing: Material[] = [];
    block.obj.traverse((part: Object3D) => {
      const { material } = part as Mesh;
      if (!material || material === face.material || material === depthMaterial) return;
      glowing.push(material as Material);
      // The listeners are attached while the glow still hangs there, since its parts can no longer
      // be reached through the block once it is cleared.
      (material as Material).addEventListener('dispose', () => disposed++);
    });
    game.heat.clearBeforeRemoval(block);
    expect(block.obj.children).toHaveLength(2);
    expect(disposed).toBe(glowing.length);
    expect(face.material.color.getHex()).toBe(0x336699);
  });

  it('vanishes with the last of the heat, not before', () => {
    const { game, block } = dressedGame();
    game.play(10.1);
    // Two pulses have left a heat of 2: the first call brings it to 1 and keeps the look, the
    // second brings it to 0 and clears it.
    expect(game.heat.cool(block)).toBe(true);
    expect(block.obj.children.length).toBeGreaterThan(2);
    expect(game.heat.cool(block)).toBe(true);
    expect(block.obj.children).toHaveLength(2);
    expect(game.heat.cool(block)).toBe(false);
  });

  it('survives a save: heat alone brings it back', () => {
    const { game } = dressedGame();
    // This cell carries the saved numbers but has no look yet, so `set` has to build one.
    const block = Object.assign(drawnCell('b'), { _lavaHeat: 3, _lavaHeatVisual: 3 });
    block.obj.add(new Mesh(new PlaneGeometry(), new MeshBasicMaterial()));
    game.heat.set(block, 3);
    expect(block.obj.children.length).toBeGreaterThan(1);
  });
});
