/*
 * Builds the one object through which both the success badges and the tree view reach the editor.
 * The caller supplies actions and constants, and the readers of the state are added here. They
 * look the state up at each call, so a world replaced by a save is seen without building the ports
 * again.
 */
import { extendPorts } from '../../runtime/extend-ports';
import type { EditorDocumentSession } from '../document/session';
import type { EditorLevelSelection } from '../document/types';
import type { EditorLevelSuccessBadgesPorts } from './success-badges';
import type { EditorTreeViewPorts } from './tree-view';

type ListPorts = EditorTreeViewPorts & EditorLevelSuccessBadgesPorts;

/** The editor's records, read anew at each call. */
export interface LevelListState {
  editorDocument: Pick<EditorDocumentSession, 'currentWorld' | 'currentWorldId' | 'cells'>;
  panelNavigation: { currentLevel: EditorLevelSelection | null };
}

export const levelListReaders = (state: LevelListState) => ({
  getCurrentWorld: () => state.editorDocument.currentWorld,
  getCurrentWorldId: () => state.editorDocument.currentWorldId,
  getCurrentLevel: () => state.panelNavigation.currentLevel,
});

/**
 * Derived from the function, so a reader added there also drops out of the actions that callers
 * must supply, here and in the ports for the operations.
 */
export type LevelListReader = keyof ReturnType<typeof levelListReaders>;

export interface EditorLevelListRuntimeDeps {
  document: Document;
  state: LevelListState & { editorMode: { campaign: boolean } };
  constants: Pick<ListPorts, 'statsApi'>;
  actions: Omit<ListPorts, LevelListReader | 'document' | 'isCampaignMode' | 'statsApi'>;
}

export function createEditorLevelListRuntimePorts({
  document,
  state,
  constants,
  actions,
}: EditorLevelListRuntimeDeps): {
  badges: EditorLevelSuccessBadgesPorts;
  tree: EditorTreeViewPorts;
} {
  const ports = extendPorts(actions, {
    document,
    ...constants,
    ...levelListReaders(state),
    isCampaignMode: () => state.editorMode.campaign,
  });
  return { badges: ports, tree: ports };
}
