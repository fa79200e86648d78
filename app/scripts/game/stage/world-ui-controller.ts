import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import {
  type CommunityLevelAssetSession,
  createCommunityLevelAssetSession,
} from '../render/community-asset-packs';
import type { WorldArtRecord, WorldAssetResolver, WorldRef } from '../render/world-asset-resolver';
import { arrivesWithin } from './arrival';
import { cssImage } from './css-image';
import { WORLD_UI_ASSETS, type WorldHudView } from './hud/world-hud-view';
import type { WorldFrameView } from './world-frame-view';
import type { OnlineWorldRun } from './world-run-content';

export interface WorldUiControllerDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'>,
    Pick<
      WorldAssetResolver,
      | 'isSurvivalWorldRef'
      | 'getCampaignAssetDir'
      | 'getCampaignBiomeAsset'
      | 'getCampaignWorldDef'
      | 'communityBackgroundUrl'
      | 'worldUiAsset'
    > {
  window: Pick<Window, 'requestAnimationFrame'>;
  frame: WorldFrameView;
  hud: WorldHudView;
  survivalAssetDir: string;
  /** Sets the colours and offsets that fit the HUD to the world's pictures. */
  applyWorldUiTheme(world: WorldRef): void;
  isBotRunner(): boolean;
  ensureStage(): unknown;
  getOnlineWorld(): OnlineWorldRun | null | undefined;
  /** A level is being tried out from the editor. */
  getEditorPlayMode(): boolean;
  getEditorCurrentWorld(): WorldRef;
  /** Settles when the picture is decoded or will never be. */
  preloadImage(address: string): PromiseLike<unknown>;
  /** Settles when the board's own pictures are there. */
  texturesReady: PromiseLike<unknown>;
  levelAssets?: CommunityLevelAssetSession;
}

export interface BiomeStyle {
  position?: string;
  size?: string;
  /** For drawings only: a picture always covers its place once. */
  repeat?: string;
}

/** Puts a world's art on the screen around the board. What doesn't load is left out; nothing here rejects. */
export interface WorldUiController {
  /** Draws the level's art where the world leaves it to chance. Answers the world as it is to be shown. */
  beginLevel(world: WorldRef, levelKey?: string | number | null, options?: { restart?: boolean }): WorldRef;
  /** Dresses the mounted stage for a level. */
  applyBiome(world: WorldRef, levelKey?: string | number | null): void;
  applyCampaignBiomeToElement(element: HTMLElement | null, worldId: WorldRef, options?: BiomeStyle): void;
  /** Settles when the page shows what it holds now. */
  nextPaint(): Promise<void>;
  /** Mounts the stage and waits until it shows the world. */
  prepareForDisplay(worldRef: WorldRef): Promise<void>;
  /** Loads a world's art ahead of its game. */
  preloadAssets(worldRef: WorldRef): Promise<void>;
  release(): void;
}

/** A game never waits longer for its world's art; it goes on with what has arrived. */
const ART_LIMIT_MS = 20_000;
const IMAGE_LIMIT_MS = 1200;
/** A hidden window draws no frames. */
const PAINT_LIMIT_MS = 1000;

/** What has to be seen from the first frame on. */
const SHOWN_IMAGES =
  '.game-logo, #inventory-panel-img, #missions-panel-img, .versus-opponent-stats-img, #exp-panel-img, ' +
  '#next-panel-img, #time-panel-img, #level-panel-img, #level-map-img, #score-panel-img, #lc-bg-img';

