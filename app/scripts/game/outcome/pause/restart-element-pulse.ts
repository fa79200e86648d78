/** Plays the animation of a class from its start, however often it is asked. */
export function restartElementPulse(element: Element | null | undefined, className: string): void {
  if (!element) return;
  element.classList.remove(className);
  // Without a layout in between, the page wouldn't notice that the class was gone.
  void (element as HTMLElement).offsetWidth;
  element.classList.add(className);
}
