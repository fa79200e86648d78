/*
 * Checks the pictures that `listPictures` offers against what the game needs of every world. The
 * first test compares paths alone; the other two draw frames and logos at a tenth of their size
 * and probe the opacity on a grid of points. `FOLDERS` joins the campaign, the two modes and the
 * community packs, so a pack added to `COMMUNITY_ASSET_PACKS` is held to the same rules at once.
 */
import { Resvg } from '@resvg/resvg-js';
import { describe, expect, it } from 'vitest';
import { COMMUNITY_ASSET_PACKS } from '../app/scripts/game/render/community-asset-packs';
import { FRAME_SLICE_SRC } from '../app/scripts/game/stage/frame-slices';
import { WORLD_UI_ASSETS } from '../app/scripts/game/stage/hud/world-hud-view';
import { listPictures } from './draw';

const CAMPAIGN = ['forest', 'desert', 'ice', 'ocean', 'volcano', 'ruins', 'machine', 'cosmic', 'inferno'];
const FOLDERS = [
  ...CAMPAIGN.map((name) => `campaign/${name}`),
  'deathmatch',
  'survival',
  ...COMMUNITY_ASSET_PACKS.map((name) => `community/${name}`),
];

const pictures = await listPictures();

/** Draws a picture small and tells how opaque it is at a place of the full picture, 0 to 255. */
function opacityOf(path: string, scale: number): (x: number, y: number) => number {
  const picture = pictures.get(path)!;
  // Only a picture with an `svg` can be probed, so a frame or logo that is painted fails here with
  // its path.
  if (!('svg' in picture)) throw new Error(`${path} is painted, and has no transparency`);
  const { width, svg } = picture;
  const image = new Resvg(svg(), {
    fitTo: { mode: 'width', value: Math.round(width * scale) },
    font: { loadSystemFonts: false },
  }).render();
  const { pixels } = image;
  // Four bytes make a pixel and the fourth is its opacity. At a scale of 0.1 the place (868, 90)
  // is read from column 86, row 9.
  return (x, y) => pixels[(Math.floor(y * scale) * image.width + Math.floor(x * scale)) * 4 + 3];
}

/**
 * Both ends count when the step fits: 200 to 760 by 40 gives 15 values.
 */
const span = (from: number, to: number, step: number): number[] =>
  Array.from({ length: Math.floor((to - from) / step) + 1 }, (_, i) => from + i * step);

describe('the pictures of the worlds', () => {
  it('has all that the game shows of any world', () => {
    const files = FOLDERS.flatMap((folder) =>
      ['background.jpg', 'frame.png', ...WORLD_UI_ASSETS].map((file) => `levels/${folder}/${file}`),
    );
    const route = CAMPAIGN.flatMap((name) =>
      ['map_dark.png', 'map_mistery.png', 'step.png'].map((file) => `levels/campaign/${name}/${file}`),
    );
    const shared = ['step_mistery', 'step_dark', 'step_placeholder', 'endgame_panel'].map(
      (file) => `levels/campaign/${file}.png`,
    );
    // Comparing the missing paths with an empty list makes a failure name each of them.
    expect([...files, ...route, ...shared].filter((path) => !pictures.has(path))).toEqual([]);
  });

  it('leaves the board free within every frame, and closes it all around', () => {
    for (const folder of FOLDERS) {
      const path = `levels/${folder}/frame.png`;
      expect(pictures.get(path), path).toMatchObject({ width: FRAME_SLICE_SRC.w, height: FRAME_SLICE_SRC.h });
      const at = opacityOf(path, 0.1);
      const inside = span(200, 760, 40).flatMap((x) => span(90, 1410, 60).map((y) => at(x, y)));
      // One visible point suffices to fail, as the highest of the 345 values has to be 0.
      expect(Math.max(...inside), `${path} over the board`).toBe(0);
      const around = [
        ...span(90, 1410, 60).flatMap((y) => [at(90, y), at(868, y)]),
        ...span(200, 760, 40).flatMap((x) => [at(x, 30), at(x, 1500)]),
      ];
      // Here the lowest value decides: every point on the four sides has to be fully opaque.
      expect(Math.min(...around), `${path} around the board`).toBe(255);
    }
  });

  it('keeps the first row free below every logo', () => {
    for (const folder of FOLDERS) {
      const path = `levels/${folder}/logo.png`;
      const { width, height } = pictures.get(path)!;
      const at = opacityOf(path, 0.1);
      // Ending 20 short of the edges keeps the probes inside the small image, even where its size
      // was rounded. A place outside would read as undefined and turn the maximum into NaN.
      const below = span(10, width - 20, 30).flatMap((x) =>
        span(height * 0.55, height - 20, 30).map((y) => at(x, y)),
      );
      expect(Math.max(...below), path).toBe(0);
    }
  });
});
