/*
 * Works out which effect icons belong to the watched rival. It picks the fresher of two reports,
 * ages the timers by the time since that report, sorts the entries into cards and status effects,
 * and leaves the rest to the shared collector.
 */
import { type ActiveEffect, collectActiveEffects } from '../../../game/cards/active-effects';
import type { OpponentEffectsRequest } from '../../../game/cards/active-effects-runtime';
import type { ActiveCard } from '../../../game/cards/types';
import { clamp } from '../../../rules/numbers';
import type { IntelCard, IntelEffect } from '../../stream/intel-types';
import { isFiniteNumber } from '../../stream/wire-values';

/** Timers run on this long after the last word from the rival, and then wait for the next. */
const MAX_AGE_SECONDS = 0.5;

interface EffectSource {
  entries: readonly (IntelCard & IntelEffect)[];
  told: { iceBootActive?: boolean; hookShieldActive?: boolean };
  at: number | undefined;
}

function newestSource(request: OpponentEffectsRequest): EffectSource | null {
  const { rank, receivedAt } = request;
  // Intel about another player than the selected one is ignored, as it may be left from the rival
  // watched before.
  const intel = request.intelPlayerId === request.selectedId ? request.intel : null;
  // A tie goes to the rank. A rank without a time counts as 0, so it loses to intel received later
  // than that.
  if (rank?.effects && (!intel || (rank.effectsReceivedAt ?? 0) >= receivedAt))
    return { entries: rank.effects, told: rank, at: rank.effectsReceivedAt };
  // The cards stand in only when `effects` is missing; an empty list means no effects.
  return intel && { entries: intel.effects ?? intel.cards, told: intel, at: receivedAt };
}

/** The icons at the watched rival's board, from the intel or the rank, whichever came last. */
export function collectOpponentActiveEffects(request: OpponentEffectsRequest): ActiveEffect[] {
  const source = request.selectedId && newestSource(request);
  if (!source) return [];
  // A report 200 ms old takes 0.2 s off, one 3 s old only 0.5 s: a timer told as 4 s shows 3.8 and
  // then 3.5. A missing time, or one ahead of the clock, takes off nothing.
  const age = isFiniteNumber(source.at) ? clamp((request.now - source.at) / 1000, 0, MAX_AGE_SECONDS) : 0;

  const activeCards: ActiveCard[] = [];
  const statusEffects: ActiveCard[] = [];
  for (const { id, remaining, pending, seconds, status } of source.entries) {
    (status ? statusEffects : activeCards).push({
      id,
      levelsRemaining: remaining,
      pendingActivation: pending === true,
      secondsRemaining: isFiniteNumber(seconds) ? Math.max(0, seconds - age) : undefined,
    });
  }
  // The request is spread first, so that the values worked out here override fields of the same
  // name.
  return collectActiveEffects({
    ...request,
    activeCards,
    statusEffects,
    iceBootActive: source.told.iceBootActive === true,
    hookShieldActive: source.told.hookShieldActive === true,
  });
}
