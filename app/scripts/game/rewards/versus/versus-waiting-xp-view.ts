/*
 * Shows the experience earned by waiting as a line of text, and plays the pulses and the refill of
 * the experience bar. It looks its elements up at each call and does without those that are
 * missing. The only state it keeps is the running refill animation, so that a new one or
 * `clearPulses` can cancel it.
 */
import { restartElementPulse } from '../../outcome/pause/restart-element-pulse';
import type { VersusWaitXPView, VersusWaitXPViewDeps } from './versus-waiting-types';

const WRAP_MS = 300;

export function createVersusWaitXPView({ document, getXPMax }: VersusWaitXPViewDeps): VersusWaitXPView {
  let wrap: Animation | null = null;
  const line = () => document.getElementById('lc-bonus-time-xp');

  // Kept within 0 and 100: 450 of 500 gives 90.0%, and 0 of 0, which is NaN, gives 0.0%.
  const share = (value: number): string =>
    `${Math.min(100, Math.max(0, (value / getXPMax()) * 100 || 0)).toFixed(1)}%`;

  function cancelWrap(): void {
    wrap?.cancel();
    wrap = null;
  }

  return {
    render(earned, pulseClass = '') {
      const element = line();
      if (!element) return;
      const points = Math.max(0, Math.round(earned));
      element.textContent = points > 0 ? `+${points} XP` : '';
      element.hidden = points === 0;
      if (points > 0 && pulseClass) restartElementPulse(element, pulseClass);
    },
    pulseHUD: () => restartElementPulse(document.getElementById('xp-panel'), 'xp-bonus-pulse'),
    animateWrap(from, to) {
      const fill = document.getElementById('xp-fill');
      // Covers both a missing element and a platform without `animate`.
      if (typeof fill?.animate !== 'function') return;
      cancelWrap();
      // The bar fills up, drops to nothing almost at once and grows to its new share. Nothing
      // holds the last frame, so afterwards the element's own width shows again.
      wrap = fill.animate(
        [
          { width: share(from), offset: 0 },
          { width: '100%', offset: 0.42 },
          { width: '0%', offset: 0.48 },
          { width: share(to), offset: 1 },
        ],
        { duration: WRAP_MS, easing: 'ease-in-out' },
      );
    },
    clearPulses() {
      cancelWrap();
      line()?.classList.remove('xp-wait-pulse', 'xp-transfer-pulse');
      document.getElementById('xp-panel')?.classList.remove('xp-bonus-pulse');
    },
  };
}
