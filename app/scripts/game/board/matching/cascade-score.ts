/*
 * Turns finished cascades into score, experience, damage and combo effects. A state begins in
 * newState and gathers points through addWaveScore while its waves run; finalize then settles it
 * chain by chain. For each chain, totalsOf works out the worth, settle takes off what an earlier
 * settlement has credited, and one of two score paths passes the rest to the injected services.
 * The chain's own state is the memory between settlements: it keeps what has been credited, what
 * has flown to the score display and whether the combo has been recorded.
 */
import { comboTextKind } from '../../../rules/link-scoring';
import type { CascadeState, ScenePoint } from '../types';
import { chainsOf } from './joined-chains';
import type { FloatingTextDetails } from './match-wave-services';
import type { ScoreGainOptions } from './score-accounting';

/** Chains of two waves and more count double. */
export const CASCADE_COMBO_SCORE_BOOST = 2;

const FLIGHT_COLOR = '#FFD166';
const SCORE_FLIGHT_START: ScenePoint = { x: 0, y: -1.8 };
const DEFAULT_ORIGIN: ScenePoint = { x: 0, y: 0.9 };

export interface CascadeScoreDeps {
  isInferno(): boolean;
  scoreGainAmount(points: number): number;
  applyScoreGain(points: number, options: ScoreGainOptions): number;
  registerComboMission(cascade: CascadeState): unknown;
  /** Counts a combo in the campaign statistics. */
  recordCombo(): void;

  deliverInvasionAwards(cascade: CascadeState, combo: number, boost: number): void;
  /** The piece that a versus rival sent onto this board. */
  activeInvasionPiece(): { pieceId?: string } | null | undefined;
  finishInvasionPiece(outcome: 'landed'): void;
  sendDeathmatchDamage(points: number): void;

  applyInfernoLinkScore(amounts: { skullHeal: number }): void;
  creditInfernoMissionDamage(uid: number, points: number): void;

  showScoreGain(points: number, x: number, y: number, color: string, onArrive: () => void): void;
  revealScoreAtFlightArrival(points: number): void;
  showScoreLoss(points: number, x: number, y: number): void;
  showXPGain(points: number, x: number, y: number): void;
  showFloatingText(
    text: string,
    x: number,
    y: number,
    kind: string,
    delayMs: number,
    lifetimeMs: number,
    details: FloatingTextDetails,
  ): void;
  missionComboLabel(combo: number): string;
  translate(key: string): string;
  playComboSequenceSound(combo: number): void;
}

export interface CascadeScoreController {
  newState(gained?: number): CascadeState;
  /** Whether the last wave found anything. */
  waveHadMatches(cascade: CascadeState | null | undefined, gained?: number): boolean;
  addWaveScore(cascade: CascadeState | null | undefined, gained: number): void;
  /** Turns the finished cascade into score and experience, each player's chain by itself. Answers the points credited. */
  finalize(cascade: CascadeState | null | undefined): number;
}

/** What a finished chain is worth. */
interface CascadeTotals {
  combo: number;
  /** Factor on every price of the chain. */
  factor: number;
  comboPoints: number;
  earned: number;
  skullPoints: number;
}

/**
 * Missing, NaN and negative values become 0, so an unset field of a state can neither spoil a sum
 * nor take points away.
 */
const amount = (value: unknown): number => Math.max(0, Number(value) || 0);

