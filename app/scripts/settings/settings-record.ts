import type { PlayerChoices } from '../rules/player-choices';

/** What the player has chosen on this machine. */
export interface SettingsRecord extends PlayerChoices {
  /** Volumes are whole, from 0 to 100. */
  musicVol: number;
  fxVol: number;
  tipsEnabled: boolean;
}

export const SETTING_KEYS = {
  musicVol: 'qv_music_vol',
  fxVol: 'qv_fx_vol',
  displayMode: 'qv_display_mode',
  invitationPolicy: 'qv_invitation_policy',
  onlineVisibility: 'qv_online_visibility',
} as const;

export const DEFAULT_VOLUMES = { musicVol: 25, fxVol: 50 } as const;

/** Takes a number's leading digits; what has none is the default. */
export function readVolume(value: unknown, defaultVolume: number): number {
  const volume = Number.parseInt(String(value), 10);
  return Number.isNaN(volume) ? defaultVolume : Math.max(0, Math.min(100, volume));
}
