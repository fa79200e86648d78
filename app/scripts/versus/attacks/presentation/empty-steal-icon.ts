/**
 * Draws a grinning golden face with two sparkles as SVG text and turns it into a data address that
 * an image can load directly, without a separate file.
 */
const sparkle = (x: number, y: number, size: number): string =>
  `<path fill="#c8efff" transform="translate(${x} ${y}) scale(${size})" d="M0-10Q1-1 10 0Q1 1 0 10Q-1 1-10 0Q-1-1 0-10"/>`;

/**
 * The markup contains colours written with a hash sign, which would end the address early if left
 * bare, so the text has to pass through the caller's encoder first.
 */
const GRIN = [
  '<svg xmlns="http://www.w3.org/2000/svg" width="160" height="160" viewBox="0 0 160 160">',
  '<radialGradient id="gold" cx=".36" cy=".28" r=".8"><stop stop-color="#fff4b0"/>',
  '<stop offset=".5" stop-color="#ffcb3d"/><stop offset="1" stop-color="#d98612"/></radialGradient>',
  '<circle cx="80" cy="82" r="58" fill="url(#gold)" stroke="#7a4208" stroke-width="4"/>',
  '<path d="M46 72q11-17 23 0M91 72q12-17 23 0" fill="none" stroke="#4a2204" stroke-width="6" stroke-linecap="round"/>',
  '<path d="M47 90h66q-3 35-33 35t-33-35" fill="#4a1408"/>',
  '<path d="M52 93h56l-3 9H55z" fill="#fff"/>',
  '<path d="M64 118q16-15 32 0q-16 9-32 0" fill="#f2606a"/>',
  sparkle(137, 25, 1.8),
  sparkle(19, 133, 1.3),
  '</svg>',
].join('');

/** The address of the face that laughs at a thief who found nothing. */
export const versusEmptyStealIcon = (encodeAddressPart: (text: string) => string): string =>
  `data:image/svg+xml;charset=utf-8,${encodeAddressPart(GRIN)}`;
