/** Brings the sliders of the open rules popover in line with the draft. */
import { VERSUS_TIME_POSITIONS, versusTimeToSlider } from '../../../rules/versus/versus-level-time';
import {
  DEATHMATCH_SETTINGS,
  DUEL_RANGES,
  normalizeVersusTimeMinutes,
  type VersusRules,
} from '../../../rules/versus/versus-rules';
import { fillText, textLanguage } from '../../challenges/challenge-text';
import type { RoomView } from '../lobby-types';

type TextKey =
  | 'deathmatchSettings'
  | 'duelRangeTitle'
  | 'closeRange'
  | 'duelPoints'
  | 'comboMeter'
  | 'minimum'
  | 'maximum'
  | 'rangeValue'
  | 'time'
  | 'timeAuto'
  | 'timeMinutes'
  | 'life'
  | 'speedRange'
  | 'initialSpeed'
  | 'maxSpeed'
  | 'percentValue'
  | 'blockVariety'
  | 'specialChance';

export interface DuelRangeViewOptions {
  duelPopover: HTMLElement;
  roomView: RoomView;
  draftRules: VersusRules;
  rulesLocked(): boolean;
  closeDuelPopover(): void;
  positionDuelPopover(): void;
  translate(key: TextKey): string;
  language(): string;
}

/**
 * One slider's state. The raw value positions the thumb, while label and spoken go to assistive
 * technology as its name and its readable value.
 */
interface Thumb {
  value: number;
  label: string;
  spoken: string;
}

/**
 * Everything that drawSection needs for one block of the popover, worked out beforehand so that
 * drawing has no rules of its own.
 */
interface Section {
  selector: string;
  shown: boolean;
  heading: string;
  output: string;
  scale: { min: number; max: number };
  /** One, or the lower and the upper. */
  thumbs: [Thumb] | [Thumb, Thumb];
}

const LOCALES = { en: 'en-US', es: 'es-ES', zh: 'zh-CN' } as const;

/**
 * Describes all sections on each call, including those that don't fit the current mode, so that a
 * section shown earlier gets hidden again. The formatter's format is a bound function, so it can
 * be pulled out and passed around on its own.
 */
function sectionsOf({ draftRules: rules, translate: t, language }: DuelRangeViewOptions): Section[] {
  // Spanish would leave four digits ungrouped.
  const { format } = new Intl.NumberFormat(LOCALES[textLanguage(language())], { useGrouping: true });
  const minutes = (value: number) => fillText(t('timeMinutes'), { minutes: format(value) });
  const percent = (value: number) => fillText(t('percentValue'), { value: format(value) });
  const span = (min: string, max: string) => fillText(t('rangeValue'), { min, max });
  const isDeathmatch = rules.missionsMode === 'deathmatch';

  // A mixed objective shows both duel ranges, any other only the range of the same name. Equal
  // bounds collapse to one number in the output, but both thumbs remain.
  function duelRange(kind: keyof typeof DUEL_RANGES, heading: string): Section {
    const scale = DUEL_RANGES[kind];
    const [low, high] = [rules[scale.minKey], rules[scale.maxKey]];
    return {
      selector: `[data-duel-range="${kind}"]`,
      shown: rules.missionsMode === 'duel' && [kind, 'mixed'].includes(rules.duelObjective),
      heading,
      output: low === high ? format(low) : span(format(low), format(high)),
      scale,
      thumbs: [
        { value: low, label: `${heading}: ${t('minimum')}`, spoken: format(low) },
        { value: high, label: `${heading}: ${t('maximum')}`, spoken: format(high) },
      ],
    };
  }

  // A limit of 0 reads as the automatic time. The thumb's value is a slider position, not minutes,
  // so the spoken text has to carry the real time.
  function versusTime(): Section {
    const limit = normalizeVersusTimeMinutes(rules);
    const output = limit ? minutes(limit) : t('timeAuto');
    return {
      selector: '[data-versus-time-range]',
      shown: !isDeathmatch,
      heading: t('time'),
      output,
      scale: VERSUS_TIME_POSITIONS,
      thumbs: [{ value: versusTimeToSlider(limit), label: t('time'), spoken: output }],
    };
  }

  // Both thumbs share the track of the initial speed, as they do when a drag is turned into a
  // change. Unlike a duel range, equal speeds are still written as a span.
  function speedRange(): Section {
    const { deathmatchInitialSpeed: low, deathmatchMaxSpeed: high } = rules;
    return {
      selector: '[data-deathmatch-speed-range]',
      shown: isDeathmatch,
      heading: t('speedRange'),
      output: span(percent(low), percent(high)),
      scale: DEATHMATCH_SETTINGS.deathmatchInitialSpeed,
      thumbs: [
        { value: low, label: t('initialSpeed'), spoken: percent(low) },
        { value: high, label: t('maxSpeed'), spoken: percent(high) },
      ],
    };
  }

  // A death match setting with one thumb. The say function writes its value both for the output
  // and for the spoken text, so the two can't differ.
  function setting(
    key: keyof typeof DEATHMATCH_SETTINGS,
    heading: string,
    say: (value: number) => string,
  ): Section {
    const output = say(rules[key]);
    return {
      selector: `[data-deathmatch-range="${key}"]`,
      shown: isDeathmatch,
      heading,
      output,
      scale: DEATHMATCH_SETTINGS[key],
      thumbs: [{ value: rules[key], label: heading, spoken: output }],
    };
  }

  return [
    duelRange('points', t('duelPoints')),
    duelRange('combos', t('comboMeter')),
    versusTime(),
    speedRange(),
    setting('deathmatchTimeMinutes', t('time'), minutes),
    setting('deathmatchHealth', t('life'), format),
    setting('deathmatchBlockTypes', t('blockVariety'), String),
    setting('deathmatchSpecialChance', t('specialChance'), percent),
  ];
}

