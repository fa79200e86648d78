/*
 * Connects the rest of the editor to whatever controllers the current visit holds. Its functions
 * look a controller up in the shared holder when they are called, so they survive many visits and
 * answer undefined while the slot is empty. Card rendering is defined first because the runtime
 * bundle, which supplies the launcher, takes it as an argument. Deletion gets callbacks that reach
 * the dialog, the list and the open document in the same late manner.
 */
import { COMMUNITY_BASE_ASSET_DIR } from '../../game/render/world-asset-resolver';
import type { EditorWorld } from '../document/types';
import { createWorldDeleteOperation, type WorldDeleteOperation } from '../persistence/world-delete';
import { isWorldModalShown } from '../world-dialog/elements';
import type { EditorWorldsPorts } from './composition-ports';
import type { WorldsScreenPorts } from './controller-session';
import type { WorldsScreenLauncher } from './launcher';
import { createEditorWorldsRuntimeBundle } from './runtime-bundle';
import { createEditorHeaderMapRuntimePorts, type EditorHeaderMapPorts } from './runtime-ports';

/** The worlds screen, as the rest of the editor sees it. Outside a visit only the launcher does anything. */
export interface EditorWorldsRuntimeComposition {
  openWorldsScreen: WorldsScreenLauncher['open'];
  _worldsScreenLauncher: WorldsScreenLauncher;
  /** With a world, the list comes back on its tab. */
  _loadAndRenderWorldsScreen(followed?: EditorWorld): Promise<void> | undefined;
  _renderWorldCards: WorldsScreenPorts['renderWorldCards'];
  /**
   * Undefined means that no navigation is mounted, which differs from an answer of false.
   */
  _editorEnsureWorldsGamepadFocus(options?: { forceCreate?: boolean }): boolean | undefined;
  /** Asks first. */
  _deleteWorldById: WorldDeleteOperation['open'];
  _performDeleteWorldById: WorldDeleteOperation['perform'];
  _editorHeaderMapDeps: EditorHeaderMapPorts;
  /** By default, the open world's. */
  _updateEditorHeaderMap(world?: EditorWorld | null, campaignWorldNum?: number | null): void;
  _resetEditorHeaderMap(): void;
  _updateEditorHeaderMapWorldTitle(world?: EditorWorld | null): void;
}

export function createEditorWorldsRuntimeComposition(api: EditorWorldsPorts): EditorWorldsRuntimeComposition {
  // These two objects are captured for good, while their fields are read afresh. Code elsewhere
  // must change them in place.
  const { document, _editorWorldsControllers: visit, _editorDocument: editorDocument } = api;
  // Gives undefined instead of a promise when no screen controller is mounted; awaiting that is
  // harmless.
  const reloadWorlds = (followed?: EditorWorld) => visit.screen?.loadAndRender(followed);
  const headerMap = () => api._editorExtraControllers.headerMapView;

  // Translations, sounds and asset lookups are read from api at each rendering, so the cards use
  // those in force at that time.
  const renderWorldCards: WorldsScreenPorts['renderWorldCards'] = (
    worlds,
    containerId,
    campaignMode,
    options,
  ) =>
    visit.cardsView?.renderEditorWorldCards({
      document,
      worlds,
      containerId,
      campaignMode,
      moderation: options?.moderation ?? false,
      translate: api.t,
      campaignWorldDef: api.getCampaignWorldDef,
      campaignBiomeAsset: api.getCampaignBiomeAsset,
      localizedEditorWorldName: api.localizedEditorWorldName,
      localizedWorldText: api.localizedWorldText,
      localizedContentText: api.localizedContentText,
      confirmSound: api.playMenuConfirmSound,
      communityBackgroundUrl: api.communityBackgroundUrl,
      communityDefaultBackgroundUrl: api.communityAssetUrl(`${COMMUNITY_BASE_ASSET_DIR}/background.jpg`),
      initDrag: (card, gridId) => visit.cardDrag?.bind(card, gridId),
      // Admin mode is tested at the click, not when the card is drawn. A moderation card drawn in
      // admin mode therefore opens nothing once that mode has ended; cards outside moderation skip
      // the test.
      openWorld(...choice) {
        if (!options?.moderation || api._isAdminModeActive()) api.openLevelEditor(...choice);
      },
    });

  const { launcher } = createEditorWorldsRuntimeBundle(api, renderWorldCards);

  const worldDelete = createWorldDeleteOperation({
    dialog: () => visit.deleteDialog,
    fetchWorlds: (url, init) => api._editorFetch(url, init),
    worldsApi: api.WORLDS_API,
    // Both sides become strings, so 42 and "42" count as the same world. A match with either
    // holder is enough.
    isOpen: (worldId) =>
      [editorDocument.currentWorldId, api._cwSession.worldId].some((id) => String(id) === String(worldId)),
    removeWorld: (worldId) => visit.screen?.removeWorld(worldId),
    // The id goes together with the world: one left behind would make isOpen go on matching a
    // world that is gone.
    clearDocument() {
      editorDocument.dirty = false;
      editorDocument.currentWorld = null;
      editorDocument.currentWorldId = null;
      editorDocument.currentWorldUserId = null;
    },
    // The dialog refuses to close while busy, so finishDeleting has to come before this.
    closeDialog: () => visit.deleteDialog?.close(),
    worldModalOpen: () => isWorldModalShown(document),
    closeWorldModal: () => api.closeCreateWorldModal(),
    closeLevelEditor: () => api._closeEditorNow(),
    reloadWorlds,
  });

  return {
    openWorldsScreen: launcher.open,
    _worldsScreenLauncher: launcher,
    _loadAndRenderWorldsScreen: reloadWorlds,
    _renderWorldCards: renderWorldCards,
    _editorEnsureWorldsGamepadFocus: (options) => visit.navigation?.ensureGamepadFocus(options),
    _deleteWorldById: worldDelete.open,
    _performDeleteWorldById: worldDelete.perform,
    _editorHeaderMapDeps: createEditorHeaderMapRuntimePorts(api),
    // Defaults replace undefined alone. With no arguments the open world and the mode's campaign
    // number are used; with null as the world, null is passed on and the number still comes from
    // the mode.
    _updateEditorHeaderMap: (
      world = editorDocument.currentWorld,
      worldNum = api._editorMode.campaignWorldNum,
    ) => headerMap()?.update(world, worldNum),
    _resetEditorHeaderMap: () => headerMap()?.reset(),
    _updateEditorHeaderMapWorldTitle: (world = editorDocument.currentWorld) =>
      headerMap()?.updateTitle(world),
  };
}
