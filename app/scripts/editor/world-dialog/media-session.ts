/*
 * Creates the dialog's pickers and previews together on mount, hands them out through getters and
 * drops them together on release. The modules are passed in at mount and imported here only as
 * types, so this code does not load them itself. One variable holds the whole set, so either every
 * part is present or every getter gives null.
 */
import type { createWorldAssetHelp, WorldAssetHelp, WorldAssetHelpDeps } from './choices/asset-help';
import type {
  createWorldColorPalette,
  WorldColorPalette,
  WorldColorPaletteDeps,
} from './choices/color-palette';
import type { createWorldImageFiles, WorldImageFiles, WorldImageFilesDeps } from './choices/image-files';
import type {
  createWorldMusicSelector,
  WorldMusicSelector,
  WorldMusicSelectorDeps,
} from './choices/music-selector';
import type { createWorldModalPreviewView, WorldModalPreviewView } from './preview-view';

/** They are loaded with the worlds screen. */
export interface WorldModalMediaModules {
  /**
   * The typeof of a type-only import ties the factory to its module's real signature without a
   * runtime import.
   */
  colorPalette: { createWorldColorPalette: typeof createWorldColorPalette };
  imageFiles: { createWorldImageFiles: typeof createWorldImageFiles };
  modalPreview: { createWorldModalPreviewView: typeof createWorldModalPreviewView };
  assetHelp: { createWorldAssetHelp: typeof createWorldAssetHelp };
  musicSelector: { createWorldMusicSelector: typeof createWorldMusicSelector };
}

/**
 * One object serves several factories, so it has to satisfy all their dependency types at once.
 * The image constructors sit under window instead of at the top level.
 */
export type WorldModalMediaApi = { window: Pick<WorldImageFilesDeps, 'Image' | 'File' | 'URL'> } & Pick<
  WorldImageFilesDeps,
  'mapSize' | 'minTransparentRatio'
> &
  WorldColorPaletteDeps &
  WorldAssetHelpDeps &
  WorldMusicSelectorDeps;

/** Owns the dialog's pickers and previews, which exist only while the worlds screen is open. */
export interface WorldModalMediaSession {
  readonly colorPalette: WorldColorPalette | null;
  readonly imageFiles: WorldImageFiles | null;
  readonly preview: WorldModalPreviewView | null;
  readonly assetHelp: WorldAssetHelp | null;
  readonly musicSelector: WorldMusicSelector | null;
  /** A second mount keeps the objects of the first. */
  mount(modules: WorldModalMediaModules): void;
  release(): void;
  /** Ends the strip's interaction; the selector stays. */
  releaseMusicSelector(): void;
}

export function createWorldModalMediaSession(api: WorldModalMediaApi): WorldModalMediaSession {
  // Most factories take the whole api, but the image files expect Image, File and URL at the top
  // level, so those are lifted out of window first.
  function create(modules: WorldModalMediaModules) {
    const { document, mapSize, minTransparentRatio } = api;
    const { Image, File, URL } = api.window;
    return {
      colorPalette: modules.colorPalette.createWorldColorPalette(api),
      imageFiles: modules.imageFiles.createWorldImageFiles({
        document,
        Image,
        File,
        URL,
        mapSize,
        minTransparentRatio,
      }),
      preview: modules.modalPreview.createWorldModalPreviewView(api),
      assetHelp: modules.assetHelp.createWorldAssetHelp(api),
      musicSelector: modules.musicSelector.createWorldMusicSelector(api),
    };
  }
  // Null means not mounted.
  let media: ReturnType<typeof create> | null = null;

  // The getters read the current set at each access, even though the object is frozen. Read a
  // property when it is needed: a copy kept across a release would still point at the old picker.
  return Object.freeze({
    get colorPalette() {
      return media?.colorPalette ?? null;
    },
    get imageFiles() {
      return media?.imageFiles ?? null;
    },
    get preview() {
      return media?.preview ?? null;
    },
    get assetHelp() {
      return media?.assetHelp ?? null;
    },
    get musicSelector() {
      return media?.musicSelector ?? null;
    },
    mount(modules: WorldModalMediaModules) {
      // The factories run only while the set is null, so the modules of a repeated mount are
      // ignored until a release.
      media ??= create(modules);
    },
    // The parts are wound down before the reference is dropped, since afterwards nothing here
    // could reach them. A call without a mount does nothing, and the next mount builds new
    // objects.
    release() {
      media?.colorPalette.release();
      media?.musicSelector.release();
      media?.preview.resetTransient();
      media?.assetHelp.release();
      media = null;
    },
    releaseMusicSelector: () => media?.musicSelector.release(),
  });
}

/**
 * For code that may use the pickers but not decide how long they live; the narrowing exists only
 * in the types.
 */
export type WorldModalMedia = Omit<WorldModalMediaSession, 'mount' | 'release' | 'releaseMusicSelector'>;
