import type { InvitationPolicy, OnlineVisibility } from '../../app/scripts/rules/player-choices';
import type {
  Player,
  PlayerStatus,
  PresenceActivity,
  Relationship,
} from '../../app/scripts/rules/wire/social';

/** A player as the service knows them. */
export interface KnownPlayer extends Pick<Player, 'id' | 'name' | 'avatar' | 'elo' | 'provider'> {
  visibility: OnlineVisibility;
  invitationPolicy: InvitationPolicy;
  /** Absent while offline. */
  activity?: PresenceActivity;
}

function shownStatus({ visibility, activity }: KnownPlayer, isTrusted: boolean): PlayerStatus {
  if (visibility === 'invisible') return 'offline';
  if (visibility === 'friends' && !isTrusted) return 'private';
  return activity ?? 'offline';
}

export const isOnline = ({ status }: Player): boolean => status === 'available' || status === 'playing';

/** The player as another one may see them. Who knows the e-mail address sees as much as a friend. */
export function showPlayer(known: KnownPlayer, relationship?: Relationship, knowsEmail = false): Player {
  const { id, name, avatar, elo, provider, invitationPolicy } = known;
  const status = shownStatus(known, knowsEmail || relationship?.status === 'accepted');
  return {
    id,
    name,
    avatar,
    elo,
    provider,
    status,
    public: known.visibility === 'everyone',
    canInvite: invitationPolicy === 'always' || (invitationPolicy === 'idle' && status !== 'playing'),
    invitationPolicy,
    friendship: relationship?.status ?? 'none',
    relationshipId: relationship?.id ?? null,
  };
}
