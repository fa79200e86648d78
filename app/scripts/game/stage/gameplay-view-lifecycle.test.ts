/*
 * Checks the mounting of the stage's markup and the life of its canvas and renderer, without a
 * real GPU. A bench supplies a made-up page and a fake renderer and writes side effects into one
 * log, so the tests can compare not only what happened but in which order. Some tests empty the
 * log after the setup to look at a single step.
 */
import { describe, expect, it } from 'vitest';
import type { GameplayRenderer, GameplayRendererOptions } from '../render/gameplay-renderer';
import { mountGameplayView, releaseGameplayView } from './gameplay-stage-view';
import { createGameplayViewLifecycle } from './gameplay-view-lifecycle';
import { createStagePage } from './stage-page.fixture';

describe('the stage', () => {
  it('takes the place that the page keeps for it, once', () => {
    const { document, body } = createStagePage('<i></i><b id="game-ui-placeholder"></b><u></u>');
    const stage = mountGameplayView(document);
    expect(mountGameplayView(document)).toBe(stage);
    // The prompt and the stage stand where the placeholder was, between its neighbours.
    expect(body.children.map(({ id, tag }) => id || tag)).toEqual(['i', 'demo-play-prompt', 'stage', 'u']);
    releaseGameplayView(document);
    mountGameplayView(document);
    // The placeholder is gone after the first mount, so the second one lands behind the last
    // element.
    expect(body.children.map(({ id, tag }) => id || tag)).toEqual(['i', 'u', 'demo-play-prompt', 'stage']);
  });
});

function bench({ botRunner = false } = {}) {
  const page = createStagePage();
  // A headless lifecycle makes its renderer at creation, and only if a canvas is already in the
  // page.
  if (botRunner) mountGameplayView(page.document);
  const log: string[] = [];
  const made: GameplayRendererOptions[] = [];
  const note = (name: string) => () => void log.push(name);
  const window = { devicePixelRatio: 3 };
  const lifecycle = createGameplayViewLifecycle({
    document: page.document,
    window,
    THREE: {} as never,
    botRunner,
    maxPixelRatio: 1.5,
    resize: note('resize'),
    releaseResources: () => ({}),
    warmTextures: () => [],
    // Left out of the log, like clearHookShield, so the expected lists below don't mention either.
    stageBindings() {},
    releaseStageBindings: { common: note('common'), browser: note('browser') },
    releaseViews: {
      bindCanvas: note('bind canvas'),
      bindPointer: note('bind pointer'),
      clearHookShield() {},
      releaseTextures: note('forget textures'),
    },
    createRenderer(options) {
      made.push(options);
      return {
        domElement: options.canvas,
        setPixelRatio: (ratio) => void log.push(`ratio ${ratio}`),
        setSize: (...size) => void log.push(`size ${size}`),
      } as GameplayRenderer;
    },
    // Records the renderer as seen during the release: "null" shows that the field is cleared
    // before the GPU memory is freed, so nobody can draw with a renderer on its way out.
    releaseGpuResources: () => void log.push(`free GPU, renderer ${lifecycle.renderer}`),
    uploadTextures: note('upload'),
  });
  return { ...page, log, made, lifecycle, window };
}

describe('the view of a game', () => {
  it('mounts and fits the stage, then the renderer', () => {
    const { lifecycle, log, made, find } = bench();
    const renderer = lifecycle.ensureRenderer();
    expect(lifecycle.ensureRenderer()).toBe(renderer);
    // The first resize follows the mounting of the stage, the second the making of the renderer.
    // The repeated ensureRenderer adds nothing.
    expect(log).toEqual(['bind canvas', 'bind pointer', 'resize', 'resize']);
    expect(made).toHaveLength(1);
    expect(renderer.domElement === (find('#game-canvas') as unknown)).toBe(true);
    // The screen's ratio of 3 is capped at maxPixelRatio, so min(3, 1.5) gives 1.5.
    expect([made[0]!.headless, made[0]!.pixelRatio]).toEqual([false, 1.5]);
  });

  it('draws as finely as the screen to which the window has moved', () => {
    const { lifecycle, log, window } = bench();
    lifecycle.ensureRenderer();
    log.length = 0;
    window.devicePixelRatio = 1;
    lifecycle.fitRenderer({ w: 1078, h: 978 });
    // The ratio is worked out anew: min(1, 1.5) gives 1. It is set before the size.
    expect(log).toEqual(['ratio 1', 'size 1078,978']);
  });

  it('draws on a new canvas after the old one has lost its context for good', () => {
    const { lifecycle, log } = bench();
    const spent = lifecycle.ensureRenderer().domElement;
    spent.setAttribute('style', 'kept');
    log.length = 0;
    lifecycle.releaseRenderer();
    // The second release finds no renderer and leaves the log unchanged.
    lifecycle.releaseRenderer();
    expect(log).toEqual(['free GPU, renderer null', 'forget textures']);
    const { domElement } = lifecycle.ensureRenderer();
    expect(domElement).not.toBe(spent);
    // The new canvas is a shallow clone, which copies the attributes.
    expect(domElement.getAttribute('style')).toBe('kept');
    expect([domElement.isConnected, spent.isConnected]).toEqual([true, false]);
    // Skips the two entries of the release. There is a single resize because the stage stayed in
    // the page and only the renderer is new.
    expect(log.slice(2)).toEqual(['bind canvas', 'bind pointer', 'resize']);
  });

  it('follows a stage that others took out of the page', () => {
    const { lifecycle, find } = bench();
    const lost = lifecycle.ensureRenderer();
    lifecycle.stage!.remove();
    // The remounted stage brings another canvas, so the old renderer's domElement no longer
    // matches and it is released before a new one is made.
    const renderer = lifecycle.ensureRenderer();
    expect(renderer).not.toBe(lost);
    expect(renderer.domElement).toBe(find('#game-canvas'));
  });

  it('uploads the pictures of a match once for each renderer', () => {
    const { lifecycle, log } = bench();
    const uploads = () => log.filter((entry) => entry === 'upload').length;
    // Makes the renderer itself when there is none, so no ensureRenderer is needed first.
    lifecycle.warmVersusTextures();
    lifecycle.warmVersusTextures();
    expect(uploads()).toBe(1);
    lifecycle.releaseRenderer();
    lifecycle.warmVersusTextures();
    expect(uploads()).toBe(2);
  });

  it('keeps the stage and the renderer of a headless game', () => {
    const { lifecycle, log, made } = bench({ botRunner: true });
    const { renderer, stage } = lifecycle;
    expect(made).toMatchObject([{ headless: true, pixelRatio: 1 }]);
    lifecycle.releaseRenderer();
    lifecycle.releaseStage();
    // Releasing the renderer does nothing in a headless game, and releasing the stage stops after
    // the common part, before the markup would be removed.
    expect(log).toEqual(['common']);
    expect(lifecycle.ensureRenderer()).toBe(renderer);
    expect(stage?.isConnected).toBe(true);
  });
});
