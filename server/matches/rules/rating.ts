import { isBotId } from '../../../app/scripts/rules/versus/versus-bots';
import type { MatchStanding } from '../../../app/scripts/rules/wire/challenge';

const ELO_FLOOR = 100;
const ELO_STAKE = 32;

export interface Placed {
  id: string;
  placement: number;
  elo: number;
}

const expectedShare = (own: number, rival: number): number => 1 / (1 + 10 ** ((rival - own) / 400));

/** Every player meets every other one; the stake is split among these meetings. */
function eloChange(player: Placed, field: readonly Placed[]): number {
  const rivals = field.filter((other) => other !== player);
  const surplus = rivals.reduce((sum, rival) => {
    const share = (Math.sign(rival.placement - player.placement) + 1) / 2;
    return sum + share - expectedShare(player.elo, rival.elo);
  }, 0);
  return Math.round((ELO_STAKE / rivals.length) * surplus);
}

/** Applies a change to a rating. Its stamp always rises, since clients keep the newest one that they saw. */
export function changeRating(
  before: { elo: number; eloUpdatedAt: number },
  change: number,
  now: number,
): Omit<MatchStanding, 'id' | 'placement'> {
  const eloAfter = Math.max(ELO_FLOOR, before.elo + change);
  return {
    eloBefore: before.elo,
    eloAfter,
    eloDelta: eloAfter - before.elo,
    eloUpdatedAt: Math.max(now, before.eloUpdatedAt + 1),
  };
}

export const rateField = (field: readonly Placed[], rated: boolean, now: number): MatchStanding[] =>
  field.map((player) => {
    const { id, placement, elo } = player;
    if (!rated || isBotId(id))
      return { id, placement, eloBefore: elo, eloAfter: elo, eloDelta: 0, eloUpdatedAt: 0 };
    return { id, placement, ...changeRating({ elo, eloUpdatedAt: 0 }, eloChange(player, field), now) };
  });
