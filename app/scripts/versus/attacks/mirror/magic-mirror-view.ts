/*
 * Shows a card in two halves with a flash and a label on the stage, and takes it away again by
 * itself. Without a stage or a picture it uses the fallback instead. Several reflections may be up
 * at once, each kept with its own timer until its animation, the timer or clear removes it.
 */
import { node } from '../../../runtime/node';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';

export interface MagicMirrorViewDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  getStage(): HTMLElement | null;
  /** The picture of the card. */
  getAsset(): string | undefined;
  label(): string;
  /** Tells it without the picture. */
  fallback(): void;
}

/** An attack breaks on a mirror: the card flashes and falls apart. */
export interface MagicMirrorReflectionView {
  /** False when only the text could be shown. */
  show(): boolean;
  clear(): void;
}

const LIFETIME_MS = 2200;
const CLASS = 'versus-magic-mirror';

export function createMagicMirrorReflectionView(deps: MagicMirrorViewDeps): MagicMirrorReflectionView {
  const { document } = deps;
  const shown = new Map<HTMLElement, TimerHandle>();

  function remove(element: HTMLElement): void {
    // Whichever end comes first, animation or timer, leads here; cancelling the timer keeps it
    // from firing for an element already gone.
    deps.cancelTimeout(shown.get(element));
    shown.delete(element);
    element.remove();
  }

  function half(side: 'left' | 'right', asset: string): HTMLElement {
    const element = node(document, 'span', `${CLASS}-half is-${side}`);
    const image = document.createElement('img');
    // Both halves load the whole picture; only the class tells the sides apart.
    image.src = asset;
    // Empty, as the label on the surrounding element already speaks for the picture.
    image.alt = '';
    image.draggable = false;
    element.append(image);
    return element;
  }

  return {
    show() {
      const stage = deps.getStage();
      const asset = deps.getAsset();
      if (!stage || !asset) {
        deps.fallback();
        return false;
      }
      const element = node(document, 'div', `${CLASS}-reflect-fx`);
      element.setAttribute('role', 'status');
      element.setAttribute('aria-live', 'assertive');
      element.setAttribute('aria-label', deps.label());
      const card = node(document, 'div', `${CLASS}-card`);
      card.append(half('left', asset), half('right', asset));
      const flash = node(document, 'span', `${CLASS}-flash`);
      flash.setAttribute('aria-hidden', 'true');
      const label = node(document, 'span', `${CLASS}-label`);
      label.textContent = deps.label();
      element.append(card, flash, label);
      // Its own animation: those of its parts end earlier and bubble.
      element.addEventListener('animationend', ({ target }) => {
        if (target === element) remove(element);
      });
      // The timer removes the element even if its own animationend never arrives.
      shown.set(
        element,
        deps.startTimeout(() => remove(element), LIFETIME_MS),
      );
      stage.append(element);
      return true;
    },
    clear() {
      for (const element of [...shown.keys()]) remove(element);
    },
  };
}
