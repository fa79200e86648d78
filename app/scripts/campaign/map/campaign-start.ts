/*
 * Takes the player from the selected world on the map into a game: it locks the map, marks the
 * card, waits for the confirmation and the assets, then hands over to the level transition. The
 * session's selecting flag is both the lock and the sign of life, so it is checked again after the
 * waits.
 */
import type { CampaignFlowDeps, CampaignStart } from './campaign-flow-types';
import { cardOfWorld, cardsIn, isMapOpen, mapViewport, routeIn, unmark } from './map-hooks';

/** How long the chosen world shows before the cover comes. */
const CONFIRM_MS = 180;

export function createCampaignStart(deps: CampaignFlowDeps): CampaignStart {
  const { document, session } = deps;

  async function preload(world: Parameters<CampaignFlowDeps['preloadWorldUiAssets']>[0]): Promise<void> {
    try {
      // A failed preload is only logged, so waiting for it can't stop the launch.
      await deps.preloadWorldUiAssets(world);
    } catch (error) {
      console.warn('Campaign world UI preload failed; continuing normally', error);
    }
  }

  const nextFrame = () => new Promise<void>((resolve) => void deps.requestFrame(() => resolve()));

  /** Never settles when the map is reset meanwhile. */
  function confirmTime(): Promise<void> {
    return new Promise((resolve) => {
      // A timer left from an earlier start would otherwise fire into this one.
      deps.cancelTimeout(session.startTimer);
      session.startTimer = deps.startTimeout(() => {
        session.startTimer = null;
        resolve();
      }, CONFIRM_MS);
    });
  }

  function markCard(worldId: number): void {
    unmark(cardsIn(document), 'is-selected', 'is-selecting');
    cardOfWorld(document, worldId)?.classList.add('is-selected');
  }

  /** The level that an administrator has picked in the preview. */
  function previewLevel(): number | undefined {
    if (!session.unlockAllPreview) return undefined;
    // Keeps the pick between 1 and the boss level: with 4 levels, 9 becomes 5, and 0 or nothing
    // becomes 1.
    return Math.min(deps.totalLevels() + 1, Math.max(1, session.practiceSelectedGlobalLevel || 1));
  }

  return {
    async startSelectedWorld() {
      if (session.autoContinue || session.selecting || deps.isPracticeMode()) return;
      const worlds = deps.getWorlds();
      const world = worlds.find(({ id }) => id === session.selectedWorldId) ?? worlds[0];
      if (!world) return;
      const preview = previewLevel();
      // The boss comes right after the last ordinary level and takes precedence over a previewed
      // one.
      const startLevel = world.finalEncounter ? deps.totalLevels() + 1 : (preview ?? 1);
      // Begun before the confirmation, so that loading runs during that wait.
      const assetsReady = preload(world);

      // Has to come before the first await, or a second press could slip in.
      session.selecting = true;
      // A reset of the map gives the lock back, and with it ends the start.
      const isAbandoned = () => !session.selecting;
      deps.setWorldAccent(world);
      deps.cancelTimeout(session.startTimer);
      session.startTimer = null;
      deps.freezeRoute(routeIn(mapViewport(document)));
      await null;
      if (isAbandoned()) return;
      markCard(world.id);
      await nextFrame();
      if (isAbandoned()) return;
      deps.playConfirmSound();
      await confirmTime();
      await Promise.all([deps.texturesReady(), assetsReady]);
      if (isAbandoned()) return;

      const { startOverride } = session;
      // Taken out so that it serves one start; a failure puts it back below.
      session.startOverride = null;
      const ownLevel = startOverride ? session.selectedGlobalLevel : null;
      try {
        await deps.departToLevel(
          (_, transition) =>
            startOverride
              ? startOverride(preview, transition)
              : deps.launchGameplay({
                  worldRef: world,
                  startLevel,
                  options: {
                    ...(world.finalEncounter ? { inferno: true } : null),
                    mapRevealGate: transition?.revealGate,
                  },
                  assetsReady,
                  loaderDelayMs: 500,
                }),
          { globalLevel: preview ?? ownLevel ?? startLevel },
        );
      } catch (error) {
        console.error('Campaign world launch failed', error);
        // After a reset or with the map closed, the session is no longer this start's to change.
        if (isAbandoned() || !isMapOpen(document)) return;
        session.startOverride = startOverride;
        session.selecting = false;
      }
    },
  };
}
