import type { RuntimeWindow } from '../runtime/runtime-environment-types';

/** What the desktop shell offers of Steam's achievements. Absent on the web and in bot runtimes. */
export interface SteamAchievements {
  isAvailable?(): Promise<boolean>;
  /** The same twice does no harm. */
  unlockAchievement?(id: string): Promise<boolean>;
  /** Nothing when Steam can't tell. */
  getStatInt?(name: string): Promise<number | null>;
  setStatInt?(name: string, value: number): Promise<boolean>;
}

/** Steam's count of the games that were played to their end. */
export const STEAM_GAMES_STAT = 'games_played';

export const findSteamAchievements = (window: RuntimeWindow): SteamAchievements | undefined =>
  window.QuorravelDesktop?.steam;

/** False without Steam, whatever the reason. */
export async function isSteamAvailable(steam: SteamAchievements | undefined): Promise<boolean> {
  try {
    return (await steam?.isAvailable?.()) === true;
  } catch {
    return false;
  }
}
