// The first of the page's two stages: the title, which needs a quarter of the game's script. The composition root
// is fetched once it stands, and goes on with the same menu, faces and cubes. Whatever this file imports, every
// player waits for.
import { isDesktopSignInAddress } from '../auth/desktop-sign-in-address';
import { createCanvasTexture } from '../game/render/scene-primitives';
import {
  type BlockTextureCaches,
  createBlockTextureCaches,
} from '../game/render/textures/block-texture-caches';
import { createBlockTextureCompositor } from '../game/render/textures/block-texture-compositor';
import { readStored, resolveInitialLang } from '../i18n/languages';
import { LOADED_TEXTS, loadTexts } from '../i18n/loaded-texts';
import { translateMountedDom } from '../i18n/translate-mounted-dom';
import { mountMainMenuView } from '../menu/main-menu-view';
import { keepEarlyAnswer } from '../menu/title/early-answer';
import { createPageCubes } from '../menu/title/page-cubes';
import { restoreWebSplashView } from '../menu/title/splash-prompt-view';
import type { StartCubes } from '../menu/title/start-cubes';
import { BLOCK_DEFS, configuredStandardTypes } from '../rules/block-table';
import { createBootLoadingController } from '../runtime/boot-loading';
import { createDecodedImageCache } from '../runtime/decoded-image-cache';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { SETTING_KEYS } from '../settings/settings-record';
import { FIRST_PERCENT, FULL_BAR_MS, LAST_PERCENT } from './boot-sequence';
import { SURFACE } from './wiring/page-ports';

/** The title as it stands before the game has come. */
export interface TitleStage {
  /** The standard blocks are in them. */
  readonly textureCaches: BlockTextureCaches;
  readonly cubes: StartCubes;
  /** Begun by a player who didn't wait for the game; else null. */
  readonly departure: Promise<void> | null;
  /** Leaves frames and input to the game. */
  release(): void;
  /** The game isn't coming: the loading screen comes back, to say so. */
  withdraw(): void;
}

type Translate = (key: string) => string;

/** A phone stays on the loading screen, the desktop game opens on its menu, and its sign-in page on a dialog. */
function opensOnTitle({ document, location }: RuntimeEnvironment): boolean {
  const { classList } = document.documentElement;
  return (
    !classList.contains('is-mobile') &&
    !classList.contains('desktop-app') &&
    !isDesktopSignInAddress(location)
  );
}

async function loadTranslation({ persistentStore, navigator }: RuntimeEnvironment): Promise<Translate> {
  const language = resolveInitialLang(persistentStore, navigator);
  await loadTexts(language);
  return (key) => LOADED_TEXTS[language]?.[key] ?? LOADED_TEXTS.en[key] ?? key;
}

/** Starts on the faces of the blocks that fall behind the title. Each promise stands for one. */
function loadFaces({ document, window }: RuntimeEnvironment, caches: BlockTextureCaches): Promise<void>[] {
  const compositor = createBlockTextureCompositor({
    document,
    caches,
    loadAssetImage: createDecodedImageCache({ Image: window.Image }).loadAssetImage,
    textureFromCanvas: createCanvasTexture,
  });
  return configuredStandardTypes().map(async (type) => {
    caches.blockTextures[type] = await compositor.blockTextureFromAsset(BLOCK_DEFS[type]!);
  });
}

function mountTitle(document: Document, translate: Translate): void {
  mountMainMenuView(document);
  restoreWebSplashView(document);
  translateMountedDom(document, translate);
}

/** Draws the first frame, whose shaders take long, while the loading screen still covers it. */
function warmCubes(cubes: StartCubes, now: number): void {
  try {
    cubes.init();
    cubes.update(now);
  } catch {
    // Without 3D the title has no cubes. The game tries again, and tells what it met.
  }
}

/** Settles when the loading screen has given way to the title; with null on a page that doesn't open on one. */
export async function showTitleStage(environment: RuntimeEnvironment): Promise<TitleStage | null> {
  if (!opensOnTitle(environment)) return null;
  const { document, performance, requestFrame, cancelFrame } = environment;
  const textureCaches = createBlockTextureCaches(BLOCK_DEFS.length);
  const faces = loadFaces(environment, textureCaches);
  const translate = await loadTranslation(environment);
  const loading = translate('boot.loading');
  const bar = createBootLoadingController({ ...environment, buildInfo: {}, translate });
  void bar.progress(FIRST_PERCENT, loading);
  mountTitle(document, translate);

  let done = 0;
  function countFace(): void {
    done += 1;
    void bar.progress(FIRST_PERCENT + ((LAST_PERCENT - FIRST_PERCENT) * done) / faces.length, loading);
  }
  // The game's own start has another go at a face that failed.
  await Promise.allSettled(faces.map((face) => face.finally(countFace)));

  // Painting the title takes its time too, which the bar's last stretch has to spare.
  document.documentElement.classList.remove('i18n-pending');
  const cubes = createPageCubes(document, textureCaches.blockTextures, SURFACE);
  const full = bar.progress(100, loading);
  warmCubes(cubes, performance.now());
  await full;
  await new Promise<void>((resolve) => void environment.startTimeout(resolve, FULL_BAR_MS));

  const loadingScreen = document.getElementById('loading-screen');
  loadingScreen?.remove();
  const answer = keepEarlyAnswer({
    ...environment,
    displayMode: () => readStored(environment.persistentStore, SETTING_KEYS.displayMode),
    waitingText: loading,
  });
  let frame = requestFrame(function draw(now) {
    frame = requestFrame(draw);
    answer.pollGamepads();
    cubes.update(now);
  });

  function release(): void {
    cancelFrame(frame);
    answer.release();
  }

  return {
    textureCaches,
    cubes,
    get departure() {
      return answer.departure;
    },
    release,
    withdraw() {
      release();
      if (loadingScreen) document.body.prepend(loadingScreen);
    },
  };
}
