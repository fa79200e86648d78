/** Lets a class's animation run once, from its start. */
function playOnce(element: HTMLElement, className: string): void {
  element.classList.remove(className);
  void element.offsetWidth;
  element.classList.add(className);
  element.addEventListener('animationend', function end(event) {
    if (event.target !== element) return;
    element.classList.remove(className);
    element.removeEventListener('animationend', end);
  });
}

/**
 * Shows a new detail in the panel. A frame that stands there already takes over the content, so that the change
 * is soft; without a `softChange` class it is immediate.
 */
export function showInDetailPanel(
  panel: HTMLElement,
  detail: HTMLElement,
  softChange: string | null,
): HTMLElement {
  const frame = [...panel.querySelectorAll<HTMLElement>(':scope > .inv-detail-frame')].at(-1);
  if (!frame) {
    panel.replaceChildren(detail);
    return detail;
  }
  panel.replaceChildren(frame);
  frame.className = detail.className;
  frame.style.cssText = detail.style.cssText;
  frame.replaceChildren(...detail.childNodes);
  if (softChange) playOnce(frame, softChange);
  return frame;
}
