import type { BoardCell, CascadeState } from '../../game/board/types';
import type { InvasionScoreReport } from './invasion-packets';

export interface InvasionAwardsDeps {
  newId(): string;
  sendDirect(targetId: string, packet: InvasionScoreReport): boolean;
}

/** The points of a link with an invader in it belong to whoever sent that invader. */
export interface InvasionAwards {
  key(ownerId: string, portalId: string): string;
  /** Books them on the cascade; false when the cell is nobody else's. */
  register(cascade: CascadeState | null | undefined, cell: BoardCell, points: number): boolean;
  /** At the end of the cascade. Answers how many points went out; they go only once. */
  deliver(cascade: CascadeState, comboMultiplier?: number, cascadeBoost?: number): number;
}

const key = (ownerId: string, portalId: string): string => `${ownerId}\0${portalId}`;

export function createVersusInvasionAwards({ newId, sendDirect }: InvasionAwardsDeps): InvasionAwards {
  return {
    key,

    register(cascade, { _versusInvasionOwnerId: ownerId, _versusInvasionPortalId: portalId }, points) {
      if (!cascade || !ownerId || !portalId || !(points > 0)) return false;
      cascade.versusInvasionAwards ??= new Map();
      const awards = cascade.versusInvasionAwards;
      const booked = awards.get(key(ownerId, portalId))?.points ?? 0;
      awards.set(key(ownerId, portalId), { ownerId, portalId, points: booked + points });
      return true;
    },

    deliver({ versusInvasionAwards: awards }, comboMultiplier = 1, cascadeBoost = 1) {
      let sent = 0;
      for (const { ownerId, portalId, points: booked } of awards?.values() ?? []) {
        const points = Math.round(booked * comboMultiplier * cascadeBoost);
        if (points > 0 && sendDirect(ownerId, { id: newId(), kind: 'invasion_score', portalId, points })) {
          sent += points;
        }
      }
      awards?.clear();
      return sent;
    },
  };
}
