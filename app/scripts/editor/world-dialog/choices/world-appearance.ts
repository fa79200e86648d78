/*
 * Chooses and shows the background, header map and accent for a world on the level screen, and
 * loads its pictures ahead. An official world in campaign mode gets its shipped background unless
 * it has a custom one; other worlds go through the community addresses. `preloadWorldAssets` asks
 * the same address functions as the display does, so what is loaded is what gets shown. The module
 * keeps no state: the mode and the campaign number are read anew at each call.
 */
import {
  COMMUNITY_BASE_ASSET_DIR,
  type WorldArtRecord,
  type WorldAssetResolver,
} from '../../../game/render/world-asset-resolver';
import { cssImage } from '../../../game/stage/css-image';
import type { WorldUiController } from '../../../game/stage/world-ui-controller';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';

type ShownWorld = WorldArtRecord | null | undefined;

export interface EditorWorldAppearanceDeps
  extends Pick<RuntimeEnvironment, 'document' | 'window'>,
    Pick<
      WorldAssetResolver,
      | 'getCampaignWorldDef'
      | 'getCampaignBiomeAsset'
      | 'communityBackgroundUrl'
      | 'communityAssetUrl'
      | 'communityMapUrl'
      | 'worldUiAsset'
    >,
    Pick<WorldUiController, 'applyCampaignBiomeToElement'> {
  /**
   * Folder of the default background; `COMMUNITY_BASE_ASSET_DIR` is used when it is left out.
   */
  communityBaseAssetDir?: string;
  /** 1 to 8 while an official world is open in campaign mode. */
  campaignWorldNum(): number | null | undefined;
  isCampaignMode(): boolean;
  /** Settles once the blocks' textures have loaded. */
  texturesReady(): PromiseLike<unknown>;
}

/** What the level screen shows of its world around the board. */
export interface EditorWorldAppearance {
  /** The editor wears the default accent, whatever the world's is. */
  applyAccent(): void;
  biomeAssetUrl(world: ShownWorld): string;
  /** Settles when the picture is decoded, has failed or is no longer wanted. */
  preloadImage(src: string | null | undefined, signal?: AbortSignal): Promise<void>;
  headerMapUrl(world: ShownWorld, campaignWorldNum?: number | null): string;
  preloadWorldAssets(
    world: ShownWorld,
    campaignWorldNum?: number | null,
    signal?: AbortSignal,
  ): Promise<void>;
  applyBiome(world: ShownWorld): void;
}

/**
 * Shared by both ways of painting the background, so official and community pictures fill the
 * board's surroundings alike.
 */
const COVERING = { repeat: 'no-repeat', position: 'center', size: 'cover' };

export function createEditorWorldAppearance(deps: EditorWorldAppearanceDeps): EditorWorldAppearance {
  /** The official world whose shipped background is shown. */
  const campaignArtOf = (world: WorldArtRecord) =>
    !world.bgCustom && deps.isCampaignMode() ? deps.getCampaignWorldDef(world) : null;

  // The order matters: no world gives an empty address, then comes the official background, then
  // the world's own one. A world with no custom background, id or asset pack falls through to the
  // default picture.
  function biomeAssetUrl(world: ShownWorld): string {
    if (!world) return '';
    const official = campaignArtOf(world);
    if (official) return deps.getCampaignBiomeAsset(official.id);
    if (world.bgCustom || world.worldId || world.assetPack) return deps.communityBackgroundUrl(world);
    return deps.communityAssetUrl(`${deps.communityBaseAssetDir ?? COMMUNITY_BASE_ASSET_DIR}/background.jpg`);
  }

  // Leaving the number out takes the current campaign world, but an explicit null does not: null
  // is not finite, so the community map is used.
  function headerMapUrl(world: ShownWorld, campaignWorldNum = deps.campaignWorldNum()): string {
    if (!world) return '';
    return deps.isCampaignMode() && Number.isFinite(campaignWorldNum)
      ? deps.worldUiAsset({ ...world, world: campaignWorldNum }, 'map.png')
      : deps.communityMapUrl(world);
  }

  function preloadImage(src: string | null | undefined, signal?: AbortSignal): Promise<void> {
    if (!src || signal?.aborted) return Promise.resolve();
    return new Promise((resolve) => {
      const image = new deps.window.Image();
      function finish(): void {
        // Clearing the listener and both handlers lets go of the image. A second call is harmless,
        // as a settled promise ignores it.
        signal?.removeEventListener('abort', abandon);
        image.onload = image.onerror = null;
        resolve();
      }
      function abandon(): void {
        // The handlers go before the source does, so dropping the source cannot come back as a
        // load error.
        finish();
        image.removeAttribute('src');
      }
      signal?.addEventListener('abort', abandon);
      // Decoding ahead spares the first paint that work. Where `decode` does not exist the load
      // alone suffices, and a failed decode also finishes, so the promise never rejects.
      image.onload = () => Promise.resolve(image.decode?.()).then(finish, finish);
      image.onerror = finish;
      // Set last, when the handlers are in place.
      image.src = src;
    });
  }

  return Object.freeze<EditorWorldAppearance>({
    biomeAssetUrl,
    headerMapUrl,
    preloadImage,

    applyAccent() {
      const style = deps.document.getElementById('editor-screen')?.style;
      // One colour in two notations: A0, 50 and FF in hexadecimal are 160, 80 and 255. They must
      // be changed together.
      style?.setProperty('--world-accent', '#A050FF');
      style?.setProperty('--world-accent-rgb', '160,80,255');
    },

    async preloadWorldAssets(world, campaignWorldNum, signal) {
      // All three run at once. A picture that fails does not reject, but a rejection from
      // `texturesReady` reaches the caller.
      await Promise.all([
        deps.texturesReady(),
        preloadImage(biomeAssetUrl(world), signal),
        preloadImage(headerMapUrl(world, campaignWorldNum), signal),
      ]);
    },

    applyBiome(world) {
      const biome = deps.document.querySelector<HTMLElement>('#editor-biome .biome-bg');
      if (!biome) return;
      const official = world && campaignArtOf(world);
      // Without a world just the picture is cleared; size, repeat and position keep their last
      // values.
      if (!world) biome.style.backgroundImage = '';
      else if (official) deps.applyCampaignBiomeToElement(biome, official.id, COVERING);
      else
        Object.assign(biome.style, {
          backgroundImage: cssImage(biomeAssetUrl(world)),
          backgroundSize: COVERING.size,
          backgroundRepeat: COVERING.repeat,
          backgroundPosition: COVERING.position,
        });
    },
  });
}
