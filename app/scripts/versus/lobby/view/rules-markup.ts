/** The rules tab and its popover, without words: the room fills those in. Every value here is our own. */
import { VERSUS_TIME_POSITIONS } from '../../../rules/versus/versus-level-time';
import { DEATHMATCH_SETTINGS, DUEL_RANGES } from '../../../rules/versus/versus-rules';

interface Scale {
  min: number;
  max: number;
  step: number;
}

/**
 * The name is what renderChoice looks for in data-rule-label, so it must equal the name of the
 * row's choice.
 */
const label = (name: string, text = '') =>
  `<span class="vs-rule-label" data-rule-label="${name}">${text}</span>`;

/**
 * The id doubles as the class, so it must be unique in the lobby. No value is given, and a range
 * input then starts at its middle: the competitive level, from 0 to 10, stands at 5 until a script
 * sets it.
 */
const slider = (id: string, { min, max, step }: Scale, marks: string) =>
  `<input id="${id}" class="${id}" type="range" min="${min}" max="${max}" step="${step}" ${marks}>`;

/**
 * Makes a label and a group of wordless buttons under one name, the pair that renderChoice looks
 * up. The death match button starts disabled and stays so until a drawing sets its state.
 */
function choices(name: string, mark: string, values: string[], className = ''): string {
  const buttons = values.map(
    (value) =>
      `<button type="button" ${mark}="${value}"${value === 'deathmatch' ? ' disabled' : ''}></button>`,
  );
  return `${label(name)}<div class="vs-rule-toggle ${className}" role="group" data-rule-group="${name}">${buttons.join('')}</div>`;
}

/**
 * The amount is both the value and the visible text, so these buttons need no words from the
 * language files.
 */
const XP_BUTTONS = [500, 1000, 1500].map(
  (xp) => `<button type="button" data-xp-per-upgrade="${xp}">${xp}</button>`,
);

/**
 * The values in each list must match the keys of the corresponding choice in room-rules. The race
 * row already starts hidden from screen readers; its remaining folded state, and that of the
 * objective row, comes from unfold. The competitive slider's thumb is drawn by separate spans,
 * hidden from screen readers because the input itself speaks for them.
 */
export const RULE_ROWS = `
<div class="vs-rule-row vs-competitive-row">
  <div class="vs-competitive-heading">${label('competitive')}<output></output></div>
  <div class="vs-competitive-track">
    ${slider('vs-competitive-level', { min: 0, max: 10, step: 1 }, 'data-competitive-level')}
    <span class="vs-competitive-thumb-rail" aria-hidden="true"><span class="vs-competitive-thumb"></span></span>
  </div>
</div>
<div class="vs-rule-row">
  ${label('xp', 'XP')}
  <div class="vs-rule-toggle vs-xp-rule-toggle" role="group" aria-label="XP">${XP_BUTTONS.join('')}</div>
</div>
<div class="vs-rule-row vs-secondary-rule">${choices('cards', 'data-cards-mode', ['versus', 'mixed'])}</div>
<div class="vs-rule-row vs-secondary-rule">
  ${choices('sequence', 'data-sequence-mode', ['synchronized', 'independent'])}
</div>
<div class="vs-rule-row vs-secondary-rule">
  ${choices('missions', 'data-missions-mode', ['campaign', 'duel', 'deathmatch'], 'vs-missions-rule-toggle')}
</div>
<div class="vs-rule-row vs-campaign-race-row" data-campaign-race-row aria-hidden="true">
  ${choices('campaign-race', 'data-campaign-race-mode', ['full', 'world'], 'vs-duel-objective-toggle')}
</div>
<div class="vs-rule-row vs-duel-objective-row" data-duel-objective-row>
  ${choices('duel-objective', 'data-duel-objective', ['points', 'combos', 'mixed'], 'vs-duel-objective-toggle')}
</div>`;

/**
 * The marks are raw attributes and can include hidden, which is how the death match sections start
 * out of sight. The heading and the output are empty until they are filled from outside.
 */
const section = (classes: string, marks: string, track: string) =>
  `<section class="vs-duel-range ${classes}" ${marks}><div class="vs-duel-section-heading"><h3></h3><output></output></div>${track}</section>`;

const FILL = '<span class="vs-duel-fill"></span>';
const pairedTrack = (sliders: string, marks = '') =>
  `<div class="vs-duel-track" ${marks}>${FILL}${sliders}</div>`;
const singleTrack = (only: string) => `<div class="vs-time-track">${FILL}${only}</div>`;

/**
 * Each range gets two sliders on one track, both spanning the full scale. Their data-duel-bound
 * holds the name of the rule they change, taken from minKey and maxKey, so the two can be told
 * apart by attribute alone.
 */
const duelSections = Object.entries(DUEL_RANGES).map(([name, range]) =>
  section(
    '',
    `data-duel-range="${name}"`,
    pairedTrack(
      slider(`vs-${name}-min`, range, `data-duel-bound="${range.minKey}"`) +
        slider(`vs-${name}-max`, range, `data-duel-bound="${range.maxKey}"`),
    ),
  ),
);

/**
 * Unlike the death match sections, this one carries no hidden attribute and starts visible within
 * the popover.
 */
const timeSection = section(
  'vs-time-range',
  'data-versus-time-range',
  singleTrack(slider('vs-time-minutes', VERSUS_TIME_POSITIONS, 'data-versus-time')),
);

/**
 * Each bound takes its scale from its own entry, so the two sliders of the pair may differ in
 * range or step.
 */
const speedSlider = (key: 'deathmatchInitialSpeed' | 'deathmatchMaxSpeed') =>
  slider(`vs-${key}`, DEATHMATCH_SETTINGS[key], `data-deathmatch-speed-bound="${key}"`);

/**
 * Most settings become a section with one slider, but the two speeds share one, placed where the
 * initial speed stands in DEATHMATCH_SETTINGS. A new entry there gets its slider here without
 * further code, though its heading still needs words.
 */
const deathmatchSections = Object.entries(DEATHMATCH_SETTINGS).map(([key, scale]) => {
  // The maximum speed is drawn with the initial one. A section of its own would repeat the
  // slider's id; the empty string disappears when the sections are joined.
  if (key === 'deathmatchMaxSpeed') return '';
  if (key === 'deathmatchInitialSpeed') {
    const track = pairedTrack(
      speedSlider(key) + speedSlider('deathmatchMaxSpeed'),
      'data-deathmatch-speed-track',
    );
    return section('vs-deathmatch-range', 'data-deathmatch-speed-range hidden', track);
  }
  const track = singleTrack(slider(`vs-${key}`, scale, `data-deathmatch-setting="${key}"`));
  return section('vs-time-range vs-deathmatch-range', `data-deathmatch-range="${key}" hidden`, track);
});

/**
 * The order in the popover: the duel ranges, the time, then the death match settings.
 */
export const POPOVER_SECTIONS = [...duelSections, timeSection, ...deathmatchSections].join('');
