/** The rows of the rules tab that are choices between words. */
import type { CommunityContent } from '../../../community/match-content';
import type { VersusRules } from '../../../rules/versus/versus-rules';
import { SHOW_DUEL_MODE } from '../rules/competitive-presets';
import { all, part, setLabel, setPressed } from '../screen/screen-parts';
import { contentKindText, type LobbyTextKey } from './lobby-texts';
import type { CreateElement } from './lobby-view';
import { conceal, describeControl, write } from './player-parts';

export interface RuleRowInputs {
  root: HTMLElement;
  duelPopover: HTMLElement;
  /**
   * The button the popover was opened from. It is compared by identity, which works because the
   * rows reuse the buttons of the markup instead of making new ones.
   */
  duelAnchor: HTMLElement | null;
  t(key: string): string;
  language(): string;
  createElement: CreateElement;
  rulesLocked(): boolean;
  contentName(content: CommunityContent): string;
  /**
   * Fills a button that opens the popover, in place of the plain text the other buttons get.
   */
  renderConfigurableRule(button: HTMLElement, label: string): void;
}

/**
 * Ties a row of the markup to its words and values. The name, the mark and the keys of texts must
 * equal what rules-markup writes for that row, since renderChoice finds its elements by them.
 */
interface Choice {
  /** The row's `data-rule-label` and `data-rule-group`. */
  name: string;
  /** The attribute that holds a button's value. */
  mark: string;
  label: LobbyTextKey;
  tooltip: LobbyTextKey;
  /**
   * From a button's value to its text key. A value left out here is not drawn: its button keeps
   * the state it had.
   */
  texts: Record<string, LobbyTextKey>;
  /** The values whose buttons open the popover. */
  configurable?: readonly string[];
}

const CARDS: Choice = {
  name: 'cards',
  mark: 'data-cards-mode',
  label: 'cards',
  tooltip: 'cardsRuleTooltip',
  texts: { versus: 'cardsVersus', mixed: 'cardsMixed' },
};
const SEQUENCE: Choice = {
  name: 'sequence',
  mark: 'data-sequence-mode',
  label: 'sequence',
  tooltip: 'sequenceRuleTooltip',
  texts: { synchronized: 'sequenceSynchronized', independent: 'sequenceIndependent' },
};
/**
 * Of the three modes, death match alone has settings in the popover. Its button starts disabled in
 * the markup, and renderChoice sets that state anew.
 */
const MODE: Choice = {
  name: 'missions',
  mark: 'data-missions-mode',
  label: 'missions',
  tooltip: 'missionsRuleTooltip',
  texts: { campaign: 'missionsCampaign', duel: 'missionsDuel', deathmatch: 'missionsDeathmatch' },
  configurable: ['deathmatch'],
};
const RACE: Choice = {
  name: 'campaign-race',
  mark: 'data-campaign-race-mode',
  label: 'campaignRace',
  tooltip: 'campaignRaceTooltip',
  texts: { full: 'campaignRaceFull', world: 'campaignRaceWorld' },
};
/**
 * Each objective opens the popover, so all three values are configurable.
 */
const OBJECTIVE: Choice = {
  name: 'duel-objective',
  mark: 'data-duel-objective',
  label: 'duelObjective',
  tooltip: 'duelObjectiveRuleTooltip',
  texts: { points: 'duelPoints', combos: 'duelCombos', mixed: 'duelMixed' },
  configurable: ['points', 'combos', 'mixed'],
};

/**
 * Brings one row up to date in place: words, pressed state, lock and popover attributes. With
 * cardsMode 'mixed', the versus button is set unpressed and the mixed one pressed. A row that
 * doesn't apply still gets its words and its choice, but its buttons are disabled. The label and
 * group are returned for renderMode to adjust.
 */
