import type { isAdminModeToggleEvent } from '../../input/global-dialog-keyboard';
import type { AdminAccessController } from '../admin/admin-access-controller';
import type { AdminShortcuts } from '../admin/admin-shortcuts';
import type { GamePorts } from './game-ports';

/** What the admin runtime gives to the rest of the game. */
export interface AdminRuntimeComposition {
  _adminAccess: AdminAccessController;
  _adminShortcuts: AdminShortcuts;
  _closeAdminShortcutsOverlay: AdminAccessController['close'];
  _isAdminModeToggleEvent: typeof isAdminModeToggleEvent;
  _showAdminShortcutsOverlay: AdminAccessController['show'];
  _toggleAdminAccessMode: AdminAccessController['toggle'];
}

/** Operations that others may hold before this assembly exists. */
export const adminCallsNames = [
  '_closeAdminShortcutsOverlay',
  '_isAdminModeToggleEvent',
  '_showAdminShortcutsOverlay',
  '_toggleAdminAccessMode',
] as const satisfies readonly (keyof AdminRuntimeComposition)[];

/** What it names of the game around it; it may read any port. */
export const sharedRuntimePortsForAdminRuntimeComposition = [
  'ZUZeziz',
  '_attractorReset',
  '_attractorStop',
  '_campaignSession',
  '_canUseTestingShortcuts',
  '_clearBufferedMove',
  '_finishTouchGameplayGesture',
  '_hasBlockingOverlayOpen',
  '_hideGamepadDisconnectDialog',
  '_isAdminModeActive',
  '_isMainMenuScreenActive',
  '_languagePreferences',
  '_pauseSessionController',
  '_runMode',
  '_setAdminBotMode',
  '_stopFastDropHold',
  '_stopGameplayDemo',
  '_stopHeldMove',
  '_stopMouseFastDrop',
  '_trailerCapture',
  '_xpState',
  'document',
  'fetch',
  'getAudioCtx',
  'requestFrame',
  'resumeGameplayIfNotPaused',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** The rest of the game, as it stands when it is asked. */
export type AdminRuntimeCompositionPorts = Omit<GamePorts, keyof AdminRuntimeComposition>;
