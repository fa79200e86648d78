import type { Camera, Scene } from 'three';
import type { GameplayStartOptions } from '../launch/start-options';
import type { GameplayRenderer } from '../render/gameplay-renderer';
import type { WorldRef } from '../render/world-asset-resolver';
import type { GameplayTransitionController } from './gameplay-transition';
import type { OnlineWorldRun } from './world-run-content';
import type { WorldUiController } from './world-ui-controller';

export interface GameplayLaunchRequest {
  worldRef?: WorldRef;
  onlineWorld?: OnlineWorldRun | null;
  startLevel?: number;
  options?: GameplayStartOptions;
  /** Settles when the caller has loaded the world's art. */
  assetsReady?: PromiseLike<unknown> | null;
  /** Settles when the caller has also put it on the screen. */
  preparedUi?: PromiseLike<unknown> | null;
  /** How long the preparation may take before a cover hides it. */
  loaderDelayMs?: number;
}

export interface GameplayLauncherDeps {
  transition: GameplayTransitionController;
  worldUi: Pick<WorldUiController, 'beginLevel' | 'preloadAssets' | 'prepareForDisplay' | 'nextPaint'>;
  translate(key: string): string;
  /** Whether a match can still be played. */
  canPlayVersus(challengeId: string): boolean;
  /** The player is in a match that has begun. */
  isMatchPlayed(): boolean;
  startGame(onlineWorld: OnlineWorldRun | null, startLevel: number, options: GameplayStartOptions): unknown;
  hideStartScreen(): void;
  onResize(): void;
  isBotRunner(): boolean;
  getRenderer(): GameplayRenderer | null;
  /** Nothing can be drawn in 3D here, and so no game begins. */
  tellNoGraphics(): void;
  scene: Scene;
  camera: Camera;
  console: Pick<Console, 'warn'>;
}

/** The one way into a game, whatever its mode. */
export interface GameplayLauncher {
  /** Answers what the game's start answered, or nothing when another launch, a cancel or a match came first. */
  launch(request: GameplayLaunchRequest): Promise<unknown>;
}

const LOADER_DELAY_MS = 500;

export function createGameplayLauncher(deps: GameplayLauncherDeps): GameplayLauncher {
  const { transition, worldUi, translate, console } = deps;

  async function prepareArt(
    { preparedUi, assetsReady }: GameplayLaunchRequest,
    worldRef: WorldRef,
    isCurrent: () => boolean,
  ): Promise<void> {
    try {
      if (preparedUi) {
        await preparedUi;
        return;
      }
      await (assetsReady ?? worldUi.preloadAssets(worldRef));
      if (isCurrent()) await worldUi.prepareForDisplay(worldRef);
    } catch (error) {
      console.warn('Level preparation continued with an asset fallback', error);
    }
  }

  /** Sends the board's pictures and shaders to the GPU while the cover still hides the wait. */
  function drawFirstFrame(): void {
    if (deps.isBotRunner()) return;
    try {
      const renderer = deps.getRenderer();
      renderer?.prepareBursts?.(deps.scene, deps.camera);
      renderer?.render(deps.scene, deps.camera);
    } catch (error) {
      console.warn('Initial gameplay render warm-up failed', error);
    }
  }

  /** Starts the game and lifts the cover from it. */
  async function start(
    { onlineWorld = null, startLevel = 1, options = {} }: GameplayLaunchRequest,
    token: number,
  ): Promise<unknown> {
    let openGate = () => {};
    const isMatch = options.versus || options.coop;
    const gate = isMatch && new Promise<void>((open) => (openGate = open));
    const result = deps.startGame(
      onlineWorld,
      startLevel,
      gate ? { ...options, versusStartGate: gate } : options,
    );
    try {
      deps.hideStartScreen();
      deps.onResize();
      drawFirstFrame();
      await worldUi.nextPaint();
      await transition.finish(token);
    } finally {
      // The match has begun for the other player too: its first piece never waits for good.
      openGate();
    }
    return result;
  }

  return {
    async launch(request) {
      const { onlineWorld, startLevel = 1, options, loaderDelayMs = LOADER_DELAY_MS } = request;
      // Somebody may have waited for this start until a match began.
      if (!options?.versus && !options?.coop && deps.isMatchPlayed()) return undefined;
      let { worldRef } = request;
      if (onlineWorld?.isCommunity && typeof worldRef === 'object' && worldRef) {
        worldRef = { ...worldRef, isCommunity: true };
      }
      const token = transition.begin(translate('loading.level'), { delayMs: loaderDelayMs });
      const isCurrent = () => transition.isCurrent(token);
      try {
        worldUi.beginLevel(worldRef, startLevel, { restart: true });
        await prepareArt(request, worldRef, isCurrent);
        if (!isCurrent()) return undefined;
        transition.setStage(token, translate('loading.board'));
        await worldUi.nextPaint();
        if (!isCurrent()) return undefined;
        const challengeId = options?.versusChallengeId;
        if (challengeId && !deps.canPlayVersus(challengeId)) {
          transition.cancel(token);
          return undefined;
        }
        return await start(request, token);
      } catch (error) {
        transition.cancel(token);
        if (!deps.isBotRunner() && !deps.getRenderer()) deps.tellNoGraphics();
        throw error;
      }
    },
  };
}
