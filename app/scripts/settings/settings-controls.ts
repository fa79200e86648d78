/*
 * Ties the elements of the mounted settings section to the functions in deps. bind() hangs its
 * listeners on one AbortController, so that release() removes them together, and binding another
 * section releases the former one first. Clicks go through a table from element id to action,
 * while sliders, pointer selection and the session panel are connected separately.
 */
import type { LanguageCode } from '../i18n/languages';
import { consumeKey, hasModifier } from '../runtime/dialog-keys';
import { onPointed } from '../runtime/hidden-pointer';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { SettingsDisplayControls } from './display-controls';
import { createSliderDrag } from './slider-drag';

export interface SettingsControlsDeps
  extends Pick<RuntimeEnvironment, 'window'>,
    Pick<SettingsDisplayControls, 'setDisplayMode' | 'setOnlineVisibility' | 'setInvitationPolicy'> {
  isOpen(): boolean;
  close(): void;
  /** The selection goes where the pointer is. */
  syncPointer(element: Element): void;
  updateMusicVolume(): void;
  updateEffectsVolume(): void;
  playRuleSelectionSound(): void;
  openCredits(): void;
  setLanguage(language: LanguageCode): void;
  setTipsEnabled(enabled: boolean): void;
  resetSeenHelpers(): void;
  bindSessionView(section: HTMLElement, signal: AbortSignal): void;
}

/** Connects the controls of the mounted screen with what they do. */
export interface SettingsControls {
  /** The same section twice counts once. */
  bind(section: HTMLElement): void;
  releaseSliderDrag(): void;
  release(): void;
}

export function createSettingsControls(deps: SettingsControlsDeps): SettingsControls {
  const drag = createSliderDrag(deps);
  // Null while nothing is bound; the section is kept to recognise a second bind of the same one.
  let bound: { section: HTMLElement; listeners: AbortController } | null = null;

  // The keys are element ids from the markup. An id that the section lacks is passed over silently
  // in bind(), so both places must change together.
  const actions: Readonly<Record<string, () => void>> = {
    'btn-ajustes-volver': deps.close,
    'btn-settings-credits': deps.openCredits,
    'lang-btn-en': () => deps.setLanguage('en'),
    'lang-btn-es': () => deps.setLanguage('es'),
    'lang-btn-zh': () => deps.setLanguage('zh-CN'),
    'display-btn-fullscreen': () => deps.setDisplayMode('fullscreen', { userGesture: true }),
    'display-btn-window': () => deps.setDisplayMode('window', { userGesture: true }),
    'visibility-btn-everyone': () => deps.setOnlineVisibility('everyone'),
    'visibility-btn-friends': () => deps.setOnlineVisibility('friends'),
    'visibility-btn-invisible': () => deps.setOnlineVisibility('invisible'),
    'invitations-btn-always': () => deps.setInvitationPolicy('always'),
    'invitations-btn-idle': () => deps.setInvitationPolicy('idle'),
    'invitations-btn-never': () => deps.setInvitationPolicy('never'),
    'tips-btn-on': () => deps.setTipsEnabled(true),
    'tips-btn-off': () => deps.setTipsEnabled(false),
    'tips-reset-btn': deps.resetSeenHelpers,
  };

  // `input` and `change` both update, but only `change` makes a sound. The keyboard navigation
  // dispatches both at each step, so one step updates twice and sounds once.
  function bindSlider(slider: HTMLInputElement | null, update: () => void, signal: AbortSignal): void {
    slider?.addEventListener('input', update, { signal });
    slider?.addEventListener(
      'change',
      () => {
        update();
        deps.playRuleSelectionSound();
      },
      { signal },
    );
    slider?.addEventListener('pointerdown', (event) => drag.start(slider, event), { signal });
    slider?.addEventListener(
      'keydown',
      (event) => {
        // The page takes every input for a text field, in which this key deletes instead of going back.
        if (event.key !== 'Backspace' || hasModifier(event)) return;
        // Reached only by a plain Backspace; with a modifier the key is left alone.
        consumeKey(event);
        deps.close();
      },
      { signal },
    );
  }

  // Can be called again without harm: with nothing bound there is no controller to abort. Clearing
  // `bound` lets the same section be bound anew later.
  function release(): void {
    drag.release();
    bound?.listeners.abort();
    bound = null;
  }

  return {
    releaseSliderDrag: drag.release,
    release,

    bind(section) {
      // Returning before release() matters: a repeated bind would otherwise break off a slider
      // drag in progress.
      if (bound?.section === section) return;
      release();
      const listeners = new AbortController();
      const { signal } = listeners;
      bound = { section, listeners };

      const syncPointer = (event: Event) => deps.syncPointer(event.target as Element);
      onPointed(section, syncPointer, signal);
      // Capturing on the section runs before the control's own listeners, so the selection has
      // moved by the time the control reacts.
      section.addEventListener('pointerdown', syncPointer, { signal, capture: true });
      section.addEventListener(
        'click',
        (event) => {
          // Also in the capture phase: `disabled` and isOpen() are read before the option's own
          // action can change them. `closest` covers clicks on something inside the button.
          const option = (event.target as Element).closest<HTMLButtonElement>('.settings-option');
          if (option && !option.disabled && deps.isOpen()) deps.playRuleSelectionSound();
        },
        { signal, capture: true },
      );
      for (const [id, act] of Object.entries(actions)) {
        // The wrapper keeps the click event from being passed on as an argument to actions such as
        // `deps.close`.
        section.querySelector(`#${id}`)?.addEventListener('click', () => act(), { signal });
      }
      section.querySelector('.settings-back-hint')?.addEventListener(
        'click',
        (event) => {
          // The click ends here, so listeners further up the page don't act on it as well.
          event.stopPropagation();
          deps.close();
        },
        { signal },
      );
      bindSlider(section.querySelector('#vol-music'), deps.updateMusicVolume, signal);
      bindSlider(section.querySelector('#vol-fx'), deps.updateEffectsVolume, signal);
      // The session view gets the same signal, so what it binds with it ends in release() too.
      deps.bindSessionView(section, signal);
    },
  };
}
