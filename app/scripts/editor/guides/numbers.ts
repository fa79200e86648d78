/** What is no number counts as 0. Where the bounds cross, the lower one wins. */
export const clamp = (value: unknown, least: number, most: number): number =>
  Math.max(least, Math.min(most, Number(value) || 0));

export const finiteOr = (value: unknown, fallback: number): number =>
  Number.isFinite(Number(value)) ? Number(value) : fallback;

export const sum = (values: Iterable<number>): number =>
  [...values].reduce((total, value) => total + value, 0);

/** 0 for no values. */
export const average = (values: readonly number[]): number => sum(values) / Math.max(1, values.length);

export const toTenths = (value: number): number => Math.round(value * 10) / 10;

/** Never below 0, and 0 without a slider. */
export const wholeSliderValue = (slider: HTMLInputElement | null): number =>
  Math.max(0, Number.parseInt(slider?.value ?? '', 10) || 0);
