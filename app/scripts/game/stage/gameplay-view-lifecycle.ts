import type { CanvasSize } from '../render/gameplay-camera';
import { releaseGameplayGpuResources, warmGameplayTextures } from '../render/gameplay-gpu-memory';
import {
  createGameplayRenderer,
  type GameplayRenderer,
  type GameplayRendererOptions,
} from '../render/gameplay-renderer';
import type { GameplayResourceLifecycle } from './gameplay-resource-lifecycle';
import { mountGameplayView, releaseGameplayView } from './gameplay-stage-view';

export interface GameplayViewLifecycleDeps extends GameplayResourceLifecycle {
  document: Document;
  window: Pick<Window, 'devicePixelRatio'>;
  THREE: GameplayRendererOptions['THREE'];
  /** The game is headless: it keeps one stage and one renderer that never draws. */
  botRunner: boolean;
  maxPixelRatio: number;
  /** Fits everything to the present stage and renderer. */
  resize(): void;
  createRenderer?: typeof createGameplayRenderer;
  releaseGpuResources?: typeof releaseGameplayGpuResources;
  uploadTextures?: typeof warmGameplayTextures;
  mountView?: typeof mountGameplayView;
  releaseView?: typeof releaseGameplayView;
}

/** Owns the stage, its canvas and the renderer of one visit to the game. */
export interface GameplayViewLifecycle {
  ensureStage(): HTMLElement;
  /** Mounts the stage first where there is none. */
  ensureRenderer(): GameplayRenderer;
  /** Gives the canvas this size, drawn as finely as the present screen shows it. */
  fitRenderer(size: CanvasSize): void;
  /** Gives back all that the game holds on the GPU. */
  releaseRenderer(): void;
  releaseStage(): void;
  /** Uploads the pictures of a versus match, once for each renderer. */
  warmVersusTextures(): void;
  readonly canvas: HTMLCanvasElement | null;
  readonly stage: HTMLElement | null;
  readonly renderer: GameplayRenderer | null;
}

export function createGameplayViewLifecycle(deps: GameplayViewLifecycleDeps): GameplayViewLifecycle {
  const {
    document,
    botRunner,
    createRenderer = createGameplayRenderer,
    releaseGpuResources = releaseGameplayGpuResources,
    uploadTextures = warmGameplayTextures,
    mountView = mountGameplayView,
    releaseView = releaseGameplayView,
  } = deps;
  const findCanvas = () => document.getElementById('game-canvas') as HTMLCanvasElement | null;

  let stage = document.getElementById('stage');
  let canvas = findCanvas();
  let renderer = botRunner && canvas ? rendererOn(canvas) : null;
  let versusTexturesWarm = false;
  /** Its context was given back, and a canvas never gives another. */
  let spentCanvas: HTMLCanvasElement | null = null;

  function pixelRatio(): number {
    return botRunner ? 1 : Math.min(deps.window.devicePixelRatio || 1, deps.maxPixelRatio);
  }

  function rendererOn(target: HTMLCanvasElement): GameplayRenderer {
    return createRenderer({
      THREE: deps.THREE,
      canvas: target,
      headless: botRunner,
      pixelRatio: pixelRatio(),
    });
  }

  function bindCanvas(target: HTMLCanvasElement): void {
    canvas = target;
    deps.releaseViews.bindCanvas(target);
    deps.releaseViews.bindPointer();
  }

  function ensureStage(): HTMLElement {
    deps.stageBindings();
    if (stage?.isConnected && canvas?.isConnected) return stage;
    stage = mountView(document);
    bindCanvas(findCanvas()!);
    deps.resize();
    return stage;
  }

  function freshCanvas(): HTMLCanvasElement {
    const present = canvas!;
    if (present !== spentCanvas) return present;
    const fresh = present.cloneNode(false) as HTMLCanvasElement;
    present.replaceWith(fresh);
    spentCanvas = null;
    bindCanvas(fresh);
    return fresh;
  }

  function ensureRenderer(): GameplayRenderer {
    ensureStage();
    // Whoever took the stage out of the page left the renderer with a canvas that nobody sees.
    if (renderer && renderer.domElement !== canvas) releaseRenderer();
    if (renderer) return renderer;
    renderer = rendererOn(freshCanvas());
    versusTexturesWarm = false;
    deps.resize();
    return renderer;
  }

  function releaseRenderer(): void {
    if (!renderer || botRunner) return;
    deps.releaseViews.clearHookShield();
    const released = renderer;
    // Whoever draws meanwhile finds none.
    renderer = null;
    spentCanvas = released.domElement;
    releaseGpuResources({ renderer: released, ...deps.releaseResources() });
    deps.releaseViews.releaseTextures();
    versusTexturesWarm = false;
  }

  return Object.freeze({
    ensureStage,
    ensureRenderer,
    fitRenderer({ w, h }: CanvasSize) {
      if (botRunner) {
        renderer?.setSize(1, 1, false);
        return;
      }
      // The window may have moved to another screen.
      renderer?.setPixelRatio(pixelRatio());
      renderer?.setSize(w, h);
    },
    releaseRenderer,
    releaseStage() {
      deps.releaseStageBindings.common();
      deps.releaseViews.clearHookShield();
      if (botRunner) return;
      deps.releaseStageBindings.browser();
      releaseView(document);
      stage = null;
      canvas = null;
      spentCanvas = null;
    },
    warmVersusTextures() {
      if (versusTexturesWarm) return;
      uploadTextures({ renderer: ensureRenderer(), textures: deps.warmTextures() });
      versusTexturesWarm = true;
    },
    get canvas() {
      return canvas;
    },
    get stage() {
      return stage;
    },
    get renderer() {
      return renderer;
    },
  });
}
