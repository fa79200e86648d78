import type {
  CrossDialogKeyboardDeps,
  CrossDialogKeyboardRouter,
} from '../input/cross-dialog-keyboard-types';
import type { VirtualKeyboardController, VirtualKeyboardDeps } from '../input/virtual-keyboard-types';

/** Stands in for the keys of the results' dialogs: each dialog has to be clicked. */
export const createCrossDialogKeyboardRouter = (_: CrossDialogKeyboardDeps): CrossDialogKeyboardRouter => ({
  handle: () => false,
});

/** Stands in for the on-screen keyboard: it never opens. */
export const createVirtualKeyboardController = (_: VirtualKeyboardDeps): VirtualKeyboardController => ({
  state: {
    active: false,
    target: null,
    originalValue: '',
    value: '',
    cursor: 0,
    row: 0,
    col: 0,
    shift: true,
    symbols: false,
  },
  getSuppressFocusOpenUntil: () => 0,
  resetSuppressFocusOpen() {},
  isTextTarget: () => false,
  open: () => false,
  close() {},
  handleGamepad: () => false,
});
