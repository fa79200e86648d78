import { type ConfigSliderName, configSlider } from '../config/controls';
import type { EditorBoard } from '../document/types';
import type { LevelTimeEstimate } from './estimate/time-estimator';
import {
  type FallStructureMetrics,
  fallStructureCellWeight,
  fallStructureMetrics,
  perceivedFallSpeed,
} from './fall-structure';
import { wholeSliderValue } from './numbers';
import {
  NORMAL_TONE,
  type Rgb,
  type SliderTone,
  speedTone,
  thumbColor,
  timeTone,
  varietyTone,
} from './tones';

type Slider = HTMLInputElement | null | undefined;

const SLIDERS: readonly ConfigSliderName[] = ['speed', 'variety', 'time'];

export interface EditorSliderFeedbackPorts {
  document: Document;
  getColumns(): number;
  /** The layout that the board shows. */
  getCells(): EditorBoard;
  /** These come from the guides, which are mounted later: until then 0, none and nothing. */
  effectiveVarietyCount(standardCount: number, specialPercents: readonly number[]): number;
  getSpecialVarietyPercents(): number[];
  missionTimeEstimate(): LevelTimeEstimate | undefined;
  refreshGuides(): void;
}

/** Colours each slider by how far it lies from a comfortable value. Every call reads the level afresh. */
export interface EditorSliderFeedback {
  fallStructureCellWeight(type: number): number;
  fallStructureMetrics(): FallStructureMetrics;
  /** The speed as it will feel on this board. */
  perceivedFallSpeed(value: unknown): number;
  sliderTone(input: Slider): SliderTone;
  /** Colours the slider and the value beside it. */
  applyTone(input: Slider): void;
  syncTooltipTone(tooltip: HTMLElement | null, input: Slider): void;
  /** Colours all three sliders, and brings the guide of one up to date. */
  updateWarnings(): void;
}

function paint(element: HTMLElement | null | undefined, color: string, channels: string, rgb: Rgb): void {
  element?.style.setProperty(color, `rgb(${rgb.join(', ')})`);
  element?.style.setProperty(channels, rgb.join(', '));
}

export function createEditorSliderFeedback(ports: EditorSliderFeedbackPorts): EditorSliderFeedback {
  const metrics = () => fallStructureMetrics(ports.getCells(), ports.getColumns());
  const perceivedSpeed = (value: unknown): number => perceivedFallSpeed(value, metrics());
  const effectiveTypes = (standardCount: number): number =>
    ports.effectiveVarietyCount(standardCount, ports.getSpecialVarietyPercents());

  function sliderTone(input: Slider): SliderTone {
    switch (input?.id) {
      case 'cfg-fall-ms':
        return speedTone(perceivedSpeed(input.value));
      case 'cfg-max-types':
        return varietyTone(effectiveTypes(wholeSliderValue(input)) / ports.getColumns());
      case 'cfg-time-sec':
        return timeTone(wholeSliderValue(input), ports.missionTimeEstimate());
      default:
        return NORMAL_TONE;
    }
  }

  function applyTone(input: Slider): void {
    if (!input) return;
    const tone = sliderTone(input);
    const label = input.parentElement?.querySelector<HTMLElement>('.cfg-slider-val');
    paint(input, '--slider-fill-color', '--slider-glow-rgb', tone.rgb);
    input.style.setProperty('--slider-thumb-color', `rgb(${thumbColor(tone).join(', ')})`);
    paint(label, '--slider-value-color', '--slider-value-glow-rgb', tone.rgb);
  }

  return {
    fallStructureCellWeight,
    fallStructureMetrics: metrics,
    perceivedFallSpeed: perceivedSpeed,
    sliderTone,
    applyTone,
    syncTooltipTone: (tooltip, input) =>
      paint(tooltip, '--guide-color', '--guide-rgb', sliderTone(input).rgb),
    updateWarnings() {
      for (const name of SLIDERS) applyTone(configSlider(ports.document, name));
      ports.refreshGuides();
    },
  };
}
