import type { CueAudioPorts } from '../../audio/audio-context';
import type { MissionPreviewState } from '../../game/launch/hints/mission-preview-types';
import type { LogicalViewport } from '../../runtime/logical-viewport';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { EndingData } from './ending-types';

type ButtonEdge = (pad: Gamepad, index: number) => boolean;

export interface InfernoStoryViewDeps {
  document: Document;
  window: RuntimeWindow;
  translate(key: string): string;
  rectToBodyRect: LogicalViewport['rectToBodyRect'];
  /** The player holds a controller. */
  isGamepadMode(): boolean;
  getAudioCtx: CueAudioPorts['openAudioContext'];
  getFxGain: CueAudioPorts['getFxGain'];
}

/** One scene of the story. Without lines it is the boss's opening speech. */
export interface InfernoStoryScene {
  /** Translation keys. */
  lines?: readonly string[];
  title?: string;
  portrait?: 'demon' | 'portal' | 'none';
  /** The portrait flies onto the boss at the end. */
  flight?: boolean;
  hideBoss?: boolean;
  hideHealth?: boolean;
  finale?: boolean;
}

export interface InfernoIntroDialogue {
  show(complete: () => void, scene?: InfernoStoryScene): void;
  /** Closes without completing. */
  cancel(): void;
  /** One step of the reader; false when nothing is open. */
  advance(): boolean;
  handleGamepad(pad: Gamepad, buttonEdge: ButtonEdge): boolean;
  readonly active: boolean;
}

export interface InfernoVictoryViewDeps extends InfernoStoryViewDeps {
  createLinkPreviewAnimation(): {
    render(canvas: HTMLCanvasElement, state: MissionPreviewState): void;
    stop(): void;
  };
}

/** The gem that the boss leaves, and the pages after the last victory. */
export interface InfernoVictoryView {
  /** Takes the gem off the board and answers where it is. */
  captureGem(image: HTMLElement): { left: number; top: number; width: number; height: number } | false;
  flyGemToReward(icon: HTMLElement): void;
  showGem(goOn: () => void): void;
  showEndgame(goOn: () => void, data: EndingData): void;
  release(options?: { keepGem?: boolean; keepOutro?: boolean }): void;
  handleGamepad(pad: Gamepad, buttonEdge: ButtonEdge): boolean;
  readonly active: boolean;
}
