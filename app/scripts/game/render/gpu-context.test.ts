/*
 * Tests how the game treats the GPU: the headless renderer, the release of memory, the texture
 * warm-up and the recovery from a lost context. No real GPU is needed, since small fakes write
 * what happens into a log, and the order of its entries is what many of the checks compare. The
 * recovery tests share a bench that plays the browser's part by sending context events and running
 * frames by hand.
 */
import { MeshBasicMaterial, PlaneGeometry, Texture, type WebGLRenderTarget } from 'three';
import { describe, expect, it, vi } from 'vitest';
import { releaseGameplayGpuResources, warmGameplayTextures } from './gameplay-gpu-memory';
import { createGameplayRenderer, type GameplayRenderer } from './gameplay-renderer';
import { createGpuContextRecoverySession } from './gpu-context-recovery';

/**
 * A real EventTarget, so that listeners run in the order they were added, which the recovery
 * relies on.
 */
const fakeCanvas = () => Object.assign(new EventTarget(), { width: 600, height: 780 }) as HTMLCanvasElement;
const asRenderer = (parts: Partial<GameplayRenderer>) => parts as GameplayRenderer;

describe('the renderer of a headless game', () => {
  it('keeps the canvas at one pixel and refuses to draw', () => {
    const canvas = fakeCanvas();
    // The empty library shows that a headless game doesn't touch it: making a WebGLRenderer from
    // it would throw.
    const renderer = createGameplayRenderer({ THREE: {} as never, canvas, headless: true, pixelRatio: 2 });
    renderer.setSize(500, 500);
    // Still one pixel after setSize(500, 500), because the headless setSize ignores its arguments
    // and shrinks the canvas again.
    expect([canvas.width, canvas.height, renderer.info.render.calls]).toEqual([1, 1, 0]);
    expect(() => renderer.render({} as never, {} as never)).toThrow('Headless bot attempted to render');
  });
});

describe('the release of GPU memory', () => {
  it('frees everything once and shrinks the canvas', () => {
    const log: string[] = [];
    const canvas = fakeCanvas();
    const renderer = asRenderer({
      domElement: canvas,
      dispose: () => log.push('renderer'),
      forceContextLoss: () => log.push('context'),
    });
    // Three.js sends a 'dispose' event from each dispose() call, so a thing freed twice would be
    // in the log twice.
    const watched = <Thing extends Texture | MeshBasicMaterial | PlaneGeometry>(
      name: string,
      thing: Thing,
    ) => {
      (thing as Texture).addEventListener('dispose', () => log.push(name));
      return thing;
    };
    const map = watched('map', new Texture());
    const material = watched('material', new MeshBasicMaterial({ map }));
    const geometry = watched('geometry', new PlaneGeometry());
    const gridVisuals = { releaseGpuResources: () => log.push('grid') };
    // The map is reachable twice, as a texture and through its material, and the material is
    // listed twice. The empty entries must be passed over.
    const inventory = {
      gridVisuals,
      textures: [map, null],
      materials: [material, material],
      geometries: [geometry, undefined],
    };
    // Without a renderer the release returns before it touches anything, even the grid.
    releaseGameplayGpuResources({ renderer: null, ...inventory });
    expect(log).toEqual([]);
    releaseGameplayGpuResources({ renderer, ...inventory });
    // The renderer and its context come last, after the things whose GPU copies they hold.
    expect(log).toEqual(['grid', 'map', 'material', 'geometry', 'renderer', 'context']);
    expect([canvas.width, canvas.height]).toEqual([0, 0]);
  });
});

describe('the texture warm-up', () => {
  it('draws each picture once and selects the old target again, also after a failure', () => {
    const before = {} as WebGLRenderTarget;
    let target: WebGLRenderTarget | null = before;
    const drawn: number[] = [];
    const renderer = asRenderer({
      getRenderTarget: () => target,
      setRenderTarget: (next) => {
        target = next;
      },
      render: (scene) => void drawn.push(scene.children.length),
    });
    const warn = vi.fn();
    const texture = new Texture();
    // Nothing is left once the empty entries are gone, so this call returns before it draws and
    // adds nothing to `drawn`.
    warmGameplayTextures({ renderer, textures: [null, undefined], console: { warn } });
    // Four entries, of which one is null and one a repeat, leave two meshes in one draw: hence
    // [2].
    warmGameplayTextures({ renderer, textures: [texture, null, texture, new Texture()], console: { warn } });
    expect(drawn).toEqual([2]);
    expect(target).toBe(before);

    // The failure comes after the small target was selected, so the old one returns only if the
    // cleanup also runs on an error.
    renderer.render = () => {
      throw new Error('no memory');
    };
    warmGameplayTextures({ renderer, textures: [texture], console: { warn } });
    expect(warn).toHaveBeenCalledOnce();
    expect(target).toBe(before);
  });
});

