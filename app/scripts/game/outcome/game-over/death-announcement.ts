import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import {
  type DeathAnnouncementCopy,
  type DeathAnnouncementNames,
  deathAnnouncementCopy,
} from './death-announcement-copy';
import { showVictoryConfetti, stopVictoryConfetti } from './death-confetti';

export const DEATH_ANNOUNCEMENT_MS = 3000;

export interface DeathAnnouncementOptions
  extends DeathAnnouncementNames,
    Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  cause: string;
  /** A tag like `es-ES`. */
  language: string;
  playSound?(): unknown;
  durationMs?: number;
  /** Leaves the confetti to the screen that follows. */
  persistConfetti?: boolean;
}

interface RunningBanner {
  result: Promise<boolean>;
  /** On the wall clock. */
  expiresAt: number;
  cancel(): void;
}

/** At most one per page: whoever announces the same death shares the banner and its result. */
const running = new WeakMap<Document, RunningBanner>();

const stageOf = (document: Document) => document.getElementById('stage');

function createBanner(
  document: Document,
  { cause, opponentName, durationMs = DEATH_ANNOUNCEMENT_MS }: DeathAnnouncementOptions,
  { title, detail, celebrate }: DeathAnnouncementCopy,
): HTMLElement {
  const banner = document.createElement('div');
  // Play goes on after the death of a rival, and needs to see the board.
  banner.className = opponentName ? 'death-announcement' : 'death-announcement is-own';
  banner.dataset.cause = cause;
  banner.dataset.celebrate = String(celebrate);
  banner.setAttribute('role', 'status');
  banner.setAttribute('aria-live', 'assertive');
  banner.style.setProperty('--death-announcement-duration', `${durationMs}ms`);

  const copy = document.createElement('div');
  copy.className = 'death-announcement-copy';
  const addLine = (tag: string, className: string, text: string): void => {
    const line = document.createElement(tag);
    line.className = className;
    line.textContent = text;
    copy.append(line);
  };
  addLine('strong', 'death-announcement-title floating-notice-label', title);
  if (detail) addLine('span', 'death-announcement-detail floating-notice-attribution', detail);
  banner.append(copy);
  return banner;
}

/**
 * Names a death over the stage. Answers whether the banner ran its whole course there: false when it was
 * cancelled, when its stage went away, or when there was nothing to announce.
 */
export function showDeathAnnouncement(
  document: Document,
  options: DeathAnnouncementOptions,
): Promise<boolean> {
  const present = running.get(document);
  if (present) return present.result;
  const { durationMs = DEATH_ANNOUNCEMENT_MS, persistConfetti = false } = options;
  const stage = stageOf(document);
  const copy = deathAnnouncementCopy(options.cause, options.language, options);
  if (!stage || !copy) return Promise.resolve(false);

  const banner = createBanner(document, options, copy);
  if (copy.celebrate) showVictoryConfetti(document);
  stage.append(banner);
  // A death without its sound is still a death.
  (async () => options.playSound?.())().catch(() => {});

  let settle: (completed: boolean) => void = () => {};
  const result = new Promise<boolean>((resolve) => {
    settle = resolve;
  });
  function finish(ranOut: boolean): void {
    if (running.get(document) !== entry) return;
    running.delete(document);
    options.cancelTimeout(timer);
    const completed = ranOut && banner.isConnected && stageOf(document) === stage;
    banner.remove();
    if (copy?.celebrate && !(completed && persistConfetti)) stopVictoryConfetti(document);
    settle(completed);
  }
  const timer = options.startTimeout(() => finish(true), durationMs);
  const entry: RunningBanner = { result, expiresAt: Date.now() + durationMs, cancel: () => finish(false) };
  running.set(document, entry);
  return result;
}

/** Takes the banner off the stage, and any confetti with it. */
export function cancelDeathAnnouncement(document: Document): void {
  running.get(document)?.cancel();
  stopVictoryConfetti(document);
}

/** Milliseconds until the banner ends by itself; 0 without one. */
export function deathAnnouncementRemainingMs(document: Document): number {
  const banner = running.get(document);
  return banner ? Math.max(0, banner.expiresAt - Date.now()) : 0;
}
