import { showEditorPointerForKeyboard } from '../../input/input-mode-session';
import type { EditorMode } from '../../runtime/editor-mode-state';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

export interface EditorPlayReturnPorts
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'> {
  editorMode: Pick<EditorMode, 'playtest' | 'playContext'>;
  /** Its loading cover, its social session and what its missions still show. */
  cancelGameEffects(): void;
  stopGameplay(): void;
  /** Its frame loop, and the banners and cards over the board. */
  hideGame(): void;
  releasePauseView(): void;
  /** Empties the board, and gives back the scene and the music. */
  releaseGame(): void;
  releaseSplashPrompt(): void;
  startRandomPreviews(): void;
  alignBackButton(): void;
  /** Fits the page, and then the editor's cells. */
  resize(): void;
}

export interface EditorPlayReturnController {
  /** Ends the game, and uncovers the level screen as it was left. */
  returnToEditor(): void;
  cancelPendingResize(): void;
}

export function createEditorPlayReturnController(ports: EditorPlayReturnPorts): EditorPlayReturnController {
  const { document, editorMode } = ports;
  let resizeFrame: number | null = null;

  const startScreen = () => document.getElementById('start-screen');

  function cancelPendingResize(): void {
    if (resizeFrame !== null) ports.cancelFrame(resizeFrame);
    resizeFrame = null;
  }

  function showLevelScreen(): void {
    const screen = startScreen();
    screen?.style.setProperty('display', 'flex');
    screen?.classList.remove('splash', 'worlds-open');
    ports.releaseSplashPrompt();
    screen?.classList.add('editor-open', 'level-open');
    showEditorPointerForKeyboard(document);
    ports.startRandomPreviews();
  }

  function returnToEditor(): void {
    cancelPendingResize();
    ports.cancelGameEffects();
    editorMode.playtest = false;
    ports.stopGameplay();
    ports.hideGame();
    document.getElementById('pause-overlay')?.classList.remove('active');
    ports.releasePauseView();
    ports.releaseGame();

    showLevelScreen();
    editorMode.playContext = null;
    ports.alignBackButton();
    resizeFrame = ports.requestFrame(() => {
      resizeFrame = null;
      if (startScreen()?.classList.contains('level-open')) ports.resize();
    });
  }

  return { returnToEditor, cancelPendingResize };
}
