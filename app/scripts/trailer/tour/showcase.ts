/*
 * Runs the tour's stages in order: the versus match, the community list, the editor, the inventory
 * and the rankings, then a closing mark. The closure remembers the current run, and a stage's
 * context counts as current only while its own run is the remembered one; cancelling or starting
 * again thus silences the older run. prepare() fetches the catalogue ahead of time, and the editor
 * stage fetches it itself if that was skipped.
 */
import type { TourContext, TrailerTour } from '../trailer-types';
import { playTrailerEditor } from './editor-stage';
import { playCommunity, playInventory, playRankings } from './screen-stages';
import type { TourWorld, TrailerTourPorts } from './tour-ports';
import { isEditorStage, markStage } from './tour-stage';
import { createVersusStage, type VersusStage } from './versus-stage';

/** The world that the editor shows. Its name may stand in any language. */
const isOrigami = ({ name }: TourWorld): boolean =>
  JSON.stringify(name ?? '')
    .toLowerCase()
    .includes('origami');

export function createTrailerShowcase(api: TrailerTourPorts): TrailerTour {
  const { document } = api;
  let run: { versus: VersusStage } | null = null;
  let catalogue: Promise<readonly TourWorld[]> | null = null;

  // Setting the address starts the download, though the image never joins the page.
  function preloadPicture(address: string): void {
    if (address) document.createElement('img').src = address;
  }

  async function loadCatalogue(): Promise<readonly TourWorld[]> {
    try {
      const { worlds = [] } = await api.fetchCommunityWorlds();
      for (const world of worlds) {
        preloadPicture(api.communityBackground(world));
        if (isOrigami(world)) preloadPicture(api.communityMap(world));
      }
      return worlds;
    } catch (error) {
      console.warn('Trailer catalog preload failed', error);
      // An empty list instead of a rejection, as the promise may lie unawaited for a long time. If
      // the world is missing from it, the editor stage is the one that throws.
      return [];
    }
  }

  async function playEditor(context: TourContext): Promise<void> {
    const listed = (await (catalogue ?? loadCatalogue())).find(isOrigami);
    if (!context.isCurrent()) return;
    // Without a listed match the empty object leaves `world` undefined, which leads to the error
    // below.
    const { world } = listed ? await api.fetchCommunityWorlds(`?worldId=${listed.worldId}`) : {};
    if (!context.isCurrent()) return;
    if (!world) throw new Error('Origami Realm is not available in the public catalog');
    markStage(document, 'editor-loading');
    await playTrailerEditor(api, context, world);
  }

  /** Every end of the menu's demo comes by here, long after a tour that was broken off in the editor. */
  function cancel(): void {
    if (!run) return;
    const { versus } = run;
    // Cleared before the clean-up, so the run's context is already out of date while the editor
    // closes, and a second call returns at once.
    run = null;
    if (isEditorStage(document)) api.closeEditor();
    versus.release();
  }

  return {
    cancel,
    openLobby: () => run?.versus.openLobby() ?? false,

    prepare() {
      api.preloadEditor().catch((error) => console.warn('Trailer editor preload failed', error));
      catalogue = loadCatalogue();
    },

    async play(capture) {
      // `own` is declared on the next line, so isCurrent must not be called while the stage is
      // being created; createVersusStage only stores the context.
      const context: TourContext = { ...capture, isCurrent: () => run === own && capture.isCurrent() };
      const own = { versus: createVersusStage(api, context) };
      // Must come before the first stage, which would otherwise find itself out of date and be
      // skipped.
      run = own;
      const stages = [
        own.versus.play,
        () => playCommunity(api, context),
        () => playEditor(context),
        () => playInventory(api, context),
        () => playRankings(api, context),
        () => markStage(document, 'complete'),
      ];
      try {
        // After a full run `run` stays set, so a later cancel() still goes through its clean-up.
        for (const stage of stages) if (context.isCurrent()) await stage();
      } catch (error) {
        // A load that a cancel has cut off is no failure, and the screen is no longer the tour's.
        if (!context.isCurrent()) return;
        // Puts the live lobby back before the menu is shown, and the error then goes on to the
        // caller.
        cancel();
        api.showMenu();
        throw error;
      }
    },
  };
}
