/*
 * Works out where the route strip has to stand for the current selection, moves it there and
 * decides whether it then drifts. Each focus measures the map, finds the selected step or card,
 * clamps the wanted offset and moves the selection mark. After that it hands the movement to the
 * shared route motion, or writes the offset at once. The drift is described in custom properties
 * on the route, and the class is-idle-scroll turns it on. Layout requests pass through one frame
 * handle kept in the session, so that several in a row end in one pass.
 */
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { CampaignSessionState } from '../../campaign-session-state';
import {
  cardOfWorld,
  cardsIn,
  isMapOpen,
  mapViewport,
  routeIn,
  stepOfLevel,
  stepsIn,
  unmark,
} from '../map-hooks';
import type { CampaignRouteFocus, CampaignRouteMotion, RouteFocusOptions } from '../types';
import {
  campaignRouteCenterX,
  campaignRouteClampX,
  campaignSetRouteX,
  campaignTranslateXFromTransform,
  FIRST_STEP_SHIFT,
} from './route-geometry';

export interface CampaignRouteFocusDeps extends Pick<RuntimeEnvironment, 'requestFrame' | 'cancelFrame'> {
  document: Document;
  session: CampaignSessionState;
  routeMotion: CampaignRouteMotion;
  isCampaignPracticeMode(): boolean;
  getCampaignJourneyWorlds(): readonly unknown[];
  computedStyle(element: Element): Pick<CSSStyleDeclaration, 'transform'>;
}

const IDLE_DELAY = '5s';
const SECONDS_PER_WORLD = 2.5;
const SHORTEST_DRIFT_SECONDS = 16;
const EASING = 'cubic-bezier(.25,.78,.26,1)';

/**
 * Longer ways take longer, within bounds: 750 px gives 360 + 315 = 675 ms, while ways under about
 * 286 px take 480 ms and those over about 1476 px take 980 ms.
 */
const slideDuration = (distance: number): number => Math.min(980, Math.max(480, 360 + 0.42 * distance));

/** Brings the selection to the middle of the map, and lets the route drift on where nothing is chosen. */
export function createCampaignRouteFocus(deps: CampaignRouteFocusDeps): CampaignRouteFocus {
  const { document, session, routeMotion } = deps;

  /** In practice, and in the administrators' preview, a step can be the selection. */
  const selectsLevels = () => deps.isCampaignPracticeMode() || session.unlockAllPreview;
  const mayDrift = () => !selectsLevels() && !session.selecting;

  function selectedStep(route: HTMLElement): HTMLElement | null {
    // Null makes the caller fall back to the world's card, as it also does when the route holds no
    // step for the level.
    if (!selectsLevels() || session.practiceSelectionKind !== 'level') return null;
    return stepOfLevel(route, session.practiceSelectedGlobalLevel);
  }

  /** The journey begins at its first step, not at the first world's name. */
  function firstStep(route: HTMLElement): HTMLElement | null {
    return !deps.isCampaignPracticeMode() && session.selectedWorldId === 1 ? stepOfLevel(route, 1) : null;
  }

  function describeDrift(route: HTMLElement, from: number, to: number): void {
    // Eight worlds give 2.5 * 8 = 20 s; three would give 7.5 s and are held at 16 s.
    const seconds = Math.max(
      SHORTEST_DRIFT_SECONDS,
      SECONDS_PER_WORLD * deps.getCampaignJourneyWorlds().length,
    );
    route.style.setProperty('--campaign-route-selected', `${from}px`);
    route.style.setProperty('--campaign-route-scroll', `${to}px`);
    route.style.setProperty('--campaign-scroll-delay', IDLE_DELAY);
    route.style.setProperty('--campaign-scroll-duration', `${seconds}s`);
  }

  async function focus(options: RouteFocusOptions = {}): Promise<void> {
    const { animate = false, resumeIdle = true, preservePosition = false } = options;
    const map = mapViewport(document);
    const route = routeIn(map);
    // A map without width has no middle to measure from, so nothing is marked or moved.
    if (!isMapOpen(document) || !map?.clientWidth || !route) return;
    if (!preservePosition) delete route.dataset.preservePosition;
    const card = cardOfWorld(route, session.selectedWorldId);
    if (!card) return;
    const step = selectedStep(route);

    // Read before the drift ends, so that the strip is caught where it is seen.
    const chases = animate && selectsLevels();
    // Freezing also ends a running slide, whose own focus call then gets false and returns without
    // starting the drift. A chase does its own pinning later, so here its offset is only read.
    const current =
      chases || preservePosition
        ? campaignTranslateXFromTransform(deps.computedStyle(route).transform)
        : routeMotion.freeze(route);
    route.classList.remove('is-idle-scroll');

    const shift = session.selectedWorldId === 1 ? FIRST_STEP_SHIFT : 0;
    const centred = campaignRouteCenterX(map, step ?? firstStep(route) ?? card);
    const target = campaignRouteClampX(map, route, centred - shift);
    const lastCard = cardsIn(route).at(-1);
    const end = lastCard ? campaignRouteClampX(map, route, campaignRouteCenterX(map, lastCard)) : target;

    // Cards and steps are cleared together, because the selection can pass from one kind to the
    // other.
    unmark([...cardsIn(document), ...stepsIn(document)], 'is-selected');
    (step ?? card).classList.add('is-selected');
    describeDrift(route, target, end);

    // The kept offset is clamped again, since the limits may have changed with the layout. The
    // drift stays off on this path.
    if (preservePosition) {
      campaignSetRouteX(route, campaignRouteClampX(map, route, current));
      return;
    }
    if (chases) return routeMotion.chase(route, target);
    if (animate) {
      campaignSetRouteX(route, current);
      const duration = slideDuration(Math.abs(target - current));
      // False means that the slide was cut short, and whoever did that now decides where the route
      // stands.
      if (!(await routeMotion.animate(route, current, target, { duration, easing: EASING }))) return;
    } else {
      campaignSetRouteX(route, target);
    }
    // Asked only after the slide, so a selection that began meanwhile still prevents the drift.
    if (resumeIdle && mayDrift()) route.classList.add('is-idle-scroll');
  }

  /** Until the pawn leaves, a new route shows the level that it stands on. */
  function placeUnderPawn(): void {
    const map = mapViewport(document);
    const route = routeIn(map);
    const step = stepOfLevel(route, session.selectedGlobalLevel ?? 0);
    // An inline transform means that the route already has a place, which must not be overwritten
    // while the pawn is about to move.
    if (!map?.clientWidth || !route || route.style.transform || !step) return;
    campaignSetRouteX(route, campaignRouteClampX(map, route, campaignRouteCenterX(map, step)));
  }

  return {
    freezeCampaignRouteTransform: (route) => routeMotion.freeze(route),
    focusCampaignRouteOnSelected: focus,

    scheduleCampaignRouteLayout() {
      if (session.routeLayoutRaf) deps.cancelFrame(session.routeLayoutRaf);
      session.routeLayoutRaf = deps.requestFrame(() => {
        // Zero stands for no pending frame, so the handle is cleared before the layout runs.
        session.routeLayoutRaf = 0;
        if (session.selecting) {
          placeUnderPawn();
          return;
        }
        // Read when the frame runs, not when it was requested. The flag stays on the route until a
        // focus without preservation removes it.
        const preservePosition = routeIn(mapViewport(document))?.dataset.preservePosition === 'true';
        void focus({ preservePosition });
      });
    },
  };
}
