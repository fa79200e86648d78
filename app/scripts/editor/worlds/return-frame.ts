import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

export interface EditorWorldsReturnFrameDeps
  extends Pick<RuntimeEnvironment, 'requestFrame' | 'cancelFrame'> {
  isCarouselReady(): boolean;
  rebuildCarousel(): void;
}

/** Rebuilds the main menu's carousel one frame after the editor has gone, when it can be measured again. */
export interface EditorWorldsReturnFrame {
  schedule(): void;
  cancel(): void;
}

export function createEditorWorldsReturnFrame(deps: EditorWorldsReturnFrameDeps): EditorWorldsReturnFrame {
  let frame: number | null = null;

  function cancel(): void {
    if (frame !== null) deps.cancelFrame(frame);
    frame = null;
  }

  return {
    cancel,
    schedule() {
      cancel();
      frame = deps.requestFrame(() => {
        frame = null;
        if (deps.isCarouselReady()) deps.rebuildCarousel();
      });
    },
  };
}
