import type { AuthoredMission } from '../../game/outcome/types';
import { isRecord } from '../../rules/is-record';
import { _editorCloneJson, levelsOf } from '../document/records';
import type { DesignMode, EditorLevel, EditorLevelSettings, EditorWorld } from '../document/types';
import type { ConsistencyIssue } from '../missions/consistency';
import { missionFieldOf } from '../missions/level-lists';
import { writeSpecials, writeTimeLimit } from './level-writes';
import type { ConfigParams, ConfigSpecials, EditorConfigModel } from './model';

export const CONFIG_CLIPBOARD_TYPES = Object.freeze({
  specials: 'specials',
  params: 'params',
  missions: 'missions',
} as const);

export type ConfigSection = keyof typeof CONFIG_CLIPBOARD_TYPES;

export interface EditorConfigClipboardDeps {
  document: Document;
  storage: Pick<Storage, 'getItem' | 'setItem'>;
  storageKey: string;
  model: Pick<EditorConfigModel, 'normalizeSpecials' | 'normalizeParams' | 'normalizeMissions'>;
  isReadOnly(): boolean;
  getLevel(): EditorLevel | null;
  getWorld(): EditorWorld | null;
  readSpecials(): ConfigSpecials;
  readParams(): ConfigParams;
  readMissions(): AuthoredMission[];
  /** Replaces the list of the current mission mode. */
  storeMissions(level: EditorLevel, missions: AuthoredMission[]): void;
  missionMode(): DesignMode;
  missionsFromPanel(): AuthoredMission[];
  scopeModes(): DesignMode[];
  mutableVariant(level: EditorLevel, mode: DesignMode): EditorLevelSettings;
  levelVariant(level: EditorLevel, mode: DesignMode): EditorLevel;
  missionIssues(level: EditorLevel, levelIndex: number, mode: DesignMode): ConsistencyIssue[];
  secretIssues(variant: EditorLevel, levelIndex: number): ConsistencyIssue[];
  /** Answers whether there was anything to show. */
  showIssues(issues: ConsistencyIssue[]): boolean;
  /**
   * The least variety that a paste of parameters may leave behind.
   */
  requiredStandardCount(): number;
  renderPanel(level: EditorLevel): void;
  markDirty(): void;
}

/** Holds one section of a level's configuration, beyond the end of the visit. */
export interface EditorConfigClipboard {
  set(type: ConfigSection, data: unknown): void;
  matches(type: ConfigSection): boolean;
  /** Enables the one paste button that fits. */
  syncButtons(): void;
  copySpecials(): void;
  /** Refused when a mission or the secret would miss its special. */
  pasteSpecials(): void;
  copyParams(): void;
  /** Keeps the variety that the missions need. */
  pasteParams(): void;
  copyMissions(): void;
  /** Refused when the level can't fulfil them. */
  pasteMissions(): void;
}

interface Clip {
  type: string;
  data: unknown;
}

/**
 * A missing entry, broken JSON and a storage that throws all end as null, which means an empty
 * clipboard.
 */
function loadClip({ storage, storageKey }: EditorConfigClipboardDeps): Clip | null {
  try {
    const stored: unknown = JSON.parse(storage.getItem(storageKey) || 'null');
    // Any type name is let through here. One that names no section simply never matches, so it
    // enables no paste button.
    if (isRecord(stored) && typeof stored.type === 'string' && stored.type && stored.data) {
      return { type: stored.type, data: stored.data };
    }
    // Older versions copied specials only, and stored them bare.
    return stored ? { type: CONFIG_CLIPBOARD_TYPES.specials, data: stored } : null;
  } catch {
    return null;
  }
}

