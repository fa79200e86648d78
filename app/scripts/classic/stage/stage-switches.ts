/*
 * Keeps whether the sound and the scanlines are on, and shows it on their buttons. Flipping and
 * showing are separate: a flip changes the state alone, and the show functions draw whatever value
 * they are given, so whoever flips a switch also has to call the matching one.
 */
import type { ClassicView } from './stage-view';

const SCANLINES_KEY = 'qv_classic_scanlines_v1';

/** The cabinet's two switches. Only the scanlines are remembered beyond the page's life. */
export interface StageSwitches {
  readonly soundOn: boolean;
  readonly scanlinesOn: boolean;
  flipSound(): void;
  flipScanlines(): void;
}

export function createStageSwitches(window: Pick<Window, 'localStorage'>): StageSwitches {
  // This same object is returned and changed by its own methods, so its holder sees each flip; a
  // copy of its fields would go stale.
  const switches = {
    soundOn: true,
    scanlinesOn: true,
    flipSound() {
      switches.soundOn = !switches.soundOn;
    },
    flipScanlines() {
      // Flipped before the write, so the change holds even when the storage throws.
      switches.scanlinesOn = !switches.scanlinesOn;
      try {
        window.localStorage.setItem(SCANLINES_KEY, switches.scanlinesOn ? '1' : '0');
      } catch {
        // It holds until the page closes.
      }
    },
  };
  try {
    // Anything but '0' means on, including null when nothing has been stored.
    switches.scanlinesOn = window.localStorage.getItem(SCANLINES_KEY) !== '0';
  } catch {
    // On, as for a new player.
  }
  return switches;
}

type Translate = (key: string) => string;

function showSwitch(control: HTMLElement, isOn: boolean, tooltipKey: string, translate: Translate): void {
  const tooltip = control.querySelector<HTMLElement>('.classic-control-tooltip')!;
  control.setAttribute('aria-pressed', String(isOn));
  tooltip.dataset.i18n = tooltipKey;
  tooltip.textContent = translate(tooltipKey);
}

export function showSound(view: ClassicView, isOn: boolean, translate: Translate): void {
  // The tooltip names what a press will do, and aria-pressed tells the present state: with the
  // sound on, they are 'classic.soundOff' and true.
  showSwitch(view.soundButton, isOn, isOn ? 'classic.soundOff' : 'classic.soundOn', translate);
}

export function showScanlines(view: ClassicView, isOn: boolean, translate: Translate): void {
  const key = isOn ? 'classic.scanlinesOff' : 'classic.scanlinesOn';
  view.scanlines.hidden = !isOn;
  view.scanlinesButton.dataset.i18nAria = key;
  view.scanlinesButton.setAttribute('aria-label', translate(key));
  showSwitch(view.scanlinesButton, isOn, key, translate);
}
