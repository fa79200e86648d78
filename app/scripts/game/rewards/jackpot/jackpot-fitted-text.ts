/** The lines of a text, from the top. */
export type TextLines = readonly string[];

/**
 * In pixels. The search does not go below this, so a text that is too long even at this size keeps
 * it and may overflow its box.
 */
const SMALLEST = 12;
/**
 * Nine halvings narrow the 32 pixels between 12 and 44 to about 0.06, which is finer than
 * SAME_SIZE can tell apart.
 */
const SEARCH_STEPS = 9;
/**
 * offsetWidth and offsetHeight are whole pixels, while paddings may be fractions, so an exact
 * comparison could refuse a line that does fit.
 */
const TOLERANCE = 0.5;
/** Sizes that differ by less look the same. */
const SAME_SIZE = 0.15;

const tidy = (text: string): string => text.replace(/\s+/g, ' ').trim();

/** Every way to set a text in two lines. Chinese has no spaces, and breaks anywhere. */
function twoLineSplits(text: string): TextLines[] {
  // One space is enough to rule out breaks inside words: '按 A 键停下转轮' can break only at its two
  // spaces. Spreading the string keeps characters outside the basic plane whole.
  const joint = text.includes(' ') ? ' ' : '';
  const tokens = joint ? text.split(joint) : [...text];
  return tokens
    .slice(1)
    .map((_, index) => [tokens.slice(0, index + 1).join(joint), tokens.slice(index + 1).join(joint)]);
}

/**
 * A single character has no split and stays on one line, so the list is not empty and fitText can
 * rely on its first entry.
 */
export function instructionCandidates(text: string): TextLines[] {
  const splits = twoLineSplits(text);
  return splits.length > 0 ? splits : [[text]];
}

/** A label with an amount below it stays on its line. */
export const resultCandidates = (label: string, value: string): TextLines[] =>
  value ? [label ? [label] : []] : [[label], ...twoLineSplits(label)];

interface Fit {
  size: number;
  /** How much the two lines differ in width. */
  imbalance: number;
}

/**
 * Size decides first, and balance only among sizes within 0.15: 20.1 with an imbalance of 4 beats
 * 20.2 with one of 30. On a full tie the earlier candidate stays.
 */
const isBetter = (fit: Fit, best: Fit): boolean =>
  fit.size > best.size + SAME_SIZE ||
  (Math.abs(fit.size - best.size) <= SAME_SIZE && fit.imbalance < best.imbalance);

interface FittedTextOptions {
  /**
   * Needs at least one entry, which may have no lines when only the value is shown.
   */
  candidates: readonly TextLines[];
  /** Stands below the lines, whatever they are. */
  value: string;
  lineClass: string;
  labelClass: string;
  valueClass: string;
  maxFontVariable: string;
  defaultMax: number;
}

function fitText(element: HTMLElement, options: FittedTextOptions): void {
  const { ownerDocument: document } = element;
  const { candidates, value } = options;

  function line(text: string, ownClass: string): HTMLElement {
    const span = document.createElement('span');
    span.className = `${options.lineClass} ${ownClass}`.trim();
    span.textContent = text;
    return span;
  }
  // The value goes last, so the first two spans are the two lines of the label whenever it has
  // two.
  function render(lines: TextLines): HTMLElement[] {
    const spans = lines.map((text) => line(text, options.labelClass));
    if (value) spans.push(line(value, options.valueClass));
    element.replaceChildren(...spans);
    return spans;
  }

  const view = document.defaultView;
  // Without a window or a laid-out width there is nothing to measure. The first candidate is
  // drawn, and the font size stays with the stylesheet, because the callers have cleared it.
  if (!view || element.clientWidth === 0) {
    render(candidates[0]);
    return;
  }
  const style = view.getComputedStyle(element);
  // Drops the unit, so the font variable has to be in pixels: '2rem' would count as 2. An unset
  // variable gives 0 and leads to the default.
  const pixels = (text: string): number => Number.parseFloat(text) || 0;
  const width = Math.max(1, element.clientWidth - pixels(style.paddingLeft) - pixels(style.paddingRight));
  const height = Math.max(1, element.clientHeight - pixels(style.paddingTop) - pixels(style.paddingBottom));
  const largest = pixels(style.getPropertyValue(options.maxFontVariable)) || options.defaultMax;

  const setSize = (size: number): void => {
    element.style.fontSize = `${size}px`;
  };
  function fits(spans: readonly HTMLElement[]): boolean {
    let used = 0;
    for (const span of spans) {
      if (span.offsetWidth > width + TOLERANCE) return false;
      const own = view!.getComputedStyle(span);
      used += span.offsetHeight + pixels(own.marginTop) + pixels(own.marginBottom);
    }
    return used <= height + TOLERANCE;
  }
  // Tries the largest size first, then halves the range; low is the largest size known to fit, or
  // the minimum. From 12 to 44 it tries 28, then 36 if that fits or 20 if not.
  function measure(lines: TextLines): Fit {
    const spans = render(lines);
    let low = SMALLEST;
    let high = largest;
    setSize(high);
    if (fits(spans)) low = high;
    for (let step = 0; step < SEARCH_STEPS && low < high; step += 1) {
      const middle = (low + high) / 2;
      setSize(middle);
      if (fits(spans)) low = middle;
      else high = middle;
    }
    setSize(low);
    // A single line counts as wholly unbalanced, so two lines of about the same size win over it.
    const imbalance = lines.length > 1 ? Math.abs(spans[0].offsetWidth - spans[1].offsetWidth) : width;
    return { size: low, imbalance };
  }

  let best = candidates[0];
  let bestFit = measure(best);
  for (const lines of candidates.slice(1)) {
    const fit = measure(lines);
    if (!isBetter(fit, bestFit)) continue;
    best = lines;
    bestFit = fit;
  }
  // Measuring has left the last candidate in the element, so the winner is drawn again.
  render(best);
  // Rounds down to a tenth, 23.97 to 23.9, since rounding up could push the text out of its box.
  setSize(Math.floor(bestFit.size * 10) / 10);
}

function clear(element: HTMLElement): void {
  element.replaceChildren();
  element.style.fontSize = '';
}

/** Writes a text as large as its box allows, on two lines if it has more than one word. */
export function setJackpotInstructionText(element: HTMLElement, text: string): void {
  clear(element);
  const shown = tidy(text);
  if (!shown) return;
  fitText(element, {
    candidates: instructionCandidates(shown),
    value: '',
    lineClass: 'jackpot-instruction-line',
    labelClass: '',
    valueClass: '',
    maxFontVariable: '--jackpot-instruction-max-font',
    defaultMax: 44,
  });
}

export function setJackpotResultContent(element: HTMLElement, label: string, value: string): void {
  clear(element);
  const [shownLabel, shownValue] = [tidy(label), tidy(value)];
  if (!shownLabel && !shownValue) return;
  fitText(element, {
    candidates: resultCandidates(shownLabel, shownValue),
    value: shownValue,
    lineClass: 'jackpot-result-line',
    labelClass: 'jackpot-result-label',
    valueClass: 'jackpot-result-value',
    maxFontVariable: '--jackpot-result-max-font',
    defaultMax: 40,
  });
}
