/** The picker on the page. It is drawn ten times a second, so it rebuilds only what has changed. */
import '../../../styles/versus/world-picker.css';
import { node } from '../../runtime/node';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import type { VersusWorldsBridge } from '../challenges/collaborators';
import { createPickerFocus } from './picker-focus';
import { createPickerKeys, type PickerCommands, type PickerKeys } from './picker-keys';
import { buildPanel, type PickerScene, showSelection, TITLE_ID } from './picker-panel';
import { listenToPointer } from './picker-pointer';
import { roundKey } from './picker-rules';
import { pickerTexts } from './picker-texts';

/**
 * Less than a second, so a number has gone before the next one is due to leave.
 */
const NUMBER_LEAVES_MS = 760;

export interface PickerOverlay extends Pick<PickerKeys, 'handleGamepad'> {
  draw(scene: PickerScene): void;
  /** For a scene that differs in its selection alone: the cards glide to their places. */
  turn(scene: PickerScene): void;
  release(): void;
}

/**
 * Sums up what the panel is built from. The seconds are left out on purpose, or each tick would
 * rebuild the panel; `showSeconds` writes them instead. The ready players are part of `world`, so
 * the count in the preparing view does cause a rebuild.
 */
function renderSignature({ mode, selection, busy, error, language, snapshot }: PickerScene): string {
  const { world, players } = snapshot.match;
  const standings = players.map(({ id, status, completedLevels, score }) => [
    id,
    status,
    completedLevels,
    score,
  ]);
  return JSON.stringify([snapshot.id, mode, selection, busy, error, language, world, standings]);
}

/**
 * Puts the overlay on the page at once but hidden; the first `draw` reveals it. The caller must
 * end with `release`, since the key listener sits on the window and would outlive the overlay.
 */
export function mountPickerOverlay(
  bridge: Pick<VersusWorldsBridge, 'environment' | 'navigate'>,
  commands: PickerCommands,
): PickerOverlay {
  const { environment } = bridge;
  const { window, document } = environment;
  const overlay = node(document, 'section', 'vs-world-overlay');
  overlay.id = 'versus-world-picker';
  overlay.hidden = true;
  overlay.setAttribute('role', 'dialog');
  overlay.setAttribute('aria-modal', 'true');
  overlay.setAttribute('aria-labelledby', TITLE_ID);
  document.body.append(overlay);

  // One signal serves the key and pointer listeners, so a single abort removes them all.
  const listeners = new window.AbortController();
  const focus = createPickerFocus(overlay, () => bridge.navigate());
  const keys = createPickerKeys(commands, focus);
  // Capturing on the window lets the picker hear a key before the elements of the page do, which
  // `onKey` needs to keep it from them.
  window.addEventListener('keydown', keys.onKey, { capture: true, signal: listeners.signal });
  listenToPointer(environment, overlay, commands, focus, listeners.signal);

  let signature = '';
  let shownSeconds: number | null = null;
  let leaveTimer: TimerHandle | null = null;

  function rebuild(scene: PickerScene): void {
    // Must come before the panel is replaced, because it reads the focus from the old buttons.
    const restoreFocus = focus.remember();
    const panel = buildPanel(document, scene);
    // Read before `hidden` is cleared below, so only the first panel counts as opening.
    panel.classList.toggle('is-opening', Boolean(overlay.hidden));
    overlay.replaceChildren(panel);
    overlay.dataset.mode = scene.mode;
    overlay.hidden = false;
    // The new panel has no seconds in it yet. Null equals no number, so `draw` goes on to fill
    // them in.
    shownSeconds = null;
    if (scene.mode === 'choose') restoreFocus();
  }

  // Swaps the number shown for the next. Going from 3 to 2, the 3 turns into `is-leaving` and is
  // removed after its delay, while the 2 is appended as `is-current`.
  function updateLaunchCountdown(label: string, seconds: number): void {
    const numbers = overlay.querySelector('.vs-world-numbers');
    if (!numbers) return;
    numbers.parentElement?.setAttribute('aria-label', `${label} ${seconds}`);
    // A number still on its way out goes first, so that the first child left is the current one.
    numbers.querySelector('.is-leaving')?.remove();
    const leaving = numbers.firstElementChild;
    leaving?.classList.replace('is-current', 'is-leaving');
    environment.cancelTimeout(leaveTimer);
    // For the first number nothing is leaving, and the timer becomes null.
    leaveTimer = leaving && environment.startTimeout(() => leaving.remove(), NUMBER_LEAVES_MS);
    numbers.append(node(document, 'span', 'vs-world-number is-current', String(seconds)));
  }

  /** The world may load for a while, and a 0 would stand still until it has. */
  function showLoading(label: string): void {
    // Setting the text of the status also removes the box of numbers within it, so
    // `updateLaunchCountdown` finds nothing to change from then on. The label with the last number
    // has to go too, or it would be read out in place of the text.
    overlay.querySelector('.vs-world-status')?.removeAttribute('aria-label');
    for (const line of overlay.querySelectorAll('.vs-world-subtitle, .vs-world-status'))
      line.textContent = label;
  }

  function showSeconds({ mode, snapshot, language, seconds }: PickerScene): void {
    shownSeconds = seconds;
    const t = pickerTexts(snapshot, language);
    if (mode === 'countdown' && seconds === 0) showLoading(t('preparing'));
    else if (mode === 'countdown') updateLaunchCountdown(t('beginsIn'), seconds);
    // Only the choose view has this button. It is built without words and gets them here, with the
    // seconds left.
    const random = overlay.querySelector('.vs-world-random');
    if (!random) return;
    random.textContent = t('random', { n: seconds });
    random.setAttribute('aria-label', random.textContent);
  }

  return {
    handleGamepad: keys.handleGamepad,
    draw(scene) {
      // While a countdown runs, its round key replaces the signature, so changes in the standings
      // don't rebuild the panel and restart the numbers.
      const countdownRound = scene.mode === 'countdown' ? roundKey(scene.snapshot) : '';
      // A countdown is built once for its round.
      const next = countdownRound || renderSignature(scene);
      if (next !== signature) {
        signature = next;
        overlay.dataset.countdownRound = countdownRound;
        rebuild(scene);
      }
      if (scene.seconds !== shownSeconds) showSeconds(scene);
    },
    turn(scene) {
      // The focus follows the selection only if it was on a card; on a button it stays where it
      // is.
      const onCard = focus.action()?.startsWith('world-');
      showSelection(overlay, scene);
      if (onCard) focus.focusCard({ silent: true });
      const carousel = overlay.querySelector('.vs-world-carousel');
      // The cards are placed by their slots, and a scrolled carousel would shift them all.
      if (carousel) carousel.scrollLeft = 0;
      // Without this the next `draw` would see a new selection and rebuild, cutting the glide
      // short. It also marks any other change in the scene as drawn, hence the condition that only
      // the selection differs.
      signature = renderSignature(scene);
    },
    release() {
      listeners.abort();
      environment.cancelTimeout(leaveTimer);
      overlay.remove();
    },
  };
}
