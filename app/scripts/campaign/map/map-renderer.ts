/*
 * Turns the campaign's progress and the session's selection into a newly built route and swaps it
 * into the map. A render first settles the session's level and world, then works out which level
 * is shown and where the pawn stands, and hands it all to the planner as one plan. The view makes
 * elements from that plan, while the pawns of a running race are carried over from the old route.
 * Layout is asked for last, when the new route is already on the page.
 */
import { clamp } from '../../rules/numbers';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { CampaignMapWorld } from '../campaign-map-worlds';
import type { CampaignProgress } from '../campaign-progress';
import type { CampaignSessionState } from '../campaign-session-state';
import { MAP_CLASS, mapViewport, stepOfLevel } from './map-hooks';
import type { CampaignMapPresentation } from './map-presentation';
import type { MapScenery } from './map-scenery';
import {
  findRacePlayer,
  isCampaignRace,
  type RaceChallenge,
  raceMapGlobalLevel,
} from './route/race-pawn-rule';
import { syncVersusCampaignMapPawns } from './route/race-pawns';
import { campaignSetRouteX } from './route/route-geometry';
import { planRoute } from './route/route-plan';
import { type CampaignRouteViewDeps, createCampaignRouteView } from './route/route-view';
import type { CampaignRouteFocus, RenderCampaignMap, WorldForLevel } from './types';

export interface CampaignMapRendererDeps
  extends Pick<RuntimeEnvironment, 'requestFrame'>,
    Pick<CampaignRouteFocus, 'scheduleCampaignRouteLayout'>,
    Omit<CampaignRouteViewDeps, 'onMapImageLoad'> {
  /**
   * A render also writes here: it corrects practiceSelectedGlobalLevel and selectedWorldId. The
   * other fields are just read.
   */
  session: Pick<
    CampaignSessionState,
    | 'practiceSelectedGlobalLevel'
    | 'selectedGlobalLevel'
    | 'selectedWorldId'
    | 'practiceSelectionKind'
    | 'unlockAllPreview'
  >;
  presentation: CampaignMapPresentation;
  scenery: MapScenery;
  LEVELS_PER_WORLD: number;
  /** With the boss encounter once it is due. */
  getCampaignMapWorlds(): readonly CampaignMapWorld[];
  isCampaignPracticeMode(): boolean;
  campaignMaxUnlockedGlobalLevel(): number;
  campaignWorldForGlobalLevel: WorldForLevel;
  campaignWorldStartGlobalLevel: CampaignProgress['worldStartGlobalLevel'];
  readCampaignProgress: CampaignProgress['read'];
  _canUseCampaignUnlockPreview(): boolean;
  _legendaryMapOwnedCards(): ReadonlySet<string>;
  showPracticePopover(): void;
  activeChallenge(): RaceChallenge | null | undefined;
  ownPlayerId(): string | undefined;
}

const ZIRAROZ = 'legendary_ziraroz';

interface KeptPawn {
  pawn: HTMLElement;
  globalLevel: number;
}

/** The players' own elements outlast a new route, so that their hops and names go on. */
function pawnsOn(map: HTMLElement): KeptPawn[] {
  // The level is read from the step around the pawn, so this has to happen while the pawn still
  // sits in the old route. A pawn outside any step gets NaN.
  return [...map.querySelectorAll<HTMLElement>(`.${MAP_CLASS.pawn}, .${MAP_CLASS.peerPawn}`)].map((pawn) => ({
    pawn,
    globalLevel: Number(pawn.closest<HTMLElement>(`.${MAP_CLASS.step}`)?.dataset.globalLevel),
  }));
}

/**
 * The pawn with the plain pawn class replaces the one the new route was built with, so it isn't
 * doubled. Any other goes to the platform of its former level, and is dropped if the new route
 * lacks that level.
 */
function putBack(route: HTMLElement, { pawn, globalLevel }: KeptPawn): void {
  if (pawn.classList.contains(MAP_CLASS.pawn)) {
    route.querySelector(`.${MAP_CLASS.pawn}`)?.replaceWith(pawn);
  } else {
    stepOfLevel(route, globalLevel)?.querySelector(`.${MAP_CLASS.platform}`)?.append(pawn);
  }
}

