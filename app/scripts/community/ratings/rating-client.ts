/** What the backend knows of a player's games and votes. Nothing here fails: what went wrong counts as no. */
import type { AuthenticatedBackendClient } from '../../auth/authenticated-backend-client';
import { CAMPAIGN_BOARD } from '../../rankings/board-order';
import type { CommunityRating, Vote } from './rating-types';

export interface RatingClientDeps {
  editorFetch: AuthenticatedBackendClient['request'];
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
  /** True when the vote was taken. */
  sendVote(worldId: string, vote: Vote): Promise<boolean>;
}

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

  /** Null unless it succeeded. */
  async function post(path: string, body: object, owner = deps.getOwner()): Promise<Response | null> {
    try {
      const response = await deps.editorFetch(`${deps.hsApi}/highscores/${path}`, {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify(body),
        authInteractive: false,
        sendWhile: () => deps.getOwner() === owner,
      });
      return response.ok ? response : null;
    } catch {
      return null;
    }
  }

  async function writePlayed(worldId: string, own: RatingStanding): Promise<boolean> {
    const response = await post('played', { worldId });
    if (!response) return false;
    const answer = await response.json().catch(() => null);
    own.playCount = Math.max(1, Number(answer?.playCount) || 0);
    own.played = true;
    return true;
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
      if (own.played && !force) return true;
      try {
        const address = `${deps.hsApi}/highscores/rating-eligibility?worldId=${encodeURIComponent(worldId)}`;
        const response = await deps.editorFetch(address, { signal, authInteractive: false });
        if (!response.ok) return false;
        const { played, vote, playCount } = await response.json();
        own.played = played === true;
        own.vote = isVote(vote) ? vote : null;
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
      if (!(await post('rate', { worldId, vote }, voter))) return false;
      own.vote = vote;
      return true;
    },
  };
}
