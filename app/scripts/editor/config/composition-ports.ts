/*
 * Describes, in types alone, what the configuration tab needs from the rest of the editor. The
 * members are page services, holders of live state, and operations on the level, its history and
 * its tooltips. The holders are objects whose fields change while the editor runs, so code has to
 * go through the holder each time instead of keeping a field's value. This also lets the
 * configuration be composed before the controllers in those holders exist.
 */
import type { BlockType } from '../../game/board/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import type { PanelMission } from '../../game/stage/mission-panel/mission-panel-types';
import type { EditorMode } from '../../runtime/editor-mode-state';
import type { LogicalViewport } from '../../runtime/logical-viewport';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { EditorGamepadPanelNavigation } from '../controls/gamepad-panel-navigation';
import type { EditorDocumentSession } from '../document/session';
import type { DesignMode, EditorId, EditorLevel, EditorLevelSettings } from '../document/types';
import type { EditorGridSelectionOperations } from '../grid/selection-contract';
import type { EditorMissionAvailability } from '../missions/availability';
import type { MissionChipView } from '../missions/chip-view';
import type { EditorConsistencyControllerApi } from '../missions/consistency-controller';
import type { EditorMissionModeController } from '../missions/mode-controller';
import type { EditorPanelNavigation } from '../panel/navigation';
import type { EditorConfigModelDeps } from './model';
import type { ConfigPanelMembers } from './panel-session';
import type { SliderGuide } from './sliders';

/** A member of a holder: there only while the level screen is. */
type Held<Member> = Member | null | undefined;

/** What the configuration takes from the editor. Apart from the page itself, everything is read when it is used. */
export interface EditorConfigRuntimePorts
  extends EditorConfigModelDeps,
    Pick<LogicalViewport, 'rectToRenderedBodyRect' | 'clientToRenderedBodyPoint'>,
    Pick<BlockPreviewMarkup, 'tLabel' | 'fixedObstacleLabel' | 'blockPreviewMarkupForType'>,
    Pick<EditorConsistencyControllerApi, 'showOverlay' | 'hideOverlay'> {
  document: Document;
  window: RuntimeWindow;
  /**
   * Only `now` is asked for, so any clock with that method will do.
   */
  performance: Pick<Performance, 'now'>;
  /**
   * Narrow enough for the browser's local storage or a simple replacement with these two methods.
   */
  persistentStore: Pick<Storage, 'getItem' | 'setItem'>;
  t(key: string): string;
  formatSpawnPercent(value: number): string;
  setSliderVisual(slider: HTMLInputElement): void;
  _missionPairLabel(mission: PanelMission): string;
  _levelDisplayName: EditorConsistencyControllerApi['levelName'];
  _officialLevelDisplayName: EditorConsistencyControllerApi['officialLevelName'];
  _isBackActionKey(event: KeyboardEvent): boolean;

  _runMode: { running: boolean; paused: boolean };
  _levelCompletionState: { waitingForSpace: boolean };
  _editorMode: Pick<EditorMode, 'campaign' | 'playtest'>;
  /**
   * The opened world can be replaced as a whole, for example when a snapshot is restored, so a
   * world read earlier may no longer be the current one.
   */
  _editorDocument: Pick<EditorDocumentSession, 'currentWorld'>;
  _editorInteractionState: { visibleCols: number };
  /**
   * Holds the tab's mounted controllers. It is read-only from here: the composition asks its
   * members to act but doesn't set them.
   */
  _editorConfigSession: Readonly<ConfigPanelMembers>;
  /**
   * Changing the scope directly and resetting are left out, so the configuration can only go
   * through the remaining operations, such as `cycleEditScope`.
   */
  _editorMissionModes: Omit<EditorMissionModeController, 'setEditScope' | 'reset'>;
  /**
   * Selecting a level and releasing the navigation stay outside the configuration's reach.
   */
  _editorPanelNavigation: Omit<EditorPanelNavigation, 'selectLevel' | 'release'>;
  _editorPanelDrag: { release(): boolean; releaseTree(): boolean };
  _editorExtraControllers: {
    gamepadPanelNavigation: Held<Pick<EditorGamepadPanelNavigation, 'handleKeyboard' | 'renewHighlight'>>;
    columnHandles: Held<{ cancel(): boolean }>;
  };
  /**
   * With no `gridResize`, an action meant for after the next paint is dropped, not run at once.
   */
  _editorBoardFoundation: {
    keyboardHandler: Held<(event: KeyboardEvent) => void>;
    gridResize: Held<{ afterPaint(action: () => void): void }>;
  };
  /**
   * These views may themselves be built from dependencies that the composition returns. The holder
   * breaks that circle: it is passed in empty and filled afterwards.
   */
  _editorLevelInteractionViews: {
    missionAvailability: Held<EditorMissionAvailability>;
    missionChipView: Held<MissionChipView>;
    gridInteractionView: Held<EditorGridSelectionOperations>;
    pointerDrag: Held<{ cancel(): boolean }>;
    levelActionTooltip: Held<{ getTarget(): Held<Element> }>;
  };

  /**
   * Null when there is no level to configure.
   */
  _cfgGetCurrentLevel(): EditorLevel | null;
  /**
   * For reading. The mode may be left out, in which case the implementation picks it.
   */
  _editorLevelVariant(level: EditorLevel, mode?: DesignMode): EditorLevel;
  /**
   * For writing: changes to the returned settings are meant to land in the level. The mode is
   * required, so a write has to name its target.
   */
  _editorMutableLevelVariant(level: EditorLevel, mode: DesignMode): EditorLevelSettings;
  /**
   * The modes that an edit applies to. Pasting writes to each of them, so a level may be changed
   * in more than one place at once.
   */
  _editorScopeModes(): DesignMode[];
  _editorIsReadOnly(): boolean;
  _editorApplyReadOnlyState(): void;
  /**
   * Opens a group that `_editorEndHistoryGroup` closes, so the two calls belong together.
   */
  _editorBeginHistoryGroup(): void;
  _editorEndHistoryGroup(): void;
  _editorMarkDirty(): void;
  _editorSave(): unknown;
  _editorPlayLevel(worldId: EditorId | null, levelId: EditorId): unknown;
  _editorToggleSecretMode(): void;
  _editorSyncSecretPalette(): void;
  _editorSetVisibleCols(cols: number, rerender: boolean): void;
  _editorRecentBlockLabel(type: BlockType): string;

  _bindEditorBlockTooltip(element: HTMLElement, type: BlockType, fallbackId: string): void;
  _hideEditorBlockTooltip(options: { immediate: boolean }): void;
  _showEditorLevelActionPortalTooltip(target: HTMLElement): unknown;
  _hideEditorLevelActionPortalTooltip(): void;
  /**
   * The tooltip pairs share the signatures of `SliderGuide`, so speed, variety and time can be
   * handled by the same slider code.
   */
  _showEditorSpeedTooltip: SliderGuide['show'];
  _hideEditorSpeedTooltip: SliderGuide['hide'];
  _showEditorVarietyTooltip: SliderGuide['show'];
  _hideEditorVarietyTooltip: SliderGuide['hide'];
  _showEditorTimeTooltip: SliderGuide['show'];
  _hideEditorTimeTooltip: SliderGuide['hide'];
  _updateEditorVarietyValueLabel(slider?: HTMLInputElement): void;
  _updateEditorSliderWarnings(): void;
}
