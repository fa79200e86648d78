/** A challenge's rules at a glance. While the host still changes them, each change lights its badge. */
import { normalizeVersusRules, type VersusRules } from '../../rules/versus/versus-rules';
import type { Challenge } from '../../rules/wire/challenge';
import { node } from '../../runtime/node';
import { type ChallengeTextKey, type ChallengeTranslate, fillText, formatCount } from './challenge-text';
import type { ChallengeEnvironment } from './challenge-types';

const HIGHLIGHT_MS = 1150;

interface ShownRules {
  values: Map<string, string | number>;
  /**
   * By badge, the clock time in milliseconds at which its glow ends.
   */
  litUntil: Map<string, number>;
  level: number;
}

/** By challenge: the summary that was shown last. */
export type RuleVisuals = Map<string, ShownRules>;

type Summarized = Pick<Challenge, 'id' | 'rules' | 'content' | 'preflight'>;

export interface RuleSummaryOptions {
  environment: Pick<ChallengeEnvironment, 'document' | 'requestFrame'>;
  challenge: Summarized;
  /** Badges only. */
  compact?: boolean;
  t: ChallengeTranslate;
  language(): string;
  formatXP(challenge: Summarized): string;
  competitiveLevel(rules: VersusRules, fixedContent: boolean): number;
  ruleVisuals: RuleVisuals;
  onRulesUpdated?(): void;
}

/**
 * The value is what two drawings are compared by. The text is for display only, so a change of
 * language lights nothing.
 */
type Badge = [key: string, value: string | number, text: string];

/**
 * Takes rules that may be incomplete. Whatever isn't recognised ends in the mixed duel, or in the
 * missions text within a campaign.
 */
function missionsTextKey({
  missionsMode,
  campaignRaceMode,
  duelObjective,
}: Partial<VersusRules>): ChallengeTextKey {
  if (missionsMode === 'deathmatch') return 'deathmatchRule';
  if (missionsMode === 'campaign') {
    if (campaignRaceMode === 'world') return 'campaignWorldRule';
    return campaignRaceMode === 'full' ? 'campaignFullRule' : 'campaignMissionsRule';
  }
  if (duelObjective === 'points') return 'duelPointsRule';
  return duelObjective === 'combos' ? 'duelCombosRule' : 'duelMixedRule';
}

function deathmatchBadges(rules: VersusRules, { t, language }: RuleSummaryOptions): Badge[] {
  const { deathmatchHealth: life, deathmatchInitialSpeed: min, deathmatchMaxSpeed: max } = rules;
  const { deathmatchBlockTypes: count, deathmatchSpecialChance: chance } = rules;
  // The speed range is one badge made of two rules, so its value joins them: going from 4-9 to
  // 4-10 lights it, just as a new minimum would.
  return [
    ['life', life, fillText(t('lifeRule'), { life: formatCount(life, language()) })],
    ['speed', `${min}-${max}`, fillText(t('speedRangeRule'), { min, max })],
    ['blocks', count, fillText(t('blockVarietyRule'), { count })],
    ['specials', chance, fillText(t('specialChanceRule'), { chance })],
  ];
}

function badgesOf(rules: VersusRules, options: RuleSummaryOptions): Badge[] {
  const { challenge, t, formatXP } = options;
  // The wording is chosen from the rules as received, where a missing mode falls to mixed cards,
  // synchronized sequence or the mixed duel. Figures and compared values come from the normalized
  // rules.
  const received: Partial<VersusRules> = challenge.rules ?? {};
  const deathmatch = received.missionsMode === 'deathmatch';
  const minutes = deathmatch ? rules.deathmatchTimeMinutes : rules.timeMinutes;
  const independent = received.sequenceMode === 'independent';
  const badges: Badge[] = [
    ['xp', rules.xpPerUpgrade, fillText(t('xpRule'), { xp: formatXP(challenge) })],
    ['cards', rules.cardsMode, t(received.cardsMode === 'versus' ? 'cardsVersusRule' : 'cardsMixedRule')],
    ['sequence', rules.sequenceMode, t(independent ? 'sequenceIndependentRule' : 'sequenceSynchronizedRule')],
  ];
  // Content of another type than a campaign gets no missions badge, and with any content the time
  // badge is left out as well.
  if (!challenge.content || challenge.content.type === 'campaign') {
    // Three rules share this badge. Joining them makes a change in any one of them light it.
    const missions = [rules.missionsMode, rules.campaignRaceMode, rules.duelObjective].join(':');
    badges.push(['missions', missions, t(missionsTextKey(received))]);
  }
  if (!challenge.content) {
    // Zero minutes stands for an automatic time and gets a text without a figure.
    badges.push(['time', minutes, minutes ? fillText(t('timeMinutesRule'), { minutes }) : t('timeAutoRule')]);
  }
  return deathmatch ? [...badges, ...deathmatchBadges(rules, options)] : badges;
}