describe('a lost GPU context', () => {
  // Sets up a session on a fake page. Tests change `game` while the session runs, which works
  // because the session asks for the renderer each time it needs it.
  function bench() {
    const log: string[] = [];
    const classes = new Set<string>();
    const attributes = new Map<string, string>();
    // Waiting frames by their id. Cancelling one deletes it, so it can't run later.
    const frames = new Map<number, () => void>();
    let lastFrame = 0;
    const game = {
      renderer: asRenderer({ resetState: () => log.push('reset') }) as GameplayRenderer | null,
      playing: true,
      breakDraw: false,
    };
    const session = createGpuContextRecoverySession({
      document: {
        body: {
          classList: {
            add: (name: string) => classes.add(name),
            remove: (name: string) => classes.delete(name),
          },
          setAttribute: (name: string, value: string) => attributes.set(name, value),
          removeAttribute: (name: string) => attributes.delete(name),
        },
      } as never,
      console: { error: () => {}, info: () => {} },
      getLanguage: () => 'es',
      getRenderer: () => game.renderer,
      pauseForLoss() {
        game.playing = false;
      },
      resize: () => log.push('resize'),
      isBotRunner: () => false,
      render() {
        if (game.breakDraw) throw new Error('still gone');
        log.push('draw');
      },
      resumeGameplay: () => log.push('resume'),
      requestFrame(callback) {
        frames.set(++lastFrame, () => callback(0));
        return lastFrame;
      },
      cancelFrame: (frame) => void frames.delete(frame),
    });
    const canvas = fakeCanvas();
    session.bind(canvas);
    // Returns whether the loss was claimed. The event has to be cancelable, or preventDefault
    // would have no effect on it.
    const lose = () => {
      const event = new Event('webglcontextlost', { cancelable: true });
      canvas.dispatchEvent(event);
      return event.defaultPrevented;
    };
    const restore = () => canvas.dispatchEvent(new Event('webglcontextrestored'));
    // Copies and clears the list first, so a frame requested by a callback waits for the next
    // call.
    const nextFrame = () => {
      const due = [...frames.values()];
      frames.clear();
      for (const callback of due) callback();
    };
    // Two entries while the cover is up, the class and the message, and none once it is gone.
    const cover = () => [...classes, ...attributes.values()];
    return { session, canvas, game, log, lose, restore, nextFrame, cover };
  }

  it('stops play, covers the screen, and goes on one frame after the restore', () => {
    const { session, log, lose, restore, nextFrame, cover } = bench();
    expect(lose()).toBe(true);
    // A second loss in a row must change nothing: the session is already lost and returns early.
    lose();
    expect([session.lost, ...cover()]).toEqual([true, 'graphics-recovering', 'Recuperando gráficos…']);
    restore();
    expect([session.lost, ...cover()]).toEqual([false]);
    // Play has not resumed yet, since that waits for the next frame.
    expect(log).toEqual(['reset', 'resize', 'draw']);
    nextFrame();
    expect(log.at(-1)).toBe('resume');
  });

  // Both cases go through release(), as bind() calls it first. It cancels the waiting frame, so
  // nextFrame() finds nothing to run.
  it.each([
    ['the stage is left before the next frame', ({ session }: ReturnType<typeof bench>) => session.release()],
    ['another canvas is bound', ({ session }: ReturnType<typeof bench>) => session.bind(fakeCanvas())],
  ])('stays stopped when %s', (_, meanwhile) => {
    const game = bench();
    game.lose();
    game.restore();
    meanwhile(game);
    game.nextFrame();
    expect(game.log).not.toContain('resume');
    expect(game.cover()).toEqual([]);
  });

  it('ignores a loss without a renderer, and lifts the cover when the renderer has gone meanwhile', () => {
    const { session, game, lose, restore, log, cover } = bench();
    const { renderer } = game;
    game.renderer = null;
    // The loss is claimed before the renderer is looked for, so the browser may still restore the
    // context, but the game plays on uncovered.
    expect(lose()).toBe(true);
    expect([session.lost, game.playing]).toEqual([false, true]);
    game.renderer = renderer;
    lose();
    game.renderer = null;
    restore();
    // The log stays empty because the restore ends before the reset when there is no renderer.
    expect([session.lost, ...cover(), ...log]).toEqual([false]);
  });

  it('stays covered after a failed restore, until one succeeds', () => {
    const { session, game, lose, restore, cover } = bench();
    lose();
    // The draw throws in the middle of the restore, before `lost` is cleared and the cover lifted.
    // The listener stays, so the next restore event tries everything again.
    game.breakDraw = true;
    restore();
    expect([session.lost, cover().length]).toEqual([true, 2]);
    game.breakDraw = false;
    restore();
    expect([session.lost, cover().length]).toEqual([false, 0]);
  });

  it('restores only after the renderer, which listens since it was made', () => {
    const { canvas, log, lose, restore } = bench();
    // Added after bind(), so at first it stands behind the session's own listener. The loss moves
    // the session's to the end; without that, the log would begin with 'reset'.
    canvas.addEventListener('webglcontextrestored', () => log.push('renderer restored'));
    lose();
    restore();
    expect(log[0]).toBe('renderer restored');
  });
});
