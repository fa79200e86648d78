/*
 * Runs the wizard dialog: shows one step at a time with an animated preview and hands the finished
 * mission to whoever opened it. The model owns the choices, and `_render` redraws the dialog from
 * it; opening, moving between steps, a step's repaint request and a change of language all lead
 * there. `opening` holds the current call and is null while the dialog is closed, which makes
 * rendering, confirming and the key listener do nothing. The markup must be mounted before the
 * installation, and `destroy` ends the listeners.
 */
import {
  createMissionPreviewAnimation,
  type MissionPreviewDeps,
} from '../../../game/launch/hints/mission-preview-animation';
import type { AuthoredMission } from '../../../game/outcome/types';
import { followLanguage } from '../../../i18n/follow-language';
import { setKeyedText } from '../../../i18n/keyed-text';
import { onBackdropClick } from '../../../runtime/backdrop-click';
import { node } from '../../../runtime/node';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import { createCounterRepeat } from './counter-repeat';
import { wizardParts } from './markup';
import { createMissionWizardModel, type MissionWizardModel } from './model';
import { _steps } from './state';
import { buildWizardStep, type WizardStepDeps } from './steps';

export interface MissionWizardDeps extends WizardStepDeps, MissionPreviewDeps {
  window: RuntimeWindow;
  _isBackActionKey(event: KeyboardEvent): boolean;
}

/** `onConfirm` is called once the dialog has closed, and never when it is cancelled. */
export type OpenMissionWizard = (
  onConfirm: (mission: AuthoredMission) => void,
  initialMission?: AuthoredMission | null,
  options?: { existingMissions?: readonly AuthoredMission[] },
) => void;

export interface MissionWizard {
  close(): void;
  destroy(): void;
}

interface Opening {
  model: MissionWizardModel;
  editing: boolean;
  onConfirm(mission: AuthoredMission): void;
  /** Gets the focus back. */
  opener: HTMLElement | null;
}

const OPEN_CLASS = 'mw-active';
/**
 * Stands in when the panel reports a width or height of 0, which would leave the canvas without an
 * area to draw on.
 */
const UNMEASURED_PREVIEW = { width: 240, height: 260 };

