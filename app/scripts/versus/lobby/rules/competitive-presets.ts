/** The lobby's one slider for how much players can get in each other's way, and the rules behind it. */
import { competitiveLevelForRules } from '../../../rules/versus/competitive-level';
import { normalizeVersusRules, type VersusRules } from '../../../rules/versus/versus-rules';

/** Duel is built, but the lobby doesn't offer it. */
export const SHOW_DUEL_MODE: boolean = false;

/** The community content of a match. True stands for a single world. */
export type FixedContent = boolean | { type?: string } | null;

type Preset = Readonly<Partial<VersusRules>>;
type Bounds = [min: number, max: number];

const campaign = (
  xpPerUpgrade: VersusRules['xpPerUpgrade'],
  cardsMode: VersusRules['cardsMode'],
  sequenceMode: VersusRules['sequenceMode'],
): Preset => Object.freeze({ xpPerUpgrade, cardsMode, sequenceMode, missionsMode: 'campaign' });

const duel = (
  xpPerUpgrade: VersusRules['xpPerUpgrade'],
  duelObjective: VersusRules['duelObjective'],
  timeMinutes: number,
  [duelPointsMin, duelPointsMax]: Bounds,
  [duelCombosMin, duelCombosMax]: Bounds,
): Preset =>
  Object.freeze({
    ...campaign(xpPerUpgrade, 'versus', 'synchronized'),
    missionsMode: 'duel',
    duelObjective,
    timeMinutes,
    duelPointsMin,
    duelPointsMax,
    duelCombosMin,
    duelCombosMax,
  });

const deathmatch = (deathmatchTimeMinutes: number, deathmatchHealth: number): Preset =>
  Object.freeze({
    ...campaign(500, 'versus', 'synchronized'),
    missionsMode: 'deathmatch',
    deathmatchTimeMinutes,
    deathmatchHealth,
  });

/** From the mildest to the fiercest. */
export const VISIBLE_COMPETITIVE_PRESETS: readonly Preset[] = Object.freeze([
  campaign(1500, 'mixed', 'independent'),
  campaign(1500, 'mixed', 'synchronized'),
  campaign(1500, 'versus', 'independent'),
  campaign(1000, 'mixed', 'independent'),
  campaign(1000, 'mixed', 'synchronized'),
  campaign(1000, 'versus', 'independent'),
  campaign(1000, 'versus', 'synchronized'),
  campaign(500, 'mixed', 'synchronized'),
  campaign(500, 'versus', 'synchronized'),
  deathmatch(5, 5000),
  deathmatch(10, 20000),
]);

/** The same, when Duel is offered. */
export const COMPETITIVE_PRESETS: readonly Preset[] = Object.freeze([
  campaign(1500, 'mixed', 'independent'),
  campaign(1500, 'mixed', 'synchronized'),
  campaign(1500, 'versus', 'synchronized'),
  campaign(1000, 'mixed', 'synchronized'),
  campaign(1000, 'versus', 'synchronized'),
  duel(1000, 'combos', 0, [1000, 2000], [2, 5]),
  duel(1000, 'points', 0, [1000, 2500], [3, 7]),
  duel(1000, 'mixed', 10, [500, 4000], [1, 25]),
  duel(500, 'mixed', 7, [2000, 4000], [8, 18]),
  deathmatch(5, 5000),
  deathmatch(10, 20000),
]);

const XP_SCORES = { 1500: 0, 1000: 25, 500: 50 } as const;
/** Community content has no death match, and should reach 100 without it. */
const FIXED_CONTENT_FACTOR = 1.25;

const asLevel = (value: number) => Math.min(100, Math.max(0, Math.round(value)));

/** Complete rules that the lobby may show and send. */
export function normalizeLobbyRules(source?: unknown, fixedContent: FixedContent = false): VersusRules {
  const rules = normalizeVersusRules(source);
  if (!SHOW_DUEL_MODE) {
    if (rules.missionsMode === 'duel') rules.missionsMode = 'deathmatch';
    rules.timeMinutes = 0;
  }
  if (fixedContent) {
    rules.missionsMode = 'campaign';
    rules.timeMinutes = 0;
    if (fixedContent === true || fixedContent.type !== 'campaign') rules.campaignRaceMode = 'full';
  }
  return rules;
}

function deathmatchScore({ deathmatchTimeMinutes, deathmatchHealth }: VersusRules): number {
  const duration = Math.min(1, (deathmatchTimeMinutes - 5) / 5);
  const life = Math.min(1, (deathmatchHealth - 5000) / 15000);
  return 10 + 5 * duration + 5 * life;
}

export function competitiveLevelForLobbyRules(
  source: unknown = {},
  fixedContent: FixedContent = false,
): number {
  if (SHOW_DUEL_MODE) return competitiveLevelForRules(source);
  const rules = normalizeLobbyRules(source, fixedContent);
  const score =
    XP_SCORES[rules.xpPerUpgrade] +
    (rules.cardsMode === 'versus' ? 20 : 0) +
    (rules.sequenceMode === 'synchronized' ? 10 : 0) +
    (rules.missionsMode === 'deathmatch' ? deathmatchScore(rules) : 0);
  return asLevel(fixedContent ? score * FIXED_CONTENT_FACTOR : score);
}

/** The level that the result shows need not be the one asked for: compare that one when stepping. */
export function rulesForCompetitiveLevel(
  source: Partial<VersusRules> | null | undefined,
  requestedLevel: unknown,
  fixedContent: FixedContent = false,
): VersusRules {
  const presets = (SHOW_DUEL_MODE ? COMPETITIVE_PRESETS : VISIBLE_COMPETITIVE_PRESETS).filter(
    ({ missionsMode }) => !fixedContent || missionsMode === 'campaign',
  );
  const index = Math.round((asLevel(Number(requestedLevel) || 0) * (presets.length - 1)) / 100);
  return normalizeLobbyRules({ ...source, ...presets[index] }, fixedContent);
}
