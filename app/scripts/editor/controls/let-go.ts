import type { EditorConfigRuntimePorts } from '../config/composition-ports';

type Holders = EditorConfigRuntimePorts;

export interface EditorLetGoPorts extends Pick<Holders, '_editorExtraControllers' | '_editorPanelDrag'> {
  _editorConfigSession: Pick<Holders['_editorConfigSession'], 'specialTilePointerDrag'>;
  _editorLevelInteractionViews: Pick<
    Holders['_editorLevelInteractionViews'],
    'pointerDrag' | 'gridInteractionView'
  >;
}

/**
 * Puts back whatever the pointer holds on the level screen; an edge of the board stays where it has come to. To be
 * called before the screen changes under the pointer. Answers whether it held something.
 */
export type EditorLetGo = () => boolean;

export const createEditorLetGo =
  (api: EditorLetGoPorts): EditorLetGo =>
  () => {
    const { pointerDrag, gridInteractionView } = api._editorLevelInteractionViews;
    const held = [
      pointerDrag?.cancel(),
      gridInteractionView?.cancelGesture(),
      api._editorConfigSession.specialTilePointerDrag?.release(),
      api._editorExtraControllers.columnHandles?.cancel(),
      api._editorPanelDrag.releaseTree(),
      api._editorPanelDrag.release(),
    ];
    return held.includes(true);
  };
