import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';

/** Shows what the experience bar holds. */
export function updateExperienceProgressView(document: Document, value: number, maximum: number): void {
  const fill = document.getElementById('xp-fill');
  const text = document.getElementById('xp-value');
  if (fill) fill.style.width = `${((value / maximum) * 100).toFixed(1)}%`;
  if (text) text.textContent = `${Math.floor(value)} / ${maximum}`;
}

/** Empties the bar at one stroke, where it would else run back. False when there is no bar. */
export function resetExperienceProgressView({
  document,
  maximum,
  requestFrame,
}: Pick<RuntimeEnvironment, 'document' | 'requestFrame'> & { maximum: number }): boolean {
  const fill = document.getElementById('xp-fill');
  if (!fill) return false;
  fill.style.transition = 'none';
  updateExperienceProgressView(document, 0, maximum);
  void fill.offsetWidth;
  requestFrame(() => {
    fill.style.transition = '';
  });
  return true;
}
