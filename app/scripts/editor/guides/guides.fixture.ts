/*
 * Builds a working set of guides and slider feedback on a real DOM, with plain objects in place of
 * the editor. The returned level, cells and screen are the same objects the sources read, so a
 * test changes them in place and the next call sees it. Guides and feedback reach each other
 * through the sources.
 */
import { gameRules } from '../config/config.fixture';
import { createEditorConfigModel } from '../config/model';
import type { EditorBoard, EditorLevel } from '../document/types';
import { mountEditorPanelView } from '../panel/panel-view';
import {
  createEditorGuideRuntimePorts,
  createEditorSliderFeedbackRuntimePorts,
  type EditorGuideSources,
} from './runtime-ports';
import { createEditorLevelGuidesSession } from './session';
import { createEditorSliderFeedback } from './slider-feedback';
import * as speed from './speed-guide';
import * as time from './time-guide';
import * as variety from './variety-guide';

/** The level screen's markup with guides and slider feedback, on a level with 6 % skulls and 4 % bombs. */
export function mountGuides(t: (key: string) => string) {
  // A screen left by an earlier mount would leave its ids in the document twice.
  document.body.querySelector('#start-screen')?.remove();
  document.body.insertAdjacentHTML('beforeend', '<div id="start-screen" class="level-open"></div>');
  mountEditorPanelView(document);
  const model = createEditorConfigModel(gameRules);
  const level: EditorLevel = { id: 1, specialSpawnPercents: { skull: 6, bomb: 4 } };
  const cells: EditorBoard = {};
  const screen = { readOnly: false, tutorial: false, locale: 'en-US' };
  const guides = createEditorLevelGuidesSession();
  const sources: EditorGuideSources = {
    ...gameRules,
    document,
    t,
    computedStyle: (element) => getComputedStyle(element),
    // Frames are timeouts too, so fake timers drive them and count them.
    requestFrame: (action) => window.setTimeout(action, 16),
    cancelFrame: (handle) => window.clearTimeout(handle),
    startTimeout: (action, delayMs) => window.setTimeout(action, delayMs),
    cancelTimeout: (handle) => window.clearTimeout(handle ?? undefined),
    localeForLang: () => screen.locale,
    // The id in data-block lets a test tell which block a ghost shows.
    blockPreviewMarkup: ({ id }) => `<img alt="${id}" data-block="${id}">`,
    _editorLevelGuides: guides,
    _editorInteractionState: { visibleCols: 8 },
    // Read at each call, so flipping a flag on `screen` works after mounting.
    _editorIsReadOnly: () => screen.readOnly,
    _editorTutorialIsOpen: () => screen.tutorial,
    _cfgGetCurrentLevel: () => level,
    _editorLevelVariant: (shown) => shown,
    _editorMissionArray: (shown) => shown?.missions ?? [],
    _editorCurrentLevelKey: () => level.id,
    _editorBoardCells: () => cells,
    _cfgActiveSpecialIds: model.activeSpecialIds,
    _cfgSpecialPercentsForLevel: model.specialPercentsForLevel,
    // `feedback` is declared only below. That works because the arrow looks it up when called,
    // which must not happen before that declaration has run.
    _editorPerceivedFallSpeedValue: (value) => feedback.perceivedFallSpeed(value),
    _syncEditorTooltipTone: (tooltip, input) => feedback.syncTooltipTone(tooltip, input),
  };
  const feedback = createEditorSliderFeedback(createEditorSliderFeedbackRuntimePorts(sources));
  // Mounting comes last, when everything the ports refer to exists.
  guides.mount({ speed, variety, time }, createEditorGuideRuntimePorts(sources));
  return { guides, feedback, sources, level, cells, screen };
}
