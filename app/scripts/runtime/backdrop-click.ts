/** Hears a click beside a dialog. A press that only ends there, as the selecting of its text may, is none. */
export function onBackdropClick(backdrop: HTMLElement, act: () => unknown, signal?: AbortSignal): void {
  let beganBeside = true;
  backdrop.addEventListener('pointerdown', ({ target }) => (beganBeside = target === backdrop), { signal });
  backdrop.addEventListener('click', ({ target }) => target === backdrop && beganBeside && act(), { signal });
}