/** Binds the mounted dialog, and publishes its opening as `_openMissionWizard` on the window. */
export function installMissionWizard(deps: MissionWizardDeps): MissionWizard {
  const { document, window, t } = deps;
  const parts = wizardParts(document);
  const preview = createMissionPreviewAnimation(deps);
  const counter = createCounterRepeat(window);
  // One signal is shared by all listeners bound below, so a single abort removes them together.
  const listeners = new window.AbortController();
  let opening: Opening | null = null;

  function freshCanvas(): HTMLCanvasElement {
    const canvas = node(document, 'canvas', '');
    canvas.id = 'mw-fall-canvas';
    // The canvas goes in first and is sized after that, from the space its panel really has.
    // Setting width or height later would clear what has been drawn.
    parts.animation.replaceChildren(canvas);
    canvas.width = parts.animation.clientWidth || UNMEASURED_PREVIEW.width;
    canvas.height = parts.animation.clientHeight || UNMEASURED_PREVIEW.height;
    return canvas;
  }

  function startPreview(canvas: HTMLCanvasElement, { state }: MissionWizardModel): void {
    const { type, blockId, comboSize, teamLink, teamCombo } = state;
    // On the first step a pair is previewed as "simple" whatever size the state holds; the chosen
    // size shows from the second step on.
    const linkSize = type === 'pair' && state.step === 0 ? 'simple' : state.linkSize;
    preview.render(canvas, { type, blockId: blockId ?? undefined, linkSize, comboSize, teamLink, teamCombo });
  }

  function renderFooter({ model, editing }: Opening): void {
    const { type, step, blockId } = model.state;
    const isLast = step === _steps(type).length - 1;
    parts.back.style.visibility = step === 0 ? 'hidden' : '';
    parts.next.hidden = isLast;
    // The block step can't be left forwards until a block is chosen.
    parts.next.disabled = _steps(type)[step] === 'block' && !blockId;
    parts.confirm.hidden = !isLast;
    // A choice that names a taken mission gives null here, so it can't be confirmed.
    parts.confirm.disabled = model.mission() === null;
    setKeyedText(parts.confirm, editing ? 'wizard.update' : 'wizard.confirm', t);
  }

  /** A repaint replaces or hides the focused control; the keyboard must not fall out of the dialog with it. */
  function keepFocus(id: string): void {
    const forward = parts.next.hidden ? parts.confirm : parts.next;
    // For a moment, what has just been hidden or disabled still counts as focused.
    const isGone = (control: HTMLElement) =>
      control.hidden || control.style.visibility === 'hidden' || control.matches(':disabled');
    // The id is looked up anew, since the repaint may have put another element with the same id in
    // place. Next or Confirm follows, and the card is the last resort. Anything outside the card
    // is skipped, so on opening the focus moves in from the page behind.
    for (const control of [document.getElementById(id), forward, parts.card]) {
      if (!control || isGone(control) || !parts.card.contains(control)) continue;
      control.focus({ preventScroll: true });
      // `focus` fails silently, so success is checked before the remaining candidates are given
      // up.
      if (document.activeElement === control) return;
    }
  }

  function _render(): void {
    if (!opening) return;
    const current = opening;
    const { model } = current;
    // Has to be read before the body is replaced, because removing the focused element loses the
    // focus and its id with it.
    const focusedId = document.activeElement?.id ?? '';
    preview.stop();
    // A repaint replaces the counter buttons, so a repeat that is still running would go on for a
    // button that is gone.
    counter.stop();
    // Comes before anything is drawn, since it may change the type and with it the number of steps
    // and the current one.
    model._coerceWizardSelection();
    setKeyedText(parts.title, model._isCoopMissionWizard() ? 'wizard.titleCoop' : 'wizard.titleSingle', t);
    const canvas = freshCanvas();
    startPreview(canvas, model);

    const steps = _steps(model.state.type);
    const step = steps[model.state.step] ?? 'type';
    parts.dots.replaceChildren(
      ...steps.map((name) => node(document, 'span', name === step ? 'mw-dot active' : 'mw-dot')),
    );
    renderFooter(current);
    const { labelKey, body } = buildWizardStep(step, model, deps, {
      counter,
      repaint: _render,
      // Choosing a block refreshes only the footer, where Next may become enabled, and the
      // preview. The step body stays as it is, with its scroll position.
      onBlockChosen() {
        renderFooter(current);
        startPreview(canvas, model);
      },
    });
    setKeyedText(parts.label, labelKey, t);
    parts.body.replaceChildren(...body);
    keepFocus(focusedId);
  }

  /** The step's blocks may be scrolled. */
  function reword(): void {
    const scrollTop = parts.body.firstElementChild?.scrollTop ?? 0;
    _render();
    if (parts.body.firstElementChild) parts.body.firstElementChild.scrollTop = scrollTop;
  }

  const _open: OpenMissionWizard = (onConfirm, initialMission, options) => {
    // The focused element is recorded now, before `_render` moves the focus into the dialog. Each
    // opening gets a new model, so nothing carries over from a cancelled one.
    opening = {
      model: createMissionWizardModel(deps, initialMission, options?.existingMissions),
      editing: Boolean(initialMission),
      onConfirm,
      opener: document.querySelector<HTMLElement>(':focus'),
    };
    // Shown before rendering, because an element that isn't displayed has no size to measure and
    // can't take the focus.
    parts.root.classList.add(OPEN_CLASS);
    _render();
  };

  function _close(): void {
    counter.stop();
    preview.stop();
    parts.root.classList.remove(OPEN_CLASS);
    opening?.opener?.focus({ preventScroll: true });
    opening = null;
  }

  function confirm(): void {
    const mission = opening?.model.mission();
    // A taken mission leaves the dialog open instead of closing it without a result.
    if (!opening || !mission) return;
    // Closing clears `opening`, so the callback is taken out first. It runs last and may therefore
    // open the wizard again without having it closed under it.
    const { onConfirm } = opening;
    _close();
    onConfirm(mission);
  }

  function moveStep(delta: number): void {
    opening?.model.moveStep(delta);
    _render();
  }

  function onKey(event: KeyboardEvent): void {
    if (!opening || !deps._isBackActionKey(event)) return;
    event.preventDefault();
    // The listener sits on the document in the capture phase, so stopping here keeps the key from
    // everything below. One press closes the dialog and nothing behind it.
    event.stopImmediatePropagation();
    _close();
  }

  const { signal } = listeners;
  parts.back.addEventListener('click', () => moveStep(-1), { signal });
  parts.next.addEventListener('click', () => moveStep(1), { signal });
  parts.confirm.addEventListener('click', confirm, { signal });
  parts.close.addEventListener('click', _close, { signal });
  onBackdropClick(parts.root, _close, signal);
  document.addEventListener('keydown', onKey, { capture: true, signal });
  followLanguage({ document, translate: t }, reword, signal);
  window._openMissionWizard = _open;

  return {
    close: _close,
    destroy() {
      _close();
      listeners.abort();
      // A later installation may have published its own function under this name, and that one has
      // to stay.
      if (window._openMissionWizard === _open) delete window._openMissionWizard;
    },
  };
}
