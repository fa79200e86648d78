/*
 * Runs visits to the campaign map from opening to departure or clean-up. open() mounts the screen,
 * draws the map under a loading state and waits for the artwork. showReadyMap then uncovers it,
 * and an advancing visit goes on through continueAfterReward and awaitLanding to depart(). Each
 * visit is an Opening whose generation is compared with openGeneration; open(), depart() and
 * reset() raise that number, so frames, timers and promises left from an earlier visit do nothing.
 * Pending work is held partly here and partly in the session that is passed in.
 */
import { consumeKey } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment, RuntimeWindow } from '../../runtime/runtime-environment-types';
import { MAP_OPEN } from '../../runtime/start-screen';
import type { CampaignSessionState, CampaignStartOverride } from '../campaign-session-state';
import { waitForMapArtwork } from './map-artwork';
import { cardsIn, MAP_ID, mapScreen, mapViewport, routeIn, stepsIn, unmark } from './map-hooks';
import type { MapLevelTransition } from './map-level-transition';
import type { CampaignRouteDrag } from './route/route-drag';
import { cancelAnimationsOf } from './route/route-geometry';
import type {
  CampaignMapOpenOptions,
  CampaignRouteMotion,
  CampaignWorldAdvance,
  MountedCampaignMapView,
  RenderCampaignMap,
} from './types';
import { beginMapVisit, endMapVisit, type JourneyLookup } from './visit-session';

export interface CampaignMapScreenControllerDeps
  extends JourneyLookup,
    Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'> {
  window: RuntimeWindow;
  session: CampaignSessionState;
  routeDrag: CampaignRouteDrag;
  routeMotion: CampaignRouteMotion;
  mountView(document: Document): MountedCampaignMapView;
  releaseView(document: Document): void;
  applyI18n(): void;
  onKeydown(event: KeyboardEvent): void;
  onClick(event: MouseEvent): void;

  stopAttractor(): void;
  scheduleAttractor(delayMs: number, tick: () => void): void;
  getAttractorIdleMs(): number;
  attractorTick(): void;

  isPracticeMode(): boolean;
  renderMap: RenderCampaignMap;
  scheduleRouteLayout(): void;
  runWorldAdvance: CampaignWorldAdvance;
  showPracticePopover(): void;
  clearPracticePopover(): void;
  cancelPracticeStart(): void;
  setSocialGameplaySession(active: boolean): void;
  /**
   * A rejection of this promise brings the player back to a usable map, so a failed start has to
   * reject rather than resolve.
   */
  departToLevel: MapLevelTransition['run'];
  /** Clears away the game behind the map and shows the main menu. */
  showStartScreen(): void;

  hasPendingWorldReward(): boolean;
  /** False when there is nothing to show; `afterClose` isn't called then. */
  showWorldReward(afterClose: () => void): boolean;
}

export interface CampaignMapScreenController {
  open(options?: CampaignMapOpenOptions): void;
  /** Leaves the map for where it was opened from, unless a start or a jump of the pawn is under way. */
  close(): void;
  /** Takes the map off the screen, and goes nowhere. */
  reset(): void;
}

interface ScreenHandlers {
  keydown(event: KeyboardEvent): void;
  click(event: MouseEvent): void;
}

/** One opening of the map. What it has put off is done only while it is the latest. */
interface Opening {
  /**
   * Copied from openGeneration in open(). If this is 4 and a reset raises the counter to 5, the
   * opening is stale for good.
   */
  generation: number;
  options: CampaignMapOpenOptions;
  /**
   * Starts true when a reward is pending outside practice, and turns false once the reward is
   * closed or proves to have nothing to show. Until then the skip keys are ignored.
   */
  waitingForReward: boolean;
}

/**
 * The pause between two looks at session.selecting while the pawn is still moving.
 */
const LANDING_POLL_MS = 100;
/** How long the pawn stands on its new level before the map departs. */
const LANDED_MS = 1000;

/**
 * Cleared both when a visit begins and on reset, because the same section may serve several
 * visits. A state class missing from this list would carry over into the next one.
 */
const SCREEN_MARKS = [
  'is-fading',
  'is-practice',
  'is-admin-preview',
  'is-auto-continue',
  'is-campaign-entry',
  'is-keyboard-mode',
  'is-pointer-mode',
  'is-loading-practice',
  'is-loading-art',
] as const;

/** The handlers of each mounted screen, whichever visit has bound them. */
const boundHandlers = new WeakMap<HTMLElement, ScreenHandlers>();

