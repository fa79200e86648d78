/*
 * Shows a help tooltip beside a button of the world dialog, with texts for either a background or
 * a map. While it is shown the tooltip sits directly in the body, and after hiding a copy of it
 * returns to the dialog. The button and one hide timer are all the state, so a new show replaces
 * the help before it. Positions are worked out in the body's layout pixels, which also fits a body
 * that is scaled on the screen.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';

/**
 * The two outer keys are the values that a button's data-cw-help may have. The texts are
 * translation keys.
 */
export const CW_ASSET_HELP_COPY = {
  background: {
    title: 'createWorld.bgAiHelpTitle',
    description: 'createWorld.bgAiHelpDesc',
    format: 'createWorld.bgAiHelpFormat',
    prompt: 'createWorld.bgAiHelpPrompt',
  },
  map: {
    title: 'createWorld.mapAiHelpTitle',
    description: 'createWorld.mapAiHelpDesc',
    format: 'createWorld.mapAiHelpFormat',
    prompt: 'createWorld.mapAiHelpPrompt',
  },
} as const;

export interface WorldAssetHelpDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  translate(key: string): string;
}

/** The tooltip that tells how to make a background or a map with an image generator. */
export interface WorldAssetHelp {
  /** The help button whose help is shown. */
  readonly target: HTMLElement | null;
  position(): void;
  show(button: HTMLElement | null | undefined): void;
  hide(options?: { immediate?: boolean }): void;
  release(): void;
}

const EDGE = 14;
const GAP = 15;
const ROOMY_WIDTH = 440;
const MIN_WIDTH = 180;
const ARROW_INSET = 24;
/**
 * The time between taking off 'is-visible' and parking the tooltip, which leaves room for a fade.
 */
const FADE_MS = 180;

/**
 * The lower limit wins when the limits cross: between(14, 50, 6) gives 14, so a tooltip taller
 * than the page keeps its top edge in view.
 */
const between = (least: number, value: number, most: number): number =>
  Math.max(least, Math.min(value, most));

