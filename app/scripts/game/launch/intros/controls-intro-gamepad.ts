/**
 * Draws a game controller as one SVG string, put together once when the module loads. Small
 * helpers turn a centre point into a stick, a labelled button or a face button. Each of them puts
 * a role class on its group, and the callouts of the controls guide use the same role names, so
 * that a button and its explanation can be styled alike.
 */
const stick = (x: number, y: number, role: string) => `
<g class="wire-zone ${role}"><circle cx="${x}" cy="${y}" r="45"/><circle class="wire-cap" cx="${x}" cy="${y}" r="29"/></g>`;

/**
 * Takes the centre and works out the corner: L2 at 196, 36 with 96 by 50 starts at 148, 11. The
 * corner radius is half the height but at most 16, so START, 28 high, gets fully round ends with
 * 14.
 */
const labelled = (role: string, label: string, x: number, y: number, width: number, height: number) => `
<g class="wire-zone ${role}">
  <rect x="${x - width / 2}" y="${y - height / 2}" width="${width}" height="${height}" rx="${Math.min(height / 2, 16)}"/>
  <text x="${x}" y="${y}">${label}</text>
</g>`;

/** The letter, and the shape that stands for it on another family of controllers. */
const face = (label: string, x: number, y: number, shape: string) => `
<g class="wire-zone wire-face is-action" transform="translate(${x} ${y})">
  <circle r="22"/><text>${label}</text><path class="wire-face-shape" d="${shape}"/>
</g>`;

/**
 * SVG paints in document order. The shoulder buttons come first so that the body covers their
 * lower edge, and the sticks and buttons come after it to lie on top. The shade is the body's
 * outline moved down by 10, so a change to one path belongs in the other too.
 */
export const GAMEPAD_DRAWING = `
<svg class="controls-device" viewBox="0 0 720 440" aria-hidden="true">
  ${labelled('is-versus-action', 'L2', 196, 36, 96, 50)}
  ${labelled('is-versus-action', 'R2', 524, 36, 96, 50)}
  ${labelled('is-reveal', 'L1', 192, 83, 148, 40)}
  ${labelled('is-versus-action', 'R1', 528, 83, 148, 40)}
  <path class="wire-shade" d="M222 106c-58-4-92 24-110 80L64 340c-14 52 8 96 54 96 30 0 50-20 70-50l24-34c10-14 20-18 34-18h228c14 0 24 4 34 18l24 34c20 30 40 50 70 50 46 0 68-44 54-96l-48-154c-18-56-52-84-110-80-26 2-38 12-62 12H284c-24 0-36-10-62-12Z"/>
  <path class="wire-body" d="M222 96c-58-4-92 24-110 80L64 330c-14 52 8 96 54 96 30 0 50-20 70-50l24-34c10-14 20-18 34-18h228c14 0 24 4 34 18l24 34c20 30 40 50 70 50 46 0 68-44 54-96l-48-154c-18-56-52-84-110-80-26 2-38 12-62 12H284c-24 0-36-10-62-12Z"/>
  ${stick(206, 190, 'is-move')}
  <path class="wire-zone is-move" d="M272 222h26a5 5 0 0 1 5 5v25h25a5 5 0 0 1 5 5v26a5 5 0 0 1-5 5h-25v25a5 5 0 0 1-5 5h-26a5 5 0 0 1-5-5v-25h-25a5 5 0 0 1-5-5v-26a5 5 0 0 1 5-5h25v-25a5 5 0 0 1 5-5Z"/>
  ${stick(434, 268, 'is-action')}
  ${face('Y', 514, 146, 'M0-10 10 8H-10Z')}
  ${face('X', 470, 190, 'M-8-8H8V8H-8Z')}
  ${face('B', 558, 190, 'M0-9a9 9 0 1 1 0 18 9 9 0 1 1 0-18Z')}
  ${face('A', 514, 234, 'M-8-8 8 8M8-8-8 8')}
  <g class="wire-blank"><rect x="282" y="156" width="46" height="24" rx="12"/></g>
  ${labelled('is-system', 'START', 392, 168, 82, 28)}
</svg>`;
