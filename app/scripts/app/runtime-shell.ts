import type { RunMode } from '../game/engine/types';

/** The persistent frame of a runtime instance: its mode records and the main menu's markup. */
export interface RuntimeShell<EditorMode> {
  runMode: RunMode;
  editorMode: EditorMode;
  /** The absolute address of a relative asset path, for use in style values. */
  cssAssetUrl(value: string): string;
  mountMainMenuView(document: Document): HTMLElement;
}

export interface RuntimeShellDeps<EditorMode> {
  document: Document;
  window: Pick<Window, 'location'>;
  /** The page's own title stands in the start screen already. */
  hasTitle: boolean;
  createRunModeState: () => RunMode;
  createEditorModeState: () => EditorMode;
  mountMainMenuView: (document: Document) => HTMLElement;
  mountSplashPromptView: (document: Document) => unknown;
}

export function createRuntimeShell<EditorMode>(deps: RuntimeShellDeps<EditorMode>): RuntimeShell<EditorMode> {
  const { document, window, mountMainMenuView } = deps;
  const runMode = deps.createRunModeState();
  const editorMode = deps.createEditorModeState();

  // A bot's document is parsed from a page whose menu was mounted already; a second copy would double every id.
  if (!deps.hasTitle) document.getElementById('start-screen')?.replaceChildren();
  mountMainMenuView(document);
  deps.mountSplashPromptView(document);

  return {
    runMode,
    editorMode,
    cssAssetUrl(value) {
      try {
        return new URL(value, document.baseURI).href;
      } catch {
        return new URL(value, window.location.href).href;
      }
    },
    mountMainMenuView,
  };
}
