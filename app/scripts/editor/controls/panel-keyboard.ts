/*
 * Turns a key press on the level screen into at most one action by offering it in a fixed order:
 * to an open asset picker, the focus navigation, a field being typed in, the back action and last
 * the shortcuts. The first that applies ends the search, so the order decides what a key means.
 * Nothing is handled while gameplay is blocked or one of the listed dialogs is open.
 */
import { consumeKey, hasModifier } from '../../runtime/dialog-keys';
import { isLevelScreenShown } from '../../runtime/start-screen';
import type { EditorPanelKeyboardPorts } from '../config/keyboard-ports';
import { enclosing } from '../events';
import { closeAssetPicker, findOne, openAssetPicker } from './elements';

export type EditorPanelKeyboardHandler = (event: KeyboardEvent) => void;

const editorKeys = new Set(['Enter', 'F5', 'ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight']);
/** Swallowed even where they mean nothing, so that the game behind the editor never sees them. */
const gameplayKeys = new Set(['Delete', ...' asdwpbxmgASDWPBXMG0123456789']);

/** While one of these is open, the keys are its own. */
const DIALOGS = [
  '#mission-wizard.mw-active',
  '#editor-notice-dialog.open',
  '#editor-delete-level-dialog.open',
  '#editor-publish-world-dialog.open',
  '#editor-exit-dialog.open',
  '#editor-json-import-dialog.open',
  '#create-world-modal.active',
].join();

const FIELDS = 'input, textarea, select, [contenteditable="true"]';

/** The level screen's shortcuts. */
export function createEditorPanelKeyboardHandler(
  ports: EditorPanelKeyboardPorts,
): EditorPanelKeyboardHandler {
  const { document } = ports;
  // Null for a button that is missing or disabled, so a shortcut does nothing where its button
  // could not be pressed.
  const enabledButton = (id: string) => findOne(document, `#${id}:not(:disabled)`);

  const isListening = () =>
    isLevelScreenShown(document) && !ports.isGameplayBlocked() && !findOne(document, DIALOGS);

  function playSelectedLevel(): void {
    ports.letGo();
    const selection = ports.currentSelection();
    if (selection) ports.playLevel(selection.worldId, selection.levelId);
  }

  function runShortcut(event: KeyboardEvent): void {
    const { key } = event;
    const plain = !hasModifier(event);
    // A selection keeps its arrow even when it can't move.
    const goesToSelection = (rows: number, columns: number) =>
      plain && ports.moveBoardSelection(rows, columns) !== null;

    switch (key) {
      case 'Delete':
        // The board's selection goes first, and the level's delete button is pressed only if that
        // deleted nothing. Repeats of a held key are ignored, or they could go on from the
        // selection to the level.
        if (plain && !event.repeat && !ports.deleteBoardSelection())
          enabledButton('btn-editor-delete-level')?.click();
        break;
      case 's':
      case 'S':
        if (plain && !event.repeat && ports.isCampaignMode()) ports.toggleSecretMode();
        break;
      case 'g':
      case 'G':
        if (plain && enabledButton('btn-editor-save')) ports.save();
        break;
      case 'Enter':
      case 'F5':
        playSelectedLevel();
        break;
      case 'ArrowUp':
      case 'ArrowDown': {
        const delta = key === 'ArrowUp' ? -1 : 1;
        if (!goesToSelection(delta, 0)) ports.navigateLevel(delta);
        break;
      }
      case 'ArrowLeft':
      case 'ArrowRight': {
        const delta = key === 'ArrowLeft' ? -1 : 1;
        if (!goesToSelection(0, delta)) ports.cycleTab(delta);
        break;
      }
      default:
        // The digits 0 and 9 are swallowed without effect.
        if (/^[1-8]$/.test(key) && ports.isCampaignMode()) ports.openCampaignWorld(Number(key));
    }
  }

  return function handleEditorPanelKeyboard(event) {
    if (!isListening()) return;
    const picker = openAssetPicker(document);
    if (picker) {
      // All other keys are its own. This one closes it, wherever the focus has gone to.
      if (ports.isBackActionKey(event)) {
        consumeKey(event);
        closeAssetPicker(picker);
      }
      return;
    }
    // Asked before the check for fields, so navigation also gets keys pressed inside one.
    if (ports.navigateEditor(event)) {
      consumeKey(event);
      return;
    }
    // A field keeps its letters and arrows, while F5 still plays the level.
    if (event.key !== 'F5' && enclosing(event.target, FIELDS)) return;
    if (ports.isBackActionKey(event)) {
      consumeKey(event);
      // One press undoes one thing: what the pointer holds is put back first, then the selection
      // is cleared, and only with neither is the button pressed.
      if (!ports.letGo() && !ports.clearBoardSelection()) enabledButton('btn-editor-volver')?.click();
    } else if (editorKeys.has(event.key) || gameplayKeys.has(event.key)) {
      consumeKey(event);
      runShortcut(event);
    }
  };
}
