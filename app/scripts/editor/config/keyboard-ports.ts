/*
 * Translates what the level screen's shortcuts need into calls on the editor's runtime, so the key
 * handling depends on a small interface only. Navigation, grid and gamepad helper are fetched at
 * each call, which lets them be mounted, replaced or absent between two keys. Where one is absent,
 * the answer is that nothing was handled or selected.
 */
import type { EditorLetGo } from '../controls/let-go';
import type { EditorId, EditorLevelSelection } from '../document/types';
import type { EditorConfigRuntimePorts } from './composition-ports';

/** What the level screen's shortcuts ask and do. */
export interface EditorPanelKeyboardPorts {
  document: Document;
  isCampaignMode(): boolean;
  /** A game is on, and the keys are its own. */
  isGameplayBlocked(): boolean;
  isBackActionKey(event: KeyboardEvent): boolean;
  toggleSecretMode(): void;
  save(): unknown;
  currentSelection(): EditorLevelSelection | null;
  playLevel(worldId: EditorId | null, levelId: EditorId): unknown;
  navigateLevel(delta: number): boolean;
  openCampaignWorld(worldNumber: number): boolean;
  cycleTab(delta: number): void;
  /** Offers the key to the navigation of the panels; answers whether that took it. */
  navigateEditor(event: KeyboardEvent): boolean;
  /** Null without a selection, else whether it moved. */
  moveBoardSelection(rows: number, columns: number): boolean | null;
  letGo: EditorLetGo;
  /** Both answer whether there was a selection. */
  clearBoardSelection(): boolean;
  deleteBoardSelection(): boolean;
}

export function createEditorPanelKeyboardRuntimePorts(
  api: EditorConfigRuntimePorts,
  letGo: EditorLetGo,
): EditorPanelKeyboardPorts {
  const navigation = () => api._editorPanelNavigation;
  const grid = () => api._editorLevelInteractionViews.gridInteractionView;

  return {
    document: api.document,
    isCampaignMode: () => api._editorMode.campaign,
    // One of the four states is enough. A paused game and a finished level waiting for the space
    // key still own the keyboard.
    isGameplayBlocked: () =>
      api._editorMode.playtest ||
      api._runMode.running ||
      api._runMode.paused ||
      api._levelCompletionState.waitingForSpace,
    isBackActionKey: (event) => api._isBackActionKey(event),
    toggleSecretMode: () => api._editorToggleSecretMode(),
    save: () => api._editorSave(),
    // Without a current world the answer is null, even if the navigation still holds a level.
    currentSelection: () => (api._editorDocument.currentWorld ? navigation().currentLevel : null),
    playLevel: (worldId, levelId) => api._editorPlayLevel(worldId, levelId),
    navigateLevel(delta) {
      const hasMoved = navigation().navigateLevel(delta);
      // Comes after the move, so the highlight is renewed for the level then shown. It also runs
      // when the move was refused, and the result returned is still that of the move.
      api._editorExtraControllers.gamepadPanelNavigation?.renewHighlight();
      return hasMoved;
    },
    openCampaignWorld: (worldNumber) => navigation().openCampaignWorldByNumber(worldNumber),
    cycleTab: (delta) => navigation().cycleTab(delta),
    navigateEditor: (event) =>
      api._editorExtraControllers.gamepadPanelNavigation?.handleKeyboard(event) ?? false,
    // A missing grid gives null, as a missing selection does; false is kept for a selection that
    // could not move.
    moveBoardSelection: (rows, columns) => grid()?.moveSelection(rows, columns) ?? null,
    letGo,
    clearBoardSelection: () => grid()?.clearSelection() ?? false,
    deleteBoardSelection: () => grid()?.deleteSelection() ?? false,
  };
}
