/**
 * Keeps the last chosen card ids in two maps, one by practice level and one by the editor's world
 * and level. Ids are turned into strings on the way in, and lists are copied on the way out, so a
 * caller can change its result without touching the memory.
 */
type Id = string | number | null | undefined;

/** What was chosen last, for as long as the page lives. A card with several copies is listed several times. */
export interface PracticeUpgradeMemory {
  getPractice(level?: unknown): string[];
  rememberPractice(level: unknown, cardIds?: readonly unknown[] | null): void;
  getEditor(worldId: Id, levelId: Id): string[];
  rememberEditor(worldId: Id, levelId: Id, cardIds?: readonly unknown[] | null): void;
  clearEditor(): void;
}

/** A level that exists, whatever was asked for. */
export const clampLevel = (level: unknown, totalLevels: number): number =>
  Math.max(1, Math.min(totalLevels, Math.floor(Number(level)) || 1));

export function createPracticeUpgradeMemory({
  totalLevels,
}: {
  totalLevels(): number;
}): PracticeUpgradeMemory {
  const practice = new Map<string, string[]>();
  const editor = new Map<string, string[]>();

  // With 64 levels, 99 shares the key "64", and 0 or text that is no number falls to "1".
  const practiceKey = (level: unknown) => String(clampLevel(level, totalLevels()));
  // Null and undefined give the same key, as do 5 and "5".
  const editorKey = (worldId: Id, levelId: Id) => `${worldId ?? ''}:${levelId ?? ''}`;
  // Drops null and empty ids but keeps duplicates, since those count the copies.
  const listOf = (cardIds?: readonly unknown[] | null) =>
    (cardIds ?? []).map((id) => String(id ?? '')).filter(Boolean);

  return {
    getPractice: (level) => [...(practice.get(practiceKey(level)) ?? [])],
    rememberPractice: (level, cardIds) => void practice.set(practiceKey(level), listOf(cardIds)),
    getEditor: (worldId, levelId) => [...(editor.get(editorKey(worldId, levelId)) ?? [])],
    rememberEditor: (worldId, levelId, cardIds) =>
      void editor.set(editorKey(worldId, levelId), listOf(cardIds)),
    clearEditor: () => editor.clear(),
  };
}
