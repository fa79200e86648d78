/*
 * Runs a capture from the plan to its end: pictures load while the menu is walked, the game is
 * launched, and scenes follow each other on a timer until the tour closes the take or, in a loop,
 * until it is cancelled. Each begin and each cancel raises `generation`, and a take is current
 * only while its own number stands. Steps therefore ask isCurrent() after they have waited. A
 * cancel also clears the timers and releases the waits, so that sleeping steps wake up and find
 * themselves outdated.
 */
import type { CampaignMapWorld } from '../../campaign/campaign-map-worlds';
import type { TourContext, TrailerCapture, TrailerScene } from '../trailer-types';
import { createCaptureTimers, type TimerFacilities } from './capture-timers';
import { planScenes, type ScenePlanDeps } from './scene-plan';

const BUSY_RECHECK_MS = 180;

export interface AssetTimeouts {
  initialPreloadMs: number;
  scenePreloadMs: number;
  scenePrepareMs: number;
}

export interface TrailerCaptureSessionDeps extends ScenePlanDeps, TimerFacilities {
  sceneDurationMs: number;
  canStart(): boolean;
  loadBoardSetup(): Promise<unknown>;
  preloadWorldUiAssets(world: CampaignMapWorld): Promise<unknown>;
  prepareWorldUiForDisplay(world: CampaignMapWorld): Promise<unknown>;
  loopScenes(): boolean;
  /** Null: pictures may take as long as they need. */
  assetTimeouts(): AssetTimeouts | null;
  onStage(stage: 'empty-scene-plan' | 'preloading' | 'scene-started'): void;
  /** Something is under way that a cut would spoil. */
  sceneTransitionBusy(): boolean;
  /** False when it didn't reach the campaign's map. */
  playMenuTour(context: TourContext): Promise<boolean>;
  finishTour(context: TourContext): Promise<void>;
  beforeScene(): void;
  setupScene(scene: TrailerScene, sceneIndex: number): void;
  /** Answers whether the capture runs silent. */
  onStart(): boolean;
  onCancel(): void;
  /** Cancels the capture as one of its steps. */
  stopGameplayDemo(): void;
  launchFirstScene(globalLevel: number, options: { silentAudio: boolean; onStarted(): void }): void;
}

/** Owns the order and the time of the scenes. It never touches the board. */
export interface TrailerCaptureSession
  extends Pick<TrailerCapture, 'active' | 'stop' | 'cancel' | 'timeout'> {
  start(): Promise<void>;
}

interface Take extends TourContext {
  scenes: readonly TrailerScene[];
}

