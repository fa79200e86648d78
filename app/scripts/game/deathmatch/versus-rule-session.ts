/*
 * Holds the rules of the current game in one object that the rest of the game reads directly.
 * Calling configure normalizes the raw rules and overwrites the fields in place, and release puts
 * the starting values back. Because the object itself is never replaced, whoever holds a reference
 * sees the new values at once.
 */
import {
  normalizeVersusRules,
  type VersusMissionsMode,
  type VersusRules,
} from '../../rules/versus/versus-rules';
import type { DuelObjective, DuelRanges } from './duel-missions';

/** The rules of the game being played, as the game reads them. */
export interface VersusRuleSession {
  duelRanges: DuelRanges;
  missionsMode: VersusMissionsMode;
  duelObjective: DuelObjective;
  /** The score from which the points of a duel's level count. Thefts of progress move it. */
  duelScoreStart: number;
  /** 0 finds a fitting time. */
  timeMinutes: number;
  deathmatchTimeMinutes: number;
  deathmatchMaxHealth: number;
  deathmatchInitialSpeedPercent: number;
  deathmatchMaxSpeedPercent: number;
  deathmatchBlockTypes: number;
  deathmatchSpecialChance: number;
  /** For every game that starts, whatever its mode. */
  configure(options?: { versus?: boolean; versusRules?: unknown }): VersusRules;
  release(): void;
}

/**
 * Leaves out duelScoreStart, which belongs to the running level and not to the rules; configure
 * therefore does not touch it, while release sets it to 0.
 */
type RuleFields = Omit<VersusRuleSession, 'configure' | 'release' | 'duelScoreStart'>;

const fieldsOf = (rules: VersusRules): Omit<RuleFields, 'missionsMode' | 'duelObjective'> => ({
  duelRanges: {
    duelPointsMin: rules.duelPointsMin,
    duelPointsMax: rules.duelPointsMax,
    duelCombosMin: rules.duelCombosMin,
    duelCombosMax: rules.duelCombosMax,
  },
  timeMinutes: rules.timeMinutes,
  deathmatchTimeMinutes: rules.deathmatchTimeMinutes,
  deathmatchMaxHealth: rules.deathmatchHealth,
  deathmatchInitialSpeedPercent: rules.deathmatchInitialSpeed,
  deathmatchMaxSpeedPercent: rules.deathmatchMaxSpeed,
  deathmatchBlockTypes: rules.deathmatchBlockTypes,
  deathmatchSpecialChance: rules.deathmatchSpecialChance,
});

export function createVersusRuleSession(defaultMaxHealth = 20000): VersusRuleSession {
  // A function, not a constant, so that every release gets a newly built set of values. The
  // default maximum health must come after the spread to win over the normalized one.
  const initial = (): RuleFields & { duelScoreStart: number } => ({
    ...fieldsOf(normalizeVersusRules()),
    deathmatchMaxHealth: defaultMaxHealth,
    missionsMode: 'duel',
    duelObjective: 'mixed',
    duelScoreStart: 0,
  });

  const session: VersusRuleSession = {
    ...initial(),
    configure(options) {
      const versus = options?.versus === true;
      // Outside versus the given rules are ignored and null is normalized instead; the missions
      // mode then becomes campaign and the objective mixed.
      const rules = normalizeVersusRules(versus ? options.versusRules : null);
      const fields: RuleFields = {
        ...fieldsOf(rules),
        missionsMode: versus ? rules.missionsMode : 'campaign',
        duelObjective: versus ? rules.duelObjective : 'mixed',
      };
      // Copies onto the existing object, methods untouched. Assigning a new object here would
      // leave earlier holders with the old rules.
      Object.assign(session, fields);
      return rules;
    },
    release: () => void Object.assign(session, initial()),
  };
  return session;
}
