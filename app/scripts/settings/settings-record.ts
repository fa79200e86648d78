import type { LanguageCode } from '../i18n/languages';

export const DISPLAY_MODES = ['fullscreen', 'window'] as const;
export const ONLINE_VISIBILITIES = ['everyone', 'friends', 'invisible'] as const;
export const INVITATION_POLICIES = ['always', 'idle', 'never'] as const;

export type DisplayMode = (typeof DISPLAY_MODES)[number];
/** Who sees that the player is online. */
export type OnlineVisibility = (typeof ONLINE_VISIBILITIES)[number];
/** When others may invite the player to a game. */
export type InvitationPolicy = (typeof INVITATION_POLICIES)[number];

/** What the player has chosen on this machine. */
export interface SettingsRecord {
  /** Volumes are whole, from 0 to 100. */
  musicVol: number;
  fxVol: number;
  language: LanguageCode;
  tipsEnabled: boolean;
  displayMode: DisplayMode;
  invitationPolicy: InvitationPolicy;
  onlineVisibility: OnlineVisibility;
}

export const SETTING_KEYS = {
  musicVol: 'qv_music_vol',
  fxVol: 'qv_fx_vol',
  displayMode: 'qv_display_mode',
  invitationPolicy: 'qv_invitation_policy',
  onlineVisibility: 'qv_online_visibility',
} as const;

export const DEFAULT_VOLUMES = { musicVol: 25, fxVol: 50 } as const;

/** The value when it is one of the choices. */
export const choiceOf = <Choice extends string>(
  choices: readonly Choice[],
  value: unknown,
): Choice | undefined => choices.find((choice) => choice === value);

/** Takes a number's leading digits; what has none is the default. */
export function readVolume(value: unknown, defaultVolume: number): number {
  const volume = Number.parseInt(String(value), 10);
  return Number.isNaN(volume) ? defaultVolume : Math.max(0, Math.min(100, volume));
}
