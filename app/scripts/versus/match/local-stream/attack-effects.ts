/*
 * Turns the state of the running attacks into a flat list of ids with turns and seconds left. It
 * only reads its sources, checking each attack in a fixed order that becomes the order of the
 * list.
 */
import type { VersusAttackRuntimeState } from '../../attacks/attack-state';
import type { Parasite } from '../../parasites/parasite-types';
import type { AttackEffect } from '../../stream/intel-types';
import { isFiniteNumber } from '../../stream/wire-values';

export interface AttackEffectSources {
  state: VersusAttackRuntimeState;
  hallucinations: { readonly active: boolean; readonly secondsRemaining: number };
  parasites: readonly Pick<Parasite, 'phase'>[];
  /** How many pieces wait, and how many are in the air. */
  pieceRain: { readonly pending: number; readonly falling: number };
  invasion: { readonly inbound: unknown; readonly outbound: unknown };
  invasionVariants: readonly { id: string }[];
}

/**
 * From milliseconds to seconds: 900 long with 400 elapsed gives 0.5. The result can be zero or
 * negative, which add then leaves out.
 */
const secondsLeft = ({ durationMs, elapsedMs }: { durationMs: number; elapsedMs: number }): number =>
  (durationMs - elapsedMs) / 1000;

/** The attacks that act on the local board now, in the order in which they are shown. */
export function captureVersusAttackEffects(sources: AttackEffectSources): AttackEffect[] {
  const { state, hallucinations, parasites, pieceRain, invasion, invasionVariants } = sources;
  const effects: AttackEffect[] = [];
  // An effect without a positive, finite time is still listed, just without the seconds field.
  function add(id: string, seconds = 0, remaining = 0): void {
    effects.push(isFiniteNumber(seconds) && seconds > 0 ? { id, remaining, seconds } : { id, remaining });
  }

  if (state.fallSpeedAttackBonus > 0)
    add('vs_fallspeed', Math.max(state.survivalFallSpeedSeconds, ...state.timedFallSpeed));
  if (state.reverseControlsActive) add('vs_reverse', state.reverseSecondsRemaining);
  // The 0 is needed because Math.max of an empty list is -Infinity.
  if (state.timeSpeedAttackBonus > 0) add('vs_timespeed', Math.max(0, ...state.timedTimeSpeed));
  if (state.hideNextActive) add('vs_hidenext', state.hideNextSecondsRemaining, state.hideNextTurnsRemaining);
  if (hallucinations.active) add('vs_hallucinations', hallucinations.secondsRemaining);
  // A swarm whose parasites are all releasing no longer counts.
  if (parasites.some(({ phase }) => phase !== 'releasing')) add('vs_parasite_swarm');
  if (state.wallRise) add('vs_wallup', secondsLeft(state.wallRise));
  if (state.mess) add('vs_mess', secondsLeft(state.mess));
  if (state.shrinkZone) add('vs_shrinkzone', secondsLeft(state.shrinkZone));
  if (pieceRain.pending > 0 || pieceRain.falling > 0) add('vs_piece_rain');
  // Both directions give one entry under the first variant's id, so the list of variants mustn't
  // be empty while an invasion runs.
  if (invasion.inbound || invasion.outbound) add(invasionVariants[0].id);
  return effects;
}
