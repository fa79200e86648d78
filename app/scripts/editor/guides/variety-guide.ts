/*
 * Measures block variety as the number of types per visible column, with rare specials counted as
 * fractions of a type. The tooltip turns that ratio into a tier and spells out the sum behind it,
 * while the label beside the slider shows just the two raw counts. Both read the slider and the
 * active specials afresh on each call, so the label has to be updated again after either changes.
 */
import { NORMAL_BLOCK_COUNT } from '../../rules/block-table';
import { configSlider } from '../config/controls';
import { MIN_BLOCK_VARIETY } from '../config/model';
import { type ActiveSpecialsSources, activeSpecials } from './active-specials';
import { clamp, sum, toTenths, wholeSliderValue } from './numbers';
import { createSliderGuide, type EditorSliderGuide, type SliderGuideDeps } from './slider-guide';

/** By types for each column. */
const VARIETY_TIERS = [
  { upTo: 1.25, name: 'low' },
  { upTo: 2, name: 'varied' },
  { upTo: 3, name: 'veryVaried' },
];

export interface EditorVarietyGuideDeps extends SliderGuideDeps, ActiveSpecialsSources {
  visibleCols(): number;
  locale(): string;
}

export interface EditorVarietyGuide extends EditorSliderGuide {
  /** Those above 0. */
  activeSpecialPercents(): number[];
  breakdownText(standardTypeCount: number, specialTypeCount: number, effectiveTypeCount?: number): string;
  /** Writes "8+2" beside the slider: symbols and specials. */
  updateValueLabel(input?: HTMLInputElement | null): void;
}

/**
 * Keeps the divisor of the ratio away from 0.
 */
const atLeastOne = (value: unknown): number => clamp(value, 1, Infinity);

const standardTypesOf = (slider: HTMLInputElement): number =>
  clamp(wholeSliderValue(slider), MIN_BLOCK_VARIETY, NORMAL_BLOCK_COUNT);

/**
 * The first bound not exceeded wins: 10 types on 8 columns make 1.25, still low; 11 make 1.375,
 * varied; anything above 3 is excessive.
 */
export function blockVarietyTierKey(typeCount: unknown, columnCount: unknown): string {
  const ratio = atLeastOne(typeCount) / atLeastOne(columnCount);
  return `editor.varietyTier.${VARIETY_TIERS.find(({ upTo }) => ratio <= upTo)?.name ?? 'excessive'}`;
}

/** A special counts as a whole type once it falls as often as a symbol, and as that fraction of one below. */
export function effectiveBlockVarietyTypeCount(
  standardTypeCount: unknown,
  specialPercents: readonly number[],
): number {
  const symbols = atLeastOne(standardTypeCount);
  const percents = specialPercents.filter((percent) => percent > 0);
  // Tenths that add up to 100 may come out a hair below it.
  const symbolsPercent = 100 - sum(percents);
  // With specials taking the whole 100 percent no symbol falls, so only the specials count; this
  // also avoids dividing by zero.
  if (symbolsPercent < 1e-9) return percents.length;
  // Symbols share what the specials leave. With 8 symbols, a special at 5 percent adds 5 × 8 / 95,
  // about 0.42, while one at 20 percent would add 2 and is capped at 1.
  return symbols + sum(percents.map((percent) => Math.min(1, (percent * symbols) / symbolsPercent)));
}

export function createEditorVarietyGuide(deps: EditorVarietyGuideDeps): EditorVarietyGuide {
  const activeSpecialPercents = () => Object.values(activeSpecials(deps)).filter((percent) => percent > 0);
  const unit = (key: string): string => deps.translate(key).toUpperCase();

  // Without an effective count, NaN leaves out the part from the equals sign on.
  function breakdownText(symbols: number, specials: number, effective = NaN): string {
    const types = `${symbols}+${specials} ${unit('editor.varietyTypesUnit')}`;
    if (!Number.isFinite(effective)) return types;
    const count = toTenths(effective).toLocaleString(deps.locale(), { maximumFractionDigits: 1 });
    return `${types} = ${count} ${unit('editor.varietyEffectiveTypesUnit')}`;
  }

  const guide = createSliderGuide(deps, {
    id: 'editor-variety-tooltip',
    describe(input) {
      const symbols = standardTypesOf(input);
      const percents = activeSpecialPercents();
      // The specials shown and the effective count come from the same list, so the two sides of
      // the sum agree.
      const effective = effectiveBlockVarietyTypeCount(symbols, percents);
      return {
        tierKey: blockVarietyTierKey(effective, deps.visibleCols()),
        value: [breakdownText(symbols, percents.length, effective)],
      };
    },
  });

  function updateValueLabel(input?: HTMLInputElement | null): void {
    const slider = input ?? configSlider(deps.document, 'variety');
    const label = deps.document.getElementById('cfg-max-types-val');
    // Does nothing while the slider or its label is not on the page.
    if (slider && label) label.textContent = `${standardTypesOf(slider)}+${activeSpecialPercents().length}`;
  }

  // Adds the variety methods to the shared guide's own show, hide and refresh.
  return { ...guide, activeSpecialPercents, breakdownText, updateValueLabel };
}
