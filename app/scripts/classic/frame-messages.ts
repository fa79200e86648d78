/** What the stage and the emulator's frame say to each other. Every message names its run by a token. */
import type { ClassicCampaign, ClassicStart } from '../rules/classic/campaign-file';
import { hasModifier } from '../runtime/dialog-keys';

/** With no `bundleUrl` there is nothing to start, and the frame shows `unavailable`. */
export interface RunOrder {
  unavailable: string;
  error?: string;
  /** Absolute. */
  bundleUrl?: string;
  paused?: boolean;
  muted?: boolean;
  skipIntro?: boolean;
  trackIntro?: boolean;
  trackPortals?: boolean;
  trackRecords?: boolean;
  trackFinishes?: boolean;
  persistHighScores?: boolean;
  persistSettings?: boolean;
  levels?: ClassicCampaign | null;
  /** The campaign of a test play. */
  customLevels?: ClassicCampaign;
  levelStart?: ClassicStart;
}

export type StageMessage =
  | ({ type: 'quorravel-classic-start' } & RunOrder)
  | { type: 'quorravel-classic-stop' }
  | { type: 'quorravel-classic-key'; code: string; pressed: boolean }
  | { type: 'quorravel-classic-sound'; muted: boolean }
  | { type: 'quorravel-classic-pause'; paused: boolean };

/** What comes from the DOS side is unknown until the stage has tested it. */
export type FrameMessage =
  | { type: 'quorravel-classic-back' }
  | { type: 'quorravel-classic-running'; generation: number }
  | { type: 'quorravel-classic-error' }
  | { type: 'quorravel-classic-menu-ready' }
  | { type: 'quorravel-classic-record'; record: unknown }
  | { type: 'quorravel-classic-game-finished'; result: unknown }
  | { type: 'quorravel-classic-portal-completed'; portal: unknown }
  /** The run's files are saved and its last events posted. */
  | { type: 'quorravel-classic-disposable' }
  | { type: 'quorravel-classic-stopped' };

export type WithToken<Message> = Message & { token: string };

/** To a page of the sender's own origin, and to no other. */
export function postClassicMessage(
  target: Window | null,
  token: string,
  message: StageMessage | FrameMessage,
): void {
  target?.postMessage({ ...message, token }, '/');
}

/** The event's message, if that window sent it from the page's own origin. */
export function readClassicMessage<Message extends StageMessage | FrameMessage>(
  window: Window,
  sender: Window | null,
  { source, origin, data }: MessageEvent,
): WithToken<Message> | null {
  const isTrusted = sender !== null && source === sender && origin === window.location.origin;
  return isTrusted && typeof data?.token === 'string' ? data : null;
}

/** The keys that leave the classic screen, on either side of the frame. */
export const isClassicBackKey = (event: KeyboardEvent): boolean =>
  (['Escape', 'Esc', 'Backspace'].includes(event.key) && !hasModifier(event)) ||
  (event.altKey && event.key === 'ArrowLeft');