function competitiveBar(
  level: number,
  formerLevel: number,
  { environment, t }: RuleSummaryOptions,
): HTMLElement {
  const { document } = environment;
  // The ends of the scale get words: 0 reads "Min" and 100 reads "Max", while 45 isn't in the
  // table and reads "45%".
  const shown = { 0: 'Min', 100: 'Max' }[level] ?? `${level}%`;
  const heading = node(document, 'div', 'challenge-level-heading', t('competitiveLevel'));
  heading.append(node(document, 'strong', '', shown));

  const fill = node(document, 'span', 'challenge-level-fill');
  // The bar starts at the level shown before. From 40 to 60 it is drawn at 40% and set to 60% in
  // the next frame, since setting both widths at once would leave nothing to slide from.
  fill.style.width = `${formerLevel}%`;
  if (formerLevel !== level) {
    environment.requestFrame(() => {
      // Measuring gives the new element the width that it slides from.
      fill.getBoundingClientRect();
      fill.style.width = `${level}%`;
    });
  }
  const track = node(document, 'div', 'challenge-level-track');
  track.setAttribute('role', 'progressbar');
  const spoken = {
    label: t('competitiveLevel'),
    valuemin: 0,
    valuemax: 100,
    valuenow: level,
    valuetext: shown,
  };
  for (const [name, value] of Object.entries(spoken)) track.setAttribute(`aria-${name}`, String(value));
  track.append(fill);

  const bar = node(document, 'div', 'challenge-level');
  bar.append(heading, track);
  return bar;
}

export function renderChallengeRuleSummary(options: RuleSummaryOptions): HTMLElement {
  const { challenge, ruleVisuals } = options;
  const { document } = options.environment;
  const rules = normalizeVersusRules(challenge.rules);
  const badges = badgesOf(rules, options);
  const level = options.competitiveLevel(rules, Boolean(challenge.content));

  const now = Date.now();
  // Comparing makes sense only while the host still changes the rules. On the first drawing there
  // is nothing stored, so no badge is lit.
  const before = challenge.preflight ? ruleVisuals.get(challenge.id) : undefined;
  const changed = badges.filter(([key, value]) => before && before.values.get(key) !== value);
  // A copy, so the stored entry isn't altered. It carries on the glows of earlier changes that
  // haven't run out yet.
  const litUntil = new Map(before?.litUntil);
  for (const [key] of changed) litUntil.set(key, now + HIGHLIGHT_MS);
  if (challenge.preflight) {
    // Has to come after `before` was read. It makes this drawing the one that the next is compared
    // with, so a redraw with the same rules finds no change.
    ruleVisuals.set(challenge.id, {
      values: new Map(badges.map(([key, value]) => [key, value])),
      litUntil,
      level,
    });
  }

  const row = node(document, 'div', 'challenge-badges');
  for (const [key, , text] of badges) {
    const badge = node(document, 'span', 'challenge-badge', text);
    badge.dataset.rule = key;
    // For a change 400 ms ago 750 ms are left, and the delay becomes 750 - 1150 = -400 ms. A
    // negative delay starts the animation that far in.
    const litFor = (litUntil.get(key) ?? 0) - now;
    if (litFor > 0) {
      badge.classList.add('is-changed');
      // A redraw takes the glow up where it was.
      badge.style.animationDelay = `${litFor - HIGHLIGHT_MS}ms`;
    }
    row.append(badge);
  }
  const summary = node(document, 'div', 'challenge-rules');
  summary.append(row);
  // Without an earlier drawing the former level equals the present one, and the bar stands still.
  if (!options.compact) summary.append(competitiveBar(level, before?.level ?? level, options));
  // Called once per drawing, however many badges have changed, and after the new values are
  // stored.
  if (changed.length > 0) options.onRulesUpdated?.();
  return summary;
}
