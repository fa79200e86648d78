/** Who is signed in, by whatever road. */
export interface PlayerRecord {
  /** The player's key everywhere. A Steam player's is "steam:" and the Steam id. */
  sub: string;
  name?: string;
  /** Absent for a Steam player. */
  email?: string;
  picture?: string;
  provider?: 'steam' | 'bot';
  countryCode?: string;
}

/** The local player as the Steam client tells. */
export interface SteamPlayer {
  name: string;
  level?: number;
  country?: string;
  /** The 64-bit id in decimal. */
  steamId: string;
  avatarUrl?: string;
}
