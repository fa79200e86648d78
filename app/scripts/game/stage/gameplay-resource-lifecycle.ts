/*
 * Gathers two kinds of things for the view lifecycle: the textures, materials and geometries that
 * the board has on the GPU, and the input, resize and effect sessions tied to a mounted stage.
 * Nothing is stored here; each method asks getGpu or getBindings anew, so textures and views
 * replaced between two games are picked up. A renderer's release first collects the inventory,
 * then frees it, then lets the views forget their textures. A stage's release runs the common part
 * in every game and the browser part only where the stage really leaves the page.
 */
import type { BufferGeometry, Material, Texture } from 'three';
import type { GameplayGpuInventory } from '../render/gameplay-gpu-memory';
import type { BlockTextureCaches, TextureSlot } from '../render/textures/block-texture-caches';
import type { GameplayTextureReferences } from '../render/textures/gameplay-texture-references';

/** Everything of the board that has copies on the GPU. */
export interface GameplayGpuSources
  extends Pick<
    BlockTextureCaches,
    | 'blockTextures'
    | 'blockSymbolTextures'
    | 'blockGlowTextures'
    | 'blockLuckyTextures'
    | 'blockOrientationTextures'
    | 'blockOrientationLuckyTextures'
    | 'hiddenRewardHoleTextures'
    | 'hiddenRewardGearObjectTextures'
  > {
  gridVisuals: GameplayGpuInventory['gridVisuals'];
  textureRefs: GameplayTextureReferences;
  materials: Iterable<Material>;
  BOX: BufferGeometry;
  EDGE_GEO: BufferGeometry;
  PLANE_GEO: BufferGeometry;
  SHARD_GEO: BufferGeometry;
  secretRevealView: { readonly clueTexture: Texture | null | undefined; forgetTexture(): void };
  hookShieldView: {
    texture(): Texture | null | undefined;
    stealTextures(): Iterable<TextureSlot>;
    spriteGeometry(): BufferGeometry | null | undefined;
    stealGeometry(): BufferGeometry | null | undefined;
    /** Takes its objects out of the scene. */
    clear(): void;
    /**
     * Separate from clear(): objects leave the scene when either the stage or the renderer goes,
     * but the texture is forgotten only after the GPU resources have been freed.
     */
    forgetTexture(): void;
  };
  portalGlowView: { texture(): Texture | null | undefined; release(): void };
  gearOrientationView: { textures(): Iterable<TextureSlot> };
  versusParasiteView: { allTextures(): Iterable<TextureSlot>; forgetTextures(): void };
}

interface Binding {
  /**
   * Must tolerate repeated calls, because the view lifecycle asks for the bindings each time it
   * ensures the stage, even when the stage is already there.
   */
  bind(): void;
  release(): void;
}

/** What listens or moves only while there is a stage. */
export interface GameplayStageBindings {
  horizontalInputSession: Binding;
  /**
   * Only the release belongs to the stage's end: input still held then must not carry over into
   * the next game.
   */
  heldGameplayInput: Pick<Binding, 'release'>;
  gameplayKeyboardHolds: Binding;
  effectResizeSession: Binding;
  idlePainter: Binding;
  cursedStatueSpread: { clear(): void };
  cursedStatueEffects: { clear(): void };
  magicMirrorReflectionView: { clear(): void };
  versusMissionTransferView: { clear(): void };
  gameplayCanvasPointer: Pick<Binding, 'release'>;
  /**
   * May be bound to a second canvas without a release in between, when a spent canvas is swapped
   * for a fresh one on the same stage.
   */
  webglRecovery: { bind(canvas: HTMLCanvasElement): void; release(): void };
}

export interface GameplayResourceLifecycleDeps {
  botRunner: boolean;
  getGpu(): GameplayGpuSources;
  getBindings(): GameplayStageBindings;
  /** Lets the pointer play on the present canvas. */
  bindPointer(): void;
}

/** Knows what the board keeps on the GPU and what belongs to a mounted stage. Reads all of it when asked. */
export interface GameplayResourceLifecycle {
  /**
   * Despite its name this frees nothing. It lists what is to be freed, and the caller passes the
   * list on together with the renderer.
   */
  releaseResources(): GameplayGpuInventory;
  /** The pictures that a versus match must not wait for. */
  warmTextures(): TextureSlot[];
  /** Makes the bindings that don't depend on the canvas. May be repeated. */
  stageBindings(): void;
  releaseStageBindings: {
    /** Also for a headless game, which keeps its stage. */
    common(): void;
    browser(): void;
  };
  releaseViews: {
    bindCanvas(canvas: HTMLCanvasElement): void;
    bindPointer(): void;
    clearHookShield(): void;
    /** Lets the views make new pictures after the GPU has dropped the old ones. */
    releaseTextures(): void;
  };
}

type Colors = GameplayTextureReferences['brickColors'];

/** The default colour is the plain brick, which is listed by itself. */
const coloured = (colors: Colors, plain: TextureSlot): TextureSlot[] =>
  Object.values(colors).map((texture) => (texture && texture !== plain ? texture : null));

