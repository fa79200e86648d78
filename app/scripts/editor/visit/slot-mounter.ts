/*
 * Brings the loaded editor modules together with the holders that keep their controllers, and
 * gives the factories the ports they need. The work is cut into stages, so a caller can mount one
 * group at a time. Some holders take a map of modules and a map of port bags in one call, while
 * others take a slot name and a factory through ensure. Nothing is remembered here: what has been
 * mounted lives in the holders, where the opening and closing ports find it by name.
 */
import type { LevelPortBags, LevelVisitHolders } from './composition-ports';
import type { DepsOf, EditorLevelControllerModules, LevelScreenModules } from './modules';
import type { EditorLevelScreenPorts } from './screen-controller';

/** The port bags that the level screen's composition makes itself. */
export interface OwnPortBags {
  /**
   * Named by module key and factory, so the type of each bag follows the factory and needs no
   * second description here.
   */
  playFlow: DepsOf<'playFlowModule', 'createEditorPlayFlow'>;
  playReturn: DepsOf<'playReturnModule', 'createEditorPlayReturnController'>;
  missionChipView: DepsOf<'missionChipModule', 'createMissionChipView'>;
  levelScreen: EditorLevelScreenPorts;
}

/**
 * Receives the whole set of modules and reads just its own few. It returns nothing; the
 * controllers are fetched from the holders.
 */
type Stage = (modules: LevelScreenModules) => void;

/** Hands each holder its modules and their ports. A stage that runs twice keeps the first controllers. */
export interface EditorLevelSlotMounter {
  foundation: Stage;
  flows: Stage;
  boardControllers: Stage;
  interactionViews: Stage;
  guides: Stage;
  configBase: Stage;
  configSpecials: Stage;
  recent: Stage;
  /**
   * Takes a single module, as does the screen stage, so it can be mounted without the full set at
   * hand.
   */
  gamepadModal(module: LevelScreenModules['gamepadModalModule']): void;
  screen(module: EditorLevelControllerModules['levelScreenModule']): void;
}

/**
 * Slots are where the controllers end up, and bags are what they are built with. Both are read
 * when a stage runs, not when the mounter is made. The four bags made by the composition have
 * plain names, and those from the shared set begin with an underscore.
 */
