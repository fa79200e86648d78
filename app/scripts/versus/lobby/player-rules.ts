/*
 * Decides who can be invited, who belongs to which tab, in what order players stand, and which
 * text key explains a refusal or a failed request. These are pure functions without shared state,
 * so the list, the directory and the email dialog reach the same verdict from the same player.
 */
import { isRecord } from '../../rules/is-record';
import type { SocialView } from '../../rules/wire/social';
import type { LobbyPlayer } from './lobby-types';

type Invitee = Pick<LobbyPlayer, 'status' | 'canInvite' | 'invitationPolicy'>;

/**
 * A missing canInvite doesn't refuse; an explicit false does. The 'idle' policy refuses just while
 * the player is in a match.
 */
export const refusesInvitations = ({ status, canInvite, invitationPolicy }: Invitee): boolean =>
  canInvite === false ||
  invitationPolicy === 'never' ||
  (status === 'playing' && invitationPolicy === 'idle');

export const canInviteVersusPlayer = (user: Invitee | null | undefined): boolean =>
  user != null && user.status !== 'offline' && !refusesInvitations(user);

export const refusalKey = (user: Pick<Invitee, 'invitationPolicy'>): string =>
  user.invitationPolicy === 'never' ? 'invitesNever' : 'invitesBlocked';

/** The text that says why this player can't be invited. */
export const uninvitableKey = (user: Invitee): string =>
  user.status === 'offline' ? 'matchOffline' : refusalKey(user);

export function inView({ friendship, public: isPublic }: LobbyPlayer, view: SocialView): boolean {
  // A player without the flag counts as public.
  if (view === 'public') return isPublic !== false;
  return view === 'friends'
    ? friendship === 'accepted'
    : friendship === 'incoming' || friendship === 'outgoing';
}

function rank({ bot, status }: LobbyPlayer): number {
  if (bot) return 1;
  return status === 'available' || status === 'playing' ? 0 : 2;
}

/**
 * Sorts a copy, and the sort is stable, so equals keep their order: offline, bot, playing becomes
 * playing, bot, offline.
 */
export const onlineUsersFirst = (users: readonly LobbyPlayer[]): LobbyPlayer[] =>
  [...users].sort((a, b) => rank(a) - rank(b));

export const isSocialView = (view: unknown): view is SocialView =>
  view === 'public' || view === 'friends' || view === 'requests';

export const isUnauthorized = (error: unknown): boolean => isRecord(error) && error.status === 401;

/** The text for a failed social request. */
export function errorKey(error: unknown): string {
  // The first three codes outrank the status, so a 429 with FRIEND_LIMIT reads 'limit', not
  // 'rate'. An error that is no record ends as 'error'.
  const { code, status } = isRecord(error) ? error : ({} as Record<string, unknown>);
  if (code === 'FRIEND_LIMIT') return 'limit';
  if (code === 'SELF_TARGET') return 'emailSelf';
  if (code === 'PLAYER_NOT_FOUND') return 'emailNotFound';
  if (status === 429) return 'rate';
  return code === 'REQUEST_CHANGED' ? 'changed' : 'error';
}
