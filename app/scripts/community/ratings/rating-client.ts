/** What the backend knows of a player's games and votes. Nothing here fails: what went wrong counts as no. */
import type { AuthWriteQueue } from '../../auth/auth-write-queue';
import type { AuthenticatedBackendClient } from '../../auth/authenticated-backend-client';
import { CAMPAIGN_BOARD } from '../../rankings/board-order';
import type { QueuedWrite } from '../../rules/profile-progress';
import type { CommunityRating, Vote } from './rating-types';

export interface RatingClientDeps {
  editorFetch: AuthenticatedBackendClient['request'];
  /** Sends a write, or keeps it until it can be sent: then the answer is a 202. */
  write: AuthWriteQueue['writeJson'];
  /** The writes of all players that still wait. */
  queuedWrites(): readonly Pick<QueuedWrite, 'userSub' | 'queueType' | 'body'>[];
  hsApi: string;
  /** The player's account; empty for a guest. */
  getOwner(): string;
}

export interface RatingStanding {
  played: boolean;
  /** Null when there is none; absent until the backend has told. */
  vote?: Vote | null;
  playCount: number;
}

export interface RatingClient extends Pick<CommunityRating, 'markPlayed' | 'fetchEligibility'> {
  /** Of whoever plays now. */
  standing(worldId: string): Readonly<RatingStanding>;
  /** True when the vote was taken, or will be. */
  sendVote(worldId: string, vote: Vote): Promise<boolean>;
}

const QUEUED = 202;

export const isRateable = (worldId: string): boolean => Boolean(worldId) && worldId !== CAMPAIGN_BOARD;
export const isVote = (vote: unknown): vote is Vote => vote === 'up' || vote === 'down';

export function createRatingClient(deps: RatingClientDeps): RatingClient {
  /** By player and id. A request holds on to its record, so a late answer never lands with another player. */
  const standings = new Map<string, RatingStanding & { marking?: Promise<boolean> }>();

  function standing(worldId: string) {
    const key = JSON.stringify([deps.getOwner(), worldId]);
    const known = standings.get(key) ?? { played: false, playCount: 0 };
    standings.set(key, known);
    return known;
  }

  /** What the player did while the backend couldn't be told. */
  const waiting = (worldId: string, type: string) =>
    deps
      .queuedWrites()
      .filter(({ userSub, queueType }) => userSub === deps.getOwner() && queueType === type)
      .map(({ body }) => body as { worldId?: string; vote?: unknown })
      .filter((body) => body.worldId === worldId);

  /** Null unless it succeeded, now or later. */
  async function post(
    path: string,
    queueType: string,
    body: object,
    owner = deps.getOwner(),
  ): Promise<Response | null> {
    if (!owner || owner !== deps.getOwner()) return null;
    const write = { method: 'POST', queueType, body };
    const response = await deps.write(`${deps.hsApi}/highscores/${path}`, write).catch(() => null);
    return response?.ok ? response : null;
  }

  async function writePlayed(worldId: string, own: RatingStanding): Promise<boolean> {
    const response = await post('played', 'contentPlayed', { worldId });
    if (!response) return false;
    const answer = await response.json().catch(() => null);
    own.playCount = Number(answer?.playCount) || own.playCount + 1;
    own.played = true;
    return response.status !== QUEUED;
  }

  async function markPlayed(worldId: string): Promise<boolean> {
    if (!isRateable(worldId)) return false;
    const own = standing(worldId);
    own.marking ??= writePlayed(worldId, own).finally(() => {
      own.marking = undefined;
    });
    return own.marking;
  }

  return {
    standing,
    markPlayed,
    async fetchEligibility(worldId, { force = false, signal } = {}) {
      if (!isRateable(worldId)) return false;
      const own = standing(worldId);
      own.played ||= waiting(worldId, 'contentPlayed').length > 0;
      if (own.played && !force) return true;
      try {
        const address = `${deps.hsApi}/highscores/rating-eligibility?worldId=${encodeURIComponent(worldId)}`;
        const response = await deps.editorFetch(address, { signal, authInteractive: false });
        if (!response.ok) return false;
        const { played, vote, playCount } = await response.json();
        own.played = played === true;
        const latest = waiting(worldId, 'contentVote').at(-1)?.vote ?? vote;
        own.vote = isVote(latest) ? latest : null;
        own.playCount = Math.max(0, Number(playCount) || 0);
        return own.played;
      } catch {
        return false;
      }
    },
    async sendVote(worldId, vote) {
      const voter = deps.getOwner();
      const own = standing(worldId);
      await markPlayed(worldId);
      if (!(await post('rate', 'contentVote', { worldId, vote }, voter))) return false;
      own.vote = vote;
      return true;
    },
  };
}
