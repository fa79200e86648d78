/*
 * Turns a list of world plans into one detached route element: a card for a world and, unless it
 * has a final encounter, a group of steps after it. What is locked, veiled, selected or carries
 * the pawn is already decided in the plans; here it becomes class names, data attributes, pictures
 * and accessibility attributes. Cards and steps are built with the same two element helpers, and a
 * picture that fails to load marks its parent element. The caller puts the returned root on the
 * page, and no state is kept from one build to the next.
 */
import type { WorldAssetResolver } from '../../../game/render/world-asset-resolver';
import type { CampaignMapWorld } from '../../campaign-map-worlds';
import { MAP_CLASS } from '../map-hooks';
import { type CampaignPracticePopoverMarkup, worldLevelsText } from '../practice/practice-popover-markup';
import { type StepArt, type StepPlan, stepFloat, type WorldPlan, type WorldSight } from './route-plan';

export interface CampaignRouteViewDeps extends Pick<WorldAssetResolver, 'worldUiAsset'> {
  document: Document;
  t(key: string): string;
  popover: CampaignPracticePopoverMarkup<CampaignMapWorld>;
  /** A world's map has arrived: the route may have grown. */
  onMapImageLoad(): void;
}

/**
 * Settings for one whole build, the same for its cards and steps; what differs between worlds or
 * steps comes from the plans.
 */
export interface RouteLook {
  /** Steps can be chosen. */
  selectsLevels: boolean;
  isPractice: boolean;
  /** The trophies of a world, as markup. */
  trophySlots(worldKey: string | undefined): string;
}

const PAWN_ART = 'assets/player_pawn_purple.png';
const STEP_ART = 'assets/levels/campaign/step_';
const MAP_ART: Readonly<Record<WorldSight, string>> = {
  revealed: 'map.png',
  dark: 'map_dark.png',
  mystery: 'map_mistery.png',
};
/**
 * `world` is left out because that picture differs from world to world and `addStep` resolves it.
 * For the other values the type demands an entry, so a new kind of step art won't compile without
 * one.
 */
const SHARED_STEP_ART: Readonly<Record<Exclude<StepArt, 'world'>, string>> = {
  placeholder: `${STEP_ART}placeholder.png`,
  dark: `${STEP_ART}dark.png`,
  mystery: `${STEP_ART}mistery.png`,
};

/** The names whose condition holds, as a class attribute. */
const marks = (name: string, conditions: Readonly<Record<string, unknown>>): string =>
  [name, ...Object.keys(conditions).filter((mark) => conditions[mark])].join(' ');

