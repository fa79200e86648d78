/*
 * Connects the markup of the session dialogs to the handlers of the running visit. ensure() mounts
 * the view and, if it was built just now, binds and translates it; bind() passes clicks and keys
 * on to the ports. Confirming a deletion is the one action decided here, from what the delete
 * dialog holds as pending.
 */
import type { EditorLevelSelection } from '../document/types';
import type { EditorDeleteDialog } from '../worlds/delete-dialog';
import type { EditorSessionDialogHandlers } from './session-dialogs-view';

export type EditorSessionDialogsView = typeof import('./session-dialogs-view');

export interface EditorSessionDialogsPorts extends Omit<EditorSessionDialogHandlers, 'confirmDelete'> {
  readonly document: Document;
  /** The view's module, once a visit has installed it. */
  dialogsView(): EditorSessionDialogsView | null;
  deleteDialog(): Pick<EditorDeleteDialog, 'isBusy' | 'pendingLevel' | 'pendingWorld'> | null;
  deleteWorld(worldId: string, userId?: string | null): unknown;
  deleteLevel(worldId: EditorLevelSelection['worldId'], levelId: EditorLevelSelection['levelId']): unknown;
  applyI18n(): void;
}

export interface EditorSessionDialogsController {
  bind(view: ParentNode): void;
  /** Mounts, binds and translates the dialogs, once in a visit. Null outside one. */
  ensure(): HTMLElement | null;
  confirmDelete(): Promise<void>;
}

export function createEditorSessionDialogsController(
  ports: EditorSessionDialogsPorts,
): EditorSessionDialogsController {
  async function confirmDelete(): Promise<void> {
    const dialog = ports.deleteDialog();
    // Drops a second confirmation while a deletion is running, so the same world is not asked for
    // twice.
    if (dialog?.isBusy()) return;
    const level = dialog?.pendingLevel();
    const world = dialog?.pendingWorld();
    if (world) {
      // The deletion itself closes the dialog, or shows its error there.
      await ports.deleteWorld(world.worldId, world.userId);
      return;
    }
    // The level was read above, so closing cannot lose it. The question goes away before the
    // deletion starts; with nothing pending, closing is all that happens.
    ports.closeDelete();
    if (level) ports.deleteLevel(level.worldId, level.levelId);
  }

  function bind(view: ParentNode): void {
    // Each closure looks its port up when the event comes, not when the view is bound. Before the
    // view is installed there is nothing to bind and the call passes.
    ports.dialogsView()?.bindEditorSessionDialogsView(view, {
      discardExit: () => ports.discardExit(),
      saveExit: () => ports.saveExit(),
      closeExit: () => ports.closeExit(),
      closeDelete: () => ports.closeDelete(),
      focusDelete: (index) => ports.focusDelete(index),
      closePublish: (result) => ports.closePublish(result),
      isBackKey: (event) => ports.isBackKey(event),
      confirmDelete,
    });
  }

  function ensure(): HTMLElement | null {
    const mounted = ports.dialogsView()?.mountEditorSessionDialogsView(ports.document);
    // Binding a root that was already mounted would add the listeners a second time, and one click
    // would then run its handler twice.
    if (mounted?.fresh) {
      bind(mounted.root);
      ports.applyI18n();
    }
    return mounted?.root ?? null;
  }

  return Object.freeze({ bind, ensure, confirmDelete });
}
