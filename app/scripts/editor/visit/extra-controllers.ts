// Loads with the game, long before the editor does: take nothing but types from the editor here.
import type { createEditorBoardCommands } from '../board/commands';
import type { editorLevelHasSecret } from '../board/level-secret';
import type { createEditorSecretModeController } from '../board/secret-mode';
import type {
  createEditorLevelHintDialog,
  EditorLevelHintDialog,
  EditorLevelHintDialogPorts,
} from '../config/hint-dialog';
import type { createEditorGamepadPanelNavigation } from '../controls/gamepad-panel-navigation';
import type { createEditorBoardDragView } from '../drag/drag-view';
import type { createEditorBoardHoverController } from '../drag/hover-controller';
import type { createEditorColumnHandlesController } from '../grid/column-handles';
import type { createEditorSliderFeedback } from '../guides/slider-feedback';
import type { createEditorHeaderMapView } from '../panel/header-map-view';
import type { createEditorExitDialogController } from './exit-dialog';

/** What makes each controller. */
interface Factories {
  gamepadPanelNavigation: typeof createEditorGamepadPanelNavigation;
  sliderFeedback: typeof createEditorSliderFeedback;
  secretSession: typeof createEditorSecretModeController;
  boardCommands: typeof createEditorBoardCommands;
  boardHoverController: typeof createEditorBoardHoverController;
  boardDragView: typeof createEditorBoardDragView;
  columnHandles: typeof createEditorColumnHandlesController;
  levelHintDialog: typeof createEditorLevelHintDialog;
  headerMapView: typeof createEditorHeaderMapView;
  exitDialog: typeof createEditorExitDialogController;
}

/**
 * Taken from the factory itself, so a change to its first parameter reaches the `mount` signatures
 * below without a second type to keep in step.
 */
type PortsOf<Name extends keyof Factories> = Parameters<Factories[Name]>[0];

/** Null until a visit makes them. */
export type EditorExtraReferences = { [Name in keyof Factories]: ReturnType<Factories[Name]> | null } & {
  /**
   * The function itself, not something made from it. It arrives with the board commands in
   * `mountBoard` and goes when they are cleared.
   */
  levelHasSecretRule: typeof editorLevelHasSecret | null;
  /**
   * Kept because the dialog is made later than `mountConfig`, at the first `ensureLevelHintDialog`
   * that finds it missing.
   */
  levelHintDialogFactory: Factories['levelHintDialog'] | null;
};

/** Holds the smaller controllers of one visit to the level screen. Each `mount` makes only what is missing. */
export interface EditorLevelExtraControllers extends EditorExtraReferences {
  mountFoundation(
    modules: {
      secretModeModule: { createEditorSecretModeController: Factories['secretSession'] };
      columnHandlesModule: { createEditorColumnHandlesController: Factories['columnHandles'] };
      boardHoverModule: { createEditorBoardHoverController: Factories['boardHoverController'] };
      exitDialogModule: { createEditorExitDialogController: Factories['exitDialog'] };
    },
    ports: {
      secretSession: PortsOf<'secretSession'>;
      columnHandles: PortsOf<'columnHandles'>;
      boardHover: PortsOf<'boardHoverController'>;
      exitDialog: PortsOf<'exitDialog'>;
    },
  ): void;
  /**
   * Only the slider feedback gets its ports here. Those of the hint dialog come with
   * `ensureLevelHintDialog`.
   */
  mountConfig(
    modules: {
      sliderModule: { createEditorSliderFeedback: Factories['sliderFeedback'] };
      hintDialogModule: { createEditorLevelHintDialog: Factories['levelHintDialog'] };
    },
    ports: { sliderFeedback: PortsOf<'sliderFeedback'> },
  ): void;
  mountBoard(
    modules: {
      boardDragModule: { createEditorBoardDragView: Factories['boardDragView'] };
      boardCommandsModule: { createEditorBoardCommands: Factories['boardCommands'] };
      levelSecretModule: { editorLevelHasSecret: typeof editorLevelHasSecret };
    },
    ports: { boardDrag: PortsOf<'boardDragView'>; boardCommands: PortsOf<'boardCommands'> },
  ): void;
  mountHeader(
    module: { createEditorHeaderMapView: Factories['headerMapView'] },
    ports: PortsOf<'headerMapView'>,
  ): void;
  mountGamepadPanel(
    module: { createEditorGamepadPanelNavigation: Factories['gamepadPanelNavigation'] },
    ports: PortsOf<'gamepadPanelNavigation'>,
  ): void;
  /** Null outside a visit. */
  ensureLevelHintDialog(ports: EditorLevelHintDialogPorts): EditorLevelHintDialog | null;
  /** Releases one of them and forgets it. */
  clear(name: keyof EditorExtraReferences): void;
}

