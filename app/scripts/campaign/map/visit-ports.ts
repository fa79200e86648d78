/*
 * Builds the set of ports through which one visit to the campaign map reaches the rest of the
 * game. The parts that outlast a visit are spread in first, and the other members come from the
 * game's api, so no state is kept here. The window, the timers, the session and the translation
 * are copied once, when the ports are made. Members written as functions go back to the api at
 * each call and so see what has changed since.
 */
import type { CampaignMapPorts } from '../../app/assemblies/campaign/campaign-shell-parts';
import type { UiSounds } from '../../audio/cues/ui-sounds';
import type { RuntimeEnvironment, RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { CampaignJourneySession } from '../campaign-journey-session';
import type { CampaignProgress } from '../campaign-progress';
import type { CampaignSessionState } from '../campaign-session-state';
import type { CampaignFlowDeps } from './campaign-flow-types';
import type { CampaignMapNavigationDeps } from './map-navigation';
import type { CampaignMapPresentation } from './map-presentation';
import type { CampaignMapScreenControllerDeps } from './map-screen-controller';
import type { RenderCampaignMap } from './types';

/** What the map has for as long as the game runs, and lends to each visit. */
export interface CampaignMapLastingParts {
  progress: CampaignProgress;
  journey: CampaignJourneySession;
  sounds: UiSounds;
  presentation: Pick<CampaignMapPresentation, 'setCampaignWorldAccent' | 'updateCampaignWorldHint'>;
  renderMap: RenderCampaignMap;
  isWorldStartKey: CampaignMapNavigationDeps['isCampaignWorldStartKey'];
  openCampaignWorldsScreen: CampaignFlowDeps['openCampaignWorldsScreen'];
  /** The visit has ended by itself. */
  onClosed(): void;
}

/**
 * Picked from the controller's own types, so a signature changed there shows up as a type error in
 * the adapter below instead of being declared twice. FlowPorts does the same for the flow.
 */
type ScreenPorts = Pick<
  CampaignMapScreenControllerDeps,
  | 'applyI18n'
  | 'attractorTick'
  | 'getAttractorIdleMs'
  | 'hasPendingWorldReward'
  | 'scheduleAttractor'
  | 'setSocialGameplaySession'
  | 'showWorldReward'
  | 'stopAttractor'
>;

type FlowPorts = Pick<
  CampaignFlowDeps,
  | 'cancelUpgrades'
  | 'fallbackWorldId'
  | 'launchGameplay'
  | 'leavePracticeMode'
  | 'playMainMusic'
  | 'preloadWorldUiAssets'
  | 'rememberUpgrades'
  | 'resetCards'
  | 'showUpgrades'
  | 'texturesReady'
>;

/** All that one visit to the map takes from outside. */
export interface CampaignMapRuntimePorts
  extends CampaignMapLastingParts,
    ScreenPorts,
    FlowPorts,
    Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'> {
  window: RuntimeWindow;
  computedStyle(element: Element): CSSStyleDeclaration;
  session: CampaignSessionState;
  levelsPerWorld: number;
  t(key: string): string;
  /** Of the page's surface in its window. */
  getBodyScale(): number;
  /** Draws the board once while a cover still hides it. */
  paintGameplayFrame(): void;
  getAudioCtx(): unknown;
  canUseUnlockPreview(): boolean;
  canUseTestingShortcuts(): boolean;
  isBackActionKey(event: KeyboardEvent): boolean;
  resetAttractor(): void;
  showStartScreen(options?: { playMusic: boolean }): void;
}

export function createCampaignMapRuntimePorts(
  api: CampaignMapPorts,
  lasting: CampaignMapLastingParts,
): CampaignMapRuntimePorts {
  // Read once here, so a later change of the flag doesn't reach ports that are already made.
  const isBotRunner = api._botRunnerMode;

  return {
    ...lasting,
    window: api.window,
    document: api.document,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    computedStyle: api.computedStyle,
    session: api._campaignSession,
    levelsPerWorld: api.LEVELS_PER_WORLD,
    t: api.t,
    applyI18n: () => api.applyI18n(),
    getBodyScale: () => api.getBodyTransformInfo().scale,
    setSocialGameplaySession: (active) => api._setSocialGameplaySession(active),

    canUseUnlockPreview: () => api._canUseCampaignUnlockPreview(),
    canUseTestingShortcuts: () => api._canUseTestingShortcuts(),
    isBackActionKey: (event) => api._isBackActionKey(event),

    getAttractorIdleMs: () => api.ATTRACTOR_MAIN_IDLE_MS,
    attractorTick: () => api._attractorTick(),
    resetAttractor: () => api._attractorReset(),
    stopAttractor: () => api._attractorStop(),
    scheduleAttractor: (delayMs, tick) => api._attractorSchedule(delayMs, tick),
    showStartScreen: (options) => api.showStartScreen(options),

    // While a trailer is being captured the answer is no, and the unlock state isn't even asked.
    hasPendingWorldReward: () => !api._trailerCapture.active && api._classicUnlock.hasPendingReward(),
    showWorldReward: (afterClose) => api._classicUnlock.showReward(afterClose),

    showUpgrades: (globalLevel) => api.showPracticeUpgradesDialog(globalLevel),
    cancelUpgrades: () => api.cancelPracticeUpgradesDialog(),
    rememberUpgrades: (globalLevel, cardIds) => api._rememberPracticeUpgrades(globalLevel, cardIds),
    resetCards: () => api._resetCards(),

    preloadWorldUiAssets: (world) => api.preloadWorldUiAssets(world),
    launchGameplay: (request) => api._launchPreparedGameplay(request),
    // Looked up through the refs at the call; copied like the members at the top, it would stay
    // what it was when the ports were made.
    texturesReady: () => api._textureRefs.ready,
    // Undefined while no level is active, so the caller has to cope with having no world.
    fallbackWorldId: () => api._runProgress.activeLevelConfig?.world,
    // Clears the flag and nothing else; the upgrades and the cards have ports of their own.
    leavePracticeMode() {
      api._runMode.practice = false;
    },
    // Bot runs and a missing camera return before the renderer is asked for, so neither of them
    // causes one to be set up.
    paintGameplayFrame() {
      const { camera } = api._gameplayCamera;
      if (isBotRunner || !camera) return;
      try {
        api._ensureGameplayRenderer().render(api.scene, camera);
      } catch (error) {
        // A failed warm-up is only logged: the frame is mere preparation, and an error thrown from
        // here would interrupt the caller.
        console.warn('Campaign level first frame warm-up failed', error);
      }
    },

    getAudioCtx: () => api.getAudioCtx(),
    // Overtime is switched off before the track starts, so that the main music doesn't begin with
    // a setting left over from a level.
    playMainMusic() {
      api.ZUZeziz.setOvertime(false);
      api.ZUZeziz.play('main');
    },
  };
}
