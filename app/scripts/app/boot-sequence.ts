/*
 * Takes the game from the first percent of the loading bar to the running clock. Textures load
 * alongside the campaign data, the page opens as soon as that data is there, and menu assets
 * follow once the textures are done. Loads report into a shared table of fractions, from which one
 * weighted percentage is worked out. After its waits the start checks `released`, so that a
 * disposed instance touches neither the page nor the clock again.
 */
import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';
import type { TitleStage } from './title-stage';

/** The start-up work of one runtime instance, from the first percent of the bar to the running clock. */
export interface BootSequence {
  /** Everything is loaded, and the loading screen has gone. */
  readonly preloadComplete: boolean;
  /** True until the start has finished and the loading screen has left the page. */
  isPreloadActive(): boolean;
  start(): Promise<void>;
  dispose(): void;
}

export type LoadProgress = (done: number, total: number) => void;

export interface BootSequenceDeps
  extends Pick<
    RuntimeEnvironment,
    | 'window'
    | 'document'
    | 'startTimeout'
    | 'cancelTimeout'
    | 'startInterval'
    | 'cancelInterval'
    | 'requestFrame'
  > {
  console: Pick<Console, 'error'>;
  /** Where the title stands already, the start goes on behind it. */
  title: Pick<TitleStage, 'departure' | 'release'> | null;
  leaveTitle: (departure: Promise<void>) => void;
  isMobile: () => boolean;
  isDesktop: () => boolean;
  /** The player has entered a match's room meanwhile. */
  isInRoom: () => boolean;
  isBotRunner: () => boolean;
  isRunning: () => boolean;
  /** The page was opened in the system's browser to sign in to the desktop game. */
  isDesktopSignInPageRequest: () => boolean;
  openAuthModal: () => void;
  initGoogle: () => void;
  googleInitialized: () => boolean;
  applyI18n: () => void;
  translate: (key: string) => string;
  setProgress: (percent: number, label: string) => Promise<void> | void;
  runDesktopUpdate: () => Promise<void>;
  loadCampaignData: () => Promise<unknown>;
  preloadBlockTextures: (onProgress: LoadProgress) => Promise<unknown>;
  preloadFixedTextures: (onProgress: LoadProgress) => Promise<unknown>;
  preloadMysteryTextures: (onProgress: LoadProgress) => Promise<unknown>;
  /** Says that levels may start: every texture has been tried. */
  resolveTexturesReady: () => void;
  initStartCubes: () => void;
  applyLevelConfig: () => void;
  resetGrid: () => void;
  alignBackHeader: () => void;
  applySettings: () => void;
  restoreWebSplash: () => void;
  preloadMenuAssets: (onProgress: LoadProgress) => Promise<unknown>;
  updateUI: () => void;
  releaseGameplayStage: () => void;
  startLoop: () => void;
  markPreloadComplete?: () => void;
}

export const FIRST_PERCENT = 4;
/** As far as the loads take the bar. */
export const LAST_PERCENT = 99;
/** For how long the full bar is seen. */
export const FULL_BAR_MS = 300;
/**
 * Shares of the bar, 95 in total. With the first 4 percent they reach exactly `LAST_PERCENT`, so
 * changing one weight means adjusting another.
 */
const WEIGHTS = { campaign: 15, blocks: 35, fixed: 20, mystery: 15, menu: 10 };
const SIGN_IN_POLL_MS = 250;
/**
 * At 250 ms apart, 24 attempts give up after 6 seconds.
 */
const SIGN_IN_ATTEMPTS = 24;

type Load = keyof typeof WEIGHTS;

