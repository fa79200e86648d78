import type { ProfileRecord } from '../rules/profile-progress';

export interface PublicProfile {
  publicName?: string;
  name?: string;
  picture?: string;
  /** A small portrait: JPEG data in base64. */
  avatarJpeg?: string;
  elo?: unknown;
  /** The server's time of the match that last changed the rating. */
  eloUpdatedAt?: number;
}

export interface ProfileGameStats {
  gamesPlayed?: { total?: number };
  hoursPlayed?: { totalSeconds?: number; byCategorySeconds?: Record<string, number> };
  /** Absent while the backend doesn't count what is played of the community's worlds. */
  communityContentSeconds?: { campaigns?: Record<string, number>; [scope: string]: unknown };
}

/** The backend's record of a player. It may hold more than is named here. */
export interface ProfileState extends ProfileRecord {
  profile?: PublicProfile;
  settings?: Record<string, unknown>;
  gameStats?: ProfileGameStats;
  /** From the key of a help to the version that was seen. */
  seenHelpers?: unknown;
  /** The terms of the editor that the player has accepted. */
  editorTerms?: unknown;
}
