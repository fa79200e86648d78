/*
 * Plays short solo games on drawn boards and checks what a landing, a match wave, an earthquake, a
 * treasure chest and a Board Clear leave behind. Each test builds its own bench, drops a piece or
 * calls the resolution directly, and lets frames pass with play where time matters. Results are
 * read from the grid, from the ports' state and from the bench's list of events.
 */
import { Object3D } from 'three';
import { describe, expect, it } from 'vitest';
import { drawnBoard, expectBoard } from '../../../game/board/board-drawing.fixture';
import { slotY } from '../../../rules/slot-center';
import { createMatchBench } from './match.fixture';

describe('a turn', () => {
  // One card doubles 120 to 240. Five cards pay 480, which is 120 doubled twice, because the bench
  // sets the stack limit for score_x2 to 2.
  it.each([
    { doublings: 0, points: 120 },
    { doublings: 1, points: 240 },
    { doublings: 5, points: 480 },
  ])('pays its link, with $doublings doubling cards, and lets the next piece in', ({ doublings, points }) => {
    // The dropped piece lands in column 3 beside the two in columns 1 and 2, so three link. The
    // type 0 expected at the end is what drop leaves set for the following piece.
    const { board, cards, drop, play, ports } = createMatchBench('. a a . .');
    cards.scoreX2Count = doublings;
    drop('a', 3);
    play(2);
    expect(ports._runProgress.score).toBe(points);
    expectBoard(board.grid, '. . . . .');
    expect(board.current?.type).toBe(0);
  });

  // The piece lands on b, beside the a in the left column. Both go, and c comes down onto the
  // skull, which is the board the shielded run ends with.
  it('ends on a skull that a link uncovers, unless a card shields from it', () => {
    const drawing = `
      c . .
      a . .
      S b .
    `;
    const deadly = createMatchBench(drawing);
    deadly.drop('a', 1);
    deadly.play(2);
    expect(deadly.events).toContain('defeat');

    const shielded = createMatchBench(drawing);
    shielded.cards.skullShieldCount = 1;
    shielded.drop('a', 1);
    shielded.play(2);
    expect(shielded.events).not.toContain('defeat');
    expect(shielded.board.current).not.toBeNull();
    expectBoard(shielded.board.grid, 'c . .\nS b .');
  });
});

describe('a wave of matches', () => {
  // The grid is drawn anew before each wave, because the wave before has used up its four skulls.
  // Progress towards the potion is kept outside the grid, so it adds up over the three waves.
  it.each([
    { mode: 'solo', potions: 1 },
    { mode: 'inferno', potions: 0 },
  ])('brings a potion for the third great link of skulls, but not to the final boss: $mode', (game) => {
    const { board, events, resolution, runMode } = createMatchBench('. . . .');
    runMode.inferno = game.mode === 'inferno';
    for (let link = 0; link < 3; link++) {
      board.grid = drawnBoard('S S S S');
      resolution.processMatchWave();
    }
    expect(events.filter((event) => event === 'potion')).toHaveLength(game.potions);
  });

  // The missionsComplete port is overridden to report a won level, so the demo flag is the one
  // thing that differs between the two runs.
  it.each([
    { demo: false, frozen: true },
    { demo: true, frozen: false },
  ])('stops the clock of a won level, except in the demo: demo $demo', ({ demo, frozen }) => {
    const { ports, resolution, runMode } = createMatchBench('a a', { missionsComplete: () => true });
    runMode.demo = demo;
    resolution.processMatchWave();
    expect(ports._levelCompletionState.timerFrozen).toBe(frozen);
  });
});

describe('a bomb triple', () => {
  // The dropped bomb fills the gap at column 3, which makes a row of four from column 1 to 4.
  // After 0.6 seconds the earthquake has begun and rewards are held back; 3 more seconds let it
  // finish and the next piece enter.
  it('shakes the board, speeds the fall up, and the game goes on', () => {
    const { board, cards, drop, play, events, ports, resolution } = createMatchBench('# B B . B .');
    cards.bombRadiusBonus = 1;
    drop('B', 3);
    play(0.6);
    expect(events).toEqual(expect.arrayContaining(['earthquake', 'resonance 2']));
    expect(ports._gameplayTiming.dropMs).toBe(400);
    expect(ports._xpState.deferRewardUntilBoardSettled).toBe(true);
    play(3);
    expect(resolution._earthquakeSession).toMatchObject({ state: null, resolutionPending: false });
    expectBoard(board.grid, '. . . . . .');
    expect(board.current).not.toBeNull();
  });

  // Only the earthquake is withheld while the game waits. The reward is still deferred, so the two
  // effects of a bomb match must not be tied to one condition.
  it('leaves a board alone that waits for the player to go on', () => {
    const { ports, resolution } = createMatchBench('B B B B');
    ports._levelCompletionState.waitingForSpace = true;
    resolution.processMatchWave();
    expect(resolution._earthquakeSession.state).toBeNull();
    expect(ports._xpState.deferRewardUntilBoardSettled).toBe(true);
  });
});