/** Builds the route: each world's card, then its steps. */
export function createCampaignRouteView(deps: CampaignRouteViewDeps) {
  const { document, t } = deps;

  // Appends at once, so the order of calls is the order on the page. The text goes in as text, not
  // markup, and an empty one adds no text node.
  function add(parent: HTMLElement, tag: string, className: string, text = ''): HTMLElement {
    const element = document.createElement(tag);
    element.className = className;
    if (text) element.textContent = text;
    parent.append(element);
    return element;
  }

  // `revealedSource` isn't displayed; it travels on the element as a data attribute, next to the
  // source in use now.
  function addPicture(parent: HTMLElement, className: string, source: string, revealedSource?: string) {
    const image = add(parent, 'img', className) as HTMLImageElement;
    image.alt = '';
    image.draggable = false;
    if (revealedSource) image.dataset.revealedSrc = revealedSource;
    // The style sheet has a drawing of its own for a picture that can't be had.
    image.addEventListener('error', () => parent.classList.add('has-no-art'));
    // A later source on the same image can succeed after a failure, so the mark is taken back.
    image.addEventListener('load', () => parent.classList.remove('has-no-art'));
    image.src = source;
    return image;
  }

  function addCard(route: HTMLElement, plan: WorldPlan, look: RouteLook): void {
    const { world, sight, isLocked } = plan;
    const isBoss = Boolean(world.finalEncounter);
    // The computed key has the value true, so a card carries exactly one class for its sight, such
    // as `is-dark`.
    const card = add(
      route,
      'div',
      marks(MAP_CLASS.card, {
        [`is-${sight}`]: true,
        'is-locked': isLocked,
        'is-final-encounter': isBoss,
        'is-final-legend-pending': plan.isFinalLegendPending,
        'is-community-world': world.isCommunity,
      }),
    );
    card.dataset.worldId = String(world.id);
    card.setAttribute('aria-label', world.name);
    const art = (name: string) => deps.worldUiAsset(world, name);
    // The load event is dispatched as a task of its own, so a listener added after `src` was set
    // still hears it. With `once`, a later change of the picture isn't reported again.
    addPicture(card, MAP_CLASS.cardImage, art(MAP_ART[sight]), art('map.png')).addEventListener(
      'load',
      deps.onMapImageLoad,
      { once: true },
    );
    add(card, 'span', 'campaign-world-name', world.name);
    // A boss world has no step group to hold its trophies, so they go on the card, in the place of
    // the level count.
    if (isBoss) {
      card.insertAdjacentHTML('beforeend', look.trophySlots(world.key));
    } else {
      add(card, 'span', 'campaign-world-levels', worldLevelsText(t, world.levelCount));
    }
    if (look.isPractice && !isLocked) card.insertAdjacentHTML('beforeend', deps.popover.world(world));
  }

  function addStep(group: HTMLElement, { world, sight }: WorldPlan, plan: StepPlan, look: RouteLook): void {
    const { globalLevel, levelNumber, isLocked } = plan;
    const step = add(
      group,
      'div',
      marks(MAP_CLASS.step, {
        'is-complete': plan.isComplete,
        'is-locked': isLocked,
        'is-veiled': sight !== 'revealed',
        'is-player-level': plan.isPlayerLevel,
        'is-selected': plan.isSelected,
      }),
    );
    step.dataset.globalLevel = String(globalLevel);
    step.dataset.worldId = String(world.id);
    step.dataset.levelNumber = String(levelNumber);
    const float = stepFloat(globalLevel);
    step.style.setProperty('--step-float-duration', float.duration);
    step.style.setProperty('--step-float-delay', float.delay);
    // With -1 a locked step leaves the tab order but can still take focus from a script or a
    // press.
    if (look.selectsLevels) {
      step.tabIndex = isLocked ? -1 : 0;
      step.setAttribute('aria-label', `L${levelNumber}`);
    }

    const platform = add(step, 'div', MAP_CLASS.platform);
    // Asked twice, for the picture shown now and for the uncovered one. With `mystery` and `world`
    // the image loads the shared mystery step and remembers the world's own `step.png`.
    const source = (art: StepArt) =>
      art === 'world' ? deps.worldUiAsset(world, 'step.png') : SHARED_STEP_ART[art];
    addPicture(platform, MAP_CLASS.stepImage, source(plan.art), source(plan.revealedArt));
    add(platform, 'span', 'campaign-level-waymark');
    add(platform, 'span', 'practice-level-label', String(levelNumber));
    // `keepsPawn` alone is enough for a pawn, and it adds `is-off-map` even on the player's level.
    // The pawn's picture has a span of its own, so a failed load marks the pawn and not the
    // platform.
    if (plan.isPlayerLevel || plan.keepsPawn) {
      const pawn = add(platform, 'span', marks(MAP_CLASS.pawn, { 'is-off-map': plan.keepsPawn }));
      addPicture(pawn, '', PAWN_ART);
    }

    if (plan.hasLock) add(step, 'span', 'practice-level-lock').setAttribute('aria-hidden', 'true');
    if (!look.isPractice) return;
    // A locked step still gets a popover, a general one that isn't told the level; a locked card
    // gets none.
    const popover = isLocked ? deps.popover.locked() : deps.popover.level(world, plan.entry, levelNumber);
    step.insertAdjacentHTML('beforeend', popover);
  }

  return function buildRoute(worlds: readonly WorldPlan[], look: RouteLook): HTMLElement {
    const route = document.createElement('div');
    route.className = MAP_CLASS.route;
    for (const plan of worlds) {
      addCard(route, plan, look);
      // The card is the whole of a boss world here; steps in its plan would not be drawn.
      if (plan.world.finalEncounter) continue;
      const group = add(route, 'div', MAP_CLASS.steps);
      if (!plan.world.isCommunity && plan.world.key) group.dataset.land = plan.world.key;
      // Steps that can't be chosen are decoration and are hidden from screen readers. The same
      // condition makes steps focusable in `addStep`, and focusable elements must not lie inside a
      // hidden group.
      if (look.selectsLevels) group.setAttribute('aria-label', plan.world.name);
      else group.setAttribute('aria-hidden', 'true');
      for (const step of plan.steps) addStep(group, plan, step, look);
      group.insertAdjacentHTML('beforeend', look.trophySlots(plan.world.key));
    }
    return route;
  };
}
