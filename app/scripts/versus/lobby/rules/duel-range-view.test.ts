// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { normalizeVersusRules } from '../../../rules/versus/versus-rules';
import { COPY } from '../view/lobby-texts';
import { POPOVER_SECTIONS } from '../view/rules-markup';
import { renderDuelRangeView } from './duel-range-view';

/**
 * Renders into a detached popover and reads back the outputs of the sections left visible, in
 * markup order. Texts are English while numbers follow Spanish, which is why 5000 reads "5.000"
 * and a range still says "to".
 */
function draw(rules: object, locked = false) {
  const duelPopover = document.createElement('div');
  duelPopover.innerHTML = POPOVER_SECTIONS;
  const closeDuelPopover = vi.fn();
  renderDuelRangeView({
    duelPopover,
    closeDuelPopover,
    roomView: 'rules',
    draftRules: normalizeVersusRules(rules),
    rulesLocked: () => locked,
    positionDuelPopover() {},
    translate: (key) => COPY.en[key],
    language: () => 'es',
  });
  const sections = [...duelPopover.querySelectorAll('section')].filter(({ hidden }) => !hidden);
  return {
    closeDuelPopover,
    outputs: sections.map((section) => section.querySelector('output')?.textContent),
  };
}

// The unnamed settings come from the defaults. The second row has a mixed objective, so points and
// combos both show; the third shows combos alone, as a single "2" because both bounds are equal.
it.each([
  [{ deathmatchHealth: 5000 }, ['10 min', '5.000', '30% to 90%', '16', '20%']],
  [{ missionsMode: 'duel', duelCombosMax: 9 }, ['1.500', '2 to 9', 'Auto']],
  [{ missionsMode: 'duel', duelObjective: 'combos', timeMinutes: 5 }, ['2', '5 min']],
])('shows the sections that belong to %o', (rules, outputs) => {
  expect(draw(rules).outputs).toEqual(outputs);
});

it('closes when the rules are locked', () => {
  expect(draw({}, true).closeDuelPopover).toHaveBeenCalled();
});
