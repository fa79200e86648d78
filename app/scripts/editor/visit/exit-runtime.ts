import type { EditorDeleteDialog } from '../worlds/delete-dialog';
import type { WorldScreenModules } from '../worlds/modules';
import type { EditorExitDialogController, ExitAction } from './exit-dialog';

export interface EditorExitRuntimePorts {
  document: Document;
  invalidateEntry(): void;
  takeScreen(): { close(): void } | null | undefined;
  /** Ends a visit whose screen was never made. */
  releasePartialVisit(): void;
  hasWorldsLifecycle(): boolean;
  releaseStyles(): void;
  isSaving(): boolean;
  isDirty(): boolean;
  ensureDialogs(): unknown;
  exitDialog(): Pick<EditorExitDialogController, 'open' | 'close' | 'handleKeydown'> | null;
  deleteDialog(): Pick<EditorDeleteDialog, 'handleKeydown'> | null;
  dialogsView(): Pick<WorldScreenModules['sessionDialogs'], 'handleEditorSessionDialogBack'> | null;
  isBackKey(event: KeyboardEvent): boolean;
  /** As declined. */
  closePublish(): void;
  closeDelete(): void;
}

/** The ways out of the level screen. None but `closeNow` does anything while a save is under way. */
export interface EditorExitRuntime {
  /** Without asking. */
  closeNow(): void;
  openDialog(action?: ExitAction): void;
  /** Runs the action now when nothing is unsaved, else asks first. */
  resolveUnsavedBefore(action: ExitAction): void;
  /** The level screen's back action. */
  close(): void;
  closeDialog(): void;
  /** True when the key has closed a dialog. */
  handleBack(event: KeyboardEvent): boolean;
  handleKeydown(event: KeyboardEvent): void;
  handleDeleteKeydown(event: KeyboardEvent): void;
}

export function createEditorExitRuntime(ports: EditorExitRuntimePorts): EditorExitRuntime {
  const closeDialog = () => ports.exitDialog()?.close();

  function closeNow(): void {
    ports.invalidateEntry();
    const screen = ports.takeScreen();
    if (screen) {
      screen.close();
      return;
    }
    ports.releasePartialVisit();
    if (!ports.hasWorldsLifecycle()) ports.releaseStyles();
  }

  function openDialog(action: ExitAction = closeNow): void {
    if (ports.isSaving()) return;
    ports.ensureDialogs();
    ports.exitDialog()?.open(action);
  }

  function resolveUnsavedBefore(action: ExitAction): void {
    if (ports.isSaving()) return;
    if (ports.isDirty()) openDialog(action);
    else action();
  }

  return Object.freeze<EditorExitRuntime>({
    closeNow,
    openDialog,
    resolveUnsavedBefore,
    close: () => resolveUnsavedBefore(closeNow),
    closeDialog,
    handleBack: (event) =>
      ports.dialogsView()?.handleEditorSessionDialogBack(ports.document, event, {
        isBackKey: ports.isBackKey,
        closePublish: ports.closePublish,
        closeDelete: ports.closeDelete,
        closeExit: closeDialog,
      }) ?? false,
    handleKeydown: (event) => ports.exitDialog()?.handleKeydown(event),
    handleDeleteKeydown: (event) => ports.deleteDialog()?.handleKeydown(event),
  });
}
