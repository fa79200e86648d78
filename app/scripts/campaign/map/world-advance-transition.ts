/*
 * Plays the advance from a finished level to the next one by moving the pawn, sliding the route
 * and unveiling what was hidden. Within a world it is one hop with one slide; into a new world it
 * is a chain in which each stage starts the next: slide, unlock, steps, hop, and for the last
 * world a glimpse of the boss. A final encounter gets a reveal of its own instead. The session's
 * selecting flag is up from the start to the landing, so each way out has to take it down. A
 * counter tells a cancelled advance from the current one.
 */
import type { CampaignMapWorld } from '../campaign-map-worlds';
import type { CampaignSessionState } from '../campaign-session-state';
import {
  cardOfWorld,
  cardsIn,
  isMapOpen,
  MAP_CLASS,
  mapViewport,
  routeIn,
  stepOfLevel,
  stepsIn,
  unmark,
} from './map-hooks';
import { prefersReducedMotion } from './reduced-motion';
import { animateHop, displacementOf } from './route/pawn-hop';
import type {
  CampaignRouteFocus,
  CampaignRouteMotion,
  CampaignWorldAdvance,
  RenderCampaignMap,
  WorldForLevel,
} from './types';

type MaybeElement = HTMLElement | null;

export interface CampaignWorldAdvanceDeps extends Pick<CampaignRouteFocus, 'freezeCampaignRouteTransform'> {
  document: Document;
  session: CampaignSessionState;
  routeMotion: Pick<CampaignRouteMotion, 'animate' | 'schedule'>;
  campaignWorldForGlobalLevel: WorldForLevel;
  setCampaignWorldAccent(world: CampaignMapWorld): void;
  updateCampaignWorldHint(world: CampaignMapWorld): void;
  campaignRouteCenterX(map: MaybeElement, element: MaybeElement): number;
  campaignRouteClampX(map: MaybeElement, route: MaybeElement, x: number): number;
  renderMap: RenderCampaignMap;
  requestFrame(callback: () => void): number;
  playCampaignWorldUnlockSound(): void;
  playInfernoRevealSound(): unknown;
  playCampaignWorldSelectSound(): void;
  playPawnJump(): void;
}

/**
 * The hop within a world lasts as long as its slide, 850 ms, so pawn and route come to rest
 * together.
 */
const STEP_HOP = { duration: 850, height: 82 };
const WORLD_HOP = { duration: 900, height: 130 };
const HOP_PEAK = { at: 0.52, left: 0.48 };

/**
 * Each fallback is 80 to 100 ms longer than its duration, here 940 against 850, so that it doesn't
 * fall due while the slide is still meant to run.
 */
const STEP_SLIDE = { duration: 850, easing: 'cubic-bezier(0.22, 0.72, 0.24, 1)', fallbackMs: 940 };
const WORLD_SLIDE = { duration: 1120, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)', fallbackMs: 1220 };
const GLIMPSE_EASING = 'cubic-bezier(0.25, 0.78, 0.26, 1)';
const GLIMPSE_THERE = { duration: 900, easing: GLIMPSE_EASING, fallbackMs: 980 };
const GLIMPSE_BACK = { duration: 850, easing: GLIMPSE_EASING, fallbackMs: 930 };

const STEP_START_MS = 300;
const WORLD_START_MS = 350;
const COLOR_UNLOCK_MS = 780;
const STEP_REVEAL_MS = 145;
/**
 * Just longer than the 900 ms of WORLD_HOP, so the landing isn't shown while the pawn is in the
 * air. Lengthen both together.
 */
const LANDING_MS = 920;
const LANDING_WITHOUT_HOP_MS = 120;
const GLIMPSE_HOLD_MS = 650;
const BOSS_REVEAL_MS = 2400;

/** How far left of the middle a new world stands, so that its steps are in view. */
const WORLD_SHIFT = 0.28;
const LAST_WORLD = 8;
const BOSS_WORLD = 9;

