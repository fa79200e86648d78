/*
 * Starts a practice from the campaign map, for one level, a whole world or the final encounter. A
 * start settles the level, lets the player choose upgrades if asked, then waits for the world's
 * art and the map's transition before it hands over to the game. The session's pending flag holds
 * off a second start meanwhile. A generation number, raised by every new start and every
 * cancellation that takes effect, lets an older start notice after a wait that it has been
 * overtaken.
 */
import type { GameplayStartOptions } from '../../../game/launch/start-options';
import type { CampaignMapWorld } from '../../campaign-map-worlds';
import type { PracticeReturnContext } from '../../campaign-session-state';
import type { CampaignFlowDeps, PracticeStart } from '../campaign-flow-types';
import { isMapOpen, mapScreen, stepOfLevel } from '../map-hooks';
import type { LevelPracticeStartOptions } from '../types';

/** A practice that has been decided on. */
interface Practice {
  /** The world, or its number when no world holds the level. */
  world: CampaignMapWorld | number;
  /**
   * Counted across the whole map, not within its world.
   */
  level: number;
  /** The step that shows the start. */
  step: HTMLElement | null;
  options: GameplayStartOptions;
  returnContext: PracticeReturnContext;
  artWarning: string;
}

export function createPracticeStart(deps: CampaignFlowDeps): PracticeStart {
  const { document, session } = deps;
  /** Counts the starts and their cancellations. Only the latest start may go on. */
  let practiceGeneration = 0;
  // True only while the upgrade choice is open, so that a cancellation knows whether there is a
  // choice to close.
  let waitingForUpgrades = false;

  async function preload({ world, artWarning }: Practice): Promise<void> {
    try {
      await deps.preloadWorldUiAssets(world);
    } catch (error) {
      // Missing art doesn't stop the practice. Because the error ends here, the wait in
      // leaveForPractice can fail only through the transition.
      console.warn(artWarning, error);
    }
  }

  function showStart({ step }: Practice): void {
    if (step) {
      step.classList.remove('is-starting');
      // Read, so that the animation starts anew.
      void step.offsetWidth;
      step.classList.add('is-starting');
    }
    mapScreen(document)?.classList.add('is-loading-practice');
  }

  function hideStart({ step }: Practice): void {
    step?.classList.remove('is-starting');
    mapScreen(document)?.classList.remove('is-loading-practice');
  }

  async function leaveForPractice(generation: number, practice: Practice): Promise<void> {
    const isCurrent = () => generation === practiceGeneration;
    const { world, level, options } = practice;
    deps.getAudioContext();
    // Set before the first wait, so that another start asked for meanwhile is turned away.
    session.practiceStartPending = true;
    showStart(practice);
    deps.playConfirmSound();
    try {
      await Promise.all([preload(practice), deps.waitForTransition()]);
      // The map may have been closed, the mode left or the start cancelled during the wait. The
      // finally block still runs on this way out and clears the flags if the start is current.
      if (!isCurrent() || !isMapOpen(document) || !deps.isPracticeMode()) return;
      hideStart(practice);
      // From here on the map can't be closed: the game is about to take the screen.
      session.selecting = true;
      // Stored before the departure, so that it is in place once the game runs. Only a failed
      // launch takes it back; a successful one leaves it for the return.
      session.practiceReturnContext = practice.returnContext;
      deps.clearPopover();
      await deps.departToLevel(
        (_, transition) =>
          deps.launchGameplay({
            worldRef: world,
            startLevel: level,
            options: { practice: true, ...options, mapRevealGate: transition?.revealGate },
            assetsReady: Promise.resolve(),
          }),
        { globalLevel: level },
      );
    } catch (error) {
      console.error('Campaign practice launch failed', error);
      // An overtaken start must not clear the context or open the popover, since both may belong
      // to its successor by now.
      if (!isCurrent()) return;
      session.practiceReturnContext = null;
      if (isMapOpen(document)) deps.showKeyboardPopover();
    } finally {
      // Runs after success, failure and the early return alike. The check keeps an overtaken start
      // from clearing flags that a newer one has set.
      if (isCurrent()) {
        hideStart(practice);
        session.practiceStartPending = false;
        session.selecting = false;
      }
    }
  }

  // A world with a count of 0, or none, is taken to have the usual number of levels.
  const levelCountOf = (world: CampaignMapWorld) => world.levelCount || deps.levelsPerWorld;

  async function practiseFinalEncounter(world: CampaignMapWorld): Promise<void> {
    if (session.practiceStartPending || !deps.isPracticeMode()) return;
    // The final encounter has the number after the last ordinary level: with 50 levels it is 51.
    // It is its own first and last level in the context below.
    const level = deps.totalLevels() + 1;
    await leaveForPractice(++practiceGeneration, {
      world,
      level,
      step: null,
      options: { inferno: true },
      returnContext: {
        source: 'campaign_map',
        selectedWorldId: world.id,
        globalLevel: level,
        selectionKind: 'world',
        wholeWorld: true,
        worldStartGlobalLevel: level,
        worldEndGlobalLevel: level,
      },
      artWarning: 'Inferno UI preload failed',
    });
  }

  /** The cards for a practice. Nothing when it isn't to start. */
  async function chooseCards(generation: number, level: number): Promise<readonly string[] | null> {
    const isCurrent = () => generation === practiceGeneration;
    session.practiceStartPending = true;
    waitingForUpgrades = true;
    let cards: readonly string[] | null | undefined;
    try {
      cards = await deps.showUpgrades(level);
    } finally {
      // After a cancellation these flags have been reset already and may have been set again by a
      // newer start, so they are left alone.
      if (isCurrent()) {
        session.practiceStartPending = false;
        waitingForUpgrades = false;
      }
    }
    if (!isCurrent()) return null;
    // An empty list is a valid choice of no cards and goes on. Only null or undefined means that
    // the choice was given up, and then the popover comes back on the next frame.
    if (!cards) {
      deps.requestFrame(() => deps.showKeyboardPopover());
      return null;
    }
    deps.rememberUpgrades(level, cards);
    return cards;
  }

  function worldOfLevel(level: number): CampaignMapWorld | undefined {
    const worlds = deps.getWorlds();
    return worlds.find((world) => {
      const start = deps.worldStartGlobalLevel(worlds, world.id);
      // The end is exclusive: a world that starts at 11 and has 10 levels holds 11 to 20.
      return level >= start && level < start + levelCountOf(world);
    });
  }

  function contextOf(level: number, wholeWorld: boolean, world?: CampaignMapWorld): PracticeReturnContext {
    // Without a world the level stands alone, as both start and end of the span. With one, the end
    // is inclusive: start 11 and 10 levels give 20.
    const start = world ? deps.worldStartGlobalLevel(deps.getWorlds(), world.id) : level;
    return {
      source: 'campaign_map',
      selectedWorldId: world?.id ?? (session.selectedWorldId || 1),
      globalLevel: level,
      selectionKind: wholeWorld ? 'world' : 'level',
      wholeWorld,
      worldStartGlobalLevel: start,
      worldEndGlobalLevel: world ? start + levelCountOf(world) - 1 : level,
    };
  }

  async function startLevelAt(
    globalLevel: string | number,
    { chooseUpgrades = false, wholeWorld = false }: LevelPracticeStartOptions = {},
  ): Promise<void> {
    if (session.practiceStartPending) return;
    const generation = ++practiceGeneration;
    const wanted = Number(globalLevel);
    // Text that isn't a number, and infinity, become 1. Anything else is held between 1 and the
    // last level, so with 50 levels 0 gives 1 and 99 gives 50.
    const level = Math.max(1, Math.min(deps.totalLevels(), Number.isFinite(wanted) ? wanted : 1));
    if (level > deps.maxUnlockedGlobalLevel()) {
      deps.nudgeDenied();
      return;
    }
    session.practicePopoverActionIdx = chooseUpgrades ? 1 : 0;
    session.practiceLastPopoverActionIdx = session.practicePopoverActionIdx;
    // Without a choice the cards are an empty list, which passes the next check; null from
    // chooseCards stops the start.
    const practiceCards = chooseUpgrades ? await chooseCards(generation, level) : [];
    if (!practiceCards) return;

    const world = worldOfLevel(level);
    const returnContext = contextOf(level, wholeWorld, world);
    await leaveForPractice(generation, {
      world: world ?? returnContext.selectedWorldId,
      level,
      step: wholeWorld ? null : stepOfLevel(document, level),
      options: { practiceCards },
      returnContext,
      artWarning: 'Practice preload failed; starting anyway',
    });
  }

  return {
    startLevelAt,

    async startWorld(worldId, options = {}) {
      const worlds = deps.getWorlds();
      // The id may come as text, so it is converted before the strict comparison. An unknown id
      // starts nothing.
      const world = worlds.find(({ id }) => id === Number(worldId));
      if (!world) return;
      if (world.finalEncounter) return practiseFinalEncounter(world);
      return startLevelAt(deps.worldStartGlobalLevel(worlds, world.id), { ...options, wholeWorld: true });
    },

    cancelPracticeStart() {
      if (!session.practiceStartPending) return;
      // Raised before the choice is closed, so that chooseCards finds itself overtaken when its
      // wait ends and neither remembers cards nor reopens the popover.
      practiceGeneration += 1;
      session.practiceStartPending = false;
      if (waitingForUpgrades) deps.cancelUpgrades();
      waitingForUpgrades = false;
    },
  };
}
