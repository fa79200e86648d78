export interface SliderDragDeps {
  /** Where the pointer may go while it holds a slider. */
  window: Pick<Window, 'addEventListener'>;
}

export interface SliderDrag {
  /** Starts with the pointer's press; the slider then answers with the events of a change by hand. */
  start(slider: HTMLInputElement, event: PointerEvent): void;
  release(): void;
}

/** The value under the pointer. The track may be drawn at any scale. */
export function sliderValueAt(slider: Pick<HTMLInputElement, 'min' | 'max'>, track: DOMRect, x: number) {
  const min = Number(slider.min || 0);
  const max = Number(slider.max || 100);
  const ratio = track.width > 0 ? Math.max(0, Math.min(1, (x - track.left) / track.width)) : 0;
  return Math.round(min + ratio * (max - min));
}

/** Sliders follow the pointer wherever it goes: the browser's own dragging goes wrong on a scaled page. */
export function createSliderDrag({ window }: SliderDragDeps): SliderDrag {
  let drag: { listeners: AbortController; slider: HTMLInputElement; pointerId: number } | null = null;

  function release(): void {
    if (!drag) return;
    const { listeners, slider, pointerId } = drag;
    drag = null;
    listeners.abort();
    if (slider.hasPointerCapture(pointerId)) slider.releasePointerCapture(pointerId);
  }

  return {
    release,

    start(slider, press) {
      press.preventDefault();
      release();
      const { pointerId } = press;
      const listeners = new AbortController();
      const { signal } = listeners;
      const valueBefore = slider.value;
      drag = { listeners, slider, pointerId };

      function follow(event: PointerEvent): void {
        if (event.pointerId !== pointerId) return;
        slider.value = String(sliderValueAt(slider, slider.getBoundingClientRect(), event.clientX));
        slider.dispatchEvent(new Event('input', { bubbles: true }));
      }

      function end(event: PointerEvent): void {
        if (event.pointerId !== pointerId) return;
        release();
        if (slider.value !== valueBefore) slider.dispatchEvent(new Event('change', { bubbles: true }));
      }

      window.addEventListener('pointermove', follow, { signal });
      window.addEventListener('pointerup', end, { signal });
      window.addEventListener('pointercancel', end, { signal });
      slider.addEventListener('lostpointercapture', release, { signal });
      slider.focus({ preventScroll: true });
      slider.setPointerCapture(pointerId);
      follow(press);
    },
  };
}