export function createCascadeScoreController(deps: CascadeScoreDeps): CascadeScoreController {
  function totalsOf(cascade: CascadeState): CascadeTotals {
    const combo = Math.max(1, cascade.comboCount || 0);
    // A chain with comboCount 3 and a score of 100 gets the factor 3 * 2 = 6 and so 600 points;
    // with comboCount 0 or 1 the factor stays 1. Jackpot and secret match bonuses are added
    // afterwards, unmultiplied.
    const factor = combo * (combo > 1 ? CASCADE_COMBO_SCORE_BOOST : 1);
    const comboPoints = Math.round(amount(cascade.score) * factor);
    return {
      combo,
      factor,
      comboPoints,
      earned: comboPoints + amount(cascade.jackpotBonus) + amount(cascade.secretMatchBonus),
      skullPoints: deps.isInferno()
        ? Math.round(amount(cascade.infernoSkullPenalty) * factor) + amount(cascade.infernoSecretSkullPenalty)
        : 0,
    };
  }

  /** Where a chain has gone on after its end, only the rest is due. */
  function settle(chain: CascadeState): CascadeTotals {
    const totals = totalsOf(chain);
    const { comboPoints, earned } = totals;
    const before = chain.credited;
    // Keeps the full totals, not the difference, so that a further settlement subtracts correctly:
    // with 600 credited and the chain now worth 1000, 400 are due and 1000 are noted.
    chain.credited = { comboPoints, earned };
    if (!before) return totals;
    return {
      ...totals,
      comboPoints: comboPoints - before.comboPoints,
      earned: earned - before.earned,
    };
  }

  const isWorthNothing = ({ earned, skullPoints }: CascadeTotals): boolean =>
    earned === 0 && skullPoints === 0;

  function flyScore(cascade: CascadeState, credited: number): void {
    // Points that have flown already are taken off. With 100 flown and 250 credited, 150 fly now;
    // with 300 flown, nothing flies and the surplus of 50 is kept for the next settlement.
    const points = credited - cascade.scoreFlightPoints;
    cascade.scoreFlightPoints = Math.max(0, -points);
    if (points <= 0) return;
    deps.showScoreGain(points, SCORE_FLIGHT_START.x, SCORE_FLIGHT_START.y, FLIGHT_COLOR, () =>
      deps.revealScoreAtFlightArrival(points),
    );
  }

  /** Scores in the boss mode: skulls cost points and heal the boss, missions hurt it. */
  function applyInfernoScore(cascade: CascadeState, totals: CascadeTotals): number {
    const earnedScore = deps.scoreGainAmount(totals.earned);
    const skullCost = deps.scoreGainAmount(totals.skullPoints);
    const net = earnedScore - skullCost;
    // Both amounts have been through scoreGainAmount, hence ignoreMultiplier. Only a gain may wait
    // for the flight to show it: earning 500 at a skull cost of 700 gives a net of -200, which is
    // displayed at once.
    const applied = deps.applyScoreGain(net, { ignoreMultiplier: true, deferDisplay: net >= 0 });
    deps.applyInfernoLinkScore({ skullHeal: skullCost });
    for (const [uid, base] of cascade.infernoMissionBasePoints ?? []) {
      // Each mission's base points are raised by the chain's factor and rounded before
      // scoreGainAmount sees them.
      deps.creditInfernoMissionDamage(uid, deps.scoreGainAmount(Math.round(base * totals.factor)));
    }
    if (cascade.infernoComboMissionUid !== undefined) {
      // The combo mission gets everything the chain earned, with no skull cost taken off.
      deps.creditInfernoMissionDamage(cascade.infernoComboMissionUid, earnedScore);
    }
    sendDamage(applied, totals);
    // The flight carries the gross gain, because the skull cost is shown as a loss of its own
    // below.
    flyScore(cascade, earnedScore);
    if (skullCost > 0) {
      const { x, y } = cascade.infernoSkullOrigin ?? DEFAULT_ORIGIN;
      deps.showScoreLoss(skullCost, x, y);
    }
    return applied;
  }

  function applyScore(cascade: CascadeState, totals: CascadeTotals): number {
    const applied = deps.applyScoreGain(totals.earned, { deferDisplay: true });
    sendDamage(applied, totals);
    flyScore(cascade, applied);
    // The answer is the chain's earned points as totalled, whereas the flight shows what
    // applyScoreGain returned. The boss mode path answers the applied amount instead.
    return totals.earned;
  }

  function sendDamage(applied: number, { earned, skullPoints }: CascadeTotals): void {
    const points = earned - skullPoints;
    // Damage is measured in the chain's own points, not in the applied score, which only decides
    // whether there is damage at all.
    if (applied > 0 && points > 0) deps.sendDeathmatchDamage(points);
  }

  function celebrateCombo(cascade: CascadeState, combo: number): void {
    if (combo <= 1) return;
    // The flag stays on the chain, so a chain that is settled again shows its text and plays its
    // sound anew but enters the statistics once.
    if (!cascade.endgameComboRecorded) {
      cascade.endgameComboRecorded = true;
      deps.recordCombo();
    }
    deps.showFloatingText(deps.missionComboLabel(combo), 0, 1.25, comboTextKind(combo), 0, 1200, {
      priority: true,
      reward: deps.translate('combo.cascadeBoost').replace('{n}', String(CASCADE_COMBO_SCORE_BOOST)),
    });
    deps.playComboSequenceSound(combo);
  }

  /** Bonuses and doubling cards don't count as experience. */
  function flyExperience(cascade: CascadeState, comboPoints: number): void {
    if (comboPoints <= 0) return;
    const { x, y } = cascade.xpFlightOrigin ?? DEFAULT_ORIGIN;
    deps.showXPGain(comboPoints, x, y);
  }

  function finishInvasionPiece({ versusInvasionPieceId: id }: CascadeState): void {
    // The ids must agree: if another piece has become the active one meanwhile, this chain must
    // not end it.
    if (id && deps.activeInvasionPiece()?.pieceId === id) deps.finishInvasionPiece('landed');
  }

  function finalize(chain: CascadeState): number {
    // Has to come first, since these values overwrite the chain's own and everything below
    // calculates with them. Without any, the assignment does nothing.
    Object.assign(chain, chain._coopTold);
    // Runs before settle, so that whatever it changes on the chain still counts in the totals.
    if (!chain.versusInvasionPieceId) deps.registerComboMission(chain);
    const totals = settle(chain);
    if (chain.versusInvasionAwards?.size) {
      // The last argument is the doubling alone: for a combo of 3, 6 / 3 = 2, and for a single
      // wave 1. Awards go out before the check for worthless chains, so they don't depend on
      // points.
      deps.deliverInvasionAwards(chain, totals.combo, totals.factor / totals.combo);
    }
    if (isWorthNothing(totals)) {
      finishInvasionPiece(chain);
      return 0;
    }
    const credited = deps.isInferno() ? applyInfernoScore(chain, totals) : applyScore(chain, totals);
    celebrateCombo(chain, totals.combo);
    flyExperience(chain, totals.comboPoints);
    finishInvasionPiece(chain);
    return credited;
  }

  return {
    // Every call builds its own array and set, so no two cascades share their collections.
    newState: (gained = 0) => ({
      comboCount: 0,
      comboMissionRegistered: false,
      score: amount(gained),
      jackpotTargets: [],
      jackpotBonus: 0,
      secretMatchBonus: 0,
      infernoSkullPenalty: 0,
      infernoSecretSkullPenalty: 0,
      scoreFlightPoints: 0,
      xpFlightOrigin: null,
      lastWaveHadMatches: false,
      coopOwnerIndexes: new Set(),
    }),
    waveHadMatches: (cascade, gained = 0) => gained > 0 || Boolean(cascade?.lastWaveHadMatches),
    addWaveScore(cascade, gained) {
      if (cascade) cascade.score = (Number(cascade.score) || 0) + amount(gained);
    },
    finalize(cascade) {
      let credited = 0;
      for (const chain of cascade ? chainsOf(cascade) : []) {
        // Calls the inner function for one chain, not this method.
        credited += finalize(chain);
        // Releases the chain from its group, so that a later finalize settles it alone and not its
        // former companions again. The loop isn't disturbed, because it holds the array itself.
        chain.chains = undefined;
      }
      return credited;
    },
  };
}
