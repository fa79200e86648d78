import { boardFlipClockText, DIGIT_RIGHT_EDGES } from './board-flip-clock';

const BASELINE = 146;

/** Where the ink of a digit ends, from the digit's origin, at the size at which the clock shows it. */
const inkWidth = (digit: string): number => (digit === '1' ? 9 : 31);

const digits = (text: string): string =>
  [...text]
    .map((digit, slot) => {
      const x = DIGIT_RIGHT_EDGES[slot]! - inkWidth(digit);
      return `<text x="${x}" y="${BASELINE}">${digit}</text>`;
    })
    .join('');

/** The face of a board flip block's clock as markup. Null seconds: it may be any time, so nothing is lit. */
export function boardFlipClockMarkup(seconds: number | null): string {
  const unlit = seconds === null ? '00' : '88';
  const lit = seconds === null ? '' : boardFlipClockText(seconds);
  return (
    '<svg class="board-flip-preview-digits" viewBox="0 0 256 256" aria-hidden="true" focusable="false">' +
    `<g opacity="0.09">${digits(unlit)}</g>` +
    `<g class="board-flip-preview-lit">${digits(lit)}</g></svg>`
  );
}
