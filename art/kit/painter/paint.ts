/** Turns the description of a backdrop into pixels. */
import { readdirSync, readFileSync } from 'node:fs';
import { Resvg } from '@resvg/resvg-js';
import type { Painting } from '../../draw';
import { createSheet } from '../svg';
import { develop, paintRays, paintVapour } from './air';
import { createCanvas, H, W } from './canvas';
import { paintFigures } from './figures';
import { paintLava, paintMassif, paintWater } from './land';
import { type Backdrop, type Scene, STAGE } from './scene';
import { paintGlow, paintThings, type Rasterize } from './things';

/**
 * All layers work on one canvas, one after another, so their order in the scene matters: water,
 * for instance, mirrors only what was painted before it. `develop` comes last, once every layer is
 * in.
 */
function paint(scene: Scene, rasterize: Rasterize) {
  const canvas = createCanvas(scene);
  for (const layer of scene.layers) {
    // Only layers that have a `markup` field can be skipped here; an empty one would cost a
    // rasterizing for nothing.
    if ('markup' in layer && !layer.markup) continue;
    if (layer.kind === 'massif') paintMassif(canvas, layer);
    else if (layer.kind === 'things') paintThings(canvas, layer, rasterize);
    else if (layer.kind === 'figures') paintFigures(canvas, layer, rasterize);
    else if (layer.kind === 'glow') paintGlow(canvas, layer, rasterize);
    else if (layer.kind === 'vapour') paintVapour(canvas, layer);
    else if (layer.kind === 'rays') paintRays(canvas, layer);
    else if (layer.kind === 'water') paintWater(canvas, layer);
    else paintLava(canvas, layer);
  }
  return develop(canvas, scene.dusk);
}

/** This folder's code decides the pixels as much as the scene does. */
function ownSource() {
  const folder = new URL('.', import.meta.url);
  return readdirSync(folder)
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
    .map((file) => readFileSync(new URL(file, folder), 'utf8'))
    .join('');
}

export function painting(backdrop: Backdrop): Painting {
  const sheet = createSheet(STAGE.width, STAGE.height);
  const scene = backdrop(sheet);
  // Taken after the backdrop has run, so that whatever it put on the sheet is there for each
  // markup that `rasterize` sets before the closing tag.
  const blank = sheet.toString();
  const rasterize: Rasterize = (markup) =>
    new Resvg(blank.replace(/<\/svg>$/, `${markup}</svg>`), {
      fitTo: { mode: 'width', value: W },
      font: { loadSystemFonts: false },
    }).render().pixels;
  return {
    recipe: JSON.stringify(scene) + blank + ownSource(),
    width: W,
    height: H,
    // Painting waits until this is called, so a caller can compare recipes without paying for the
    // pixels.
    pixels: () => paint(scene, rasterize),
  };
}
