import type { ControllerFileBrowser, ControllerFileKind } from '../../menu/file-browser/file-browser-types';
import type { WebControllerTooltip } from './editor-controller-types';

export interface ControllerFileRuntimeDeps {
  hasNativeBrowser(): boolean;
  openNativeBrowser: ControllerFileBrowser['open'];
  inputSource(): 'keyboard' | 'gamepad' | 'mouse';
  showWebControllerTooltip: WebControllerTooltip['show'];
}

/** True when the desktop's own browser has opened: only then does the file arrive through `onFile`. */
export type OpenControllerFriendlyFile = (
  kind: ControllerFileKind,
  onFile: (file: File) => void,
  nativeInput?: Pick<HTMLElement, 'click'> | null,
  origin?: Element | null,
) => boolean;

/** Asks for a file in a way that the player's device can answer. */
export function createControllerFileRuntime(deps: ControllerFileRuntimeDeps): {
  openFile: OpenControllerFriendlyFile;
} {
  return {
    openFile(kind, onFile, nativeInput, origin = null) {
      if (deps.hasNativeBrowser()) {
        deps.openNativeBrowser(kind, onFile, origin);
        return true;
      }
      // A controller can't work the system's own dialog.
      if (deps.inputSource() === 'gamepad' && kind !== 'json') deps.showWebControllerTooltip(origin);
      else nativeInput?.click();
      return false;
    },
  };
}
