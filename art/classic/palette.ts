import { mix } from '../kit/colour';

/** From the darkest to the lightest, in the order of the ramps in `art-layout.ts`. */
const RAMPS = [
  ['#000000', '#77777f', '#ffffff'],
  ['#1c0208', '#98101e', '#f53b3b', '#ffd0b8'],
  ['#200800', '#a03c04', '#ff8c1a', '#ffe8b0'],
  ['#1e1000', '#8a5a08', '#f0bc20', '#fffbc8'],
  ['#021404', '#12741e', '#4cd83c', '#e4ffb8'],
  ['#001416', '#04706c', '#18d0b4', '#d0fff0'],
  ['#04101e', '#24608e', '#78c4ec', '#f4ffff'],
  ['#02021a', '#18209a', '#4870ff', '#d0e4ff'],
  ['#0e0218', '#501488', '#ac54f0', '#f4d8ff'],
  ['#1c0214', '#94166a', '#ff62b8', '#ffe0f0'],
  ['#140c04', '#6c4c24', '#c09858', '#f8e8b8'],
  ['#141014', '#6c6058', '#cfc4a8', '#fffff0'],
  ['#140504', '#64261a', '#b85838', '#f4bc94'],
  ['#040410', '#34345c', '#8488b4', '#dce0f8'],
  // These two are turned, so they end as they begin.
  ['#c01800', '#ff8c10', '#fff8a0', '#ff8c10', '#d02800'],
  ['#14043c', '#4818a8', '#38a0e8', '#4818a8', '#1c0850'],
];

function shadeOf(stops: string[], shade: number): string {
  const position = (shade / 15) * (stops.length - 1);
  const below = Math.min(stops.length - 2, Math.floor(position));
  return mix(stops[below], stops[below + 1], position - below);
}

export const COLOURS = RAMPS.flatMap((stops) =>
  Array.from({ length: 16 }, (_, shade) => shadeOf(stops, shade)),
);

/** Six bits a channel. */
export const vgaPalette = () =>
  Uint8Array.from(
    COLOURS.flatMap((colour) => [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16) >> 2)),
  );