export function createWorldAssetHelp(deps: WorldAssetHelpDeps): WorldAssetHelp {
  const { document, translate } = deps;
  let target: HTMLElement | null = null;
  let hideTimer: TimerHandle | null = null;

  const dialog = () => document.getElementById('create-world-modal');
  const activeDialog = () => (dialog()?.classList.contains('active') ? dialog() : null);
  // Looked up at each use, because park puts a copy in the element's place and a kept reference
  // would go stale.
  const findTooltip = () => document.getElementById('cw-ai-help-tooltip');

  function cancelHide(): void {
    deps.cancelTimeout(hideTimer);
    hideTimer = null;
  }

  function position(): void {
    const tooltip = findTooltip();
    // A hidden tooltip has no size to measure, and a button that has left the document has no
    // place to point at.
    if (!tooltip || tooltip.hidden || !target?.isConnected) return;
    const { offsetWidth: width, offsetHeight: height } = document.body;
    const body = document.body.getBoundingClientRect();
    // Screen size divided by layout size: 960 over 1920 gives 0.5, and a button 100 screen pixels
    // in lies at 200. A body without width would give 0, which becomes 1 so that nothing is
    // divided by zero.
    const scaleX = body.width / Math.max(1, width) || 1;
    const scaleY = body.height / Math.max(1, height) || 1;
    const button = target.getBoundingClientRect();
    const buttonLeft = (button.left - body.left) / scaleX;
    const buttonRight = (button.right - body.left) / scaleX;
    const centre = (button.top + button.height / 2 - body.top) / scaleY;

    const rightSpace = width - buttonRight - GAP - EDGE;
    const leftSpace = buttonLeft - GAP - EDGE;
    // In a width of 1280, a button from 500 to 530 leaves 721 on the right and 471 on the left;
    // 721 is at least 440, so right it is. From 900 to 930 it leaves 321 and 871, so the tooltip
    // goes left.
    const onRight = rightSpace >= Math.min(ROOMY_WIDTH, leftSpace);
    tooltip.style.maxWidth = `${Math.max(MIN_WIDTH, onRight ? rightSpace : leftSpace)}px`;

    // Measured only after the maximum width is set, since that width decides how the text wraps
    // and how tall the box is.
    const { offsetWidth, offsetHeight } = tooltip;
    const top = between(EDGE, centre - offsetHeight / 2, height - offsetHeight - EDGE);
    const left = onRight ? buttonRight + GAP : buttonLeft - GAP - offsetWidth;
    // Keeps the arrow at the button when the box was pushed in from an edge: with centre 40 and
    // height 200 the top is 14 and the arrow sits at 26.
    const arrowY = between(ARROW_INSET, centre - top, offsetHeight - ARROW_INSET);
    tooltip.style.top = `${top}px`;
    tooltip.style.left = `${between(EDGE, left, width - offsetWidth - EDGE)}px`;
    tooltip.style.setProperty('--cw-help-arrow-y', `${arrowY}px`);
    tooltip.dataset.placement = onRight ? 'right' : 'left';
  }

  /** A copy goes back into the dialog, so that nothing of a running transition is kept. */
  function park(tooltip: HTMLElement): void {
    tooltip.hidden = true;
    const home = dialog();
    // A tooltip that never left the dialog only needs hiding, with no copy made.
    if (home?.contains(tooltip)) return;
    home?.append(tooltip.cloneNode(true));
    for (const animation of tooltip.getAnimations?.({ subtree: true }) ?? []) animation.cancel();
    tooltip.remove();
  }

  function hide({ immediate = false } = {}): void {
    cancelHide();
    // Cleared at once, so a tooltip that is still fading no longer counts as shown and is not
    // positioned again.
    target = null;
    const tooltip = findTooltip();
    if (!tooltip) return;
    tooltip.classList.remove('is-visible');
    tooltip.setAttribute('aria-hidden', 'true');
    // With the dialog closed there is no waiting, or the tooltip would stay visible in the body
    // after its dialog.
    if (immediate || !activeDialog()) park(tooltip);
    else hideTimer = deps.startTimeout(() => park(tooltip), FADE_MS);
  }

  function show(button: HTMLElement | null | undefined): void {
    const tooltip = findTooltip();
    if (!tooltip || !button || !activeDialog()?.contains(button)) return;
    const kind = button.dataset.cwHelp;
    if (kind !== 'background' && kind !== 'map') return;
    if (tooltip.parentElement !== document.body) document.body.append(tooltip);
    // A hide that is still waiting would otherwise park the tooltip soon after it was shown again.
    cancelHide();
    target = button;

    const copy = CW_ASSET_HELP_COPY[kind];
    const texts = {
      tag: translate('createWorld.aiHelpTag'),
      title: translate(copy.title),
      desc: translate(copy.description),
      'format-label': translate('createWorld.aiFormatLabel'),
      'format-text': translate(copy.format),
      'prompt-label': translate('createWorld.aiPromptLabel'),
      'prompt-text': `“${translate(copy.prompt)}”`,
    };
    // Each key completes an element id, so 'format-label' fills #cw-ai-help-format-label. The
    // strings go in as text, and markup in a translation is not parsed.
    for (const [part, text] of Object.entries(texts))
      tooltip.querySelector(`#cw-ai-help-${part}`)?.replaceChildren(text);
    tooltip.hidden = false;
    tooltip.setAttribute('aria-hidden', 'false');
    // Needs the new texts in place and the tooltip no longer hidden, or the measured size would be
    // wrong. The visible class follows last, so the box doesn't appear at its old place.
    position();
    tooltip.classList.add('is-visible');
  }

  return {
    get target() {
      return target;
    },
    position,
    show,
    hide,
    // Parks the tooltip at once and leaves no timer to fire after the owner has gone.
    release: () => hide({ immediate: true }),
  };
}
