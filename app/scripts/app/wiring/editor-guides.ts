import {
  createEditorGuideRuntimePorts,
  createEditorLevelGuidesSession,
  createEditorSliderFeedbackRuntimePorts,
} from '../absent/editor-session';
import type { GamePorts } from '../ports/game-ports';
import type { EditorGuidePorts } from '../ports/root-services';

/** The hints beside the editor's sliders. They are mounted with the editor's level screen and go with it. */
export function createEditorGuidePorts(game: GamePorts): EditorGuidePorts {
  const guides = createEditorLevelGuidesSession();
  const deps = createEditorGuideRuntimePorts(game);
  // They belong to the editor's level screen, which has none of them yet.
  const updateWarnings = (): void => {};
  return {
    _editorLevelGuides: guides,
    _editorSpeedGuideDeps: deps.speed,
    _editorVarietyGuideDeps: deps.variety,
    _editorTimeGuideDeps: deps.time,
    _editorSliderFeedbackDeps: createEditorSliderFeedbackRuntimePorts(game),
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
