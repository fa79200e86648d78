/** The level that a playtest came from. */
export interface EditorPlayContext {
  worldId: string | number;
  levelId: string | number;
}

/** What the editor is being used for. Lives as long as the runtime instance. */
export interface EditorMode {
  /** It edits the official campaign. */
  campaign: boolean;
  campaignWorldNum: number | null;
  /** A level of the editor is being played. */
  playtest: boolean;
  playContext: EditorPlayContext | null;
  reset(): void;
}

const unused = () => ({ campaign: false, campaignWorldNum: null, playtest: false, playContext: null });

export function createEditorModeState(): EditorMode {
  const mode: EditorMode = { ...unused(), reset: () => void Object.assign(mode, unused()) };
  return mode;
}