/**
 * Relies on the plain textures being listed through obstacleTextures. If brickColors holds the
 * plain texture P and another texture Q, the result is null and Q, so P doesn't appear twice in
 * the combined list.
 */
const brickTextures = (refs: GameplayTextureReferences): TextureSlot[] => [
  ...coloured(refs.brickColors, refs.brick),
  ...coloured(refs.brickDamagedColors, refs.brickDamaged),
];

const obstacleTextures = (refs: GameplayTextureReferences): TextureSlot[] => [
  refs.brick,
  refs.brickDamaged,
  refs.steel,
  refs.lava,
  refs.woodenCrate,
];

export function createGameplayResourceLifecycle(
  deps: GameplayResourceLifecycleDeps,
): GameplayResourceLifecycle {
  const { botRunner, getGpu, getBindings } = deps;

  return {
    releaseResources() {
      const gpu = getGpu();
      const refs = gpu.textureRefs;
      // Slots may be null or undefined, since textures and geometries of views are listed whether
      // or not they have been made. A new texture that lives on the GPU has to be added here, or a
      // renderer's release will not include it.
      return {
        gridVisuals: gpu.gridVisuals,
        textures: [
          ...gpu.blockTextures,
          ...gpu.blockSymbolTextures,
          ...gpu.blockGlowTextures,
          ...gpu.blockLuckyTextures,
          ...gpu.blockOrientationTextures,
          ...gpu.blockOrientationLuckyTextures,
          ...Object.values(gpu.hiddenRewardHoleTextures),
          ...Object.values(gpu.hiddenRewardGearObjectTextures),
          ...obstacleTextures(refs),
          ...brickTextures(refs),
          refs.cursedStatue,
          refs.cursedStatueAwakened,
          refs.steampunkGear,
          refs.steampunkGearActive,
          refs.hiddenRewardGearShell,
          refs.cardUpgradeBackTexture,
          refs.bombPower,
          refs.skullShield,
          refs.skullAwakened,
          gpu.secretRevealView.clueTexture,
          gpu.hookShieldView.texture(),
          ...gpu.hookShieldView.stealTextures(),
          gpu.portalGlowView.texture(),
          ...gpu.gearOrientationView.textures(),
          ...gpu.versusParasiteView.allTextures(),
        ],
        materials: gpu.materials,
        geometries: [
          gpu.BOX,
          gpu.EDGE_GEO,
          gpu.PLANE_GEO,
          gpu.SHARD_GEO,
          gpu.hookShieldView.spriteGeometry(),
          gpu.hookShieldView.stealGeometry(),
        ],
      };
    },

    warmTextures() {
      const gpu = getGpu();
      const refs = gpu.textureRefs;
      // A subset of the release list: symbols, glows, hidden reward pictures and the views' own
      // textures are left out and so aren't uploaded ahead of a match. Whatever is added here
      // should also stand in releaseResources, so that it is given back.
      return [
        ...gpu.blockTextures,
        ...gpu.blockOrientationTextures,
        ...gpu.blockLuckyTextures,
        ...gpu.blockOrientationLuckyTextures,
        ...obstacleTextures(refs),
        ...brickTextures(refs),
        refs.cursedStatue,
        refs.cursedStatueAwakened,
        refs.steampunkGear,
        refs.bombPower,
        refs.skullShield,
        refs.skullAwakened,
        refs.cardUpgradeBackTexture,
      ];
    },

    stageBindings() {
      // A headless game has no keyboard, window or idle picture to serve. The common release still
      // runs for it, so releasing a session that was never bound must be harmless.
      if (botRunner) return;
      const bindings = getBindings();
      bindings.horizontalInputSession.bind();
      bindings.gameplayKeyboardHolds.bind();
      bindings.effectResizeSession.bind();
      bindings.idlePainter.bind();
    },

    releaseStageBindings: {
      common() {
        const bindings = getBindings();
        bindings.horizontalInputSession.release();
        bindings.heldGameplayInput.release();
      },
      browser() {
        // Runs before the stage is removed from the page, so the sessions can still reach the
        // elements they were bound to.
        const bindings = getBindings();
        bindings.gameplayKeyboardHolds.release();
        bindings.effectResizeSession.release();
        bindings.idlePainter.release();
        bindings.cursedStatueSpread.clear();
        bindings.cursedStatueEffects.clear();
        bindings.magicMirrorReflectionView.clear();
        bindings.versusMissionTransferView.clear();
        bindings.webglRecovery.release();
        bindings.gameplayCanvasPointer.release();
      },
    },

    releaseViews: {
      // Wrapped in a function so that the session is looked up at the call; reading getBindings()
      // here would demand the bindings while the runtime is still being assembled.
      bindCanvas: (canvas) => getBindings().webglRecovery.bind(canvas),
      bindPointer: () => deps.bindPointer(),
      clearHookShield: () => getGpu().hookShieldView.clear(),
      // Has to come after releaseResources has been read, because that list asks these same views
      // for their textures.
      releaseTextures() {
        const gpu = getGpu();
        gpu.portalGlowView.release();
        gpu.secretRevealView.forgetTexture();
        gpu.hookShieldView.forgetTexture();
        gpu.versusParasiteView.forgetTextures();
      },
    },
  };
}
