/** A slider that a key or a controller keeps moving. */
export interface SliderHold {
  /** Empty while none is held. */
  id: string;
  direction: -1 | 0 | 1;
  /** Milliseconds of the page's clock. */
  startedAt: number;
  /** 0 before the first step. */
  lastStepAt: number;
}

export const NO_SLIDER_HOLD: Readonly<SliderHold> = { id: '', direction: 0, startedAt: 0, lastStepAt: 0 };

/** Steps come ever faster once a slider has been held for this long. */
const STEADY_MS = 1000;
const SHORTEST_STEP_MS = 62;

const shortened = (firstStepMs: number, gain: number, { startedAt }: SliderHold, now: number): number =>
  Math.max(SHORTEST_STEP_MS, firstStepMs - Math.max(0, now - startedAt - STEADY_MS) / gain);

/** The least time between two steps, however often the key repeats. */
export const sliderStepMs = (hold: SliderHold, now: number): number => shortened(135, 16, hold, now);

/** When a held stick or d-pad moves the slider again. */
export const sliderRepeatMs = (hold: SliderHold, now: number): number => shortened(160, 14, hold, now);
