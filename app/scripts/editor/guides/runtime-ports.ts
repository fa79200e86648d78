// Loaded at start, before the editor's own assembly exists: types only, and every source is read when it is used.
import type { AuthoredMission } from '../../game/outcome/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import type { EditorConfigModel, EditorConfigModelDeps, SpecialPercents } from '../config/model';
import type { EditorBoard, EditorId, EditorLevel } from '../document/types';
import type { EditorGuideDeps, EditorLevelGuidesSession } from './session';
import type { EditorSliderFeedback, EditorSliderFeedbackPorts } from './slider-feedback';
import type { SliderGuideDeps } from './slider-guide';
import type { GuideTimers, SliderTooltipPage } from './tooltip-view';

/**
 * Used when neither the interaction state nor the level names a column count.
 */
const DEFAULT_COLS = 8;

/**
 * Everything the guides and the feedback need from the editor, under the editor's own member
 * names. The port builders below translate these into the narrower interfaces of their consumers.
 */
export interface EditorGuideSources
  extends Omit<SliderTooltipPage, keyof GuideTimers>,
    Omit<EditorConfigModelDeps, 'normalizeLevelMissions'>,
    Pick<BlockPreviewMarkup, 'blockPreviewMarkup'> {
  startTimeout: GuideTimers['setTimer'];
  cancelTimeout: GuideTimers['clearTimer'];
  t(key: string): string;
  localeForLang(): string;
  _editorLevelGuides: EditorLevelGuidesSession;
  _editorInteractionState: { visibleCols: number };
  _editorIsReadOnly(): boolean;
  _editorTutorialIsOpen(): boolean;
  _cfgGetCurrentLevel(): EditorLevel | null;
  _editorLevelVariant(level: EditorLevel): EditorLevel;
  _editorMissionArray(level: EditorLevel | null): AuthoredMission[];
  _editorCurrentLevelKey(): EditorId | null;
  _editorBoardCells(key: EditorId): EditorBoard;
  _cfgActiveSpecialIds: EditorConfigModel['activeSpecialIds'];
  _cfgSpecialPercentsForLevel: EditorConfigModel['specialPercentsForLevel'];
  _editorPerceivedFallSpeedValue: EditorSliderFeedback['perceivedFallSpeed'];
  _syncEditorTooltipTone: EditorSliderFeedback['syncTooltipTone'];
}

/**
 * Questions about the level being edited. Nothing is cached: every call asks the sources again, so
 * switching the level needs no new ports.
 */
function selectedLevel(api: EditorGuideSources) {
  function levelVariant(): EditorLevel | null {
    const level = api._cfgGetCurrentLevel();
    return level && api._editorLevelVariant(level);
  }

  return {
    levelVariant,
    // A count of 0 falls through as well: a state of 0 and a level with 7 columns give 7. The
    // result is at least 1.
    visibleCols: () =>
      Math.max(1, api._editorInteractionState.visibleCols || levelVariant()?.cols || DEFAULT_COLS),
    storedMissions: () => api._editorMissionArray(levelVariant()),
    boardCells(): EditorBoard {
      const key = api._editorCurrentLevelKey();
      // Compared with null rather than tested for truth, so a key of 0 would still find its board.
      return key === null ? {} : api._editorBoardCells(key);
    },
    // Yields exactly the active specials, with 0 for one that has no percentage. Without a level
    // the result is empty.
    configuredSpecialPercents(): SpecialPercents {
      const level = levelVariant();
      if (!level) return {};
      const allowed = level.allowedSpecials ?? {};
      const chance = api.clampSpecialSpawnChancePercent(level.specialSpawnChance);
      const percents = api._cfgSpecialPercentsForLevel(level, chance, allowed);
      return Object.fromEntries(api._cfgActiveSpecialIds(allowed).map((id) => [id, percents[id] ?? 0]));
    },
  };
}

/**
 * Builds the dependencies of all three guides before any of them exists. The arrows look up their
 * source at each call, so a source may be replaced or filled in later.
 */
export function createEditorGuideRuntimePorts(api: EditorGuideSources): EditorGuideDeps {
  const level = selectedLevel(api);
  const roundSpecialPercent = (value: unknown): number => api.roundSpecialSpawnPercent(value);
  // Every guide gets the same base, except for the names of the guides it has to close.
  const common = (...others: (keyof EditorGuideDeps)[]): SliderGuideDeps => ({
    document: api.document,
    computedStyle: (element) => api.computedStyle(element),
    requestFrame: (action) => api.requestFrame(action),
    cancelFrame: (handle) => api.cancelFrame(handle),
    setTimer: (action, delayMs) => api.startTimeout(action, delayMs),
    clearTimer: (handle) => api.cancelTimeout(handle),
    isReadOnly: () => api._editorIsReadOnly(),
    isTutorialOpen: () => api._editorTutorialIsOpen(),
    translate: (key) => api.t(key),
    syncTooltipTone: (tooltip, input) => api._syncEditorTooltipTone(tooltip, input),
    dismissOthers() {
      // The optional call skips guides that are not mounted. Hiding is immediate, so that the old
      // guide does not linger beside the one being opened.
      for (const name of others) api._editorLevelGuides[name]?.hide({ immediate: true });
    },
  });

  return {
    speed: {
      ...common('variety', 'time'),
      visibleCols: level.visibleCols,
      blockMarkup: (definition, alt) => api.blockPreviewMarkup(definition, alt),
      perceivedSpeed: (value) => api._editorPerceivedFallSpeedValue(value),
    },
    variety: { ...common('speed', 'time'), ...level, roundSpecialPercent, locale: () => api.localeForLang() },
    time: { ...common('speed', 'variety'), ...level, roundSpecialPercent },
  };
}

/**
 * The opposite direction: here the feedback asks the guides, while the guides ask the feedback for
 * felt speed and tone. Neither side is touched during construction, which is what makes this
 * circle possible.
 */
export function createEditorSliderFeedbackRuntimePorts(api: EditorGuideSources): EditorSliderFeedbackPorts {
  const level = selectedLevel(api);
  return {
    document: api.document,
    getColumns: level.visibleCols,
    getCells: level.boardCells,
    // The function exists only while the guides are mounted, so the count is 0 outside a visit.
    effectiveVarietyCount: (symbols, percents) =>
      api._editorLevelGuides.effectiveVarietyTypeCount?.(symbols, percents) ?? 0,
    getSpecialVarietyPercents: () => api._editorLevelGuides.activeSpecialVarietyPercents(),
    refreshGuides: () => api._editorLevelGuides.refresh(),
    // Undefined as long as no time guide is mounted.
    missionTimeEstimate: () => api._editorLevelGuides.missionTimeEstimateDetails(),
  };
}