describe('an earthquake that bombs have queued', () => {
  // At 700 ms the block's 620 ms are over, yet its entry in dyingBlocks still holds the earthquake
  // back. With the list emptied, 619 is still too early and 620 is enough, so both the list and
  // the time must agree.
  it('waits for the last explosion, and for every effect to be gone', () => {
    const dyingBlocks = [{ startMs: 0, duration: 620 }];
    const { events, resolution } = createMatchBench('. . .', { dyingBlocks });
    resolution._bombEarthquakeQueue.queue({ resonanceSteps: 2 });
    expect(resolution._startPendingBombEarthquakeIfReady(700)).toBe(false);
    dyingBlocks.pop();
    expect(resolution._startPendingBombEarthquakeIfReady(619)).toBe(false);
    expect(resolution._startPendingBombEarthquakeIfReady(620)).toBe(true);
    expect(events).toContain('resonance 2');
  });

  // One earthquake is running and another is queued, so the test shows that a death clears both
  // places, and the deferred reward with them.
  it('is forgotten with everything else about earthquakes when a death begins', () => {
    const { ports, resolution } = createMatchBench('. . .');
    resolution.triggerEarthquake();
    resolution._bombEarthquakeQueue.queue();
    ports._xpState.deferRewardUntilBoardSettled = true;
    resolution.triggerSkullGameOver(new Object3D());
    expect(resolution._earthquakeSession.state).toBeNull();
    expect(resolution._bombEarthquakeQueue.state()).toBeNull();
    expect(ports._xpState.deferRewardUntilBoardSettled).toBe(false);
  });
});

describe('a treasure chest', () => {
  // The middle column is half the width, rounded down. With 3 columns that is column 1, at x 0;
  // with 8 it is column 4, half a cell right of the centre. Two doubling cards are held, and the
  // chest still pays 2500.
  it.each([
    { cols: 3, x: 0 },
    { cols: 8, x: 0.5 },
  ])('pays from the middle of a board of $cols columns, whatever the cards say', ({ cols, x }) => {
    const { cards, events, ports, resolution } = createMatchBench(Array(cols).fill('.').join(' '));
    cards.scoreX2Count = 2;
    resolution._applyTreasureChestScore();
    expect(ports._runProgress.score).toBe(2500);
    expect(events).toEqual([`gain 2500 ${x} ${slotY(5)}`]);
  });

  // The final boss counts as a deathmatch for match waves but not for the score accounting that
  // pays chests, so no damage is sent here.
  it('is damage in a deathmatch, not to the final boss', () => {
    const rival = createMatchBench('.', { _isDeathmatchMode: () => true });
    rival.resolution._applyTreasureChestScore(700);
    expect(rival.events).toContain('damage 700');
    const boss = createMatchBench('.');
    boss.runMode.inferno = true;
    boss.resolution._applyTreasureChestScore(700);
    expect(boss.events).not.toContain('damage 700');
  });
});

describe('a Board Clear', () => {
  // The cells drawn with an apostrophe are the ones taken. The upper row goes at once and the
  // lower one within 0.4 seconds, while # and c stay. A second use is refused as long as the first
  // is running.
  it('takes what the player has placed, row by row, and nothing else', () => {
    const { board, play, resolution } = createMatchBench("a' . .\n# b' c");
    expect(resolution._useBoardClearCard()).toBe(true);
    expect(resolution._useBoardClearCard()).toBe(false);
    expectBoard(board.grid, "# b' c");
    play(0.4);
    expectBoard(board.grid, '# . c');
    play(0.7);
    expect(resolution._boardClearSession.state()).toBeNull();
  });

  // Each case replaces one port as a whole. The board holds a cell that could be cleared, so the
  // refusal comes from the busy state and not from an empty board.
  it.each([
    { _xpState: { dialogOpen: true } },
    { _jackpotRuntimeState: { round: { active: true }, sequence: null } },
    { _versusAttackState: { mess: {} } },
    { _potionLevelCompletion: { usePending: true } },
    { _hasPendingBoardResolution: () => true },
  ])('waits while %o', (busy) => {
    expect(createMatchBench("a'", busy).resolution._useBoardClearCard()).toBe(false);
  });
});
