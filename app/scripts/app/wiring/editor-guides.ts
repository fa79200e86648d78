/*
 * Builds the slider guides of the level editor and spreads them out as ports. One guides session
 * supplies the show, hide and position functions. The game, extended with two helpers that ask the
 * slider feedback controller, serves as the source for both the guide deps and the feedback deps.
 */
import {
  createEditorGuideRuntimePorts,
  createEditorSliderFeedbackRuntimePorts,
  type EditorGuideSources,
} from '../../editor/guides/runtime-ports';
import { createEditorLevelGuidesSession } from '../../editor/guides/session';
import { clampFallSpeedValue } from '../../game/piece/fall/fall-speed';
import { extendPorts } from '../../runtime/extend-ports';
import type { GamePorts } from '../ports/game-ports';
import type { EditorGuidePorts } from '../ports/root-services';

/** The hints beside the editor's sliders. They are mounted with the editor's level screen and go with it. */
export function createEditorGuidePorts(game: GamePorts): EditorGuidePorts {
  const guides = createEditorLevelGuidesSession();
  // Looked up at each call, because the controller can be absent when these ports are made. The
  // optional calls below rely on that: without it they fall back or do nothing.
  const feedback = () => game._editorExtraControllers.sliderFeedback;
  const sources: EditorGuideSources = extendPorts(game, {
    // A missing controller, or a null or undefined answer from it, leads to the plain clamped
    // value instead.
    _editorPerceivedFallSpeedValue: (value: unknown) =>
      feedback()?.perceivedFallSpeed(value) ?? clampFallSpeedValue(value),
    _syncEditorTooltipTone: (tooltip: HTMLElement | null, input?: HTMLInputElement | null) =>
      feedback()?.syncTooltipTone(tooltip, input),
  });
  const deps = createEditorGuideRuntimePorts(sources);
  // Backs both warning ports, so asking for the max types warning refreshes the same set as asking
  // for the slider warnings.
  const updateWarnings = (): void => feedback()?.updateWarnings();
  return {
    _editorLevelGuides: guides,
    _editorSpeedGuideDeps: deps.speed,
    _editorVarietyGuideDeps: deps.variety,
    _editorTimeGuideDeps: deps.time,
    _editorSliderFeedbackDeps: createEditorSliderFeedbackRuntimePorts(sources),
    _showEditorSpeedTooltip: guides.showSpeed,
    _hideEditorSpeedTooltip: guides.hideSpeed,
    _positionEditorSpeedTooltip: guides.positionSpeed,
    _showEditorVarietyTooltip: guides.showVariety,
    _hideEditorVarietyTooltip: guides.hideVariety,
    _positionEditorVarietyTooltip: guides.positionVariety,
    _updateEditorVarietyValueLabel: guides.updateVarietyValueLabel,
    _showEditorTimeTooltip: guides.showTime,
    _hideEditorTimeTooltip: guides.hideTime,
    _positionEditorTimeTooltip: guides.positionTime,
    _updateEditorSliderWarnings: updateWarnings,
    _updateMaxTypesWarning: updateWarnings,
  };
}
