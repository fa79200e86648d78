import { MIN_BOARD_COLS } from '../../../rules/board-tuning';
import type { EditorInterruption } from './interruption';
import type { EditorBoardConfigRuntimeComposition } from './ports';
import type { EditorScreensRuntimeComposition } from './screens-composition';

type LoadedEditor = EditorBoardConfigRuntimeComposition &
  EditorScreensRuntimeComposition &
  EditorInterruption;

/** They draw or change something of a visit. */
const COMMANDS = [
  '_clearEditorGamepadTooltip',
  '_closeEditorAddLevelTutorial',
  '_cwCloseColorPalette',
  '_editorEndVisualDrag',
  '_editorMarkDirty',
  '_editorRemoveBlock',
  '_editorRenumberLevels',
  '_editorScheduleResizeCells',
  '_editorSelectLevel',
  '_editorSetColsFromUI',
  '_editorSetLastDragged',
  '_editorSwitchTab',
  '_editorSyncEditScopeButton',
  '_editorSyncSecretMode',
  '_ensureEditorRandomPreviewAnimation',
  '_hideEditorBlockTooltip',
  '_interruptEditor',
  '_readConfigPanel',
  '_releaseEditorTutorial',
  '_renderConfigPanel',
  '_renderEditorLevels',
  '_renderEditorTutorialStep',
  '_renderWorldCards',
  '_returnToEditor',
  '_showEditorBlockTooltip',
  '_syncCwAssetHoverLabels',
  'initEditorPalette',
] as const satisfies readonly (keyof LoadedEditor)[];

/** They answer whether something is so, or was done. */
const QUESTIONS = [
  '_cwColorPaletteIsOpen',
  '_cwMoveColorPaletteFocus',
  '_editorEnsureWorldsGamepadFocus',
  '_editorIsReadOnly',
  '_editorLetGo',
  '_editorOpenRecentPopup',
  '_editorRemoveEmbeddedObject',
  '_editorTutorialIsOpen',
  '_handleEditorRecentGamepadInput',
  '_scheduleEditorGamepadTooltip',
] as const satisfies readonly (keyof LoadedEditor)[];

/** They answer a thing of the open level, or null. */
const LOOKUPS = [
  '_cfgGetCurrentLevel',
  '_editorBlockTooltipData',
  '_editorCurrentLevelKey',
  '_editorRecentGamepadTargetCell',
] as const satisfies readonly (keyof LoadedEditor)[];

/** What the game may ask of the editor without making it load. */
export type EditorOperations = Pick<
  LoadedEditor,
  | (typeof COMMANDS | typeof QUESTIONS | typeof LOOKUPS)[number]
  | '_cfgActiveSpecialIds'
  | '_cfgSpecialPercentsForLevel'
  | '_editorBoardCells'
  | '_editorLevelVariant'
  | '_editorMinColsForCurrentCells'
  | '_editorMissionArray'
  | '_editorNavigableRow'
>;

const answering = <Name extends string, Answer>(names: readonly Name[], answer: Answer) =>
  Object.fromEntries(names.map((name) => [name, () => answer])) as Record<Name, () => Answer>;

/** The answers of an editor that has never been opened: there is no world, no level and no view. */
export const CLOSED_EDITOR: EditorOperations = {
  ...answering(COMMANDS, undefined),
  ...answering(QUESTIONS, false),
  ...answering(LOOKUPS, null),
  _cfgActiveSpecialIds: () => [],
  _cfgSpecialPercentsForLevel: () => ({}),
  _editorBoardCells: () => ({}),
  _editorLevelVariant: (level) => level,
  _editorMinColsForCurrentCells: () => MIN_BOARD_COLS,
  _editorMissionArray: () => [],
  _editorNavigableRow: (row) => row,
};

export const EDITOR_OPERATIONS = Object.keys(CLOSED_EDITOR) as readonly (keyof EditorOperations)[];
