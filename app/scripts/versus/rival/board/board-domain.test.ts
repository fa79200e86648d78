// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { HIDDEN_REWARD_CONTAINER_ASSETS } from '../../../rules/block-assets';
import { blockSpriteUrl } from '../../../rules/block-sprite-url';
import type { BoardEntity, BoardSample } from '../../stream/board-frame';
import { createVersusOpponentBoardDomain } from './board-domain';
import { burstProgress, entityPose } from './entity-pose';
import { entityAt, mountMiniature, stateOf } from './miniature.fixture';
import { mountVersusOpponentView, releaseVersusOpponentView } from './opponent-view';

const sampleOf = (current: BoardEntity[], previous?: BoardEntity[]): BoardSample => ({
  previous: previous ? stateOf(previous) : null,
  current: stateOf(current),
  receivedAt: 1000,
});

/**
 * Builds a real painter on the fixture's canvas and paints once, so the recorded calls already
 * hold a first picture when a test gets them.
 */
function miniature(sample: BoardSample | null, shownCols = 8) {
  const canvas = mountMiniature();
  const calls: unknown[][] = [];
  // Any property read gives a function that records its name and arguments, and any assignment is
  // recorded as a name and a value. The set trap must return true, or strict mode throws; push
  // returns the new length, which is above 0.
  const ctx = new Proxy(
    {},
    {
      get:
        (_, name) =>
        (...values: unknown[]) => {
          calls.push([name, ...values]);
          // One answer serves every method, so it also has to pass for the gradient that the
          // invader's halo adds its colour stops to.
          return { width: 50, addColorStop() {} };
        },
      set: (_, name, value) => calls.push([name, value]) > 0,
    },
  );
  Object.assign(canvas, { getContext: () => ctx });
  const { painter } = createVersusOpponentBoardDomain({
    document,
    // The same moment as the sample's receivedAt, so these paints show a frame that has just
    // arrived.
    now: () => 1000,
    // Keeps the key readable and leaves a {n} for the painter to fill, so an expected label tells
    // both text and level.
    translate: (key) => `${key} {n}`,
    cameraHeight: 14.5,
    boardAlphas: { background: 0.72, grid: 0.045, edge: 0.1 },
    isVersusMode: () => true,
    getSample: () => sample,
    displayedCols: () => shownCols,
    getLevelCols: () => 8,
    boardCols: () => 8,
    // Never complete, so blocks fall back to the coloured square.
    createImage: () => ({ complete: false }) as HTMLImageElement,
    decodedImages: { get: () => null },
    ensureHiddenRewardHole() {},
    hiddenRewardHolePreviewURLs: {},
  });
  painter.renderBoard(1000);
  // Gives the first argument of each such call, or the value assigned, in painting order.
  const drawn = (name: string) => calls.filter(([called]) => called === name).map(([, first]) => first);
  return { painter, drawn };
}

// The fixture has mounted the view already, hence the first `fresh` is false. Removing only the
// section leaves the old glow in the stage; the next mount has to release it, or the list would
// hold two.
it('mounts once, anew after losing its section, and leaves nothing', () => {
  mountMiniature();
  const { opponent, fresh } = mountVersusOpponentView(document);
  expect(fresh).toBe(false);
  opponent.remove();
  expect(mountVersusOpponentView(document).fresh).toBe(true);
  const stage = () => [...document.querySelectorAll('#stage > *')].map(({ id }) => id);
  expect(stage()).toEqual(['versus-invasion-player-glow', 'game-canvas', 'versus-opponent', 'game-frame']);
  releaseVersusOpponentView(document);
  expect(stage()).toEqual(['game-canvas', 'game-frame']);
});

// A cell is 290 / 14.5 = 20 pixels and the slot is 8 columns in 240 pixels. Six columns take off 2
// × 20, giving 200; 7.5 take off 10; ten are held to the slot's 8.
it.each([
  [6, '200px'],
  [7.5, '230px'],
  [10, '240px'],
])('frames %d columns in %s', (cols, width) => {
  miniature(null, cols);
  expect(document.querySelector<HTMLElement>('.versus-opponent-frame')?.style.width).toBe(width);
});

// This painter has seen no play before, so the level notice isn't held back.
it.each([
  [6, ['versus.activityLevel 12']],
  [0, []],
  [7, []],
])('labels activity %i', (activity, labels) => {
  const { drawn } = miniature({ ...sampleOf([]), current: stateOf([], [8, 14, 12, 0, activity]) });
  expect(drawn('fillText')).toEqual(labels);
});

