const FLIGHT_MS = 900;
const FLIGHT_EASE = 'cubic-bezier(.16, 1, .3, 1)';
const SURFACE_WIDTH = 1920;

/** The page is scaled into its window; what is measured has to be divided by this. */
function surfaceScale(body: HTMLElement): number {
  const scale = body.getBoundingClientRect().width / (body.offsetWidth || SURFACE_WIDTH);
  return scale > 0 ? scale : 1;
}

/** Lets the logo glide to where it stands now from where it was measured. */
export function flyLogo(logo: HTMLElement, from: DOMRect, body: HTMLElement): void {
  if (typeof logo.animate !== 'function') return;
  const to = logo.getBoundingClientRect();
  if (!to.width || !to.height) return;
  const scale = surfaceScale(body);
  const x = (from.left + from.width / 2 - to.left - to.width / 2) / scale;
  const y = (from.top + from.height / 2 - to.top - to.height / 2) / scale;
  logo.animate(
    [{ transform: `translate(${x}px, ${y}px) scale(${from.width / to.width})` }, { transform: 'none' }],
    { duration: FLIGHT_MS, easing: FLIGHT_EASE },
  );
}
