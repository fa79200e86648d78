/*
 * Builds the overlay presence, adds it to the ports of the dialog keyboard and returns it beside
 * that keyboard's install and release, so callers and keyboard share one presence. The keyboard
 * doesn't listen until install is called.
 */
import { extendPorts } from '../runtime/extend-ports';
import {
  createGlobalDialogKeyboard,
  type GlobalDialogKeyboard,
  type GlobalDialogKeyboardDeps,
} from './global-dialog-keyboard';
import { createOverlayPresence, type OverlayPresence, type OverlayPresenceDeps } from './overlay-presence';

export type GlobalDialogRuntimeDeps = Omit<GlobalDialogKeyboardDeps, 'overlayPresence'> & OverlayPresenceDeps;

/** Keeps keys from whatever lies behind an open dialog. */
export interface GlobalDialogRuntime extends Pick<GlobalDialogKeyboard, 'install' | 'release'> {
  overlayPresence: OverlayPresence;
}

export function createGlobalDialogRuntime(deps: GlobalDialogRuntimeDeps): GlobalDialogRuntime {
  // Comes first, because the keyboard's ports include it.
  const overlayPresence = createOverlayPresence(deps);
  const { install, release } = createGlobalDialogKeyboard(extendPorts(deps, { overlayPresence }));
  return { overlayPresence, install, release };
}
