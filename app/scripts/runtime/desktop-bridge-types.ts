import type { SteamAchievements } from '../achievements/steam-achievements';
import type { DesktopIdentityBridge } from '../auth/desktop-bridge';
import type { NativeGamepadPresence } from '../input/gamepad/gamepad-presence-session';
import type { DesktopFiles } from '../menu/file-browser/file-browser-types';
import type { DisplayMode } from '../rules/player-choices';
import type { BuildInfo, DesktopUpdates } from './boot-loading';
import type { ProxiedAnswer, ProxiedRequest } from './desktop-requests';

/** What the desktop shell offers the page. Each `on…` returns what ends the subscription. */
export interface DesktopBridge extends DesktopIdentityBridge {
  build?: BuildInfo;
  updates?: Partial<DesktopUpdates>;
  fileBrowser?: DesktopFiles;
  steam?: DesktopIdentityBridge['steam'] & SteamAchievements;
  /** Sends a request for the backend from the main process. */
  apiFetch?(address: string, request: ProxiedRequest): Promise<ProxiedAnswer>;

  quitApp?(): unknown;
  /** Gives the keyboard back to the game's window. */
  refocusGame?(): unknown;
  onNativeWindowFocusChanged?(callback: (focused: boolean) => void): () => void;

  toggleNativeFullscreen?(): unknown;
  setNativeFullscreen?(enabled: boolean): unknown;
  /** How the window opens the next time. */
  setDisplayModePreference?(mode: DisplayMode): unknown;

  getNativeGamepadPresence?(): Promise<NativeGamepadPresence | null>;
  onNativeGamepadPresence?(callback: (presence: NativeGamepadPresence) => void): () => void;
}
