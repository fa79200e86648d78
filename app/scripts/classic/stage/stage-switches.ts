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
  const switches = {
    soundOn: true,
    scanlinesOn: true,
    flipSound() {
      switches.soundOn = !switches.soundOn;
    },
    flipScanlines() {
      switches.scanlinesOn = !switches.scanlinesOn;
      try {
        window.localStorage.setItem(SCANLINES_KEY, switches.scanlinesOn ? '1' : '0');
      } catch {
        // It holds until the page closes.
      }
    },
  };
  try {
    switches.scanlinesOn = window.localStorage.getItem(SCANLINES_KEY) !== '0';
  } catch {
    // On, as for a new player.
  }
  return switches;
}

function showSwitch(control: HTMLElement, isOn: boolean, tooltip: string): void {
  control.setAttribute('aria-pressed', String(isOn));
  control.querySelector('.classic-control-tooltip')!.textContent = tooltip;
}

export function showSound(view: ClassicView, isOn: boolean, translate: (key: string) => string): void {
  showSwitch(view.soundButton, isOn, translate(isOn ? 'classic.soundOff' : 'classic.soundOn'));
}

export function showScanlines(view: ClassicView, isOn: boolean, translate: (key: string) => string): void {
  const label = translate(isOn ? 'classic.scanlinesOff' : 'classic.scanlinesOn');
  view.scanlines.hidden = !isOn;
  view.scanlinesButton.setAttribute('aria-label', label);
  showSwitch(view.scanlinesButton, isOn, label);
}
