/** Keys stand on a grid of these, in units of the drawing. */
const PITCH = 46;
const GAP = 5;
const MARGIN = 16;
/** How far a key stands out of its board. */
const DEPTH = 6;

/** Every key of the drawn keyboard: the width in pitches, then its label where the game uses the key. */
const ROWS: readonly (readonly (readonly [width: number, label?: string])[])[] = [
  [[1], ...[...'123456789'].map((digit) => [1, digit] as const), [1], [1]],
  [[1.5], [1, 'Q'], [1, 'W'], [1, 'E'], [1], [1], [1], [1], [1], [1], [1, 'P'], [0.5]],
  [[1.75], [1, 'A'], [1, 'S'], [1, 'D'], [1, 'F'], [1], [1], [1], [1], [1], [1.25]],
  [[2.25, 'SHIFT'], [1], [1], [1], [1], [1], [1], [1], [0.75], [1, '↑'], [1]],
  [[1.5, 'CTRL'], [1], [1], [4.5, 'SPACE'], [1], [1, '←'], [1, '↓'], [1, '→']],
];

/** What a key does has the colour of its callout. The rest acts. */
const ROLES: Readonly<Record<string, string>> = {
  A: 'is-move',
  S: 'is-move',
  D: 'is-move',
  '←': 'is-move',
  '↓': 'is-move',
  '→': 'is-move',
  P: 'is-system',
  CTRL: 'is-versus-action',
  Q: 'is-versus-action controls-versus-only',
  E: 'is-versus-action controls-versus-only',
  F: 'is-reveal controls-versus-only',
  SHIFT: 'is-brake controls-coop-only',
};

function drawKeys(): string {
  const blanks: string[] = [];
  const keys: string[] = [];
  for (const [row, caps] of ROWS.entries()) {
    const y = MARGIN + row * PITCH;
    let x = MARGIN;
    for (const [pitches, label] of caps) {
      const width = pitches * PITCH - GAP;
      const height = PITCH - GAP - DEPTH;
      const face = `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="8"/>`;
      const cap = `<rect class="wire-side" x="${x}" y="${y}" width="${width}" height="${height + DEPTH}" rx="8"/>${face}`;
      // Also under every labelled key, for those that are only there in some games.
      blanks.push(cap);
      if (label) {
        const middle = `x="${x + width / 2}" y="${y + height / 2}"`;
        keys.push(
          `<g class="wire-key ${ROLES[label] ?? 'is-action'}">${cap}<text ${middle}>${label}</text></g>`,
        );
      }
      x += pitches * PITCH;
    }
  }
  return `<g class="wire-blank">${blanks.join('')}</g>${keys.join('')}`;
}

const WIDTH = 12 * PITCH - GAP + 2 * MARGIN;
const HEIGHT = ROWS.length * PITCH - GAP + 2 * MARGIN;

export const KEYBOARD_AND_MOUSE_DRAWING = `
<svg class="controls-device" viewBox="0 0 ${WIDTH + 142} ${HEIGHT + 8}" aria-hidden="true">
  <rect class="wire-shade" x="1.5" y="9.5" width="${WIDTH - 3}" height="${HEIGHT - 3}" rx="20"/>
  <rect class="wire-body" x="1.5" y="1.5" width="${WIDTH - 3}" height="${HEIGHT - 3}" rx="20"/>
  ${drawKeys()}
  <g transform="translate(${WIDTH + 22} 22) scale(1.14)">
    <path class="wire-shade" d="M52 7C20 7 2 29 2 67v66c0 36 20 58 50 58s50-22 50-58V67C102 29 84 7 52 7Z"/>
    <path class="wire-body" d="M52 0C20 0 2 22 2 60v66c0 36 20 58 50 58s50-22 50-58V60C102 22 84 0 52 0Z"/>
    <path class="wire-zone is-move" d="M47 8C22 9 10 28 10 60v14h37V8Z"/>
    <path class="wire-zone is-action" d="M57 8c25 1 37 20 37 52v14H57V8Z"/>
    <rect class="wire-wheel" x="45" y="24" width="14" height="34" rx="7"/>
  </g>
</svg>`;
