import type { EditorId } from '../document/types';
import { ANSWER_LIMIT_MS, type FetchWorlds, refusalError, refusalTextKey, worldUrl } from './world-requests';

const NOT_FOUND = 404;

interface WorldDeleteDialog {
  open(request: {
    titleKey: string;
    bodyKey: string;
    confirmKey: string;
    world: { worldId: string; userId?: string | null };
  }): void;
  /** Answers the token of this deletion. */
  showDeleting(): number;
  isCurrent(token: number): boolean;
  finishDeleting(token: number): unknown;
  showWorldError(token: number, errorKey: string): void;
}

export interface WorldDeleteDeps {
  /** The dialog of the current visit. */
  dialog(): WorldDeleteDialog | null | undefined;
  fetchWorlds: FetchWorlds;
  worldsApi: string;
  /** On the level screen, or in the world dialog. */
  isOpen(worldId: EditorId): boolean;
  /** Drops the world's card. */
  removeWorld(worldId: string): void;
  clearDocument(): void;
  closeDialog(): void;
  worldModalOpen(): boolean;
  closeWorldModal(): void;
  closeLevelEditor(): void;
  reloadWorlds(): unknown;
}

export interface WorldDeleteOperation {
  /** Asks for confirmation. */
  open(worldId: EditorId, userId?: string | null): void;
  /** Answers whether the service has deleted the world. */
  perform(worldId: EditorId): Promise<boolean>;
}

export function createWorldDeleteOperation(deps: WorldDeleteDeps): WorldDeleteOperation {
  return {
    open(worldId, userId) {
      deps.dialog()?.open({
        titleKey: 'editor.deleteWorldTitle',
        bodyKey: 'editor.deleteWorldDialogBody',
        confirmKey: 'editor.deleteWorldConfirm',
        world: { worldId: String(worldId), userId },
      });
    },

    async perform(worldId) {
      const dialog = deps.dialog();
      if (!dialog) return false;
      const token = dialog.showDeleting();
      try {
        const response = await deps.fetchWorlds(worldUrl(deps.worldsApi, worldId), {
          method: 'DELETE',
          answerWithinMs: ANSWER_LIMIT_MS,
        });
        // Gone already: an earlier try may have been answered too late.
        if (!response.ok && response.status !== NOT_FOUND) throw await refusalError('delete-world', response);
      } catch (error) {
        dialog.showWorldError(token, refusalTextKey(error, 'editor.deleteWorldError'));
        return false;
      }
      deps.removeWorld(String(worldId));
      const isAwaited = dialog.isCurrent(token);
      // A match or the lobby has closed the dialog. What else the designer may have opened since stays.
      if (!isAwaited && !deps.isOpen(worldId)) return true;

      deps.clearDocument();
      if (isAwaited) {
        dialog.finishDeleting(token);
        deps.closeDialog();
      }
      if (deps.worldModalOpen()) deps.closeWorldModal();
      deps.closeLevelEditor();
      Promise.resolve(deps.reloadWorlds()).catch(() => {});
      return true;
    },
  };
}
