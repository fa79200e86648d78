/*
 * Turns pointer events on the campaign map into a drag of its route, a glide after the release, or
 * the choice of a level or world. A press records what lies under it and stops a running glide;
 * moves shift the route and measure its speed; the release decides between choosing and gliding.
 * At most one drag and one glide are remembered at a time. The browser sends a click after a
 * release, so each outcome can set a time until which clicks are swallowed.
 */
import { isMapOpen, MAP_CLASS, mapViewport, routeIn } from '../map-hooks';
import type { CampaignPracticeNavigation, MapInputMode } from '../types';
import { campaignPointerDeltaToRoute, campaignRouteClampX, campaignSetRouteX } from './route-geometry';

export interface CampaignRouteDragDeps
  extends Pick<
    CampaignPracticeNavigation,
    'campaignLevelDotFromPointerEvent' | 'selectCampaignPracticeDot' | 'selectCampaignPracticeWorldCard'
  > {
  document: Document;
  /** Milliseconds on a clock that never goes back. */
  now(): number;
  /** Levels are being chosen; otherwise a press means something else. */
  canNavigateLevels(): boolean;
  setCampaignPracticeInputMode(mode: MapInputMode): void;
  /**
   * Halts the route where it is and returns that position.
   */
  freezeCampaignRouteTransform(route: HTMLElement | null): number;
}

/** Lets a pointer pull the route and let it glide, and tells a pull from a press. */
export interface CampaignRouteDrag {
  bind(): void;
  /** True for the click that only ends a drag; it goes no further then. */
  consumeClick(event: Event): boolean;
  reset(): void;
}

interface Drag {
  pointerId: number;
  route: HTMLElement;
  startClientX: number;
  lastClientX: number;
  lastTime: number;
  /**
   * The route's position, kept within its limits.
   */
  x: number;
  /** Route pixels per millisecond. */
  velocity: number;
  moved: boolean;
  /**
   * The press caught a gliding route. It then neither chooses anything nor throws the route again.
   */
  stoppedInertia: boolean;
  pressedDot: HTMLElement | null;
  pressedCard: HTMLElement | null;
}

/**
 * Measured in screen pixels from the press, so that a slightly unsteady press still counts as a
 * press.
 */
const MOVED_PX = 3;
/** How long after a press or a drag its click is swallowed. */
const CLICK_AFTER = { stopMs: 350, selectMs: 160, dragMs: 220 };
/** A pointer that has stood still this long doesn't throw the route. */
const REST_MS = 100;
const GLIDE_LOOKAHEAD_MS = 260;
const SHORTEST_GLIDE_PX = 3;
const GLIDE_EASING = 'cubic-bezier(.08,.82,.12,1)';

/**
 * Grows with the distance between two bounds: 100 pixels take 275 ms, 50 take the least, 260, and
 * 1000 would take 770 but stop at 760.
 */
const glideDuration = (distance: number): number => Math.min(760, Math.max(260, 220 + 0.55 * distance));

