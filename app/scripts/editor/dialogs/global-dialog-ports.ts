/*
 * Adapts the game's broad set of ports to the narrow dependencies of the terms and moderation
 * dialogs. Most entries are closures that look their target up on the api object at each call, so
 * they follow later changes there. The document, the frame functions and the editor address are
 * instead read once, when the ports are built. The session's own dependencies contain both
 * dialogs' sets.
 */
import type { EditorSessionAssemblyPorts } from '../../app/ports/editor-session';
import type { FetchWorlds } from '../persistence/world-requests';
import { publishedEditorTerms } from '../terms/status-session';
import type { EditorGlobalDialogSessionDeps } from './global-dialog-session';

type GamePortName =
  | 'EDITOR_API'
  | '_editorAccess'
  | '_editorTermsSession'
  | '_isBackActionKey'
  | '_languagePreferences'
  | '_profileStateSession'
  | 'cancelFrame'
  | 'document'
  | 'requestFrame'
  | 't'
  | 'window';

/**
 * Takes the listed ports from the session's assembly and adds members that are typed here.
 */
export interface EditorGlobalDialogPorts extends Pick<EditorSessionAssemblyPorts, GamePortName> {
  _editorFetch: FetchWorlds;
  _worldsScreenLauncher: { readonly generation: number; close(): unknown };
  openWorldsScreen(campaignMode: boolean, options: { skipTerms: true }): unknown;
  closeCreateWorldModal(): void;
  _untilEditorMaySpeak(): Promise<void>;
}

const pagePorts = (api: EditorGlobalDialogPorts) => ({
  document: api.document,
  requestFrame: api.requestFrame,
  cancelFrame: api.cancelFrame,
  // Called through api, so the method keeps its receiver and a later replacement is picked up.
  isBackActionKey: (event: KeyboardEvent) => api._isBackActionKey(event),
});

export const createEditorTermsDialogRuntimePorts = (
  api: EditorGlobalDialogPorts,
): EditorGlobalDialogSessionDeps['termsDeps'] => ({
  ...pagePorts(api),
  definition: () => publishedEditorTerms(api.window),
  language: () => api._editorTermsSession.language(),
  currentLanguage: () => api._languagePreferences.language,
  fetchEditor: (...request) => api._editorFetch(...request),
  editorApi: api.EDITOR_API,
  applyStatus: (payload, profile) => api._editorTermsSession.apply(payload, profile),
  hasAccepted: () => api._editorTermsSession.hasAccepted(),
  saveProfileState: (profile) => api._profileStateSession.adopt(profile),
  openWorlds: (campaignMode, options) => api.openWorldsScreen(campaignMode, options),
});

export function createEditorGlobalDialogRuntimePorts(
  api: EditorGlobalDialogPorts,
): EditorGlobalDialogSessionDeps {
  // One function for two users: the session applies each payload as it arrives, and the moderation
  // dialog gets the same function as its own port.
  const applyAccess = (payload: unknown) => api._editorAccess.apply(payload);
  return {
    applyAccess,
    untilMaySpeak: () => api._untilEditorMaySpeak(),
    // Has to read the number at each call. A copy taken here would never change, and showTerms()
    // could not tell that the worlds screen had moved on.
    worldsGeneration: () => api._worldsScreenLauncher.generation,
    termsDeps: createEditorTermsDialogRuntimePorts(api),
    moderationDeps: {
      ...pagePorts(api),
      applyAccess,
      translate: (key) => api.t(key),
      language: () => api._languagePreferences.language,
      closeCreateWorld: () => api.closeCreateWorldModal(),
      closeWorlds: () => api._worldsScreenLauncher.close(),
    },
  };
}
