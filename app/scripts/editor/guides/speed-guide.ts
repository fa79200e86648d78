/*
 * Turns a fall speed into a named tier and ties the shared slider tooltip to a preview of falling
 * blocks. The tooltip's show and hide hooks start and stop that preview, so it needs no timing of
 * its own here.
 */
import { clampFallSpeedValue, formatFallSpeedValue } from '../../game/piece/fall/fall-speed';
import { BLOCK_DEFS, type BlockDef, configuredStandardTypes } from '../../rules/block-table';
import { createEditorFallPreviewView, type FallPreviewOptions } from './fall-preview';
import { createSliderGuide, type EditorSliderGuide, type SliderGuideDeps } from './slider-guide';

/**
 * Ascending order matters, as the first bound that is not exceeded wins: 34 passes over 33 and
 * lands on medium, and above 83 none is left, which gives extreme.
 */
const SPEED_TIERS = [
  { upTo: 17, name: 'verySlow' },
  { upTo: 33, name: 'slow' },
  { upTo: 50, name: 'medium' },
  { upTo: 67, name: 'fast' },
  { upTo: 83, name: 'veryFast' },
];

/** Whatever the level's own variety. */
const PREVIEW_TYPES = configuredStandardTypes(12);

export interface EditorSpeedGuideDeps
  extends SliderGuideDeps,
    Pick<FallPreviewOptions, 'visibleCols' | 'blockMarkup'> {
  perceivedSpeed(value: unknown): number;
}

export function fallSpeedTierKey(value: unknown): string {
  const speed = clampFallSpeedValue(value);
  return `editor.speedTier.${SPEED_TIERS.find(({ upTo }) => speed <= upTo)?.name ?? 'extreme'}`;
}

/**
 * Starts over after the last preview type, so the sequence may grow without bound.
 */
const blockDefinition = (sequence: number): BlockDef =>
  BLOCK_DEFS[PREVIEW_TYPES[sequence % PREVIEW_TYPES.length]] ?? BLOCK_DEFS[0];

/** Names the speed as it will feel on this board, and lets blocks fall at it for as long as it is open. */
export function createEditorSpeedGuide(deps: EditorSpeedGuideDeps): EditorSliderGuide {
  const preview = createEditorFallPreviewView({ ...deps, blockDefinition });
  return createSliderGuide(deps, {
    id: 'editor-speed-tooltip',
    // The tier is judged by the perceived speed, while the number beside it is the slider's own
    // value.
    describe: ({ value }) => ({
      tierKey: fallSpeedTierKey(deps.perceivedSpeed(value)),
      value: [formatFallSpeedValue(value)],
    }),
    // Runs again on each refresh of an open tooltip, which hands the preview the new value.
    onShow: ({ value }) => preview.start(value),
    onHide: preview.stop,
  });
}