export function createCampaignRouteDrag(deps: CampaignRouteDragDeps): CampaignRouteDrag {
  const { document, now } = deps;
  let map: HTMLElement | null = null;
  let listeners: AbortController | null = null;
  let drag: Drag | null = null;
  let glide: Animation | null = null;
  let swallowClicksUntil = 0;

  const isActive = () => isMapOpen(document) && deps.canNavigateLevels();
  const swallowClicksFor = (ms: number) => {
    swallowClicksUntil = now() + ms;
  };

  function endDrag(): Drag | null {
    const ended = drag;
    // Cleared before the capture is released, because the release fires lostpointercapture, and
    // onRelease must then find no drag to end twice.
    drag = null;
    if (!ended || !map) return null;
    map.classList.remove('is-dragging');
    try {
      map.releasePointerCapture(ended.pointerId);
    } catch {
      // The pointer has gone already.
    }
    return ended;
  }

  function onPress(event: PointerEvent): void {
    const target = event.target as Element | null;
    // Only the main button, touch or pen contact, which report 0, begin a drag.
    if (!map || event.button > 0 || !isActive()) return;
    // While one pointer drags, a second finger is ignored.
    if (drag && drag.pointerId !== event.pointerId) return;
    if (target?.closest?.(`.${MAP_CLASS.popoverButton}`)) return;
    const pressedDot = deps.campaignLevelDotFromPointerEvent(event);
    const pressedCard = target?.closest?.<HTMLElement>(`.${MAP_CLASS.card}`) ?? null;
    deps.setCampaignPracticeInputMode('pointer');
    const route = routeIn(map);
    if (!route) return;
    // Must be read before the glide is forgotten below.
    const stoppedInertia = glide !== null;
    const x = deps.freezeCampaignRouteTransform(route);
    glide = null;
    drag = {
      pointerId: event.pointerId,
      route,
      startClientX: event.clientX,
      lastClientX: event.clientX,
      lastTime: now(),
      x,
      velocity: 0,
      moved: false,
      stoppedInertia,
      pressedDot,
      pressedCard,
    };
    map.classList.add('is-dragging');
    try {
      map.setPointerCapture(event.pointerId);
    } catch {
      // Without the capture the drag ends at the map's edge.
    }
  }

  function onMove(event: PointerEvent): void {
    if (!drag || event.pointerId !== drag.pointerId) {
      if (isActive()) deps.setCampaignPracticeInputMode('pointer');
      return;
    }
    const time = now();
    // Each move counts from the last one, not from the press. So when the route is held at its
    // limit, turning back moves it at once.
    const movement = campaignPointerDeltaToRoute(map, event.clientX - drag.lastClientX);
    drag.x = campaignRouteClampX(map, drag.route, drag.x + movement);
    // Two events within the same millisecond would otherwise divide by zero.
    drag.velocity = movement / Math.max(1, time - drag.lastTime);
    drag.lastClientX = event.clientX;
    drag.lastTime = time;
    // Once true it stays so: pulling the route away and back again isn't a press.
    drag.moved ||= Math.abs(event.clientX - drag.startClientX) > MOVED_PX;
    campaignSetRouteX(drag.route, drag.x);
  }

  function glideOn({ route, x, velocity, lastTime }: Drag): void {
    const from = campaignRouteClampX(map, route, x);
    // The throw goes as far as the last speed would carry it in 260 ms: 0.5 pixels per ms gives
    // 130. A pointer that rested first gives 0.
    const ahead = now() - lastTime < REST_MS ? velocity * GLIDE_LOOKAHEAD_MS : 0;
    const to = campaignRouteClampX(map, route, from + ahead);
    const distance = Math.abs(to - from);
    campaignSetRouteX(route, from);
    if (distance < SHORTEST_GLIDE_PX) return;
    const running = route.animate?.(
      [{ transform: `translateX(${from}px)` }, { transform: `translateX(${to}px)` }],
      { duration: glideDuration(distance), easing: GLIDE_EASING, fill: 'both' },
    );
    // Without animations the route goes straight to its end.
    if (!running) {
      campaignSetRouteX(route, to);
      return;
    }
    glide = running;
    running.addEventListener('finish', () => {
      // A press or reset may have replaced this glide already, and its late event must not move
      // the route.
      if (glide !== running) return;
      glide = null;
      // The end position is written before the animation is cancelled. Until then its fill holds
      // the route there, and cancelling first would uncover the old position.
      campaignSetRouteX(route, to);
      running.cancel();
    });
    running.addEventListener('cancel', () => {
      if (glide === running) glide = null;
    });
  }

  function select({ pressedDot, pressedCard }: Drag): boolean {
    // The level under the press comes before the world card around it. Either may have been
    // removed from the page since, and then it can't be chosen.
    const [pressed, choose] = pressedDot?.isConnected
      ? [pressedDot, deps.selectCampaignPracticeDot]
      : [pressedCard, deps.selectCampaignPracticeWorldCard];
    if (!pressed?.isConnected) return false;
    choose(pressed, { lockedNudge: pressed.classList.contains('is-locked') });
    swallowClicksFor(CLICK_AFTER.selectMs);
    return true;
  }

  function onRelease(event: PointerEvent): void {
    // Events of other pointers end here, as does a lostpointercapture that follows a finished
    // drag.
    if (event.pointerId !== drag?.pointerId) return;
    const ended = endDrag();
    if (!ended) return;
    // A cancelled or lost pointer chooses nothing and throws nothing; the route stays where it was
    // left.
    if (event.type !== 'pointerup' || ended.stoppedInertia) {
      swallowClicksFor(CLICK_AFTER.stopMs);
      return;
    }
    // A press on neither a level nor a card falls through to the glide, which settles the route
    // within its limits.
    if (!ended.moved && select(ended)) return;
    if (ended.moved) swallowClicksFor(CLICK_AFTER.dragMs);
    glideOn(ended);
  }

  function reset(): void {
    endDrag();
    // Removes all listeners of the former map at once, as they share this signal.
    listeners?.abort();
    listeners = null;
    glide?.cancel();
    glide = null;
    map = null;
    swallowClicksUntil = 0;
  }

  return {
    reset,

    bind() {
      const current = mapViewport(document);
      // Binding the same map again changes nothing, so a running drag survives it.
      if (!current || current === map) return;
      reset();
      map = current;
      listeners = new AbortController();
      const { signal } = listeners;
      current.addEventListener('pointerdown', onPress, { signal });
      current.addEventListener('pointermove', onMove, { signal });
      current.addEventListener('pointerup', onRelease, { signal });
      current.addEventListener('pointercancel', onRelease, { signal });
      // The release itself may never come: another window or the system can take the pointer away.
      current.addEventListener(
        'lostpointercapture',
        (event) => {
          // The event bubbles, so one from an element inside the map is left out.
          if (event.target === current) onRelease(event);
        },
        { signal },
      );
    },

    consumeClick(event) {
      if (!map?.contains(event.target as Node | null) || now() >= swallowClicksUntil) return false;
      event.preventDefault();
      // Also keeps the click from later listeners on the same element, which plain stopPropagation
      // would still let run.
      event.stopImmediatePropagation();
      return true;
    },
  };
}
