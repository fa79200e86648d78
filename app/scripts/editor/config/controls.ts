/*
 * Finds the configuration panel's sliders by short name and writes the value text of the speed and
 * time sliders. Elements are looked up anew on every call, so replaced markup needs no rebinding,
 * and a missing speed label is skipped.
 */
import { setConfigTimeValueLabel } from '../../game/outcome/clock/level-clock-time';
import { formatFallSpeedValue } from '../../game/piece/fall/fall-speed';

const SLIDER_IDS = { speed: 'cfg-fall-ms', variety: 'cfg-max-types', time: 'cfg-time-sec' } as const;

export type ConfigSliderName = keyof typeof SLIDER_IDS;

export const configSlider = (document: Document, name: ConfigSliderName): HTMLInputElement | null =>
  document.querySelector<HTMLInputElement>(`#${SLIDER_IDS[name]}`);

export function showSpeedValue(document: Document, value: unknown): void {
  const label = document.getElementById('cfg-fall-ms-val');
  if (label) label.textContent = formatFallSpeedValue(value);
}

export function showTimeValue(document: Document, seconds: number): void {
  setConfigTimeValueLabel(document.getElementById('cfg-time-sec-val'), seconds);
}