/** Draws the whole route anew, from the progress and the selection as they are at the call. */
export function createCampaignMapRenderer(deps: CampaignMapRendererDeps): RenderCampaignMap {
  const { document, session, presentation } = deps;
  const buildRoute = createCampaignRouteView({
    ...deps,
    onMapImageLoad: () => deps.scheduleCampaignRouteLayout(),
  });

  return function renderCampaignWorldMap({ visualCurrentGlobalLevel, preserveRouteX } = {}) {
    const map = mapViewport(document);
    if (!map) return;
    const worlds = deps.getCampaignMapWorlds();
    const startOf = (world: CampaignMapWorld) => deps.campaignWorldStartGlobalLevel(worlds, world.id);
    const isPractice = deps.isCampaignPracticeMode();
    const unlockPreview = session.unlockAllPreview && deps._canUseCampaignUnlockPreview();
    const selectsLevels = isPractice || unlockPreview;
    const lastWorld = worlds.at(-1);
    // The preview opens everything up to the last world's final level: a start at 17 with 8 levels
    // gives 17 + 8 - 1 = 24. A levelCount of 0 falls back to LEVELS_PER_WORLD.
    const highestUnlocked =
      unlockPreview && lastWorld
        ? startOf(lastWorld) + (lastWorld.levelCount || deps.LEVELS_PER_WORLD) - 1
        : deps.campaignMaxUnlockedGlobalLevel();

    const selectsLevel = selectsLevels && session.practiceSelectionKind === 'level';
    if (selectsLevel) {
      // A missing, zero or unreadable selection becomes level 1, and 99 with 3 unlocked becomes 3.
      // The result is written back so that session and plan agree.
      const level = clamp(Number(session.practiceSelectedGlobalLevel) || 1, 1, highestUnlocked);
      session.practiceSelectedGlobalLevel = level;
      session.selectedWorldId = deps.campaignWorldForGlobalLevel(level).world?.id ?? session.selectedWorldId;
    }

    const highestCompleted = deps.readCampaignProgress().maxCompletedGlobalLevel;
    // The player stands one past the highest completed level: 4 completed gives 5, none gives 1.
    const playerLevel = Math.max(1, highestCompleted + 1);
    const challenge = deps.activeChallenge();
    const ownId = deps.ownPlayerId();
    const matchWorld = challenge?.match?.world;
    const raceLevel = raceMapGlobalLevel(matchWorld, findRacePlayer(challenge, ownId), worlds);
    // A race picks the world only while the session has no level of its own selected.
    if (!isPractice && raceLevel !== null && !session.selectedGlobalLevel) {
      session.selectedWorldId =
        deps.campaignWorldForGlobalLevel(raceLevel).world?.id ?? session.selectedWorldId;
    }
    // Still undefined when there are no worlds at all, which is why the plan below falls back to
    // id 1.
    const selectedWorld = worlds.find(({ id }) => id === session.selectedWorldId) ?? worlds[0];

    // The caller's level goes first, so that a hop can begin with the pawn on the level it leaves.
    // Practice ignores all three and shows the player's own level.
    const shownLevel = visualCurrentGlobalLevel ?? session.selectedGlobalLevel ?? raceLevel;
    const visualLevel = isPractice ? playerLevel : Math.max(1, Number(shownLevel) || 1);
    const hasOwnSelection = isPractice || (unlockPreview && raceLevel === null);
    const ownedCards = deps._legendaryMapOwnedCards();

    presentation.updateLegendaryMapSummary(ownedCards);
    presentation.setCampaignWorldAccent(selectedWorld);
    presentation.updateCampaignWorldTitle();
    presentation.updateCampaignWorldHint(selectedWorld);

    const plan = planRoute({
      worlds,
      levelsPerWorld: deps.LEVELS_PER_WORLD,
      startOf,
      isPractice,
      unlockPreview,
      highestUnlocked,
      highestCompleted,
      visualLevel,
      pawnLevel: hasOwnSelection ? Number(session.practiceSelectedGlobalLevel) || playerLevel : visualLevel,
      selectedWorldId: selectedWorld?.id ?? 1,
      selectedLevel: selectsLevel ? session.practiceSelectedGlobalLevel : null,
      ownsZiraroz: ownedCards.has(ZIRAROZ),
    });
    // Must come before replaceChildren, which takes the old route and its pawns out of the map.
    const keptPawns = isCampaignRace(matchWorld) ? pawnsOn(map) : [];
    const route = buildRoute(plan, {
      selectsLevels,
      isPractice,
      trophySlots: (worldKey) => presentation.legendaryTrophySlotsMarkup(worldKey, ownedCards),
    });
    // Position 0 is a valid one to keep, hence the type check.
    if (typeof preserveRouteX === 'number') {
      campaignSetRouteX(route, preserveRouteX);
      route.dataset.preservePosition = 'true';
    }
    // An open popover inside the map goes with the old route, so it is noted here and shown again
    // afterwards.
    const hadPopover = map.querySelector('.is-keyboard-open') !== null;
    map.replaceChildren(route);
    for (const kept of keptPawns) putBack(route, kept);
    // Runs once the route is in the document and the kept pawns are back on it, so that they can
    // be found there.
    syncVersusCampaignMapPawns(document, challenge, ownId, { visualCurrentGlobalLevel, relocateLocal: true });
    deps.scenery.follow(map, route, worlds);
    if (hadPopover) deps.showPracticePopover();

    deps.scheduleCampaignRouteLayout();
    // The second layout waits two frames, which gives the browser time to settle the sizes of the
    // new elements.
    deps.requestFrame(() => deps.requestFrame(() => deps.scheduleCampaignRouteLayout()));
  };
}
