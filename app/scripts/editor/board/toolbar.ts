/**
 * Writes a snapshot of the editor's state to the board's toolbar buttons, which are found by id
 * and skipped when absent. Nothing is kept between calls, so the caller passes the whole state
 * each time. A read-only level still allows playing the world, but no undo, redo or block tool.
 */
export interface BoardToolbarState {
  hasLevel: boolean;
  hasBlocks: boolean;
  hasSecret: boolean;
  hasSelection: boolean;
  readOnly: boolean;
  atMinimumLevels: boolean;
  canUndo: boolean;
  canRedo: boolean;
}

const BLOCK_TOOLS = ['clear', 'move-up', 'move-left', 'move-right', 'move-down'];

function deleteTitleKey({ hasSelection, atMinimumLevels }: BoardToolbarState): string {
  // A selection wins over the minimum, so the title speaks of deleting many even when no more
  // levels may go.
  if (hasSelection) return 'editor.recentDeleteMany';
  return atMinimumLevels ? 'editor.minWorldLevels' : 'editor.deleteLevelTitle';
}

export function drawBoardToolbar(
  document: Document,
  state: BoardToolbarState,
  translate: (key: string) => string,
): void {
  const button = (name: string) => document.getElementById(`btn-editor-${name}`);
  const enable = (name: string, enabled: boolean) => button(name)?.toggleAttribute('disabled', !enabled);
  const editable = state.hasLevel && !state.readOnly;

  button('secret-mode')?.classList.toggle('has-secret', state.hasSecret);
  enable('play-world', state.hasLevel);
  enable('undo', !state.readOnly && state.canUndo);
  enable('redo', !state.readOnly && state.canRedo);
  for (const name of BLOCK_TOOLS) enable(name, editable && state.hasBlocks);
  // At the minimum number of levels the button works only with a selection; above it, an editable
  // level is enough.
  enable('delete-level', editable && (state.hasSelection || !state.atMinimumLevels));

  // The key goes along, so that a change of language keeps the right text.
  const key = deleteTitleKey(state);
  const remove = button('delete-level');
  remove?.setAttribute('data-i18n-aria', key);
  remove?.setAttribute('aria-label', translate(key));
}
