/*
 * Checks the sizes and places that the layout gives to one framed board and to two boards side by
 * side. Each bench has its own page and a state that the controller reads through getters, so a
 * test can change the columns or the mode between two calls. The expected numbers follow from a
 * game of 1920 by 1080, a camera height of 14.5 and the measures of the frame picture.
 */
import { describe, expect, it } from 'vitest';
import { FRAME_SLICE_SRC } from './frame-slices';
import { createGameplayLayoutController } from './gameplay-layout';
import { createStagePage } from './stage-page.fixture';

function bench(game: Partial<{ cols: number; level: number; versus: boolean; deathmatch: boolean }> = {}) {
  const state = { cols: 8, level: 8, versus: false, deathmatch: false, ...game };
  const page = createStagePage('<div id="game-frame" data-src="frame.png"></div>');
  const layout = createGameplayLayoutController({
    document: page.document,
    getComputedStyle: () => ({ width: '' }) as CSSStyleDeclaration,
    gameWidth: 1920,
    gameHeight: 1080,
    cameraHeight: 14.5,
    frameSlice: FRAME_SLICE_SRC,
    minBoardCols: 3,
    maxBoardCols: 12,
    getCols: () => state.cols,
    getVersusMode: () => state.versus,
    getDeathmatchMode: () => state.deathmatch,
    getLevelConfig: () => ({ boardCols: state.level }),
    ensureVersusView() {
      const opponent = page.document.createElement('section');
      opponent.id = 'versus-opponent';
      page.document.body.append(opponent);
    },
  });
  const frame = page.find('#game-frame');
  // Drops the unit. A property that was never set gives NaN, which fails the comparison.
  const length = (name: string) => Number.parseFloat(frame.style.getPropertyValue(name));
  return { ...page, state, layout, frame, length };
}

describe('a board of one player', () => {
  it('has less room inside a frame that shows', () => {
    const { layout, frame } = bench();
    expect(layout.canvasSize()).toEqual({ w: 1078, h: 978 });
    frame.style.display = 'none';
    expect(layout.canvasSize()).toEqual({ w: 1198, h: 1044 });
  });

  // One column is 978 / 14.5 ≈ 67.45 wide, so 8 columns take 539.59, and the frame adds about
  // 178.15 at each of these widths. Its height stays 1066, which scales the picture by 1066 / 1576
  // ≈ 0.6764: the inner edge at 145 lands on 98.08, and the bottom part of 205 becomes 138.66.
  it.each([
    [3, 202.34, 380.5],
    [8, 539.59, 717.74],
    [12, 809.38, 987.53],
  ])('wears a frame that fits its %i columns', (cols, board, width) => {
    const { layout, length } = bench({ cols });
    layout.resizeGameFrame();
    expect(length('--game-frame-center-w')).toBeCloseTo(board, 1);
    expect(length('width')).toBeCloseTo(width, 1);
    expect(length('height')).toBe(1066);
    expect(length('--game-frame-inner-x')).toBeCloseTo(98.08, 2);
    expect(length('--game-frame-bottom-h')).toBeCloseTo(138.66, 2);
  });

  it('leaves a frame without a world alone', () => {
    const { layout, frame } = bench();
    frame.attributes.delete('data-src');
    layout.resizeGameFrame();
    expect(frame.style.width).toBe('');
  });

  it('has a smaller frame, not a smaller board, in a deathmatch', () => {
    const { layout, frame } = bench({ deathmatch: true });
    layout.resizeGameFrame();
    expect(frame.style.transform).toMatch(/scale\(0\.985, 0\.99\)$/);
    // The same height as under the unscaled frame, so the transform doesn't feed back into the
    // canvas.
    expect(layout.canvasSize().h).toBe(978);
  });
});

describe('two boards', () => {
  // The preview is the frame times the preview scale: 717.74 × 0.4 ≈ 287.1. The wider frame of 12
  // columns leaves less room, so the scale falls to about 0.138.
  it.each([
    { level: 8, scale: 0.4, frameW: 717.74, previewW: 287.1, playerX: 714.45 },
    { level: 12, scale: 0.138, frameW: 987.53, previewW: 136.47, playerX: 789.77 },
  ])('share the room of a level of $level columns', ({ level, scale, frameW, previewW, playerX }) => {
    const { layout } = bench({ cols: level, level, versus: true });
    const metrics = layout.versusMetrics();
    expect(metrics.previewScale).toBeCloseTo(scale, 3);
    expect(metrics.frameW).toBeCloseTo(frameW, 1);
    expect(metrics.previewFrameW).toBeCloseTo(previewW, 1);
    expect(metrics.playerX).toBeCloseTo(playerX, 1);
  });

  it('keep their places while walls narrow one of them', () => {
    const { layout, state } = bench({ versus: true });
    // Sets frameW apart, as it alone follows the current columns. The other metrics hold to the
    // level's 8, or both boards would jump whenever a wall moves.
    const { frameW, ...before } = layout.versusMetrics();
    state.cols = 6;
    const { frameW: narrowed, ...after } = layout.versusMetrics();
    expect(after).toEqual(before);
    expect(narrowed).toBeLessThan(frameW);
  });

  it('mounts the rival when the match needs it, and hides it from readers afterwards', () => {
    const { layout, state, find, body } = bench();
    layout.layoutVersusBoards();
    // A layout without a match must not create the rival.
    expect(find('#versus-opponent')).toBeNull();
    state.versus = true;
    layout.layoutVersusBoards();
    const opponent = find('#versus-opponent');
    expect(opponent.attributes.get('aria-hidden')).toBe('false');
    expect(Number.parseFloat(opponent.style.left)).toBeCloseTo(1312.45, 1);
    expect(Number.parseFloat(opponent.style.top)).toBeCloseTo(835.8, 1);
    expect(Number.parseFloat(body.style.getPropertyValue('--versus-panel-left'))).toBeCloseTo(1091.32, 1);
    state.versus = false;
    // The layout has to touch the rival once more after the match, or it would stay exposed to
    // screen readers.
    layout.layoutVersusBoards();
    expect(opponent.attributes.get('aria-hidden')).toBe('true');
  });
});
