/*
 * Holds which design of a campaign level is edited and which mission list its config panel shows,
 * and brings the rest of the editor into line when either changes. Both values live on the
 * returned object itself, so the functions here and outside callers read and write the same
 * fields; assigning a field directly redraws nothing. A scope change reads the panel, switches,
 * and then redraws button, tabs, panel, grid, potion tile and toolbar. A mission mode change goes
 * the same way but redraws the panel alone.
 */
import type { LevelEntry } from '../../campaign/campaign-data-types';
import type { AuthoredMission } from '../../game/outcome/types';
import { setKeyedText } from '../../i18n/keyed-text';
import type { DesignMode, EditorLevel, EditScope } from '../document/types';
import { buttonById } from '../persistence/buttons';
import { ensureWorldMissionModes, type MissionField, missionFieldOf, missionsOf } from './level-lists';

export interface EditorMissionModePorts {
  document: Document;
  isCampaignMode(): boolean;
  isLevelOpen(): boolean;
  translate(key: string): string;
  readConfigPanel(): void;
  renderConfigPanel(level: EditorLevel | null): void;
  getConfigLevel(): EditorLevel | null;
  renderGrid(): void;
  syncPotionTile(): void;
  updateBoardToolbar(): void;
}

/** Which of a campaign level's two designs is edited, and which of its two mission lists is shown. */
export interface EditorMissionModeController {
  missionMode: DesignMode;
  editScope: EditScope;
  /** Modes default to the current mission mode. */
  missionField(mode?: DesignMode): MissionField;
  missionArray(level: LevelEntry | null | undefined, mode?: DesignMode): AuthoredMission[];
  ensureWorldMissionModes: typeof ensureWorldMissionModes;
  syncEditScopeButton(): void;
  syncMissionModeTabs(): void;
  /** What is no scope counts as "all". */
  setEditScope(scope: unknown): void;
  cycleEditScope(): void;
  /** What is no mode counts as "single". */
  setMissionMode(mode: unknown): void;
  reset(): void;
}

/**
 * `next` forms a ring, so repeated cycling goes from single to coop to all and back to single. The
 * keys also serve as endings of the button's `is-` classes.
 */
const SCOPES = {
  single: { labelKey: 'editor.editScopeSingle', next: 'coop' },
  coop: { labelKey: 'editor.editScopeCoop', next: 'all' },
  all: { labelKey: 'editor.editScopeAll', next: 'single' },
} as const;

export function createEditorMissionModeController(
  ports: EditorMissionModePorts,
): EditorMissionModeController {
  const { document } = ports;

  function syncEditScopeButton(): void {
    const button = buttonById(document, 'btn-editor-edit-scope');
    if (!button) return;
    const { editScope } = modes;
    button.hidden = !(ports.isCampaignMode() && ports.isLevelOpen());
    button.dataset.editScope = editScope;
    for (const scope of Object.keys(SCOPES)) button.classList.toggle(`is-${scope}`, scope === editScope);
    setKeyedText(button, SCOPES[editScope].labelKey, ports.translate);
    button.setAttribute('aria-label', ports.translate('editor.editScope'));
    button.setAttribute('aria-pressed', String(editScope === 'all'));
  }

  function syncMissionModeTabs(): void {
    const tabs = document.getElementById('cfg-mission-mode-tabs');
    if (!tabs) return;
    // A choice of mission list exists only in scope "all"; in the other two scopes the list
    // follows the scope.
    tabs.hidden = !(ports.isCampaignMode() && modes.editScope === 'all');
    for (const tab of tabs.querySelectorAll<HTMLElement>('[data-mission-mode]')) {
      const selected = tab.dataset.missionMode === modes.missionMode;
      tab.classList.toggle('active', selected);
      tab.setAttribute('aria-selected', String(selected));
      // Only the selected tab can be reached with the Tab key; -1 still lets a script focus the
      // others.
      tab.tabIndex = selected ? 0 : -1;
    }
  }

  function setEditScope(wanted: unknown): void {
    const scope = wanted === 'single' || wanted === 'coop' ? wanted : 'all';
    // An unchanged scope returns here, before the panel is read and everything is redrawn for
    // nothing.
    if (!ports.isCampaignMode() || scope === modes.editScope) return;
    // What the panel shows still belongs to the old scope.
    ports.readConfigPanel();
    modes.editScope = scope;
    // Narrowing to one design takes the mission list along. "all" leaves it alone, so going from
    // coop to all still shows the coop missions.
    if (scope !== 'all') modes.missionMode = scope;
    syncEditScopeButton();
    syncMissionModeTabs();
    ports.renderConfigPanel(ports.getConfigLevel());
    ports.renderGrid();
    ports.syncPotionTile();
    ports.updateBoardToolbar();
  }

  function setMissionMode(wanted: unknown): void {
    const mode = wanted === 'coop' ? 'coop' : 'single';
    if (!ports.isCampaignMode() || mode === modes.missionMode) return;
    // Reading has to come before the assignment: from then on `missionField` and `missionArray`
    // resolve to the new mode by default.
    ports.readConfigPanel();
    modes.missionMode = mode;
    ports.renderConfigPanel(ports.getConfigLevel());
  }

  const modes: EditorMissionModeController = {
    missionMode: 'single',
    editScope: 'single',
    // The default is evaluated on each call, so a caller without an argument gets the mode of that
    // moment, not the one at creation.
    missionField: (mode = modes.missionMode) => missionFieldOf(mode),
    missionArray: (level, mode = modes.missionMode) => missionsOf(level, mode),
    ensureWorldMissionModes,
    syncEditScopeButton,
    syncMissionModeTabs,
    setEditScope,
    cycleEditScope: () => setEditScope(SCOPES[modes.editScope].next),
    setMissionMode,
    // Sets the two values and nothing else: no panel is read and nothing is redrawn, so the caller
    // has to sync the view.
    reset() {
      modes.missionMode = 'single';
      modes.editScope = 'single';
    },
  };
  return modes;
}
