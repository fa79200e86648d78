/*
 * Writes the current rules into the room's controls: the pressed XP button, the competitive slider
 * with its text, the icon of buttons with finer settings, and the tail of the race bubble. Nothing
 * here changes a rule: values come from the caller or the rules draft, which also says whether the
 * controls are locked. While there is no screen, the functions that search it return at once.
 */
import { normalizeVersusRules, type VersusRules } from '../../../rules/versus/versus-rules';
import type { LobbyContext } from '../lobby-context';
import { all, logicalBox, part, setLabel, setPressed, setText } from '../screen/screen-parts';
import { MAX_COMPETITIVE_LEVEL } from './rules-draft';

function explain(label: HTMLElement, name: string, tooltip: string): void {
  label.textContent = name;
  label.dataset.tooltip = tooltip;
  setLabel(label, `${name}. ${tooltip}`);
}

export function renderRuleValue({ state, rules, t }: LobbyContext, xpPerUpgrade: number | undefined): void {
  if (!state.screen) return;
  const { root } = state.screen;
  // Normalised first, so that an undefined value is compared as whatever rule it normalises to,
  // and made a string because data attributes are strings.
  const chosen = String(normalizeVersusRules({ xpPerUpgrade }).xpPerUpgrade);
  explain(part(root, '[data-rule-label="xp"]'), 'XP', t('xpRuleTooltip'));
  for (const button of all<HTMLButtonElement>(root, '[data-xp-per-upgrade]')) {
    setPressed(button, button.dataset.xpPerUpgrade === chosen);
    setLabel(button, `${button.dataset.xpPerUpgrade} XP`);
    button.disabled = rules.locked();
    delete button.dataset.tooltip;
  }
}

/**
 * The ends get words: 0 gives Min, 35 gives 35% and 100 gives Max.
 */
function levelText(level: number): string {
  if (level === 0) return 'Min';
  return level === MAX_COMPETITIVE_LEVEL ? 'Max' : `${level}%`;
}

export function renderCompetitiveLevel({ state, rules, t }: LobbyContext, shown: VersusRules): void {
  if (!state.screen) return;
  const row = part(state.screen.root, '.vs-competitive-row');
  const slider = part<HTMLInputElement>(row, '[data-competitive-level]');
  const level = rules.shownLevel(shown);
  explain(part(row, '[data-rule-label="competitive"]'), t('competitiveLevel'), t('competitiveLevelTooltip'));
  setText(row, 'output', levelText(level));
  row.style.setProperty('--vs-competitive-fill', `${level}%`);
  // The maximum is set before the value, because a range input pulls a value above its current
  // maximum down to it.
  slider.max = String(MAX_COMPETITIVE_LEVEL);
  slider.value = String(level);
  slider.disabled = rules.locked();
  slider.setAttribute('aria-valuetext', levelText(level));
  setLabel(slider, t('competitiveLevel'));
}

/** Marks a rule button as one that opens the popover. */
export function renderConfigurableRule(
  { createElement, icon }: LobbyContext,
  button: HTMLElement,
  label: string,
): void {
  button.classList.add('vs-rule-configurable');
  // A press is lost when what lies under the pointer is replaced before it ends.
  if (button.textContent === label && button.querySelector('.vs-rule-config-icon')) return;
  const mark = createElement('span', 'vs-rule-config-icon');
  mark.innerHTML = icon('sliders');
  button.replaceChildren(createElement('span', '', label), mark);
}

/** The bubble of the race choices points at the Campaign button. */
export function positionCampaignRaceTail({ state }: LobbyContext): void {
  if (!state.screen) return;
  const button = part(state.screen.root, '[data-missions-mode="campaign"]');
  const bubble = part(state.screen.root, '[data-rule-group="campaign-race"]');
  const { left, width } = logicalBox(button, part(state.screen.root, '[data-rule-group="missions"]'));
  // A button without layout has no width, and the tail then stays where it was. With left 40 and
  // width 100 it points at 90px.
  if (width > 0) bubble.style.setProperty('--vs-tail-x', `${left + width / 2}px`);
}
