const CONFIG_STEP_SECONDS = 15;
const CONFIG_MAX_SECONDS = 600;
/** For a clock that never runs out. */
export const UNLIMITED_TIME_TEXT = '∞';

const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** Minutes and seconds. A second that has begun counts whole, so that 00:00 means over. */
export function formatTime(ms: number): string {
  const seconds = Math.max(0, Math.ceil(ms / 1000));
  return `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`;
}

// The time setting of the level editor: whole steps of 15 seconds, 0 for a level without a clock.

export const formatConfigTimeValue = (seconds: number): string =>
  seconds <= 0 ? UNLIMITED_TIME_TEXT : `${seconds} s`;

export function setConfigTimeValueLabel(element: HTMLElement | null | undefined, seconds: number): void {
  if (!element) return;
  element.textContent = formatConfigTimeValue(seconds);
  element.classList.toggle('is-infinity', seconds <= 0);
}

export function normalizeConfigTimeSeconds(value: unknown): number {
  const seconds = Math.min(CONFIG_MAX_SECONDS, Math.max(0, Number(value) || 0));
  if (seconds === 0) return 0;
  return Math.max(CONFIG_STEP_SECONDS, Math.round(seconds / CONFIG_STEP_SECONDS) * CONFIG_STEP_SECONDS);
}
