/*
 * Brings the player's stored choices into effect: the marks on the settings buttons, the volume
 * sliders, the sound and the window or full screen. applySettings reads the settings and applies
 * them in one go, while the setters take one new choice, store it, mark its button and hand its
 * name to scheduleSave. Slider movements go through updateFromSlider to the audio and to
 * saveSettings. Page elements are looked up at each use and may be absent.
 */
import { writeStored } from '../i18n/languages';
import type { KeyboardGuards } from '../input/keyboard-guards';
import {
  choiceOf,
  type DisplayMode,
  type InvitationPolicy,
  type OnlineVisibility,
  PLAYER_CHOICES,
} from '../rules/player-choices';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { SettingName, SettingsPersistence } from './settings-persistence';
import { SETTING_KEYS } from './settings-record';

export interface SettingsDisplayControlsDeps
  extends Pick<RuntimeEnvironment, 'document' | 'window' | 'persistentStore'>,
    Pick<SettingsPersistence, 'loadSettings' | 'saveSettings'>,
    Pick<KeyboardGuards, 'isFullscreenActive' | 'requestFullscreenRoot'> {
  scheduleSave(changed: readonly SettingName[]): void;
  /** Volumes from 0 to 100. */
  setMusicVolume(value: number): void;
  setEffectsVolume(value: number): void;
  isDesktopApp(): boolean;
}

/** Makes the stored settings heard and seen, whether or not their screen is open. */
export interface SettingsDisplayControls {
  applySettings(): void;
  updateMusicVolumeFromSlider(): void;
  updateEffectsVolumeFromSlider(): void;
  /** A browser goes to full screen only at the player's own hand. */
  setDisplayMode(mode: string, options?: { userGesture?: boolean }): void;
  setOnlineVisibility(visibility: string): void;
  setInvitationPolicy(policy: string): void;
  updateDisplayModeControls(mode?: DisplayMode): void;
  updateOnlineVisibilityControls(visibility?: OnlineVisibility): void;
  /** Shows how far a slider is filled, also one of the editor's. */
  setSliderVisual(slider: HTMLInputElement): void;
}

interface PrefixedDocument extends Document {
  webkitExitFullscreen?(): unknown;
}

/** A refusal changes nothing: the stored choice stays what the player wanted. */
async function attempt(change: () => unknown): Promise<void> {
  try {
    // Calling change inside the try catches a direct throw as well as a rejected promise, so
    // callers can drop the result with void.
    await change();
  } catch {}
}