export function createTrailerCaptureSession(deps: TrailerCaptureSessionDeps): TrailerCaptureSession {
  const timers = createCaptureTimers(deps);
  let active = false;
  let starting = false;
  let generation = 0;

  // Goes through the demo, which in turn calls cancel(); when idle it does nothing.
  function stop(): void {
    if (active) deps.stopGameplayDemo();
  }

  function cancel(): void {
    // Also voids a start() that is still loading: asked in generation 4, it finds 5 afterwards and
    // begins nothing.
    generation++;
    timers.clearTimeouts();
    timers.releaseWaits();
    active = false;
    deps.onCancel();
  }

  // Each of the two steps has its own limit, and reaching it just moves on. Without limits the
  // work itself is awaited. A failed load rejects, and the callers log it and carry on.
  async function prepareAssets({ world }: TrailerScene, take: Take): Promise<void> {
    if (!take.isCurrent()) return;
    const limits = deps.assetTimeouts();
    await timers.bounded(deps.preloadWorldUiAssets(world), limits?.scenePreloadMs);
    if (take.isCurrent()) await timers.bounded(deps.prepareWorldUiForDisplay(world), limits?.scenePrepareMs);
  }

  // Outside a loop the load runs on in the background, so its failure is caught here; begin() no
  // longer waits for it.
  async function preloadWorlds({ scenes }: Take): Promise<void> {
    const preload = timers.bounded(
      Promise.all(scenes.map(({ world }) => deps.preloadWorldUiAssets(world))),
      deps.assetTimeouts()?.initialPreloadMs,
    );
    // Only a presentation has no walk through the menu to hide the load behind.
    if (deps.loopScenes()) await preload;
    else preload.catch((error) => console.warn('Trailer background preload failed', error));
  }

  async function finish(take: Take): Promise<void> {
    deps.beforeScene();
    try {
      // A finished tour cancels directly, while a failed one goes through stop(), so the demo is
      // ended as well.
      await deps.finishTour(take);
      if (take.isCurrent()) cancel();
    } catch (error) {
      console.error('Trailer tour could not finish', error);
      if (take.isCurrent()) stop();
    }
  }

  async function runScene(index: number, take: Take): Promise<void> {
    if (!take.isCurrent()) return;
    const scene = take.scenes[index];
    // Past the last scene: with two scenes, index 2 starts again at 0 in a loop and otherwise
    // leads to the tour.
    if (!scene) return deps.loopScenes() ? runScene(0, take) : finish(take);

    timers.clearTimeouts();
    deps.beforeScene();
    await prepareAssets(scene, take).catch((error) =>
      console.warn('Trailer scene assets could not be prepared completely', error),
    );
    if (!take.isCurrent()) return;
    deps.setupScene(scene, index);

    // The duration counts from setupScene(), not from the loading before it. A busy scene is asked
    // again every 180 ms: with 5000 the cut is tried at 5000, 5180, 5360 and so on.
    const advance = () => {
      if (!take.isCurrent()) return;
      if (deps.sceneTransitionBusy()) timers.timeout(advance, BUSY_RECHECK_MS);
      else void runScene(index + 1, take);
    };
    timers.timeout(advance, deps.sceneDurationMs);
  }

  async function begin(): Promise<void> {
    const scenes = planScenes(deps);
    const [first] = scenes;
    // Returns before anything is switched on, so an empty plan leaves nothing to undo.
    if (!first) return deps.onStage('empty-scene-plan');

    const token = ++generation;
    active = true;
    const take: Take = {
      scenes,
      // `active` alone wouldn't do: after a cancel and a new start it is true again, but the old
      // take's number no longer matches.
      isCurrent: () => active && generation === token,
      wait: timers.wait,
      timeout: timers.timeout,
    };
    const silentAudio = deps.onStart();
    // Started but not awaited yet, so that walk and loading run side by side; the launch needs
    // both to be over.
    const menuWalk = deps.playMenuTour(take);
    deps.onStage('preloading');
    try {
      await preloadWorlds(take);
      await prepareAssets(first, take);
    } catch (error) {
      console.warn('Trailer assets could not be fully preloaded; starting anyway', error);
    }
    if (!take.isCurrent()) return;
    const hasArrived = await menuWalk;
    // Checked again because the walk can outlast the loading, and a cancel in that time may still
    // let it answer `true`.
    if (!take.isCurrent()) return;
    if (!hasArrived) return stop();

    deps.launchFirstScene(first.globalLevel, {
      silentAudio,
      onStarted() {
        // The game may report its start after the capture was cancelled.
        if (!take.isCurrent()) return;
        deps.onStage('scene-started');
        void runScene(0, take);
      },
    });
  }

  return Object.freeze<TrailerCaptureSession>({
    get active() {
      return active;
    },
    async start() {
      // `starting` covers the time in which the board setup loads and `active` is still false. A
      // failed setup rejects to the caller, but the `finally` lets a later start try again.
      if (active || starting || !deps.canStart()) return;
      starting = true;
      const askedIn = generation;
      try {
        await deps.loadBoardSetup();
        if (!active && askedIn === generation && deps.canStart()) await begin();
      } finally {
        starting = false;
      }
    },
    stop,
    cancel,
    timeout: timers.timeout,
  });
}