const PICTURE = /\.(?:jpe?g|png|webp)(?:[?#]|$)/i;
const BIOME_PROPERTIES = ['background-image', 'background-repeat', 'background-position', 'background-size'];

const recordOf = (world: WorldRef): WorldArtRecord | null =>
  typeof world === 'object' && world !== null ? world : null;

export function createWorldUiController(deps: WorldUiControllerDeps): WorldUiController {
  const { document, frame, hud, levelAssets = createCommunityLevelAssetSession() } = deps;
  /** The frame that a preload gave up on. */
  let overdueFrame: string | null = null;

  const findBiome = () => document.querySelector<HTMLElement>('#stage > .biome-bg');

  function resolve(world: WorldRef): WorldRef {
    const record = recordOf(world);
    return record ? levelAssets.resolve(record) : world;
  }

  function beginLevel(
    world: WorldRef,
    levelKey?: string | number | null,
    options?: { restart?: boolean },
  ): WorldRef {
    const record = recordOf(world);
    return record ? levelAssets.begin(record, levelKey, options) : world;
  }

  const editorWorld = (): WorldRef => (deps.getEditorPlayMode() ? deps.getEditorCurrentWorld() : null);

  /** The art of an online world is that of its first world. */
  function onlineBackground(online: OnlineWorldRun): string {
    const first = online.data?.worlds[0] as WorldArtRecord | undefined;
    return deps.communityBackgroundUrl(recordOf(resolve(first ?? online)));
  }

  function worldBiomeAsset(worldRef: WorldRef): string {
    const world = resolve(worldRef);
    if (!world) return '';
    if (deps.isSurvivalWorldRef(world)) return `${deps.survivalAssetDir}/background.jpg`;
    if (deps.getCampaignAssetDir(world)) return deps.getCampaignBiomeAsset(world);
    const record = recordOf(world);
    const online = deps.getOnlineWorld();
    if (!record?.worldId && online && !editorWorld()) return onlineBackground(online);
    return deps.communityBackgroundUrl(record);
  }

  function paintBiome(element: HTMLElement, address: string, style: Required<BiomeStyle>): void {
    element.style.backgroundImage = cssImage(address);
    element.style.backgroundRepeat = style.repeat;
    element.style.backgroundPosition = style.position;
    element.style.backgroundSize = style.size;
  }

  function applyCampaignBiomeToElement(
    element: HTMLElement | null,
    worldId: WorldRef,
    { position, size, repeat }: BiomeStyle = {},
  ): void {
    if (!element) return;
    const address = deps.getCampaignBiomeAsset(worldId);
    paintBiome(
      element,
      address,
      PICTURE.test(address)
        ? { repeat: 'no-repeat', position: position || 'center', size: size || 'cover' }
        : {
            repeat: repeat || 'repeat-x',
            position: position || 'center bottom',
            size: size || 'auto 100%',
          },
    );
  }

  const paintWorldBiome = (element: HTMLElement, world: WorldRef): void =>
    paintBiome(element, worldBiomeAsset(world), { repeat: 'no-repeat', position: 'center', size: 'cover' });

  function nextPaint(): Promise<void> {
    return new Promise((done) => {
      if (deps.isBotRunner()) {
        deps.startTimeout(done, 0);
        return;
      }
      const overdue = deps.startTimeout(done, PAINT_LIMIT_MS);
      // A frame's callbacks run before it is painted, a timer that they start runs after.
      deps.window.requestAnimationFrame(() => {
        deps.cancelTimeout(overdue);
        deps.startTimeout(done, 0);
      });
    });
  }

  async function showFrame(world: WorldRef): Promise<void> {
    const isOverdue = overdueFrame === frame.frameAsset(world);
    const shown = !isOverdue && (await arrivesWithin(frame.ready(world), ART_LIMIT_MS, deps));
    // Its pictures may still come while the game runs.
    if (!shown) frame.apply(world);
  }

  async function showsImage(image: HTMLImageElement): Promise<void> {
    if (image.getAttribute('src')) await arrivesWithin(image.decode(), IMAGE_LIMIT_MS, deps);
  }

  return {
    beginLevel,
    applyCampaignBiomeToElement,
    nextPaint,

    async preloadAssets(worldRef) {
      const world = resolve(worldRef);
      if (!world) return;
      const addresses = [
        worldBiomeAsset(world),
        ...WORLD_UI_ASSETS.map((name) => deps.worldUiAsset(world, name)),
      ];
      const frameAddress = frame.frameAsset(world);
      const art = Promise.allSettled([
        deps.texturesReady,
        frame.loadSlices(frameAddress),
        ...addresses.map((address) => deps.preloadImage(address)),
      ]);
      const arrived = await arrivesWithin(art, ART_LIMIT_MS, deps);
      overdueFrame = arrived ? null : frameAddress;
    },

    async prepareForDisplay(worldRef) {
      const world = resolve(worldRef);
      if (!world) return;
      deps.ensureStage();
      deps.applyWorldUiTheme(world);
      await showFrame(world);
      hud.apply(world);
      const biome = findBiome();
      if (biome && deps.getCampaignAssetDir(world)) applyCampaignBiomeToElement(biome, world);
      else if (biome) paintWorldBiome(biome, world);
      const images = document.querySelectorAll<HTMLImageElement>(SHOWN_IMAGES);
      await Promise.all([...images].map(showsImage));
      await nextPaint();
    },

    applyBiome(world, levelKey) {
      const biome = findBiome();
      if (!biome) return;
      const online = deps.getOnlineWorld();
      const chosen = editorWorld() || world;
      const record = recordOf(chosen);
      const selected = online?.isCommunity && record ? { ...record, isCommunity: true } : chosen;
      const shown = levelKey ? beginLevel(selected, levelKey) : resolve(selected);
      deps.applyWorldUiTheme(shown);
      frame.apply(shown);
      hud.apply(shown);

      const isCampaignArt = Boolean(deps.getCampaignAssetDir(shown));
      if (!online) {
        if (isCampaignArt) applyCampaignBiomeToElement(biome, world);
        else paintWorldBiome(biome, shown);
      } else if (editorWorld() && isCampaignArt && deps.getCampaignWorldDef(shown)) {
        applyCampaignBiomeToElement(biome, shown);
      } else {
        biome.style.backgroundImage = cssImage(
          online.isCommunity ? deps.communityBackgroundUrl(recordOf(shown)) : onlineBackground(online),
        );
      }
    },

    release() {
      levelAssets.release();
      frame.release();
      const biome = findBiome();
      for (const property of BIOME_PROPERTIES) biome?.style.removeProperty(property);
    },
  };
}