/**
 * For references that need no step of their own before `clear` sets them to null.
 */
const nothing = (): void => {};

/** What has to happen before each reference is dropped. */
const RELEASES: Record<keyof EditorExtraReferences, (held: EditorExtraReferences) => void> = {
  // The optional calls here and below let `clear` be used on a reference that is already null, so
  // clearing twice does no harm.
  gamepadPanelNavigation: (held) => held.gamepadPanelNavigation?.reset(),
  sliderFeedback: nothing,
  secretSession: (held) => held.secretSession?.release(),
  // `clear` sets only the named reference to null, so the rule that `mountBoard` stored beside the
  // commands has to be dropped here.
  boardCommands(held) {
    held.boardCommands?.release();
    held.levelHasSecretRule = null;
  },
  levelHasSecretRule: nothing,
  boardHoverController: (held) => held.boardHoverController?.release(),
  boardDragView: (held) => held.boardDragView?.release(),
  columnHandles: (held) => held.columnHandles?.release(),
  // The factory goes too. If it stayed, a late `ensureLevelHintDialog` would build a new dialog
  // after this one was destroyed; without it the call returns null until the next `mountConfig`.
  levelHintDialog(held) {
    held.levelHintDialog?.destroy();
    held.levelHintDialogFactory = null;
  },
  levelHintDialogFactory: nothing,
  headerMapView: nothing,
  exitDialog: (held) => held.exitDialog?.close(),
};

/**
 * The methods work on `held`, the very object that is returned, and not on `this`. They can be
 * passed around on their own, and whoever reads a field sees what the latest `mount` or `clear`
 * left there.
 */
export function createEditorLevelExtraControllers(): EditorLevelExtraControllers {
  const held: EditorLevelExtraControllers = {
    gamepadPanelNavigation: null,
    sliderFeedback: null,
    secretSession: null,
    boardCommands: null,
    levelHasSecretRule: null,
    boardHoverController: null,
    boardDragView: null,
    columnHandles: null,
    levelHintDialog: null,
    levelHintDialogFactory: null,
    headerMapView: null,
    exitDialog: null,

    mountFoundation(modules, ports) {
      // `??=` skips its right side while something is held, so a second mount neither calls the
      // factory nor takes the new ports. Other ports need a `clear` first.
      held.secretSession ??= modules.secretModeModule.createEditorSecretModeController(ports.secretSession);
      held.columnHandles ??= modules.columnHandlesModule.createEditorColumnHandlesController(
        ports.columnHandles,
      );
      held.boardHoverController ??= modules.boardHoverModule.createEditorBoardHoverController(
        ports.boardHover,
      );
      held.exitDialog ??= modules.exitDialogModule.createEditorExitDialogController(ports.exitDialog);
    },

    mountConfig({ sliderModule, hintDialogModule }, ports) {
      held.sliderFeedback ??= sliderModule.createEditorSliderFeedback(ports.sliderFeedback);
      // Set on each mount, even when a dialog exists. That dialog stays as it is, and the factory
      // serves only the next one.
      held.levelHintDialogFactory = hintDialogModule.createEditorLevelHintDialog;
    },

    mountBoard({ boardDragModule, boardCommandsModule, levelSecretModule }, ports) {
      held.boardDragView ??= boardDragModule.createEditorBoardDragView(ports.boardDrag);
      held.boardCommands ??= boardCommandsModule.createEditorBoardCommands(ports.boardCommands);
      held.levelHasSecretRule = levelSecretModule.editorLevelHasSecret;
    },

    mountHeader(module, ports) {
      held.headerMapView ??= module.createEditorHeaderMapView(ports);
    },

    mountGamepadPanel(module, ports) {
      held.gamepadPanelNavigation ??= module.createEditorGamepadPanelNavigation(ports);
    },

    ensureLevelHintDialog(ports) {
      // A held dialog is returned and the new ports are ignored. With a factory but no dialog, one
      // is made and kept. With neither, the result is null and the place stays empty, so the same
      // call succeeds after `mountConfig`.
      held.levelHintDialog ??= held.levelHintDialogFactory?.(ports) ?? null;
      return held.levelHintDialog;
    },

    clear(name) {
      // A plain lookup would also find names inherited from `Object.prototype`, such as
      // 'constructor'. The check comes first, so an unknown name changes nothing.
      if (!Object.hasOwn(RELEASES, name)) throw new Error(`Unknown editor helper: ${name}`);
      // The release step reads the reference through `held`, so it has to run before the null is
      // written. If it throws, the reference is still there.
      RELEASES[name](held);
      held[name] = null;
    },
  };
  // Sealed and not frozen: the fields must stay writable for `mount` and `clear`, while none can
  // be added or removed.
  return Object.seal(held);
}
