import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { GameplayRenderer } from './gameplay-renderer';

/** All of these are asked when they are needed, never while the session is made. */
export interface GpuContextRecoveryDeps extends Pick<RuntimeEnvironment, 'requestFrame' | 'cancelFrame'> {
  document: Pick<Document, 'body'>;
  console: Pick<Console, 'error' | 'info'>;
  getLanguage(): string;
  getRenderer(): GameplayRenderer | null | undefined;
  pauseForLoss(): void;
  resize(): void;
  isBotRunner(): boolean;
  render(renderer: GameplayRenderer): void;
  /** Lets the game go on, unless something else holds it. */
  resumeGameplay(): void;
}

/** Keeps a game alive through the loss of its GPU context: it stops, says so, and goes on when it can. */
export interface GpuContextRecoverySession {
  bind(canvas: HTMLCanvasElement): void;
  release(): void;
  /** From the loss until the restore is complete. Nothing may be drawn meanwhile. */
  readonly lost: boolean;
}

const COVER_CLASS = 'graphics-recovering';
const COVER_MESSAGE = 'data-graphics-recovery-message';

/** Not from the translations: they may not be there yet. */
const recoveryMessage = (language: string): string => {
  if (language === 'zh-CN') return '正在恢复图形…';
  return language === 'es' ? 'Recuperando gráficos…' : 'Recovering graphics…';
};

export function createGpuContextRecoverySession(deps: GpuContextRecoveryDeps): GpuContextRecoverySession {
  let canvas: HTMLCanvasElement | null = null;
  let resumeFrame: number | null = null;
  let revision = 0;
  let lost = false;

  function showCover(): void {
    deps.document.body.classList.add(COVER_CLASS);
    deps.document.body.setAttribute(COVER_MESSAGE, recoveryMessage(deps.getLanguage()));
  }

  function hideCover(): void {
    deps.document.body.classList.remove(COVER_CLASS);
    deps.document.body.removeAttribute(COVER_MESSAGE);
  }

  function resumeOnNextFrame(): void {
    const expected = revision;
    resumeFrame = deps.requestFrame(() => {
      resumeFrame = null;
      if (expected === revision && canvas && !lost) deps.resumeGameplay();
    });
  }

  function onLost(event: Event): void {
    // Only a claimed loss is ever restored.
    event.preventDefault();
    if (lost || !deps.getRenderer()) return;
    lost = true;
    deps.pauseForLoss();
    showCover();
    // Behind the renderer's own listener, which has to give it a working context first.
    canvas?.removeEventListener('webglcontextrestored', onRestored);
    canvas?.addEventListener('webglcontextrestored', onRestored);
    deps.console.error('The gameplay GPU context was lost');
  }

  function onRestored(): void {
    try {
      const renderer = deps.getRenderer();
      if (!renderer) {
        lost = false;
        hideCover();
        return;
      }
      renderer.resetState();
      deps.resize();
      if (!deps.isBotRunner()) deps.render(renderer);
      lost = false;
      hideCover();
      resumeOnNextFrame();
      deps.console.info('The gameplay GPU context was restored');
    } catch (error) {
      deps.console.error('The gameplay GPU context could not be restored', error);
    }
  }

  function release(): void {
    revision += 1;
    canvas?.removeEventListener('webglcontextlost', onLost);
    canvas?.removeEventListener('webglcontextrestored', onRestored);
    canvas = null;
    if (resumeFrame !== null) deps.cancelFrame(resumeFrame);
    resumeFrame = null;
    lost = false;
    hideCover();
  }

  return {
    bind(target) {
      release();
      canvas = target;
      canvas.addEventListener('webglcontextlost', onLost);
      canvas.addEventListener('webglcontextrestored', onRestored);
    },
    release,
    get lost() {
      return lost;
    },
  };
}