/** Shows what an image hides until it is reached. */
function reveal(image: HTMLImageElement | null): void {
  // An image without a revealed source keeps the one it has.
  if (image?.dataset.revealedSrc) image.src = image.dataset.revealedSrc;
}

const stepImage = (step: MaybeElement) =>
  step?.querySelector<HTMLImageElement>(`.${MAP_CLASS.stepImage}`) ?? null;
const cardImage = (card: MaybeElement) =>
  card?.querySelector<HTMLImageElement>(`.${MAP_CLASS.cardImage}`) ?? null;

/** Takes the player's pawn from the level just finished to the next one, through the gates of a new world. */
export function createCampaignWorldAdvanceTransition(deps: CampaignWorldAdvanceDeps): CampaignWorldAdvance {
  const { document, session, routeMotion } = deps;
  // Holds the pawn's hops and the dip in opacity, but not the route's slides, which belong to
  // routeMotion.
  const running = new Set<Animation>();
  /** Counts the advances; one that was cancelled isn't the current one any more. */
  let current = 0;

  // Undefined comes from an element that has no animate method; there is nothing to track then.
  function keep(animation: Animation | undefined): void {
    if (!animation) return;
    running.add(animation);
    // What a finished animation shows would stay on top of the style sheet.
    animation.onfinish = () => {
      running.delete(animation);
      animation.cancel();
    };
  }

  // The pawn changes platforms in the callback given to displacementOf, and the animation only
  // plays on top of that. With reduced motion the pawn therefore still moves, just without a hop.
  // If the pawn or the target platform is missing, there is neither a move nor a sound.
  function hopPawn(from: HTMLElement, to: MaybeElement, hop = STEP_HOP): void {
    const pawn = from.querySelector<HTMLElement>(`.${MAP_CLASS.pawn}`);
    const platform = to?.querySelector<HTMLElement>(`.${MAP_CLASS.platform}`);
    if (!pawn || !platform) return;
    deps.playPawnJump();
    const displacement = displacementOf(pawn, () => {
      from.classList.remove('is-player-level');
      platform.append(pawn);
      to?.classList.add('is-player-level');
    });
    if (!prefersReducedMotion(document)) keep(animateHop(pawn, { ...hop, ...displacement, peak: HOP_PEAK }));
  }

  // Keeps session, accent and hint in step. It is called with the old level at the start and with
  // the new one on arrival, so the session names the old level while the route slides to a new
  // world.
  function arriveAt(globalLevel: number, world: CampaignMapWorld): void {
    session.selectedWorldId = world.id;
    session.selectedGlobalLevel = globalLevel;
    deps.setCampaignWorldAccent(world);
    deps.updateCampaignWorldHint(world);
  }

  function run(fromGlobalLevel: unknown, toGlobalLevel: unknown): void {
    if (!Number.isFinite(fromGlobalLevel) || !Number.isFinite(toGlobalLevel)) return;
    const fromLevel = fromGlobalLevel as number;
    const toLevel = toGlobalLevel as number;
    const map = mapViewport(document);
    const route = routeIn(map);
    if (!isMapOpen(document) || !map || !route) return;

    const fromWorld = deps.campaignWorldForGlobalLevel(fromLevel).world;
    const toWorld = deps.campaignWorldForGlobalLevel(toLevel).world;
    const from = stepOfLevel(route, fromLevel);
    const to = stepOfLevel(route, toLevel);
    const fromCard = fromWorld && cardOfWorld(route, fromWorld.id);
    const toCard = toWorld && cardOfWorld(route, toWorld.id);
    const isSameWorld = fromWorld?.id === toWorld?.id;
    // A missing target step is accepted on the way into a new world, where the card alone is
    // enough to go on. Within a world there would be nothing to hop to, so the advance is dropped
    // and the map released.
    if (!fromWorld || !toWorld || !from || !fromCard || !toCard || (isSameWorld && !to)) {
      session.selecting = false;
      return;
    }

    const advance = ++current;
    const centre = (element: MaybeElement) =>
      deps.campaignRouteClampX(map, route, deps.campaignRouteCenterX(map, element));
    // Aims left of the centre: on a map 1000 px wide the target is 280 px less than the card's
    // centred position, before clamping.
    const centreWorld = (card: MaybeElement, on: MaybeElement = route) =>
      deps.campaignRouteClampX(map, on, deps.campaignRouteCenterX(map, card) - map.clientWidth * WORLD_SHIFT);
    // Each delayed step checks the page again, because the route may have been replaced or the map
    // closed in the meantime. A closed map just ends the chain.
    const later = (delayMs: number, step: () => void) =>
      void routeMotion.schedule(() => {
        if (!route.isConnected) jumpToEnd();
        else if (isMapOpen(document)) step();
      }, delayMs);

    session.selecting = true;
    route.classList.remove('is-idle-scroll');
    unmark(cardsIn(route), 'is-selected', 'is-selecting');
    unmark(stepsIn(route), 'is-selected');
    arriveAt(fromLevel, fromWorld);
    fromCard.classList.add('is-selected');
    // Measured once and set as the transform, so that the slide starts exactly where the route
    // stands.
    const fromX = centre(from);
    route.style.transform = `translateX(${fromX}px)`;

    const redraw = (preserveRouteX: number) =>
      deps.renderMap({ preserveRouteX, visualCurrentGlobalLevel: toLevel });

    /**
     * Something else took the route away. Unless that also ended the advance, the pawn is simply there now: the
     * map can't be left as long as it waits for the landing.
     */
    function jumpToEnd(): void {
      // A cancelled advance, or one followed by a newer one, must not write its target into the
      // session.
      if (advance !== current || !isMapOpen(document)) return;
      for (const animation of running) animation.cancel();
      running.clear();
      const shownRoute = routeIn(mapViewport(document));
      // Looked up in the route shown now, as the captured one is detached; the world's card stands
      // in for a step that isn't there.
      const shown = stepOfLevel(shownRoute, toLevel) ?? cardOfWorld(shownRoute, toWorld!.id);
      arriveAt(toLevel, toWorld!);
      session.selecting = false;
      redraw(deps.campaignRouteClampX(map, shownRoute, deps.campaignRouteCenterX(map, shown)));
    }

    async function slide(toX: number, how: typeof STEP_SLIDE, then: () => void): Promise<void> {
      const isDone = await routeMotion.animate(route, fromX, toX, how);
      if (!isDone) jumpToEnd();
      else if (isMapOpen(document)) then();
    }

    function hopToStep(): void {
      // Measured before the classes change and the pawn moves, so the slide's target comes from
      // the untouched layout.
      const toX = centre(to);
      reveal(stepImage(to));
      to!.classList.remove('is-locked');
      hopPawn(from!, to);
      void slide(toX, STEP_SLIDE, () => {
        to!.classList.add('is-selected');
        session.selectedGlobalLevel = toLevel;
        deps.updateCampaignWorldHint(toWorld!);
        // Taken down before the redraw, so the map is drawn in its released state.
        session.selecting = false;
        redraw(deps.freezeCampaignRouteTransform(route));
      });
    }

    function travelToWorld(): void {
      const toX = centreWorld(toCard);
      if (!prefersReducedMotion(document)) {
        // The route is faintest at 46% of the slide, about 515 ms into the 1120 ms.
        const dip: Keyframe[] = [{ opacity: 1 }, { opacity: 0.42, offset: 0.46 }, { opacity: 1 }];
        keep(route!.animate?.(dip, { duration: WORLD_SLIDE.duration }));
      }
      void slide(toX, WORLD_SLIDE, () => {
        arriveAt(toLevel, toWorld!);
        fromCard!.classList.remove('is-selected');
        toCard!.classList.remove('is-transition-locked', 'is-locked');
        if (toWorld!.finalEncounter) revealBoss();
        else unlockWorld();
      });
    }

    function revealBoss(): void {
      const image = cardImage(toCard);
      // The copy shows the revealed picture above the old one, which stays in place until the
      // reveal is over. Without an image the rest still runs.
      const overlay = image?.cloneNode() as HTMLImageElement | undefined;
      if (overlay) {
        overlay.classList.add('campaign-inferno-reveal-image');
        reveal(overlay);
        image!.after(overlay);
      }
      deps.playInfernoRevealSound();
      // The class comes a frame after the insertion; set at once, it would leave a CSS transition
      // no earlier state to start from.
      deps.requestFrame(() => {
        overlay?.classList.add('is-visible');
        toCard!.classList.remove('is-final-legend-pending');
      });
      later(BOSS_REVEAL_MS, () => {
        if (overlay) {
          image!.src = overlay.src;
          overlay.remove();
        }
        toCard!.classList.remove('is-dark', 'is-mystery');
        toCard!.classList.add('is-revealed', 'is-selected');
        session.selecting = false;
        redraw(deps.freezeCampaignRouteTransform(route));
      });
    }

    function unlockWorld(): void {
      reveal(cardImage(toCard));
      toCard!.classList.remove('is-dark', 'is-mystery');
      toCard!.classList.add('is-revealed', 'is-color-unlocking');
      deps.playCampaignWorldUnlockSound();
      const steps = stepsIn(route).filter(({ dataset }) => Number(dataset.worldId) === toWorld!.id);
      later(COLOR_UNLOCK_MS, () => {
        toCard!.classList.remove('is-color-unlocking');
        revealSteps(steps);
      });
    }

    // Unveils one step, then calls itself with the rest. Three steps appear at 0, 145 and 290 ms
    // and the pawn hops at 435 ms; with no steps it hops at once.
    function revealSteps([next, ...others]: HTMLElement[]): void {
      if (!next) {
        enterWorld();
        return;
      }
      reveal(stepImage(next));
      next.classList.remove('is-veiled');
      next.classList.add('is-step-revealing');
      later(STEP_REVEAL_MS, () => revealSteps(others));
    }

    function enterWorld(): void {
      hopPawn(from!, to, WORLD_HOP);
      later(to ? LANDING_MS : LANDING_WITHOUT_HOP_MS, () => {
        toCard!.classList.add('is-selected');
        to?.classList.add('is-selected');
        deps.playCampaignWorldSelectSound();
        // Kept from before the redraw, so the fresh route stands where the old one did and the
        // glimpse can return there.
        const restX = deps.freezeCampaignRouteTransform(route);
        redraw(restX);
        void glimpseBoss(restX).then(() => {
          // The flag may belong to a newer advance by now, which an older one must not release.
          if (advance === current) session.selecting = false;
        });
      });
    }

    /** Arriving in the last world, the player sees what waits behind it. */
    async function glimpseBoss(restX: number): Promise<void> {
      // Found anew, since the redraw just before may have put another route in place of the
      // captured one.
      const shownRoute = routeIn(map);
      const boss = cardOfWorld(shownRoute, BOSS_WORLD);
      if (toWorld!.id !== LAST_WORLD || !boss?.classList.contains('is-dark')) return;
      const bossX = centreWorld(boss, shownRoute);
      if (!(await routeMotion.animate(shownRoute, restX, bossX, GLIMPSE_THERE))) return;
      await new Promise<void>((resolve) => void routeMotion.schedule(resolve, GLIMPSE_HOLD_MS));
      await routeMotion.animate(shownRoute, bossX, restX, GLIMPSE_BACK);
    }

    if (isSameWorld) {
      later(STEP_START_MS, hopToStep);
    } else {
      toCard.classList.add('is-transition-locked');
      later(WORLD_START_MS, travelToWorld);
    }
  }

  return Object.assign(run, {
    cancel() {
      // Makes the advance stale before its animations stop. Steps already scheduled and the
      // selecting flag aren't touched here.
      current++;
      for (const animation of running) animation.cancel();
      running.clear();
    },
  });
}
