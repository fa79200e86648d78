import { isAnotherOverlayOpen } from '../../input/overlay-presence';
import { isControllerKeyEvent } from '../../runtime/gameplay-keys';
import { closestOf, focusInPlace, partsOf, windowOf } from './elements';
import type { CampaignDialogState } from './types';
import type { CampaignWorldPicker } from './world-picker';

export interface CampaignDialogKeysDeps {
  root: HTMLElement;
  state: CampaignDialogState;
  picker: Pick<CampaignWorldPicker, 'cancelDrag' | 'navigate' | 'handleKeydown'>;
  /** What Escape does when nothing is being dragged. */
  dismiss(): void;
}

/** What the controller's navigation asks of the dialog. A shoulder's answer goes into `target`. */
type DirectionEvent = Event & { detail: { from: Element | null; key: string } };
type ShoulderEvent = Event & { detail: { from: Element | null; direction: number; target?: Element | null } };

/** What Tab and the shoulder buttons step through. */
const FOCUS_BLOCKS = [
  '[data-world-source]',
  '#campaign-world-search',
  '#campaign-available-worlds button',
  '#campaign-selected-worlds button',
  '#campaign-name',
  '#campaign-description',
  '.campaign-ending-info',
  '#campaign-ending-text',
  '.campaign-cover',
  '.campaign-actions button, .campaign-footer button, .campaign-confirm button',
];

const isReachable = (control: HTMLElement): boolean =>
  !control.matches(':disabled') && !control.closest('[hidden], [inert]');

/** The place after or before `from`, wrapping around; from nowhere (−1) the first or the last. */
const stepAround = (from: number, direction: number, count: number): number =>
  from < 0 && direction < 0 ? count - 1 : (from + direction + count) % count;

/** The keyboard and the controller in the campaign dialog, until it closes. */
export function bindCampaignDialogKeys({ root, state, picker, dismiss }: CampaignDialogKeysDeps): void {
  const document = root.ownerDocument;
  const window = windowOf(document);
  const { signal } = state;
  const lastInBlock = new Map<string, HTMLElement>();

  function remember(target: EventTarget | null): void {
    for (const block of FOCUS_BLOCKS) {
      const control = closestOf(target, block);
      if (control) lastInBlock.set(block, control);
    }
  }

  // In the order of the selectors: the way on comes before the deletion, which stands above it.
  const controlsIn = (block: string) => block.split(', ').flatMap((selector) => partsOf(root, selector));

  const focusBlocks = () =>
    FOCUS_BLOCKS.map((block) => ({
      block,
      controls: controlsIn(block).filter(
        (control) => isReachable(control) && control.getClientRects().length,
      ),
    })).filter(({ controls }) => controls.length);

  function moveBlock(from: Element | null, direction: number, { focus = true } = {}): HTMLElement | null {
    const blocks = focusBlocks();
    if (state.busy || !blocks.length) return null;
    remember(from);
    const start = blocks.findIndex(({ controls }) => controls.some((control) => control === from));
    const { block, controls } = blocks[stepAround(start, direction, blocks.length)];
    const target =
      controls.find((control) => control === lastInBlock.get(block)) ??
      controls.find((control) => control.getAttribute('aria-selected') === 'true') ??
      controls[0];
    remember(target);
    if (focus) focusInPlace(target);
    askToReveal(target);
    return target;
  }

  function askToReveal(control: HTMLElement): void {
    control.dispatchEvent(new window.CustomEvent('qv-modal-scroll', { bubbles: true, cancelable: true }));
  }

  function moveInPageOrder(direction: number): void {
    const controls = partsOf(root, 'button, input, textarea').filter(isReachable);
    const from = controls.indexOf(document.activeElement as HTMLElement);
    controls[stepAround(from, direction, controls.length)]?.focus();
  }

  /** True when the key's own effect is not wanted. */
  function takeKey(event: KeyboardEvent): boolean {
    const { key } = event;
    const focused = document.activeElement;
    if (state.busy && !state.overdue) return true;
    if (event.isComposing) return false;
    if (key === 'Escape') {
      if (!picker.cancelDrag()) dismiss();
      return true;
    }
    if (key === 'Tab') {
      moveBlock(focused, event.shiftKey ? -1 : 1);
      return true;
    }
    if (picker.handleKeydown(event)) return true;
    if (key.startsWith('Arrow') && !focused?.matches('input, textarea')) {
      moveInPageOrder(key === 'ArrowLeft' || key === 'ArrowUp' || event.shiftKey ? -1 : 1);
      return true;
    }
    // A key that a controller made presses nothing by itself.
    const confirms =
      isControllerKeyEvent(event) && (key === 'Enter' || key === ' ' || event.code === 'Space');
    const pressed = confirms ? closestOf(focused, 'button, input[type="file"]') : null;
    pressed?.click();
    return pressed !== null;
  }

  function onKey(event: KeyboardEvent): void {
    // The keyboard, a file to choose, the sign-in: whatever comes up over it answers for itself.
    if (isAnotherOverlayOpen(document, 'editor-campaign-dialog')) return;
    event.stopImmediatePropagation();
    if (takeKey(event)) event.preventDefault();
  }

  function onDirection(event: Event): void {
    const { detail } = event as DirectionEvent;
    if (picker.navigate(detail.key, detail.from)) event.preventDefault();
  }

  function onShoulder(event: Event): void {
    const { detail } = event as ShoulderEvent;
    detail.target = moveBlock(detail.from, detail.direction, { focus: false });
    event.preventDefault();
  }

  window.addEventListener('keydown', onKey, { signal, capture: true });
  root.addEventListener('focusin', (event) => remember(event.target), { signal });
  root.addEventListener('qv-modal-direction', onDirection, { signal });
  root.addEventListener('qv-modal-block', onShoulder, { signal });
}
