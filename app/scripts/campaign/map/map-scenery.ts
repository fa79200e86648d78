import { WORLD_DEFS } from '../../rules/worlds/world-defs';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { CampaignMapWorld } from '../campaign-map-worlds';
import { cardsIn, mapScreen } from './map-hooks';
import { createMapWeather, type MapWeather } from './map-weather';
import { prefersReducedMotion } from './reduced-motion';
import { campaignElementCenterInRoute, campaignTranslateXFromTransform } from './route/route-geometry';

export interface MapSceneryDeps extends Pick<RuntimeEnvironment, 'requestFrame'> {
  document: Document;
}

/** The land and the weather behind the route. They go with it, whatever moves it. */
export interface MapScenery {
  /** Goes on by itself until the route has left the page. */
  follow(map: HTMLElement, route: HTMLElement, worlds: readonly CampaignMapWorld[]): void;
}

interface ShownScene {
  key: string;
  element: HTMLElement;
  land: HTMLElement;
  mist: HTMLElement;
  opacity: number;
  sight: string;
}

const LANDS = new Set([...WORLD_DEFS.map(({ key }) => key), 'inferno']);
/** Worlds that players made float before the stars. */
const OPEN_SKY = 'cosmic';
/** How far the land and the mist before it move while a world's steps pass; both are that much wider than the map. */
const LAND_TRAVEL = 300;
const MIST_TRAVEL = 1100;
/** The last world has no next one to measure its way by. */
const LAST_WORLD_LENGTH = 2800;
/** The next land begins to show this far before its world, and is all there is this far before it. */
const APPROACH = 520;
const ARRIVAL = 150;
const SIGHTS = ['is-mystery', 'is-dark', 'is-revealed'];
/** A frame that came late moves the weather no further than this. */
const LONGEST_STEP_S = 0.05;

const smooth = (part: number): number => {
  const clamped = Math.min(1, Math.max(0, part));
  return clamped * clamped * (3 - 2 * clamped);
};

export function createMapScenery({ document, requestFrame }: MapSceneryDeps): MapScenery {
  let holder: HTMLElement | null = null;
  let air: MapWeather | null = null;
  let route: HTMLElement | null = null;
  let cards: HTMLElement[] = [];
  let keys: string[] = [];
  /** Built when the player first comes near. */
  let scenes: (ShownScene | undefined)[] = [];
  let centres: number[] = [];
  let middle = 0;
  let isRunning = false;
  let lastX = 0;
  let lastTime = 0;

  const offsetOf = (element: HTMLElement): number =>
    campaignTranslateXFromTransform(document.defaultView?.getComputedStyle(element).transform);

  function buildScene(worldKey = ''): ShownScene {
    const key = LANDS.has(worldKey) ? worldKey : OPEN_SKY;
    const element = document.createElement('div');
    element.className = 'campaign-scene';
    element.dataset.land = key;
    const addLayer = (name: string): HTMLElement => {
      const layer = document.createElement('div');
      layer.className = `campaign-scene-${name}`;
      return element.appendChild(layer);
    };
    const land = addLayer('land');
    const mist = addLayer('mist');
    addLayer('night');
    return { key, element, land, mist, opacity: -1, sight: '' };
  }

  function showScene(index: number, opacity: number, centre: number): void {
    let scene = scenes[index];
    if (opacity <= 0) {
      if (scene && scene.opacity !== 0) scene.element.style.display = 'none';
      if (scene) scene.opacity = 0;
      return;
    }
    if (!scene) {
      scene = buildScene(keys[index]);
      scenes[index] = scene;
      scene.element.style.zIndex = String(index);
      holder?.append(scene.element);
    }
    if (scene.opacity !== opacity) {
      scene.element.style.display = '';
      scene.element.style.opacity = String(opacity);
      scene.opacity = opacity;
    }
    const length = index + 1 < centres.length ? centres[index + 1]! - centres[index]! : LAST_WORLD_LENGTH;
    const passed = Math.min(1, Math.max(0, (centre - centres[index]! + APPROACH) / (length + APPROACH)));
    scene.land.style.transform = `translateX(${(-passed * LAND_TRAVEL).toFixed(1)}px)`;
    scene.mist.style.transform = `translateX(${(-passed * MIST_TRAVEL).toFixed(1)}px)`;
  }

  /** A world that opens brings daylight to its land. */
  function syncSight(index: number): void {
    const scene = scenes[index];
    const classes = cards[index]?.classList;
    if (!scene?.opacity || !classes) return;
    const sight = SIGHTS.find((name) => classes.contains(name)) ?? 'is-revealed';
    if (sight === scene.sight) return;
    scene.element.classList.remove(...SIGHTS);
    scene.element.classList.add(sight);
    scene.sight = sight;
  }

  function place(x: number): void {
    const centre = middle - x;
    for (let index = 0; index < centres.length; index++) {
      const isPast = index + 1 < centres.length && centre >= centres[index + 1]! - ARRIVAL;
      const arrived = (centre - centres[index]! + APPROACH) / (APPROACH - ARRIVAL);
      showScene(index, isPast ? 0 : index === 0 ? 1 : smooth(arrived), centre);
    }
  }

  function tick(now: number): void {
    if (!route?.isConnected) {
      isRunning = false;
      return;
    }
    requestFrame(tick);
    const x = offsetOf(route);
    if (x !== lastX) place(x);
    let strongest = 0;
    for (let index = 0; index < scenes.length; index++) {
      syncSight(index);
      if ((scenes[index]?.opacity ?? 0) >= 0.5) strongest = index;
    }
    const seconds = Math.min(LONGEST_STEP_S, (now - lastTime) / 1000);
    const above = scenes[strongest + 1]?.opacity ?? 0;
    const strength = Math.min(scenes[strongest]?.opacity ?? 0, 1 - above) * 2 - 1;
    const isSeen = scenes[strongest]?.sight === 'is-revealed';
    air?.draw(scenes[strongest]?.key ?? '', isSeen ? strength : 0, seconds, x - lastX);
    lastX = x;
    lastTime = now;
  }

  function enter(screen: HTMLElement): void {
    const found = screen.querySelector<HTMLElement>('.campaign-map-scenery');
    if (found === holder) return;
    holder = found;
    scenes = [];
    air = null;
    if (!holder || prefersReducedMotion(document)) return;
    const canvas = document.createElement('canvas');
    canvas.className = 'campaign-map-weather';
    holder.append(canvas);
    air = createMapWeather(canvas, holder.clientWidth, holder.clientHeight);
  }

  return {
    follow(map, nextRoute, worlds) {
      const screen = mapScreen(document);
      if (!screen) return;
      enter(screen);
      const nextKeys = worlds.map(({ key, isCommunity }) => (!isCommunity && key) || '');
      if (nextKeys.join() !== keys.join()) {
        for (const scene of scenes) scene?.element.remove();
        scenes = [];
        keys = nextKeys;
      }
      route = nextRoute;
      cards = cardsIn(route);
      centres = cards.map((card) => campaignElementCenterInRoute(nextRoute, card));
      middle = map.clientWidth / 2;
      lastX = offsetOf(route);
      // A new route lies at its beginning until it is laid out. The player is where the pawn stands.
      const pawnStep = route.querySelector<HTMLElement>('.is-player-level');
      place(lastX || middle - campaignElementCenterInRoute(route, pawnStep ?? cards.at(-1)));
      if (isRunning) return;
      isRunning = true;
      requestFrame(tick);
    },
  };
}
