import { type ConfigSliderName, configSlider, showSpeedValue, showTimeValue } from './controls';

const HIDE_DELAY_MS = { left: 800, cancelled: 300, blurred: 250 };

export interface SliderGuide {
  show(slider: HTMLInputElement): void;
  hide(options: { delay: number }): void;
}

export interface EditorConfigSlidersDeps {
  document: Document;
  /** Unbinds the sliders. */
  signal: AbortSignal;
  guides: Record<ConfigSliderName, SliderGuide>;
  isReadOnly(): boolean;
  beginHistoryGroup(): void;
  endHistoryGroup(): void;
  setSliderVisual(slider: HTMLInputElement): void;
  updateVarietyLabel(slider: HTMLInputElement): void;
  updateSliderWarnings(): void;
  enforceMissionVarietyMinimum(slider: HTMLInputElement): unknown;
  markDirty(): void;
}

/**
 * The guide stays while the slider is pointed at or held, and one drag is one undo step. A finger that scrolls the
 * panel from here moves the slider first, so a finger's value counts only when it is let go. What it goes back to is the
 * slider's default value, which another level brings along. Answers whether a finger is on.
 */
function trackPointer(
  deps: EditorConfigSlidersDeps,
  slider: HTMLInputElement,
  { guide, redraw }: { guide: SliderGuide; redraw(): void },
): () => boolean {
  const on = <Type extends keyof HTMLElementEventMap>(
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ) => slider.addEventListener(type, listener, { signal: deps.signal });
  let hovered = false;
  let pressed = false;
  let grouping = false;
  let fingerOn = false;

  function hideUnlessHeld(delay: number): void {
    if (!hovered && !pressed) guide.hide({ delay });
  }

  // Only its own group: a slider loses the focus just after the press on another has begun one.
  function endGroup(): void {
    if (grouping) deps.endHistoryGroup();
    grouping = false;
  }

  function letGo(delay: number): void {
    pressed = false;
    endGroup();
    hideUnlessHeld(delay);
  }

  on('pointerenter', ({ pointerType }) => {
    if (pointerType === 'touch') return;
    hovered = true;
    guide.show(slider);
  });
  on('pointerleave', ({ pointerType }) => {
    if (pointerType === 'touch') return;
    hovered = false;
    hideUnlessHeld(HIDE_DELAY_MS.left);
  });
  on('pointerdown', ({ pointerType }) => {
    fingerOn = pointerType === 'touch';
    slider.defaultValue = slider.value;
    pressed = true;
    grouping = true;
    deps.beginHistoryGroup();
    guide.show(slider);
  });
  on('pointerup', () => {
    const isMoved = fingerOn && slider.value !== slider.defaultValue;
    fingerOn = false;
    if (isMoved) deps.markDirty();
    letGo(HIDE_DELAY_MS.left);
  });
  on('pointercancel', () => {
    if (fingerOn) {
      slider.value = slider.defaultValue;
      fingerOn = false;
      redraw();
    }
    letGo(HIDE_DELAY_MS.cancelled);
  });
  on('blur', () => {
    endGroup();
    hideUnlessHeld(HIDE_DELAY_MS.blurred);
  });
  return () => fingerOn;
}

export function bindEditorConfigSliders(deps: EditorConfigSlidersDeps): void {
  const { document, guides, signal } = deps;

  function bind(name: ConfigSliderName, showValue: (slider: HTMLInputElement) => void): void {
    const slider = configSlider(document, name);
    if (!slider) return;
    const redraw = (): void => {
      showValue(slider);
      deps.setSliderVisual(slider);
      guides[name].show(slider);
      deps.updateSliderWarnings();
    };
    const hasFingerOn = trackPointer(deps, slider, { guide: guides[name], redraw });
    const onInput = (): void => {
      if (deps.isReadOnly()) return;
      redraw();
      // Its snapshot reads the panel: that is how the value reaches the level.
      if (!hasFingerOn()) deps.markDirty();
    };
    slider.addEventListener('input', onInput, { signal });
  }

  bind('speed', (slider) => showSpeedValue(document, slider.value));
  bind('variety', (slider) => {
    deps.enforceMissionVarietyMinimum(slider);
    deps.updateVarietyLabel(slider);
  });
  bind('time', (slider) => showTimeValue(document, Number(slider.value)));
}
