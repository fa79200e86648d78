import type { AuthoredMission } from '../../game/outcome/types';
import type { EditorLevel } from '../document/types';
import type { EditorMissionAvailability } from '../missions/availability';
import type { EditorConfigRuntimePorts } from './composition-ports';
import { writeMissions } from './level-writes';
import { createEditorConfigModel, type EditorConfigModel } from './model';

/** What the dependency records of all configuration controllers have in common. */
export interface EditorConfigContext {
  api: EditorConfigRuntimePorts;
  model: EditorConfigModel;
  /** For controllers of a visit, which never run without it. */
  availability(): EditorMissionAvailability;
  isReadOnly(): boolean;
  markDirty(): void;
  readPanel(): void;
  storeMissions(level: EditorLevel, missions: AuthoredMission[]): void;
}

export function createEditorConfigContext(api: EditorConfigRuntimePorts): EditorConfigContext {
  return {
    api,
    model: createEditorConfigModel(api),
    availability() {
      const { missionAvailability } = api._editorLevelInteractionViews;
      if (!missionAvailability) throw new Error('The level screen is not mounted');
      return missionAvailability;
    },
    isReadOnly: () => api._editorIsReadOnly(),
    markDirty: () => api._editorMarkDirty(),
    storeMissions: (level, missions) =>
      writeMissions(level, api._editorMissionModes.missionField(), missions, api._editorMode),
    readPanel() {
      // At the end of a visit the reader outlives the rules that it reads by.
      if (api._editorLevelInteractionViews.missionAvailability) api._editorConfigSession.panelReader?.read();
    },
  };
}
