/** What goes to and comes from `/social`, apart from the challenges. */
import type { InvitationPolicy } from '../player-choices';
import type { VersusBotLevel } from '../versus/versus-bots';

export type PlayerStatus = 'available' | 'playing' | 'offline' | 'private';
export type Friendship = 'incoming' | 'outgoing' | 'accepted' | 'none';

/** Another player, as the one who asks may see them. */
export interface Player {
  id: string;
  name: string;
  /** An image address; may be empty. */
  avatar: string;
  elo: number;
  provider: string;
  status: PlayerStatus;
  /** False hides the player from strangers. */
  public: boolean;
  canInvite: boolean;
  invitationPolicy: InvitationPolicy;
  friendship: Friendship;
  relationshipId: string | null;
  /** Only on the records that the lobby makes for the bots. */
  bot?: boolean;
  level?: VersusBotLevel;
}

export interface Relationship {
  status: Exclude<Friendship, 'none'>;
  id: string;
}

export interface SocialSnapshot {
  users: Player[];
  /** Players who were asked for and are to be forgotten. */
  removedIds: string[];
  /** Rises with every change of relationships or names. */
  socialRevision: number;
  /** All of the caller's, by the other player's id. */
  relationships: Record<string, Relationship>;
  incomingCount: number;
  outgoingCount: number;
  nextCursor?: string;
}

export type SocialView = 'public' | 'friends' | 'requests';
export type FriendAction = 'request' | 'accept' | 'decline' | 'cancel' | 'remove';

/** The body of POST `/social/friends`. */
export type FriendRequest =
  | { targetId: string; action: FriendAction; operationId: string; relationshipId: string }
  | { targetEmail: string; operationId: string };

export type PresenceActivity = 'playing' | 'available';

export interface PresenceRequest {
  sessionId: string;
  activity: PresenceActivity;
}

export interface ResolvedEmail {
  user: Player;
  serverTimeMs: number;
}

export type RatedPlayer = Pick<Player, 'id' | 'name' | 'elo' | 'avatar' | 'provider'>;

export interface Leaderboard {
  ok: true;
  /** Best first. */
  players: RatedPlayer[];
}
