/*
 * Puts the dialog's states on its elements: the current step, the error line, the question about
 * deleting and the wait for the service. It keeps no copy of these states; whether the question is
 * open, for example, is read from its hidden attribute. A wait runs in a fixed order: showBusy
 * disables the controls, offerWayOut may free two of them, and the function that showBusy returned
 * restores the rest.
 */
import { setKeyedText } from '../../i18n/keyed-text';
import { actionButton, focusInPlace, partOf, partsOf } from './elements';
import type { CampaignStep } from './types';

/**
 * The order is the route through the dialog: back and next move by one index, and the marks before
 * the current index count as complete.
 */
export const CAMPAIGN_STEPS: readonly CampaignStep[] = ['info', 'worlds', 'details'];

/** Shows the states of the dialog; it decides none of them. */
export interface CampaignDialogView {
  showStep(step: CampaignStep, canContinue: boolean): void;
  focusStep(step: CampaignStep): void;
  /** Null clears the line. */
  showError(key: string | null): void;
  isConfirming(): boolean;
  confirmDelete(show: boolean): void;
  /** Disables every control and spins the button. Answers the way back. */
  showBusy(button: HTMLElement): () => void;
  /** Enables the way back while the rest stays busy. */
  offerWayOut(): void;
}

export function createCampaignDialogView(
  root: HTMLElement,
  translate: (key: string) => string,
): CampaignDialogView {
  const confirmation = partOf(root, '.campaign-confirm');
  const next = actionButton(root, 'next');

  return {
    showStep(step, canContinue) {
      for (const section of partsOf(root, '[data-step]')) section.hidden = section.dataset.step !== step;
      // For 'worlds' the index is 1: the first mark is complete, the second is current and the
      // third is neither.
      const current = CAMPAIGN_STEPS.indexOf(step);
      partsOf(root, '[data-step-mark]').forEach((mark, index) => {
        mark.classList.toggle('is-complete', index < current);
        if (index === current) mark.setAttribute('aria-current', 'step');
        else mark.removeAttribute('aria-current');
      });
      // Save and next swap places, so exactly one of them is visible in any step. Only the worlds
      // step can hold next back.
      actionButton(root, 'save').hidden = step !== 'details';
      next.hidden = step === 'details';
      next.disabled = step === 'worlds' && !canContinue;
      setKeyedText(
        actionButton(root, 'back'),
        step === 'info' ? 'campaigns.cancel' : 'campaigns.back',
        translate,
      );
    },

    focusStep(step) {
      if (step === 'info') focusInPlace(next);
      else if (step === 'details') focusInPlace(partOf(root, '#campaign-name'));
      else if (partOf(root, '.campaign-search').hidden)
        focusInPlace(partOf(root, '[data-world-source][aria-selected="true"]'));
      else focusInPlace(partOf(root, '#campaign-world-search'));
    },

    showError(key) {
      setKeyedText(partOf(root, '.campaign-error'), key ?? '', translate);
    },

    isConfirming: () => !confirmation.hidden,

    confirmDelete(show) {
      // The focus moves last, because an element that is hidden or inert cannot take it. On the
      // way back the footer must be visible again before its delete button is focused.
      confirmation.hidden = !show;
      partOf(root, '.campaign-footer').hidden = show;
      for (const part of partsOf(root, '.campaign-steps, .campaign-actions, [data-step]'))
        part.toggleAttribute('inert', show);
      focusInPlace(actionButton(root, show ? 'keep' : 'delete'));
    },

    showBusy(button) {
      // Only controls enabled at this moment are remembered, so one that was already disabled for
      // its own reason stays disabled after the wait.
      const enabled = partsOf<HTMLButtonElement>(root, 'button, input, textarea').filter(
        ({ disabled }) => !disabled,
      );
      const focused = enabled.find((control) => control === root.ownerDocument.activeElement);
      const { i18n: textKey = '' } = button.dataset;
      root.setAttribute('aria-busy', 'true');
      for (const control of enabled) control.disabled = true;
      // Key and text leave together, and textKey keeps the key for the way back. Until then the
      // aria-label gives the emptied button its name.
      delete button.dataset.i18n;
      button.textContent = '';
      button.classList.add('is-saving');
      button.dataset.i18nAria = 'campaigns.saving';
      button.setAttribute('aria-label', translate('campaigns.saving'));

      return () => {
        root.removeAttribute('aria-busy');
        for (const control of enabled) control.disabled = false;
        setKeyedText(button, textKey, translate);
        button.classList.remove('is-saving');
        delete button.dataset.i18nAria;
        button.removeAttribute('aria-label');
        // A disabled control loses the focus.
        if (root.isConnected) focusInPlace(focused);
      };
    },

    offerWayOut() {
      // A controller's back button presses the first, whichever is in sight.
      const ways = ['back', 'keep'].map((action) => actionButton(root, action));
      // Both work again although the dialog is still busy. With the question open, back lies in an
      // inert part, so the focus goes to keep.
      for (const way of ways) way.disabled = false;
      focusInPlace(ways[confirmation.hidden ? 0 : 1]);
    },
  };
}
