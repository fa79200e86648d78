// Runs first in the page's body, before anything of it is painted.

import { showBootFailure } from '../app/boot-failure';
import { createLogicalViewport } from '../runtime/logical-viewport';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { detectBootLang } from './boot-language';
import { classifyDevice } from './device-class';
import { keepTouchPageStill, letFingersPushText } from './touch-page';

const page: RuntimeWindow = window;
const root = document.documentElement;
const { touchTablet, phone } = classifyDevice({
  userAgent: navigator.userAgent,
  touchPoints: navigator.maxTouchPoints,
  presentation: Boolean(page.__quorravelLandingPresentation),
});
// Set before the viewport is built and scaled below. At most one of the two classes is on, since a
// tablet never counts as a phone.
root.classList.toggle('is-touch-tablet', touchTablet);
root.classList.toggle('is-mobile', phone);

const surface = createLogicalViewport({ document, window, width: 1920, height: 1080, isMobile: phone });
function fitBootSurface() {
  // Without a body there is nothing to scale yet; a later resize calls this again.
  if (document.body) surface.applyScale();
}
fitBootSurface();
window.addEventListener('resize', fitBootSurface);
// The visual viewport can change without a resize of the window, for instance when the page is
// pinched.
window.visualViewport?.addEventListener('resize', fitBootSurface);

if (touchTablet) keepTouchPageStill(window);
letFingersPushText(window);

if (page.QuorravelDesktop?.isQuorravelDesktop === true) root.classList.add('desktop-app');

root.lang = detectBootLang(window);
root.classList.add('i18n-pending');

// A module that doesn't arrive can't say so itself.
window.addEventListener(
  'error',
  ({ target }) => {
    // A resource's load error doesn't bubble, so the listener has to capture it. Errors thrown by
    // running code have the window as their target and stop here, as do failed pictures and
    // classic scripts.
    if (!(target instanceof HTMLScriptElement) || target.type !== 'module') return;
    showBootFailure({ document, reload: () => location.reload() });
  },
  true,
);