// Each pair is a level and an activity, painted in turn after play at level 12. The notice for
// level 12 stays hidden after an attack or a card choice, but appears for level 13, or once the
// map has been shown.
it.each([
  ['an attack stops the board', [[12, 6]], []],
  [
    'a card has been chosen',
    [
      [12, 2],
      [12, 6],
    ],
    ['versus.activityCardDeck 12'],
  ],
  ['the next level is readied', [[13, 6]], ['versus.activityLevel 13']],
  [
    'the level is readied anew',
    [
      [12, 5],
      [12, 6],
    ],
    ['versus.activityMap 12', 'versus.activityLevel 12'],
  ],
])('after play, labels rightly when %s', (_, states, labels) => {
  // The painter reads this one object at each paint, so replacing `current` plays the part of a
  // new frame. The painter must stay the same too, as it remembers the level in play.
  const sample = { ...sampleOf([]), current: stateOf([], [8, 14, 12, 0, 0]) };
  const { painter, drawn } = miniature(sample);
  for (const [level, activity] of states) {
    sample.current = stateOf([], [8, 14, level, 0, activity]);
    painter.renderBoard(1000);
  }
  expect(drawn('fillText')).toEqual(labels);
});

it.each([
  ['unknown', '#78618f'],
  ['constructor', '#78618f'],
  ['brick:terracotta', '#7f8992'],
  ['reward:ice:diamond', '#92d9f4'],
])('draws %s without a picture in %s', (sprite, color) => {
  // The ground sets a fill colour first; the block's own is the last one.
  expect(
    miniature(sampleOf([entityAt(1, sprite, 0, 13)]))
      .drawn('fillStyle')
      .at(-1),
  ).toBe(color);
});

// The red glow of the invader is set before the gold one of the lucky block. The base is asked for
// first, and the picture's key keeps 'lucky:' but drops the other two prefixes.
it('finds pictures behind prefixes, and forgets them without a late repaint', () => {
  const { painter, drawn } = miniature(sampleOf([entityAt(1, 'invader:oriented:lucky:diamond', 0, 13)]));
  expect(drawn('shadowColor')).toEqual(['#ff4f70', '#ffd75e']);
  expect([...painter.images.keys()]).toEqual(['__base', 'lucky:diamond']);
  expect(painter.spriteUrl('reward:ice:diamond')).toBe(HIDDEN_REWARD_CONTAINER_ASSETS.ice);
  expect(painter.spriteUrl('reward:constructor:diamond')).toBe('');
  const image = painter.imageFor('lucky:diamond');
  expect(image.src).toBe(blockSpriteUrl('diamond'));
  // Clearing also takes the load handler off, so a picture that arrives afterwards can't start a
  // paint.
  painter.clear();
  expect([image.onload, painter.images.size]).toEqual([null, 0]);
});

it('blends a move over 100 ms, and lets a fall go on until the stack', () => {
  const moved = entityAt(1, 'diamond', 4, 0);
  // Columns 3 and 4 lie at x = −32 and 32; after 50 of the 100 ms the block is halfway, at 0.
  expect(entityPose(moved, sampleOf([moved], [entityAt(1, 'diamond', 3, 0)]), 1050, 14)[2]).toBe(0);

  // −1280 units a second are 20 rows a second: two rows after 100 ms. After 500 ms it would be
  // ten, but the steel in row 9 holds the block in row 8, while the portal in row 4 lets it
  // through.
  const falling = entityAt(1, 'diamond', 2, 0, -1280);
  const sample = sampleOf([falling, entityAt(2, 'portal', 2, 4), entityAt(3, 'steel', 2, 9)]);
  expect(entityPose(falling, sample, 1100, 14)[3]).toBe(entityAt(0, '', 2, 2)[3]);
  expect(entityPose(falling, sample, 1500, 14)[3]).toBe(entityAt(0, '', 2, 8)[3]);
});

it('reads how far a burst is from its opacity', () => {
  const burst: BoardEntity = [1, 'match:ff0000', 0, 0, 0, 64, 64, 128, 0, 0];
  // An opacity of 128 of 255 leaves 0.498, and 0.498 to the power 1 / 1.35 is about 0.597. The
  // next line adds 250 ms of age, which brings the burst to its end.
  expect(burstProgress(burst, sampleOf([burst]), 1000)).toBeCloseTo(0.5967, 3);
  expect(burstProgress(burst, sampleOf([burst]), 1250)).toBeCloseTo(1, 2);
});
