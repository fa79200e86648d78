/*
 * Ties the capture session to the game and the page: it decides who may start, switches the run
 * mode and the body class as a capture begins and ends, and hands the session its hooks. There are
 * two ways to run. A presentation loops silently, with time limits on its pictures and no walk
 * through the menu. Otherwise the capture starts from the main menu, walks to the campaign's map,
 * and closes with the tour after the last scene.
 */
import type { RunMode } from '../../game/engine/types';
import type { GameplayStartOptions } from '../../game/launch/start-options';
import { extendPorts } from '../../runtime/extend-ports';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { TrailerCapture, TrailerTour } from '../trailer-types';
import {
  type AssetTimeouts,
  createTrailerCaptureSession,
  type TrailerCaptureSessionDeps,
} from './capture-session';
import type { TimerFacilities } from './capture-timers';
import { isMapOpen, walkMenuToCampaign } from './menu-walk';
import { isPresentation } from './presentation';
import type { ScenePlanDeps } from './scene-plan';

export const TRAILER_CAPTURE_SCENE_MS = 5000;

const CAPTURE_CLASS = 'trailer-capture-mode';
/** A visitor doesn't wait for a slow picture. */
const PRESENTATION_TIMEOUTS: AssetTimeouts = {
  initialPreloadMs: 4500,
  scenePreloadMs: 3000,
  scenePrepareMs: 3000,
};

export interface TrailerCaptureRuntimeDeps
  extends ScenePlanDeps,
    TimerFacilities,
    Pick<
      TrailerCaptureSessionDeps,
      | 'sceneDurationMs'
      | 'loadBoardSetup'
      | 'preloadWorldUiAssets'
      | 'prepareWorldUiForDisplay'
      | 'sceneTransitionBusy'
      | 'setupScene'
      | 'stopGameplayDemo'
    > {
  window: RuntimeWindow;
  document: Document;
  runMode: RunMode;
  menuAttractor: { fromRankings: boolean };
  tour: Pick<TrailerTour, 'prepare' | 'play' | 'cancel'>;
  canUseTestingShortcuts(): boolean;
  isMainMenuScreenActive(): boolean;
  resetBoardSetup(): void;
  prepareVersusBoard(): void;
  stopAttractor(): void;
  clearCurrent(): void;
  isAudioActive(): boolean;
  getAudioCtx(): unknown;
  hideStartScreen(): void;
  startGame(globalLevel: number, options: GameplayStartOptions): void;
}

/** Who may start a capture, and what the game and the page are switched into while it runs. */
export function createTrailerCaptureRuntime(deps: TrailerCaptureRuntimeDeps): TrailerCapture {
  const { window, runMode, tour } = deps;
  const { body } = deps.document;
  // Asked anew at each use, because start(true) can turn the presentation on long after this
  // runtime was made.
  const presents = () => isPresentation(window);

  function onStage(stage: string): void {
    if (presents()) body.dataset.landingPresentationStage = stage;
  }

  // The session calls this once per capture, before the menu walk and the loading, and passes the
  // answer on to launchFirstScene().
  function onStart(): boolean {
    deps.stopAttractor();
    deps.menuAttractor.fromRankings = false;
    runMode.videoRecording = true;
    runMode.trailerCapture = true;
    runMode.demoStartToken++;
    body.classList.add(CAPTURE_CLASS);
    onStage('capture-entered');
    if (!presents()) {
      tour.prepare();
      body.dataset.trailerTourStage = 'campaign';
    }
    // A presentation is silent whatever the state of the audio; any other capture is silent only
    // while audio is inactive. The audio context is asked for just when there will be sound.
    const isSilent = presents() || !deps.isAudioActive();
    runMode.demoAudioPendingOnFocus = isSilent;
    if (!isSilent) deps.getAudioCtx();
    return isSilent;
  }

  /** `videoRecording` stays: the administrator may film on by hand. */
  function onCancel(): void {
    // Runs at each cancel of the session, even when no capture is active, so the steps here must
    // bear being repeated.
    tour.cancel();
    runMode.trailerCapture = false;
    runMode.trailerPerfectJackpotArmed = false;
    runMode.trailerUpgradeShowcaseArmed = false;
    deps.resetBoardSetup();
    body.classList.remove(CAPTURE_CLASS);
  }

  // The type asks for exactly those hooks that `deps` doesn't bring along, so a new one in the
  // session fails to compile until it is supplied here.
  const policy: Omit<TrailerCaptureSessionDeps, keyof TrailerCaptureRuntimeDeps> = {
    // The session asks before and again after the board setup loads. Someone who leaves the main
    // menu in between gets no capture, unless it is a presentation.
    canStart: () => presents() || (deps.canUseTestingShortcuts() && deps.isMainMenuScreenActive()),
    loopScenes: presents,
    assetTimeouts: () => (presents() ? PRESENTATION_TIMEOUTS : null),
    onStage,
    onStart,
    onCancel,
    // For a presentation `true` counts as having arrived, so the session goes straight on to the
    // launch.
    playMenuTour: async (context) => presents() || walkMenuToCampaign(deps.document, context),
    finishTour: (context) => tour.play(context),
    beforeScene() {
      runMode.running = false;
      deps.clearCurrent();
    },
    launchFirstScene(globalLevel, { silentAudio, onStarted }) {
      // The map waits for the first scene's pictures. Who has left it, or begun a level there, wants no film.
      if (!presents() && !isMapOpen(deps.document)) return session.cancel();
      // Audio may have stopped since onStart() answered, so it is checked again for the launch.
      // The game hands control back through `onStarted`, and the session then sets up the first
      // scene.
      deps.hideStartScreen();
      deps.startGame(globalLevel, {
        demo: true,
        silentAudio: silentAudio || !deps.isAudioActive(),
        skipIntro: true,
        skipInitialSpawn: true,
        disableDemoEndTimer: true,
        onStarted,
      });
    },
  };
  // The hooks above name `session` before it exists. That works because they run only once a
  // capture is started or cancelled.
  const session = createTrailerCaptureSession(extendPorts(deps, policy));

  return Object.freeze<TrailerCapture>({
    // A getter, since a plain property would keep the value from the moment the object was frozen.
    get active() {
      return session.active;
    },
    start(forcePresentation = false) {
      // Set before session.start(), which asks canStart() at once and would otherwise apply the
      // rules for testers.
      if (forcePresentation) window.__landingPresentationMode = true;
      return session.start();
    },
    stop: session.stop,
    cancel: session.cancel,
    timeout: session.timeout,
    prepareVersusBoard: deps.prepareVersusBoard,
  });
}