export function createBootSequence(deps: BootSequenceDeps): BootSequence {
  const { document, window, title } = deps;
  let released = false;
  let preloadComplete = false;
  let resizeBound = false;
  let probeTimer: TimerHandle | null = null;
  let probePoll: TimerHandle | null = null;
  // Does nothing until a pause begins. `pause` replaces it with a function that ends the wait
  // early.
  let endPause = () => {};

  const completion: Record<Load, number> = { campaign: 0, blocks: 0, fixed: 0, mystery: 0, menu: 0 };
  let lastPercent = FIRST_PERCENT;
  let lastLabel = '';

  // Turns the fractions into one whole percentage that never falls. With blocks and fixed textures
  // half done, 4 + 17.5 + 10 = 31.5 gives 31.
  function report() {
    const loads = Object.keys(WEIGHTS) as Load[];
    const sum = loads.reduce((total, load) => total + WEIGHTS[load] * completion[load], FIRST_PERCENT);
    // The fractions of a full bar may add up to a hair less than the whole.
    const percent = Math.max(lastPercent, Math.min(LAST_PERCENT, Math.floor(sum + 1e-9)));
    const label = deps.translate('boot.loading');
    // A new label alone is enough to report again, so the first call gets through even at 4
    // percent.
    if (percent === lastPercent && label === lastLabel) return;
    lastPercent = percent;
    lastLabel = label;
    if (!released) deps.setProgress(percent, label);
  }

  function complete(...loads: Load[]) {
    for (const load of loads) completion[load] = 1;
    report();
  }

  const follow =
    (load: Load): LoadProgress =>
    (done, total) => {
      // Keeps the highest fraction seen, capped at 1. A total of 0 is divided as 1, so 0 of 0
      // gives 0 instead of NaN, and `complete` fills the share later.
      completion[load] = Math.max(completion[load], Math.min(1, done / Math.max(1, total)));
      report();
    };

  /** Tries every texture. One that fails must not keep the others, or the levels, from starting. */
  async function loadTextures() {
    // `attempt` matters here: a loader that threw directly would otherwise break off the building
    // of this array before `allSettled` could collect anything.
    const first = await Promise.allSettled([
      attempt(() => deps.preloadBlockTextures(follow('blocks'))),
      attempt(() => deps.preloadFixedTextures(follow('fixed'))),
    ]);
    // Failed loads are marked complete too, or the bar would stop short of 99.
    complete('blocks', 'fixed');
    const second = await Promise.allSettled([attempt(() => deps.preloadMysteryTextures(follow('mystery')))]);
    complete('mystery');
    if (released) return;
    deps.resolveTexturesReady();
    if (!deps.isBotRunner()) deps.initStartCubes();
    // The first failure is thrown only now, after levels have been allowed to start. `start` logs
    // it and carries on.
    const failure = [...first, ...second].find((result) => result.status === 'rejected');
    if (failure) throw failure.reason;
  }

  // A wait that disposal can cut short. Cancelling the timer alone would leave the promise pending
  // and `start` hanging, so `endPause` resolves it as well.
  function pause(ms: number) {
    return new Promise<void>((resolve) => {
      const timer = deps.startTimeout(resolve, ms);
      endPause = () => {
        deps.cancelTimeout(timer);
        resolve();
      };
    });
  }

  function startSignInProbe(delay: number, poll: boolean) {
    if (!deps.isDesktopSignInPageRequest()) return;
    probeTimer = deps.startTimeout(() => {
      probeTimer = null;
      if (released) return;
      deps.openAuthModal();
      if (poll) pollGoogle();
    }, delay);
  }

  // Tries to initialise Google at every tick, stopping at the first success or at the last
  // attempt.
  function pollGoogle() {
    let attempts = 0;
    probePoll = deps.startInterval(() => {
      attempts += 1;
      deps.initGoogle();
      if (deps.googleInitialized() || attempts >= SIGN_IN_ATTEMPTS) stopPoll();
    }, SIGN_IN_POLL_MS);
  }

  // Also called when no poll is running, so `cancelInterval` has to accept null.
  function stopPoll() {
    deps.cancelInterval(probePoll);
    probePoll = null;
  }

  const showTranslatedPage = () => document.documentElement.classList.remove('i18n-pending');

  // Needs the campaign data, but not the textures: levels and settings are applied and the page is
  // shown while textures may still be loading.
  function openWithCampaign() {
    deps.applyLevelConfig();
    deps.resetGrid();
    window.addEventListener('resize', deps.alignBackHeader);
    // Lets `dispose` remove the listener only if the start got far enough to add it.
    resizeBound = true;
    deps.applySettings();
    deps.applyI18n();
    deps.restoreWebSplash();
    showTranslatedPage();
    startSignInProbe(120, true);
  }

  function enterMenuAtOnce() {
    // Waits for the next frame, by which time the instance may have been disposed, hence the
    // second check.
    deps.requestFrame(() => {
      if (released) return;
      window.enterMainMenuFromSplash?.('desktop_boot');
    });
  }

  async function start() {
    if (deps.isMobile()) {
      deps.applyI18n();
      showTranslatedPage();
      // A phone gets the sign-in dialog without the Google poll, and none of the loading below.
      startSignInProbe(100, false);
      return;
    }
    deps.setProgress(FIRST_PERCENT, deps.translate('boot.loading'));
    await deps.runDesktopUpdate();
    if (released) return;

    report();
    // Started before the campaign data and awaited after it. The catch is attached at once, so a
    // texture failure in the meantime isn't an unhandled rejection.
    const textures = loadTextures().catch((error) => {
      deps.console.error('Gameplay texture preload failed', error);
    });
    await deps.loadCampaignData();
    if (released) return;
    complete('campaign');
    openWithCampaign();

    await textures;
    if (released) return;
    if (!deps.isBotRunner()) {
      await deps.preloadMenuAssets(follow('menu'));
      if (released) return;
    }
    complete('menu');

    // Goes past `report`, which caps the bar at 99. The promise is awaited only without a title,
    // where the player is watching the bar.
    const full = deps.setProgress(100, deps.translate('boot.loading'));
    if (document.querySelector('.hud')) deps.updateUI();
    if (!title) {
      await full;
      if (released) return;
      await pause(FULL_BAR_MS);
      if (released) return;
    }

    document.getElementById('loading-screen')?.remove();
    preloadComplete = true;
    deps.markPreloadComplete?.();
    if (!deps.isBotRunner()) {
      // A game that is already running keeps its stage.
      if (!deps.isRunning()) deps.releaseGameplayStage();
      if (deps.isDesktop() || deps.isInRoom()) enterMenuAtOnce();
    }
    title?.release();
    // Starts the clock after the loading screen has gone and the title is released. The title's
    // departure is handled last, with the clock already running.
    deps.startLoop();
    if (title?.departure) deps.leaveTitle(title.departure);
  }

  return Object.freeze({
    get preloadComplete() {
      return preloadComplete;
    },
    // Looks at the page as well as the flag, so it becomes true again if an element with this id
    // is put back, as `showBootFailure` does.
    isPreloadActive: () => !preloadComplete || document.getElementById('loading-screen') !== null,
    start,
    dispose() {
      // Set before anything else, because `endPause` lets `start` resume and its next check must
      // find the instance released.
      released = true;
      deps.cancelTimeout(probeTimer);
      probeTimer = null;
      stopPoll();
      endPause();
      // After a completed start this is the second release of the same title.
      title?.release();
      if (resizeBound) window.removeEventListener('resize', deps.alignBackHeader);
      resizeBound = false;
    },
  });
}

/** A load that throws at once counts as one that failed. */
async function attempt(load: () => Promise<unknown>) {
  await load();
}
