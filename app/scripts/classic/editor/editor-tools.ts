/*
 * Connects the overlay's controls to the draft, the dialog and the level store. Clicks are caught
 * once on the root and told apart by the button's data attributes; tool clicks and keyboard
 * shortcuts meet in one function, which ends running gestures before it acts. Edits pass through
 * an undo step and end in a redraw. Publishing, exporting and testing first commit the typed
 * settings, and don't go ahead if that fails.
 */
import type { ClassicCampaign, ClassicStart } from '../../rules/classic/campaign-file';
import type { ClassicLevelStore } from '../level-store';
import { installBoardPainting } from './board-painting';
import { exportCampaign, forgetLocalCopy, importCampaign, publishCampaign } from './campaign-transfer';
import type { EditorDesk } from './editor-desk';
import { installEditorKeys } from './editor-keys';
import type { EditorTool } from './editor-view';
import { installParameterInputs } from './parameter-inputs';

export interface EditorToolsDeps {
  levelStore: ClassicLevelStore;
  /** What a world is restored from. */
  shipped: ClassicCampaign;
  close(): unknown;
  /**
   * The start counts world and level from 1, unlike the selection.
   */
  testPlay(start: ClassicStart): void;
}

export interface EditorTools {
  /** True when nothing is left unpublished. */
  publish(): Promise<boolean>;
  /** Ends a paint stroke and lets go of a stepper. */
  endGestures(): void;
}

/** Makes every control of the overlay do its work. */
export function installEditorTools(desk: EditorDesk, deps: EditorToolsDeps): EditorTools {
  const { view, draft, copy, signal } = desk;
  const { selection } = draft;
  const chooser = view.find<HTMLInputElement>('.ce-import');
  const endStroke = installBoardPainting(desk);
  const { commitSettings, endHold } = installParameterInputs(desk);

  function endGestures(): void {
    endHold();
    endStroke();
  }

  // The checks run left to right, so settings are committed only for an administrator with no save
  // running. Any failed check resolves to false.
  const publish = async () =>
    !desk.isSaving && desk.isAdmin() && commitSettings() && publishCampaign(desk, deps.levelStore);

  function testPlay(world: number, level: number): void {
    if (commitSettings()) deps.testPlay({ world: world + 1, level: level + 1 });
  }

  // For acts that must not add an undo step, such as selecting or undoing.
  function drawn(act: () => void): void {
    act();
    desk.draw();
  }

  // The overlay may close or the rights may go while the dialog is open, so both are checked again
  // after the wait. The acts given here call draft.change, not desk.change, because drawn already
  // redraws.
  async function confirm(title: string, message: string, act: () => void, { primary = false } = {}) {
    const answer = await desk.dialog.ask({
      owner: view.root,
      title,
      message,
      closeLabel: copy.cancel,
      choices: [
        { value: 'cancel', label: copy.cancel },
        { value: 'confirm', label: title, primary, danger: !primary },
      ],
    });
    if (answer === 'confirm' && !signal.aborted && desk.isAdmin()) drawn(act);
  }

  function discard(): void {
    draft.discard();
    forgetLocalCopy(desk.window);
  }

  const restoreWorld = () => draft.change(() => draft.restoreWorld(deps.shipped));

  // The Record type demands an entry for each tool, so a new one can't be left without an action.
  const tools: Record<EditorTool, () => unknown> = {
    add: () => desk.change(draft.addLevel),
    up: () => desk.change(() => draft.moveLevel(-1)),
    down: () => desk.change(() => draft.moveLevel(1)),
    restore: () => confirm(copy.restore, copy.confirmRestore, restoreWorld, { primary: true }),
    discard: () => confirm(copy.discardChanges, copy.confirmDiscard, discard),
    save: publish,
    undo: () => drawn(draft.undo),
    redo: () => drawn(draft.redo),
    clear: () => confirm(copy.clear, copy.confirmClear, () => draft.change(draft.clearBoard)),
    remove: () => confirm(copy.remove, copy.confirmRemove, () => draft.change(draft.removeLevel)),
    // Only opens the file chooser; the import starts when its change event fires.
    import: () => chooser.click(),
    dat: () => commitSettings() && exportCampaign(desk),
    play: () => testPlay(selection.world, selection.level),
    close: deps.close,
  };

  // Shortcuts arrive here without passing onClick, so the administrator check is repeated.
  function use(tool: EditorTool): void {
    if (!desk.isAdmin()) return;
    endGestures();
    tools[tool]();
  }

  const select = (chosen: Partial<typeof selection>) => drawn(() => Object.assign(selection, chosen));

  function onClick(event: MouseEvent): void {
    event.stopPropagation();
    const button = (event.target as Element).closest('button');
    // A button that still has the focus may be dimmed with aria-disabled alone and would then
    // still send clicks.
    if (!button || button.matches(':disabled, [aria-disabled="true"]') || !desk.isAdmin()) return;
    const { ce, world, level, tile, playWorld, spawnColumn } = button.dataset;
    // These values are strings, so "0" counts as present and the first world or level can be
    // chosen. Board cells carry a tile number too; the palette check keeps a click on them from
    // changing the selected tile.
    if (ce) use(ce as EditorTool);
    else if (world) select({ world: Number(world), level: 0 });
    else if (level) select({ level: Number(level) });
    else if (playWorld) testPlay(Number(playWorld), 0);
    else if (spawnColumn) desk.change(() => draft.setParameter('spawnColumn', Number(spawnColumn)));
    else if (button.closest('.ce-palette')) select({ tile: Number(tile) });
  }

  view.root.addEventListener('click', onClick, { signal });
  chooser.addEventListener('change', () => importCampaign(desk, chooser), { signal });
  installEditorKeys(desk, use);
  return { publish, endGestures };
}
