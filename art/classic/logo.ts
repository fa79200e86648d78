import { GOLD, RED } from '../../dos/game/art-layout';
import { type Bitmap, createBitmap } from './bitmap';
import { drawRelief } from './relief';

const ROUND = 'm7 0h7l7 7v20l-7 7h-7l-7-7v-20z';
/** The line of each letter, from its upper left corner, in 21 x 34. */
const LETTERS: Record<string, string> = {
  Q: `${ROUND}m4 25l12 17h20`,
  U: 'v27l7 7h7l7-7v-27',
  O: ROUND,
  R: 'm0 34v-34h14l6 6v7l-6 6h-14m10 0l11 15',
  A: 'm0 34v-24l10.5-10l10.5 10v24m0-13h-21',
  V: 'v20l10.5 14l10.5-14v-20',
  E: 'm20 0h-20v34h20m-20-18h14',
  L: 'v34h20',
};

/** The name as one line to be stroked, 277 wide. */
export const LOGO_LINE = [...'QUORRAVEL']
  .map((letter, index) => `M${index * 32} 0${LETTERS[letter]}`)
  .join('');

export function drawLogo(): Bitmap {
  const logo = createBitmap(296, 56);
  const horizon = (_: number, y: number) => (y < 17 ? 3 - y / 6 : (y - 17) / 5 - 3);
  drawRelief(logo, { d: LOGO_LINE, stroke: 9, ramp: RED, shade: 4, edge: true }, { x: 10.5, y: 8.5 });
  drawRelief(
    logo,
    { d: LOGO_LINE, stroke: 7, ramp: GOLD, shade: 10, round: 2, texture: horizon },
    { x: 8.5, y: 5.5 },
  );
  return logo;
}