export function createEditorConfigClipboard(deps: EditorConfigClipboardDeps): EditorConfigClipboard {
  const { model } = deps;
  // Storage is read just this once. Afterwards this variable decides what can be pasted, and
  // storage is only written to.
  let clip = loadClip(deps);

  const matches = (type: ConfigSection): boolean => clip?.type === type && Boolean(clip.data);
  // Null stands for both a read-only editor and no open level, so copying and pasting need a
  // single check.
  const editableLevel = () => (deps.isReadOnly() ? null : deps.getLevel());
  const shownField = () => missionFieldOf(deps.missionMode());
  // Searches by identity, so it needs the level that is in the world. A trial copy would give -1.
  const indexOf = (level: EditorLevel): number => levelsOf(deps.getWorld()).indexOf(level);

  function syncButtons(): void {
    // The section names are also the endings of the button ids, as in `cfg-paste-specials`.
    for (const type of Object.values(CONFIG_CLIPBOARD_TYPES)) {
      const button = deps.document.querySelector<HTMLButtonElement>(`#cfg-paste-${type}`);
      if (button) button.disabled = deps.isReadOnly() || !matches(type);
    }
  }

  function set(type: ConfigSection, data: unknown): void {
    // Cloned, so that later edits to the level don't reach into what was copied.
    clip = { type, data: _editorCloneJson(data) };
    try {
      deps.storage.setItem(deps.storageKey, JSON.stringify(clip));
    } catch {
      // The copy still serves this visit.
    }
    syncButtons();
  }

  function copy(type: ConfigSection, read: () => unknown): void {
    if (editableLevel()) set(type, read());
  }

  /** `apply` answers whether it has changed the level. */
  function paste(type: ConfigSection, apply: (level: EditorLevel, data: unknown) => boolean): void {
    const level = editableLevel();
    // `apply` has to come last because it may write to the level. When it answers false, the panel
    // keeps what it shows and nothing is marked dirty.
    if (!level || !matches(type) || !apply(level, clip?.data)) return;
    deps.renderPanel(level);
    deps.markDirty();
  }

  function applySpecials(level: EditorLevel, data: unknown): boolean {
    // Normalised on paste rather than on copy, since a clip from storage can have any shape.
    const specials = model.normalizeSpecials(data);
    const modes = deps.scopeModes();
    const writeInto = (target: EditorLevel): void => {
      for (const mode of modes) writeSpecials(deps.mutableVariant(target, mode), specials);
    };

    // A full clone is needed because `writeInto` changes the nested settings of each mode. The
    // missions come from the panel, so that the check covers what is on screen.
    const trial = { ..._editorCloneJson(level), [shownField()]: deps.missionsFromPanel() };
    writeInto(trial);
    // The issues of all modes in scope are gathered before anything is decided, so one failing
    // mode keeps the specials out of every mode. The index is taken from the real level, as the
    // trial isn't in the world.
    const issues = modes.flatMap((mode) => [
      ...deps.missionIssues(trial, indexOf(level), mode),
      ...deps.secretIssues(deps.levelVariant(trial, mode), indexOf(level)),
    ]);
    if (deps.showIssues(issues)) return false;
    writeInto(level);
    return true;
  }

  function applyParams(level: EditorLevel, data: unknown): boolean {
    const { fallMs, timeMs, maxTypes } = model.normalizeParams(data);
    // Raises the copied variety where the missions need more: a copied 4 becomes 5 when 5 standard
    // blocks are required, but stays 4 when 3 are.
    const variety = Math.max(maxTypes, deps.requiredStandardCount());
    for (const mode of deps.scopeModes()) {
      const variant = deps.mutableVariant(level, mode);
      Object.assign(variant, { fallMs, maxTypes: variety });
      writeTimeLimit(variant, mode, timeMs);
    }
    return true;
  }

  function applyMissions(level: EditorLevel, data: unknown): boolean {
    const missions = model.normalizeMissions(data);
    // A shallow copy is enough here, because only the mission field is swapped and nothing nested
    // is written.
    const trial = { ...level, [shownField()]: missions };
    if (deps.showIssues(deps.missionIssues(trial, indexOf(level), deps.missionMode()))) return false;
    deps.storeMissions(level, missions);
    return true;
  }

  return {
    set,
    matches,
    syncButtons,
    copySpecials: () => copy('specials', deps.readSpecials),
    pasteSpecials: () => paste('specials', applySpecials),
    copyParams: () => copy('params', deps.readParams),
    pasteParams: () => paste('params', applyParams),
    copyMissions: () => copy('missions', deps.readMissions),
    pasteMissions: () => paste('missions', applyMissions),
  };
}