/**
 * A section that survives between visits still has the listeners of the last one, so they are
 * swapped rather than added; otherwise one click would be handled twice. The click listener must
 * be removed with the same capture flag, or the removal has no effect.
 */
function bindHandlers(section: HTMLElement, handlers: ScreenHandlers): void {
  const previous = boundHandlers.get(section);
  if (previous) {
    section.removeEventListener('keydown', previous.keydown);
    section.removeEventListener('click', previous.click, { capture: true });
  }
  boundHandlers.set(section, handlers);
  section.addEventListener('keydown', handlers.keydown);
  section.addEventListener('click', handlers.click, { capture: true });
}

export function createCampaignMapScreenController(
  deps: CampaignMapScreenControllerDeps,
): CampaignMapScreenController {
  const { window, document, session, routeDrag, routeMotion } = deps;
  // Only ever goes up. Artwork loading can't be cancelled from here, so comparing this number is
  // what stops its late result.
  let openGeneration = 0;
  const openFrames = new Set<number>();
  let transitionKeys: ((event: KeyboardEvent) => void) | null = null;

  const isCurrent = ({ generation }: Opening) => generation === openGeneration;
  const startScreen = () => document.getElementById(MAP_ID.startScreen);

  /** On the next frame, if the opening is still the latest then. */
  function onOpenFrame(opening: Opening, step: () => void): void {
    // The callback refers to `frame`, so requestFrame must not run it synchronously: the constant
    // would not be initialised yet.
    const frame = deps.requestFrame(() => {
      openFrames.delete(frame);
      if (isCurrent(opening)) step();
    });
    openFrames.add(frame);
  }

  function cancelOpenFrames(): void {
    for (const frame of openFrames) deps.cancelFrame(frame);
    openFrames.clear();
  }

  function clearStartTimer(): void {
    deps.cancelTimeout(session.startTimer);
    session.startTimer = null;
  }

  // One timer slot serves all delayed steps, so a new delay replaces the pending one.
  function later(delayMs: number, step: () => void): void {
    clearStartTimer();
    session.startTimer = deps.startTimeout(() => {
      // Emptied before the step runs, because the step may call later() again, and clearing
      // afterwards would lose the new timer's handle.
      session.startTimer = null;
      step();
    }, delayMs);
  }

  function removeTransitionKeys(): void {
    if (transitionKeys) window.removeEventListener('keydown', transitionKeys, { capture: true });
    transitionKeys = null;
  }

  /** Ahead of every other handler, and while the map has no focus yet. */
  function installTransitionKeys(opening: Opening): void {
    transitionKeys = (event) => {
      // Held keys are ignored, so the key press that led to the map can't also skip it. Keys
      // pressed during a reward pass through unconsumed, which leaves them to the reward.
      if (opening.waitingForReward || event.repeat || event.isComposing) return;
      consumeKey(event);
      // The pawn may still be on its way here; depart() stops the motion itself.
      void depart(opening);
    };
    window.addEventListener('keydown', transitionKeys, { capture: true });
  }

  const handlersFor = (section: HTMLElement): ScreenHandlers => ({
    keydown(event) {
      const isLoading = section.classList.contains('is-loading-art');
      // While the artwork loads, Escape and Backspace still reach the normal handler, so the
      // player can back out. Other keys are swallowed.
      if (isLoading && event.key !== 'Escape' && event.key !== 'Backspace') consumeKey(event);
      else deps.onKeydown(event);
    },
    click(event) {
      if (section.classList.contains('is-loading-art')) consumeKey(event);
      else if (!routeDrag.consumeClick(event)) deps.onClick(event);
    },
  });

  /** The pawn drops onto the map when the campaign is entered, once. */
  function markEntry(section: HTMLElement): void {
    section.classList.add('is-campaign-entry');
    const onEnd = (event: AnimationEvent) => {
      // Animation events bubble up from the children, so other animations ending inside the
      // section have to be told apart by name.
      if (event.animationName !== 'campaignPawnArrival') return;
      section.classList.remove('is-campaign-entry');
      section.removeEventListener('animationend', onEnd);
    };
    section.addEventListener('animationend', onEnd);
  }

  function showScreen(section: HTMLElement, advances: boolean): void {
    const practice = deps.isPracticeMode();
    window.scrollTo(0, 0);
    const start = startScreen();
    if (start) start.style.display = 'flex';
    start?.classList.add(MAP_OPEN);
    // Old marks go first, then the ones for this visit are set; the other way round would wipe
    // them.
    unmark([section], ...SCREEN_MARKS);
    section.classList.add('is-loading-art');
    section.setAttribute('aria-busy', 'true');
    // Practice takes precedence over the preview of all levels, so the two marks never appear
    // together from here.
    if (practice) {
      section.classList.add('is-practice');
      section.classList.add('is-pointer-mode');
    } else if (session.unlockAllPreview) {
      section.classList.add('is-admin-preview');
    }
    if (session.autoContinue) section.classList.add('is-auto-continue');
    if (!practice && !advances) markEntry(section);
  }

  function visualLevel(options: CampaignMapOpenOptions, advances: boolean): number | undefined {
    // An advance is first drawn with the pawn on the level it comes from. For a move from 4 to 5,
    // selectedGlobalLevel 4 is shown and runWorldAdvance does the rest.
    if (advances) return options.selectedGlobalLevel ?? undefined;
    const isCapture = document.body.classList.contains('trailer-capture-mode');
    return isCapture ? options.captureGlobalLevel : undefined;
  }

  /** The map departs once the pawn has stood on its new level for a moment. */
  function awaitLanding(opening: Opening): void {
    if (!isCurrent(opening) || !session.autoContinue) return;
    // Looks again every 100 ms while a selection is under way, then waits a full second. A landing
    // just after one look therefore departs about 1.1 seconds later.
    if (session.selecting) later(LANDING_POLL_MS, () => awaitLanding(opening));
    else later(LANDED_MS, () => void depart(opening));
  }

  function continueAfterReward(opening: Opening, section: HTMLElement, advances: boolean): void {
    // The reward can stay open for any length of time, and the map may have been closed or
    // reopened meanwhile.
    if (!isCurrent(opening)) return;
    opening.waitingForReward = false;
    section.focus({ preventScroll: true });
    if (!advances) return;
    const { selectedGlobalLevel, transitionToGlobalLevel } = opening.options;
    // The advance begins a frame after focus returns to the map, and awaitLanding follows it so
    // that it sees any selection the advance has started.
    onOpenFrame(opening, () => {
      deps.runWorldAdvance(selectedGlobalLevel, transitionToGlobalLevel);
      awaitLanding(opening);
    });
  }

  function showReadyMap(opening: Opening, section: HTMLElement, advances: boolean): void {
    // Artwork may arrive after the visit has ended; the loading marks then belong to a newer visit
    // and must stay.
    if (!isCurrent(opening)) return;
    section.classList.remove('is-loading-art');
    section.removeAttribute('aria-busy');
    onOpenFrame(opening, () => {
      section.focus({ preventScroll: true });
      deps.scheduleRouteLayout();
      const goOn = () => continueAfterReward(opening, section, advances);
      // goOn runs once by either path: when the reward closes, or at once if none is waiting or
      // showWorldReward reports that it has nothing to show.
      if (!opening.waitingForReward || !deps.showWorldReward(goOn)) goOn();
      if (deps.isPracticeMode()) onOpenFrame(opening, deps.showPracticePopover);
    });
  }

  /** The level didn't begin. The map stays as an ordinary one, from which the player can start it or leave. */
  function offerAnotherTry(start: CampaignStartOverride, globalLevel: number | null | undefined): void {
    session.selecting = false;
    // Without this the restored startOverride would let the map depart by itself again.
    session.autoContinue = false;
    session.startOverride = start;
    session.allowBack = true;
    // An existing way back is kept. The start screen is the fallback, so that close() has
    // somewhere to go.
    session.returnAction ??= deps.showStartScreen;
    if (globalLevel != null) {
      session.selectedGlobalLevel = globalLevel;
      // A level that belongs to no known world leaves the selected world as it was.
      session.selectedWorldId = deps.worldForGlobalLevel(globalLevel).world?.id ?? session.selectedWorldId;
    }
    const screen = mapScreen(document);
    if (screen) unmark([screen], 'is-auto-continue', 'is-loading-art');
    screen?.removeAttribute('aria-busy');
    deps.renderMap();
    screen?.focus({ preventScroll: true });
  }

  async function depart(opening: Opening): Promise<void> {
    const start = session.startOverride;
    // Taking startOverride below makes a second call for the same opening end here, for example
    // when a key is pressed just as the timer runs out.
    if (!isCurrent(opening) || !session.autoContinue || !start) return;
    const { transitionToGlobalLevel: globalLevel } = opening.options;
    session.startOverride = null;
    // Whatever still loads or moves can neither open the map again nor start the level twice.
    const departure = ++openGeneration;
    removeTransitionKeys();
    cancelOpenFrames();
    clearStartTimer();
    deps.runWorldAdvance.cancel();
    routeMotion.stop();
    // Blocks close() while the level is being started.
    session.selecting = true;
    try {
      await deps.departToLevel(start, { globalLevel });
    } catch (error) {
      console.error('Campaign map level transition failed', error);
      // If the opening was 7, departure is 8. A failure offers the map again only while the
      // counter is still 8; a newer open() or reset() has made it 9 and owns the screen.
      if (departure === openGeneration) offerAnotherTry(start, globalLevel);
    }
  }

  function reset(): void {
    // Raised before anything is torn down, so that nothing still pending can act on a half-cleared
    // map.
    openGeneration += 1;
    removeTransitionKeys();
    deps.cancelPracticeStart();
    cancelOpenFrames();
    deps.clearPracticePopover();
    clearStartTimer();
    deps.cancelTimeout(session.practicePopoverTimer);
    session.practicePopoverTimer = null;
    endMapVisit(session);

    routeDrag.reset();
    deps.runWorldAdvance.cancel();
    if (session.routeLayoutRaf) deps.cancelFrame(session.routeLayoutRaf);
    session.routeLayoutRaf = 0;
    routeMotion.stop();

    // The screen may be absent, since reset() can run without a visit; the lookups from here on
    // allow for that.
    const screen = mapScreen(document);
    if (screen) unmark([screen], ...SCREEN_MARKS);
    screen?.removeAttribute('aria-busy');
    const route = routeIn(mapViewport(document));
    if (route) {
      cancelAnimationsOf(route);
      unmark([route], 'is-idle-scroll', 'is-centering');
      route.style.transform = '';
    }
    unmark(cardsIn(document), 'is-selected', 'is-selecting');
    unmark(stepsIn(document), 'is-keyboard-open', 'is-starting');
    startScreen()?.classList.remove(MAP_OPEN);
    // The section may outlive this call while it fades, which is why its marks and inline styles
    // are undone above.
    deps.releaseView(document);
  }

  return {
    reset,

    open(options = {}) {
      const practice = options.mode === 'practice';
      const opening: Opening = {
        generation: ++openGeneration,
        options,
        waitingForReward: !practice && deps.hasPendingWorldReward(),
      };
      // Number.isFinite is false for null and undefined but true for 0, so level 0 would count as
      // a target. This also justifies the non-null assertion further down.
      const advances = !practice && Number.isFinite(options.transitionToGlobalLevel);
      // The previous listener has to go before installTransitionKeys overwrites the one reference
      // to it.
      removeTransitionKeys();
      cancelOpenFrames();
      deps.stopAttractor();
      const { section, fresh } = deps.mountView(document);
      bindHandlers(section, handlersFor(section));
      // A reused section has been translated already; only new markup needs it.
      if (fresh) deps.applyI18n();

      // Comes before showScreen and renderMap, as showScreen reads the session to choose its
      // marks.
      beginMapVisit(session, options, deps);
      clearStartTimer();
      showScreen(section, advances);
      routeDrag.bind();
      deps.renderMap({
        centerOnSelected: options.centerOnOpen,
        visualCurrentGlobalLevel: visualLevel(options, advances),
      });

      if (options.allowTransitionSkip && advances && session.autoContinue && session.startOverride) {
        installTransitionKeys(opening);
      }
      const target = advances ? deps.worldForGlobalLevel(options.transitionToGlobalLevel!).world : null;
      const showReady = () => showReadyMap(opening, section, advances);
      // Both outcomes lead to the same step: a picture that fails to load must not leave the map
      // locked in its loading state.
      waitForMapArtwork(deps, section, target?.id).then(showReady, showReady);
    },

    close() {
      if (session.selecting) return;
      deps.setSocialGameplaySession(false);
      // Read before reset(), which hands the session to endMapVisit.
      const { returnAction } = session;
      reset();
      if (returnAction) {
        returnAction();
        return;
      }
      // Reached when no return action is set: the main menu gets its focus back on the next frame,
      // and the idle countdown stopped by open() starts again.
      deps.requestFrame(() => window._focusMainMenuAfterReturn?.());
      deps.scheduleAttractor(deps.getAttractorIdleMs(), deps.attractorTick);
    },
  };
}