export const createEditorLevelSlotMounter = (
  slots: LevelVisitHolders,
  bags: LevelPortBags & OwnPortBags,
): EditorLevelSlotMounter =>
  Object.freeze<EditorLevelSlotMounter>({
    // Equal keys in the two maps bring a module and its bag together, so a renamed key has to
    // change in both. The placement rules have no entry in the second map, as they are mounted
    // without ports.
    foundation: (modules) =>
      slots._editorBoardFoundation.mount(
        {
          placementRules: modules.boardPlacementRulesModule,
          breakView: modules.breakCellModule,
          columnResize: modules.columnResizeModule,
          dropTarget: modules.dropTargetModule,
          gridResize: modules.gridResizeModule,
          tooltipData: modules.blockTooltipDataModule,
          keyboard: modules.panelKeyboardModule,
        },
        {
          breakView: bags._editorBreakViewDeps,
          columnResize: bags._editorColumnResizeDeps,
          dropTarget: bags._editorDropTargetDeps,
          gridResize: bags._editorGridResizeDeps,
          tooltipData: bags._editorTooltipDataDeps,
          keyboard: bags._editorPanelKeyboardDeps,
        },
      ),

    // A mixed group: playReturn and play use bags of the composition, while save uses one from the
    // shared set.
    flows: (modules) =>
      slots._editorLevelFlows.mountControllers(
        { playReturn: modules.playReturnModule, save: modules.saveModule, play: modules.playFlowModule },
        { playReturn: bags.playReturn, save: bags._editorSaveControllerDeps, play: bags.playFlow },
      ),

    boardControllers(modules) {
      // Taken off its holder and called bare, so it must not depend on `this`. Each factory is
      // wrapped in a function, which lets a filled slot be left alone: on a second run neither the
      // factory nor its bag has to be touched.
      const { ensure } = slots._editorLevelBoardControllers;
      ensure('randomPreviews', () =>
        modules.randomPreviewsModule.createEditorRandomPreviews(bags._editorRandomPreviewsDeps),
      );
      // On close this controller is released through its slot, and the closing step does not clear
      // the slot itself.
      ensure('levelSuccessBadges', () =>
        modules.successBadgesModule.createEditorLevelSuccessBadges(bags._editorLevelSuccessBadgesDeps),
      );
      ensure('boardDocument', () =>
        modules.boardDocumentModule.createEditorBoardDocumentController(bags._editorBoardDocumentDeps),
      );
      ensure('placement', () =>
        modules.placementModule.createEditorBoardPlacementController(bags._editorPlacementDeps),
      );
      // The opening resets this history before it draws, and the closing releases it while the
      // level is being deselected.
      ensure('boardHistory', () =>
        modules.boardHistoryModule.createEditorBoardHistory(bags._editorBoardHistoryDeps),
      );
      ensure('gridCellView', () =>
        modules.gridCellModule.createEditorGridCellView(bags._editorGridCellViewDeps),
      );
      ensure('levelOperations', () =>
        modules.levelOperationsModule.createEditorLevelOperations(bags._editorLevelOperationsDeps),
      );
    },

    interactionViews(modules) {
      // Follows the same rule as the board controllers: one name, one factory, and no work for a
      // slot that is already filled.
      const { ensure } = slots._editorLevelInteractionViews;
      ensure('gridInteractionView', () =>
        modules.gridModule.createEditorGridInteractionView(bags._editorGridInteractionDeps),
      );
      ensure('gridPresenter', () =>
        modules.gridPresenterModule.createEditorGridPresenter(bags._editorGridPresenterDeps),
      );
      ensure('levelActionTooltip', () =>
        modules.tooltipModule.createEditorLevelActionTooltipView(bags._editorLevelActionTooltipDeps),
      );
      // Cleared by name on close, like pointerDrag below, so a later visit depends on ensure to
      // make both anew.
      ensure('treeView', () => modules.treeModule.createEditorTreeView(bags._editorTreeViewDeps));
      // The one view in this stage whose ports come from the composition's own bags.
      ensure('missionChipView', () => modules.missionChipModule.createMissionChipView(bags.missionChipView));
      ensure('boardOperations', () =>
        modules.boardOperationsModule.createEditorBoardOperations(bags._editorBoardOperationsDeps),
      );
      ensure('blockTooltip', () =>
        modules.blockTooltipModule.createEditorBlockTooltip(bags._editorBlockTooltipDeps),
      );
      ensure('paletteView', () => modules.paletteModule.createEditorPaletteView(bags._editorPaletteViewDeps));
      ensure('pointerDrag', () =>
        modules.pointerDragModule.createEditorPointerBlockDrag(bags._editorPointerDragDeps),
      );
      ensure('missionAvailability', () =>
        modules.missionAvailabilityModule.createEditorMissionAvailability(
          bags._editorMissionAvailabilityDeps,
        ),
      );
    },

    // The keys speed, variety and time must stay the same in both maps, or a guide would be left
    // without its ports.
    guides: (modules) =>
      slots._editorLevelGuides.mount(
        {
          speed: modules.speedGuideModule,
          variety: modules.varietyGuideModule,
          time: modules.timeGuideModule,
        },
        {
          speed: bags._editorSpeedGuideDeps,
          variety: bags._editorVarietyGuideDeps,
          time: bags._editorTimeGuideDeps,
        },
      ),

    // All six modules have a bag here. The bags of repeats and drag don't follow the naming of the
    // other four, so go by the key and not by the bag's name.
    configBase: (modules) =>
      slots._editorConfigSession.mountBase(
        {
          listeners: modules.configListenersModule,
          repeats: modules.specialRepeatsModule,
          drag: modules.specialDragModule,
          view: modules.configPanelViewModule,
          reader: modules.configPanelReaderModule,
          clipboard: modules.configClipboardModule,
        },
        {
          listeners: bags._editorConfigListenersDeps,
          repeats: bags._cfgSpecialPercentRepeatsDeps,
          drag: bags._cfgSpecialTilePointerDragDeps,
          view: bags._editorConfigPanelViewDeps,
          reader: bags._editorConfigPanelReaderDeps,
          clipboard: bags._editorConfigClipboardDeps,
        },
      ),

    // Adds to the same config session that configBase mounts into. Only percent is given ports;
    // tiles, sliders and actions are handed over as modules alone.
    configSpecials: (modules) =>
      slots._editorConfigSession.mountSpecials(
        {
          percent: modules.specialPercentModule,
          tiles: modules.specialTilesModule,
          sliders: modules.configSlidersModule,
          actions: modules.configActionsModule,
        },
        { percent: bags._specialPercentControlsDeps },
      ),

    // All five go to the recent session in one call. The closing ports later cancel, reset and
    // release them through that same session.
    recent: (modules) =>
      slots._editorRecentSession.mount(
        {
          history: modules.recentHistoryModule,
          cell: modules.recentCellModule,
          view: modules.recentViewModule,
          controller: modules.recentControllerModule,
          hold: modules.recentHoldModule,
        },
        {
          history: bags._editorRecentHistoryDeps,
          cell: bags._editorRecentCellReplacementDeps,
          view: bags._editorRecentPopupViewDeps,
          controller: bags._editorRecentControllerDeps,
          hold: bags._editorRecentPointerHoldDeps,
        },
      ),

    // Held with the worlds' controllers and not in a level holder. Closing a level therefore
    // resets the modal but does not clear it.
    gamepadModal: (module) =>
      slots._editorWorldsControllers.mountGamepadModal(module, bags._editorGamepadModalDeps),
    // Shares its holder with the flows stage but has a mount call of its own. Its bag is the
    // complete set of ports for opening and closing the level screen.
    screen: (module) => slots._editorLevelFlows.mountScreen(module, bags.levelScreen),
  });
