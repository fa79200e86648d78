/*
 * Builds the editor's import of a world package and hands four operations to the rest of the
 * editor. The editor's ports are regrouped into state and actions, the runtime ports turn these
 * into a lifecycle description, and the lifecycle made from it supplies init, close and release.
 * The header map address comes straight from the appearance and takes no part in the import.
 */
import {
  createEditorJsonImportLifecycle,
  type EditorJsonImportLifecycle,
} from '../../../../editor/packages/lifecycle';
import { createEditorJsonImportRuntimePorts } from '../../../../editor/packages/runtime-ports';
import type { EditorWorldAppearance } from '../../../../editor/world-dialog/choices/world-appearance';
import type { EditorPorts } from '../ports';

/** The open world as a whole: its look, and a package that replaces it. */
export interface EditorWorldWiring {
  _editorInitJsonDropImport: EditorJsonImportLifecycle['init'];
  _editorCloseJsonImportDialog(): void;
  _releaseEditorJsonImport(): void;
  _editorHeaderMapUrl: EditorWorldAppearance['headerMapUrl'];
}

export function wireEditorWorld(api: EditorPorts): EditorWorldWiring {
  const appearance = api._editorWorldAppearance;
  const { lifecycle } = createEditorJsonImportRuntimePorts({
    document: api.document,
    platform: api,
    state: {
      mode: api._editorMode,
      editorDocument: api._editorDocument,
      navigation: api._editorPanelNavigation,
      sessionGeneration: api._editorSessionGeneration,
    },
    actions: {
      translate: api.t,
      localizedContentText: api.localizedContentText,
      worldName: api.localizedEditorWorldName,
      // Asked at each call, so the import gets a language that was changed after the wiring.
      language: () => api._languagePreferences.language,
      roundSpecialSpawnPercent: api.roundSpecialSpawnPercent,
      openFile: api._openControllerFriendlyFile,
      isBackActionKey: api._isBackActionKey,
      isAdminModeActive: api._isAdminModeActive,
      isReadOnly: api._editorIsReadOnly,
      markDirty: api._editorMarkDirty,
      renderLevels: () => api._renderEditorLevels(),
      selectLevel: api._editorPanelNavigation.selectLevel,
      applyAccent: appearance.applyAccent,
      // The world is looked up when the biome is applied. One kept from the wiring would give the
      // look of a world that has since been replaced.
      applyBiome: () => appearance.applyBiome(api._editorDocument.currentWorld),
    },
  });
  const packageImport = createEditorJsonImportLifecycle(lifecycle);

  return {
    _editorInitJsonDropImport: packageImport.init,
    _editorCloseJsonImportDialog: packageImport.close,
    _releaseEditorJsonImport: packageImport.release,
    _editorHeaderMapUrl: appearance.headerMapUrl,
  };
}