function renderChoice(inputs: RuleRowInputs, choice: Choice, chosen: string, applies = true) {
  const { root, duelPopover, t } = inputs;
  const label = part(root, `[data-rule-label="${choice.name}"]`);
  const group = part(root, `[data-rule-group="${choice.name}"]`);
  write(label, t(choice.label));
  describeControl(label, `${t(choice.label)}. ${t(choice.tooltip)}`, t(choice.tooltip));
  setLabel(group, t(choice.label));

  for (const [value, key] of Object.entries(choice.texts)) {
    const button = part<HTMLButtonElement>(group, `[${choice.mark}="${value}"]`);
    describeControl(button, t(key));
    setPressed(button, value === chosen);
    // Set from scratch at each drawing, so any further reason to disable a button has to be
    // applied after this call.
    button.disabled = !applies || inputs.rulesLocked();
    if (choice.configurable?.includes(value)) {
      inputs.renderConfigurableRule(button, t(key));
      button.setAttribute('aria-haspopup', 'dialog');
      button.setAttribute('aria-controls', duelPopover.id);
      // Several buttons can share the one popover, so being open isn't enough: just the button it
      // is anchored to counts as expanded.
      button.setAttribute('aria-expanded', String(!duelPopover.hidden && inputs.duelAnchor === button));
    } else write(button, t(key));
  }
  return { label, group };
}

/** Community content has no choice of mode: the row names the content instead. */
function renderMode(inputs: RuleRowInputs, mode: string, content: CommunityContent | null): void {
  // The ordinary drawing comes first and is then corrected for content. In the other order
  // renderChoice would overwrite the label and the disabled states set below.
  const { label, group } = renderChoice(inputs, MODE, mode);
  conceal(group, content !== null);
  for (const button of all<HTMLButtonElement>(group, 'button')) {
    const hidden = content !== null || (button.dataset.missionsMode === 'duel' && !SHOW_DUEL_MODE);
    button.hidden = hidden;
    // Adds to the lock that renderChoice has just set. A plain assignment would enable the visible
    // buttons even while the rules are locked.
    button.disabled ||= hidden;
  }

  // The name from an earlier drawing, if there is one. It is reused while content stays and
  // removed when content goes, so drawing twice doesn't leave two names.
  const shown = inputs.root.querySelector<HTMLElement>('.vs-rule-content-name');
  if (!content) {
    shown?.remove();
    return;
  }
  const kind = contentKindText(content.type, inputs.language());
  write(label, kind);
  // Called without a tooltip on purpose of effect: it removes the mode's tooltip that renderChoice
  // put on the label a moment ago.
  describeControl(label, kind);
  const name = shown ?? inputs.createElement('strong', 'vs-rule-content-name');
  name.title = inputs.contentName(content);
  write(name, name.title);
  if (!shown) group.after(name);
}

/** A row that is offered but doesn't apply stays in the layout, folded, so that it can unfold. */
function unfold(row: HTMLElement, { offered, applies }: { offered: boolean; applies: boolean }): void {
  // Hidden takes the row out altogether; the other three lines fold it. With no content and the
  // mode 'deathmatch', the campaign race row is offered but doesn't apply: it is not hidden, but
  // inert, without is-visible, and hidden from screen readers.
  row.hidden = !offered;
  row.inert = !applies;
  row.classList.toggle('is-visible', applies);
  row.setAttribute('aria-hidden', String(!applies));
}

/**
 * Draws the five rows of choices from the current rules and can be called again after each change.
 * The race and objective rows depend on the mode, so their rows are folded or unfolded and their
 * buttons enabled by the same condition.
 */
export function renderRuleChoices(
  inputs: RuleRowInputs,
  rules: VersusRules,
  content: CommunityContent | null,
): void {
  const { root } = inputs;
  const mode = rules.missionsMode;
  renderChoice(inputs, CARDS, rules.cardsMode);
  renderChoice(inputs, SEQUENCE, rules.sequenceMode);
  renderMode(inputs, mode, content);

  // True without content as well, since undefined differs from 'world'. A single world leaves
  // nothing to choose between a full campaign and one world, so its race row is hidden and its
  // buttons are disabled.
  const hasWorlds = content?.type !== 'world';
  const races = mode === 'campaign' && hasWorlds;
  unfold(part(root, '[data-campaign-race-row]'), { offered: hasWorlds, applies: races });
  renderChoice(inputs, RACE, rules.campaignRaceMode, races);

  const duels = SHOW_DUEL_MODE && mode === 'duel';
  unfold(part(root, '[data-duel-objective-row]'), { offered: SHOW_DUEL_MODE, applies: duels });
  renderChoice(inputs, OBJECTIVE, rules.duelObjective, duels);
}
