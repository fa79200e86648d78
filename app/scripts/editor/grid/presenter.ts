/*
 * Collects what the grid has to show for the selected level and hands it to the view as one model.
 * Mode and popup are brought up to date first, even when no grid is on the page; everything after
 * that needs the grid. The normal and the secret layout are never both sent as hints: one mode
 * fills the clue positions, the other the design cells.
 */
import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import type { EditorBoardDocument } from '../document/board-document';
import { levelsOf } from '../document/records';
import type { EditorBoard, EditorId, EditorLevel, EditorWorld } from '../document/types';
import type { EditorGridInteractionView } from './interaction-view';

export interface EditorGridPresenterDeps {
  view(): Pick<EditorGridInteractionView, 'exists' | 'render'> | null;
  syncSecretMode(): void;
  closeRecentPopup(): void;
  currentLevelKey(): EditorId | null;
  boardCells(levelKey: EditorId): EditorBoard;
  currentLevel(): EditorLevel | null;
  currentWorld(): EditorWorld | null;
  levelVariant: EditorBoardDocument['variant'];
  /** The normal layout, also while the secret is edited. */
  variantCells(level: EditorLevel | null): EditorBoard;
  campaignMode(): boolean;
  isSecretMode(): boolean;
  officialLevelDisplayName(world: EditorWorld, level: EditorLevel, index: number): string;
  levelDisplayName(level: EditorLevel, index: number): string;
  clueImageUrl(): string;
  updateHeaderMapWorldTitle(): void;
  /** The keyboard's or the controller's cursor may have lost its cell. */
  renewHighlight(): void;
}

export interface EditorGridPresenter {
  /** Draws the selected level anew. */
  render(): void;
}

export function createEditorGridPresenter(api: EditorGridPresenterDeps): EditorGridPresenter {
  function titleOf(level: EditorLevel): string {
    const world = api.currentWorld();
    // A level that is not in the world's list gives -1, which is raised to 0, so the name
    // functions receive a valid index.
    const index = Math.max(
      0,
      levelsOf(world).findIndex(({ id }) => sameEditorLevelId(id, level.id)),
    );
    return api.campaignMode() && world
      ? api.officialLevelDisplayName(world, level, index)
      : api.levelDisplayName(level, index);
  }

  return {
    render() {
      api.syncSecretMode();
      api.closeRecentPopup();
      const view = api.view();
      if (!view?.exists()) return;

      const levelKey = api.currentLevelKey();
      const level = api.currentLevel();
      const secretMode = api.isSecretMode();
      const showsClues = api.campaignMode() && !secretMode;
      // Stays empty outside a campaign, in secret mode and for a level without a pattern. The clue
      // image is then not asked for either.
      const secretPositions = showsClues ? (api.levelVariant(level)?.secret?.pattern ?? {}) : {};
      api.updateHeaderMapWorldTitle();
      // Without a level the title is empty, and without a key the board is too, so the view still
      // clears what it drew before.
      view.render({
        level,
        levelTitle: level ? titleOf(level) : '',
        cells: levelKey === null ? {} : api.boardCells(levelKey),
        secretMode,
        secretPositions,
        designCells: secretMode ? api.variantCells(level) : {},
        clueImageUrl: Object.keys(secretPositions).length > 0 ? api.clueImageUrl() : '',
      });
      // Has to follow the drawing, because the highlight is set on the cells as they now stand.
      api.renewHighlight();
    },
  };
}
