/*
 * Builds the parts of the upgrade picker and ties them together. The parts need each other in a
 * circle: the carousel reports to the selection and the input, the selection scrolls the carousel,
 * and the input confirms or cancels the dialog. The circle is closed by arrow functions that look
 * up the later part when they are called.
 */
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import {
  createPracticeUpgradeCarousel,
  type UpgradeCarousel,
  type UpgradeCarouselDeps,
} from './upgrade-carousel';
import {
  createPracticeUpgradeDialogSession,
  type UpgradeDialogSession,
  type UpgradeDialogSessionDeps,
} from './upgrade-dialog-session';
import { createUpgradeDialogView } from './upgrade-dialog-view';
import { createPracticeUpgradeInput, type UpgradeInput, type UpgradeInputDeps } from './upgrade-input';
import { createPracticeUpgradeMemory, type PracticeUpgradeMemory } from './upgrade-memory';
import {
  createPracticeUpgradeSelection,
  type UpgradeSelection,
  type UpgradeSelectionDeps,
} from './upgrade-selection';

/**
 * Dependencies that the factory below makes itself. They are left out of what the caller has to
 * supply.
 */
type Made = 'view' | 'carousel' | 'selection' | 'input' | 'rememberedSelection';

export interface UpgradeUiRuntimeDeps
  extends Pick<
      RuntimeEnvironment,
      'document' | 'window' | 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'
    >,
    Omit<UpgradeSelectionDeps, keyof UpgradeCarousel>,
    Omit<UpgradeDialogSessionDeps, Made>,
    Pick<UpgradeCarouselDeps, 'now' | 'wheelEvent'>,
    Pick<UpgradeInputDeps, 'isBackActionKey' | 'setControlInputMode'> {
  totalLevels(): number;
}

/** The picker of upgrade cards, whole. */
export interface UpgradeUiRuntime {
  memory: PracticeUpgradeMemory;
  carousel: UpgradeCarousel;
  selection: UpgradeSelection;
  input: UpgradeInput;
  dialog: UpgradeDialogSession;
}

export function createPracticeUpgradeUiRuntime(deps: UpgradeUiRuntimeDeps): UpgradeUiRuntime {
  const memory = createPracticeUpgradeMemory(deps);
  const carousel: UpgradeCarousel = createPracticeUpgradeCarousel({
    ...deps,
    // The selection and the input do not exist yet at this point. Reading them inside the function
    // is fine once everything is built, but a call during the carousel's construction would throw.
    selectNearest: (index, cards) => selection.selectNearest(index, cards),
    activateTarget: (element) => input.toggleFromTarget(element),
  });
  // The carousel's methods are copied into the dependencies, so they are called on that object and
  // must not rely on the carousel as their receiver.
  const selection = createPracticeUpgradeSelection({ ...deps, ...carousel });
  const input: UpgradeInput = createPracticeUpgradeInput({
    ...deps,
    carousel,
    selection,
    // The dialog is made last because it takes the finished input as a value, so the way back to
    // it has to be deferred.
    confirm: () => dialog.confirm(),
    cancel: () => dialog.cancel(),
  });
  // Past choices are read through memory.getPractice, the same memory that is returned, so what is
  // stored there is available to the dialog.
  const dialog = createPracticeUpgradeDialogSession({
    ...deps,
    view: createUpgradeDialogView(deps),
    carousel,
    selection,
    input,
    rememberedSelection: memory.getPractice,
  });
  return { memory, carousel, selection, input, dialog };
}