export function createSettingsDisplayControls(deps: SettingsDisplayControlsDeps): SettingsDisplayControls {
  const { window, persistentStore, loadSettings } = deps;
  const document: PrefixedDocument = deps.document;

  const slider = (name: 'music' | 'fx') => document.getElementById(`vol-${name}`) as HTMLInputElement | null;

  // Goes over all choices, not just the new one, so that the former button loses its mark. The
  // button for 'friends' in the group 'visibility' has the id visibility-btn-friends; one that
  // isn't on the page is passed over. With isToggle, aria-pressed tells assistive technology the
  // same.
  function markChoice(group: string, choices: readonly string[], current: string, isToggle: boolean): void {
    for (const choice of choices) {
      const button = document.getElementById(`${group}-btn-${choice}`);
      button?.classList.toggle('active', choice === current);
      if (isToggle) button?.setAttribute('aria-pressed', String(choice === current));
    }
  }

  const markDisplayMode = (mode: DisplayMode = loadSettings().displayMode) =>
    markChoice('display', PLAYER_CHOICES.displayMode, mode, false);
  const markVisibility = (visibility: OnlineVisibility = loadSettings().onlineVisibility) =>
    markChoice('visibility', PLAYER_CHOICES.onlineVisibility, visibility, true);
  const markInvitations = (policy: InvitationPolicy) =>
    markChoice('invitations', PLAYER_CHOICES.invitationPolicy, policy, true);

  // On the desktop both the preference and the native window follow the mode, each in its own
  // attempt so that a refusal of one doesn't hold up the other. A browser is changed only when its
  // state differs from the mode, and entering full screen also needs a gesture; leaving it does
  // not.
  function applyDisplayMode(mode: DisplayMode, userGesture: boolean): void {
    const isFullscreen = mode === 'fullscreen';
    if (deps.isDesktopApp()) {
      const desktop = window.QuorravelDesktop;
      void attempt(() => desktop?.setDisplayModePreference?.(mode));
      void attempt(() => desktop?.setNativeFullscreen?.(isFullscreen));
    } else if (isFullscreen) {
      if (userGesture && !deps.isFullscreenActive()) void attempt(deps.requestFullscreenRoot);
    } else if (deps.isFullscreenActive()) {
      void attempt(() =>
        document.exitFullscreen ? document.exitFullscreen() : document.webkitExitFullscreen?.(),
      );
    }
  }

  function setSliderVisual(slider: HTMLInputElement): void {
    // An absent min or max reads as an empty string, and Number would turn that into 0: a slider
    // without max would then have no range.
    const bound = (value: string, otherwise: number) => (value === '' ? otherwise : Number(value));
    const min = bound(slider.min, 0);
    const range = bound(slider.max, 100) - min;
    // With min 10, max 50 and value 20 this gives (20 - 10) / 40 * 100 = 25. Equal bounds count as
    // empty, which avoids a division by zero.
    const filled = range === 0 ? 0 : ((Number(slider.value) - min) / range) * 100;
    slider.style.setProperty('--slider-fill', String(Math.max(0, Math.min(100, filled))));
    const label = slider.nextElementSibling as HTMLElement | null;
    if (!label?.matches('output')) return;
    label.style.color = window.getComputedStyle(slider).getPropertyValue('--slider-colour').trim();
  }

  function showVolume(name: 'music' | 'fx', value: number): void {
    const label = document.getElementById(`vol-${name}-val`);
    if (label) label.textContent = String(value);
  }

  function applyVolume(name: 'music' | 'fx', value: number): void {
    const control = slider(name);
    // Without the slider its label stays as it is, too. The sound doesn't depend on this:
    // applySettings sets the volume in a call of its own.
    if (!control) return;
    control.value = String(value);
    showVolume(name, value);
    setSliderVisual(control);
  }

  function updateFromSlider(name: 'music' | 'fx', setVolume: (value: number) => void): void {
    const [music, effects] = [slider('music'), slider('fx')];
    // Both sliders must be there even though one has moved, because saveSettings takes the two
    // volumes together. If either is absent, the sound doesn't change either.
    if (!music || !effects) return;
    const moved = name === 'music' ? music : effects;
    const value = Number.parseInt(moved.value, 10);
    setSliderVisual(moved);
    showVolume(name, value);
    setVolume(value);
    deps.saveSettings(Number.parseInt(music.value, 10), Number.parseInt(effects.value, 10));
  }

  return {
    applySettings() {
      const settings = loadSettings();
      markDisplayMode(settings.displayMode);
      markVisibility(settings.onlineVisibility);
      markInvitations(settings.invitationPolicy);
      applyDisplayMode(settings.displayMode, false);
      applyVolume('music', settings.musicVol);
      deps.setMusicVolume(settings.musicVol);
      applyVolume('fx', settings.fxVol);
      deps.setEffectsVolume(settings.fxVol);
    },

    updateMusicVolumeFromSlider: () => updateFromSlider('music', deps.setMusicVolume),
    updateEffectsVolumeFromSlider: () => updateFromSlider('fx', deps.setEffectsVolume),

    setDisplayMode(wanted, { userGesture = false } = {}) {
      // Any value but 'window' counts as 'fullscreen' here, while an unknown visibility or
      // invitation policy is dropped without being stored.
      const mode = wanted === 'window' ? 'window' : 'fullscreen';
      writeStored(persistentStore, SETTING_KEYS.displayMode, mode);
      markDisplayMode(mode);
      deps.scheduleSave(['displayMode']);
      // Comes last and isn't waited for: the choice is already stored and marked when the window
      // refuses or is slow to change.
      applyDisplayMode(mode, userGesture);
    },

    setOnlineVisibility(wanted) {
      const visibility = choiceOf(PLAYER_CHOICES.onlineVisibility, wanted);
      if (!visibility) return;
      writeStored(persistentStore, SETTING_KEYS.onlineVisibility, visibility);
      markVisibility(visibility);
      deps.scheduleSave(['onlineVisibility']);
    },

    setInvitationPolicy(wanted) {
      const policy = choiceOf(PLAYER_CHOICES.invitationPolicy, wanted);
      if (!policy) return;
      writeStored(persistentStore, SETTING_KEYS.invitationPolicy, policy);
      markInvitations(policy);
      deps.scheduleSave(['invitationPolicy']);
    },

    updateDisplayModeControls: markDisplayMode,
    updateOnlineVisibilityControls: markVisibility,
    setSliderVisual,
  };
}