function write(root: Element, selector: string, text: string): void {
  const element = root.querySelector(selector);
  if (element) element.textContent = text;
}

/**
 * Fills existing markup instead of building it, which leaves the slider elements in place during a
 * drag. Sliders are matched to thumbs by their order in the section, the lower one first; a thumb
 * without a slider is skipped.
 */
function drawSection(element: HTMLElement, { shown, heading, output, scale, thumbs }: Section): void {
  element.hidden = !shown;
  write(element, 'h3', heading);
  write(element, 'output', output);
  const sliders = element.querySelectorAll('input');
  thumbs.forEach(({ value, label, spoken }, index) => {
    const slider = sliders[index];
    if (!slider) return;
    slider.value = String(value);
    slider.setAttribute('aria-label', label);
    slider.setAttribute('aria-valuetext', spoken);
    // Only the spoken limits follow the other thumb: real ones would stretch the track under the pointer.
    slider.setAttribute('aria-valuemin', String(thumbs[index - 1]?.value ?? scale.min));
    // With combos from 2 to 9, the lower slider announces at most 9 and the upper at least 2. A
    // thumb without a neighbour on that side falls back to the scale's own limit.
    slider.setAttribute('aria-valuemax', String(thumbs[index + 1]?.value ?? scale.max));
  });
  // Share of the track that lies before a value: on a scale from 100 to 300, the value 150 gives
  // 25%.
  const along = (value: number) => `${((value - scale.min) / (scale.max - scale.min)) * 100}%`;
  // Two thumbs fill the stretch between them; a single one fills from the start of the track up to
  // itself.
  const [first, second] = thumbs;
  element.style.setProperty('--vs-fill-start', along(second ? first.value : scale.min));
  element.style.setProperty('--vs-fill-end', along((second ?? first).value));
}

/**
 * Safe to call on each redraw: a hidden popover is left alone, and one that is open while the
 * rules are locked or another room view is chosen gets closed instead of drawn.
 */
export function renderDuelRangeView(options: DuelRangeViewOptions): void {
  const { duelPopover, draftRules, translate } = options;
  if (duelPopover.hidden) return;
  if (options.rulesLocked() || options.roomView !== 'rules') {
    options.closeDuelPopover();
    return;
  }
  const title = draftRules.missionsMode === 'deathmatch' ? 'deathmatchSettings' : 'duelRangeTitle';
  write(duelPopover, '#vs-duel-range-title', translate(title));
  duelPopover
    .querySelector('[data-action="duel-range-close"]')
    ?.setAttribute('aria-label', translate('closeRange'));
  for (const section of sectionsOf(options)) {
    const element = duelPopover.querySelector<HTMLElement>(section.selector);
    if (element) drawSection(element, section);
  }
  // Comes last, because showing or hiding sections can change the size that the position depends
  // on.
  options.positionDuelPopover();
}
