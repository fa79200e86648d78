/** The first letters of up to two words; of a name without spaces in it, as in Chinese, its first two signs. */
function initials(label: string): string {
  const [first = '', second] = label.trim().split(/\s+/);
  const isSpelled = /^[\p{Script=Latin}\d]/u.test(first);
  const letters = second
    ? [first, second].map((word) => [...word][0])
    : [...first].slice(0, isSpelled ? 1 : 2);
  return letters.join('').toUpperCase();
}

const drawing = (text: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 768">
<defs>
<radialGradient id="g" cx=".5" cy=".38" r=".75"><stop offset="0" stop-color="#7a45d8"/><stop offset=".55" stop-color="#35196f"/><stop offset="1" stop-color="#120828"/></radialGradient>
<linearGradient id="l" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#fff0b8"/><stop offset=".5" stop-color="#f3cf7a"/><stop offset="1" stop-color="#a8702a"/></linearGradient>
</defs>
<rect width="512" height="768" fill="url(#g)"/>
<path d="M256 24 466 300 256 576 46 300ZM256 24V576M46 300H466" fill="none" stroke="#cdb2ff" stroke-opacity=".2" stroke-width="4"/>
<rect x="22" y="22" width="468" height="724" rx="34" fill="none" stroke="url(#l)" stroke-width="9"/>
<path d="M256 96 414 300 256 504 98 300Z" fill="#1b0d3d" stroke="url(#l)" stroke-width="12" stroke-linejoin="round"/>
<text x="256" y="300" dy=".36em" text-anchor="middle" font-family="Cinzel, 'Noto Serif SC', 'Noto Serif CJK SC', serif" font-weight="800" font-size="122" fill="url(#l)">${text}</text>
</svg>`;

const escapeXml = (text: string): string =>
  text.replace(/[&<>]/g, (sign) => ({ '&': '&amp;', '<': '&lt;', '>': '&gt;' })[sign]!);

/** Puts a drawn card in the place of a card's picture that can't be had. */
export function showCardStandIn(image: HTMLImageElement, label: string): void {
  // Never twice: a picture that fails again must not start over.
  if (image.classList.contains('is-stand-in')) return;
  image.classList.add('is-stand-in');
  image.src = `data:image/svg+xml,${encodeURIComponent(drawing(escapeXml(initials(label))))}`;
}
