/*
 * Gives the mission tests their shared surroundings: a real availability around one level, the
 * dependencies of the wizard, English texts, and helpers for the page. What would draw or refresh
 * other parts of the editor is replaced by empty functions. Both factories report campaign mode,
 * so a test that needs the other case has to bring its own ports.
 */
import { missionComboTargetLabel } from '../../game/stage/mission-panel/mission-panel-labels';
import { en } from '../../i18n/en';
import {
  BLOCK_DEFS,
  blockIdToIndex,
  configuredStandardTypes,
  NORMAL_BLOCK_COUNT,
} from '../../rules/block-table';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { DesignMode, EditorLevel, EditScope } from '../document/types';
import { createEditorMissionAvailability } from './availability';
import type { MissionWizardDeps } from './wizard/dialog';

const texts: Record<string, string> = en;
/**
 * An unknown key comes back as it is, which makes a missing text visible in a failed comparison.
 */
export const translate = (key: string) => texts[key] ?? key;

/** Availability for one level, whose percentages are taken as they are stored. */
export function availabilityOf(
  level: EditorLevel,
  editScope: EditScope = 'single',
  missionMode: DesignMode = 'single',
  setSliderVisual: (slider: HTMLInputElement) => void = () => {},
) {
  return createEditorMissionAvailability({
    document,
    getCurrentLevel: () => level,
    getCampaignMode: () => true,
    getEditScope: () => editScope,
    getMissionMode: () => missionMode,
    clampSpecialSpawnChancePercent: Number,
    roundSpecialSpawnPercent: Number,
    // Only a stored true counts; a missing entry means inactive.
    specialIsActive: (allowed, id) => allowed[id] === true,
    specialPercentsForLevel: (variant) => variant.specialSpawnPercents ?? {},
    setSliderVisual,
    updateVarietyValueLabel() {},
    refreshSpecialPercentControls() {},
  });
}

/**
 * Offers the standard types of the given variety and no specials; a type without a definition is
 * left out.
 */
export const wizardDeps = (mode: DesignMode, variety = 2): MissionWizardDeps => ({
  document,
  window: window as RuntimeWindow,
  t: translate,
  tLabel: ({ id }) => translate(`block.${id}.label`),
  getEditorCampaignMode: () => true,
  getEditorMissionMode: () => mode,
  _editorMissionAvailableBlockDefs: () =>
    configuredStandardTypes(variety).flatMap((type) => BLOCK_DEFS[type] ?? []),
  _isBackActionKey: ({ key }) => key === 'Escape',
  BLOCK_DEFS,
  NORMAL_BLOCK_COUNT,
  MATCH_BREAK_DURATION_MS: 300,
  blockIdToIndex,
  configuredStandardTypes,
  blockPreviewURLs: {},
  _missionComboTargetLabel: (size) => missionComboTargetLabel(translate, size),
  _missionTeamComboTargetLabel: (size) => missionComboTargetLabel(translate, size),
  _coopOwnerGlowTexture: () => null,
  _drawVersusOpponentMatch() {},
});

/**
 * The type argument is not checked at run time; the default suits the buttons that most lookups
 * want.
 */
export function find<Found extends HTMLElement = HTMLButtonElement>(selector: string): Found {
  const found = document.querySelector<Found>(selector);
  if (!found) throw new Error(`Not in the page: ${selector}`);
  return found;
}

/**
 * Bubbles, so listeners further up the page hear it as well. Events share pointer 1 unless init
 * names another, and so belong to one gesture.
 */
export const pointer = (target: EventTarget, type: string, init: PointerEventInit = {}) =>
  target.dispatchEvent(
    new PointerEvent(type, { bubbles: true, button: 0, pointerId: 1, clientX: 5, ...init }),
  );
