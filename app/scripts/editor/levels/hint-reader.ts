/*
 * Looks up a level of the open world and returns its hint as display text. The lookup is handed
 * out separately, for callers that need the level itself.
 */
import { findLevel } from '../document/records';
import type { EditorDocumentSession } from '../document/session';
import type { EditorId, EditorLevel, EditorLevelSettings } from '../document/types';

export interface EditorLevelHintReaderDeps {
  editorDocument: Pick<EditorDocumentSession, 'currentWorld' | 'currentWorldId'>;
  maxLength(): number;
  /** The variant of the level that the screen shows. */
  levelVariant(level: EditorLevel): Pick<EditorLevelSettings, 'hint'> | null | undefined;
  localize(content: unknown): string;
}

export interface EditorLevelHintReader {
  /** Null unless the world is the open one. */
  levelForHint(worldId: EditorId | null, levelId: EditorId): EditorLevel | null;
  /** Empty for a level without a hint. */
  getLevelHint(worldId: EditorId | null, levelId: EditorId): string;
}

export function createEditorLevelHintReader(deps: EditorLevelHintReaderDeps): EditorLevelHintReader {
  function levelForHint(worldId: EditorId | null, levelId: EditorId): EditorLevel | null {
    const { currentWorld, currentWorldId } = deps.editorDocument;
    // Ids are compared as text, so 5 and "5" name the same world.
    return String(worldId) === String(currentWorldId) ? findLevel(currentWorld, levelId) : null;
  }

  return {
    levelForHint,
    getLevelHint(worldId, levelId) {
      const level = levelForHint(worldId, levelId);
      // The variant's hint is localized first, then trimmed, then cut, so spaces at its start do
      // not use up the allowed length.
      return level ? deps.localize(deps.levelVariant(level)?.hint).trim().slice(0, deps.maxLength()) : '';
    },
  };
}
