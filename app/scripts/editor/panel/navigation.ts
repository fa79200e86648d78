/*
 * Keeps the selected level and moves the level screen between levels, tabs and campaign worlds.
 * Stepping through levels ends in selectLevel, which first reads the config panel for the old
 * level, then changes the selection and repaints what depends on it. Tab changes go through
 * switchTab, where read-only mode rules out the palette. Opening another world is handed on
 * through resolveUnsavedBefore.
 */
import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import { levelsOf } from '../document/records';
import type { EditorId, EditorLevel, EditorLevelSelection, EditorWorld } from '../document/types';
import { levelRows, revealLevelRow } from '../levels/rows';

/**
 * The order is the one cycleTab follows, and each name is also the end of a panel's id, as in
 * editor-tab-config.
 */
const TABS = ['palette', 'config'];
const CAMPAIGN_WORLD_COUNT = 8;

type ListedWorld = Pick<EditorWorld, 'worldId' | 'id' | 'userId'>;
type HideGuide = (options: { immediate: boolean }) => void;

export interface EditorPanelNavigationDeps {
  document: Document;
  /** Of what the pointer holds: it belongs to the level that is shown. */
  letGo(): unknown;
  readConfigPanel(): void;
  boardHistory: { setNavigation(navigation: { levelId: EditorId }): void } | null | undefined;
  renderGrid(): void;
  renderConfigPanel(level: EditorLevel | null): void;
  getConfigLevel(): EditorLevel | null;
  syncPotionTile(): void;
  updateBoardToolbar(): void;
  getCurrentWorld(): EditorWorld | null;
  afterPaint(callback: () => void): void;
  releaseBlockTooltip(): void;
  hideSpeedTooltip: HideGuide;
  hideVarietyTooltip: HideGuide;
  hideTimeTooltip: HideGuide;
  isReadOnly(): boolean;
  isCampaignMode(): boolean;
  getCampaignWorldNum(): number | null;
  /** As the worlds screen lists them. */
  getCampaignWorlds(): readonly ListedWorld[];
  /** Those of the game's campaign data. */
  getFallbackCampaignWorlds(): readonly ListedWorld[] | null | undefined;
  resolveUnsavedBefore(action: () => unknown): unknown;
  openLevelEditor(worldId: EditorId, userId: string, worldNumber: number): unknown;
}

/** Where the designer stands in the level screen: the selected level and the side panel's tab. */
export interface EditorPanelNavigation {
  /** Assigning it repaints nothing. */
  currentLevel: EditorLevelSelection | null;
  selectLevel(worldId: EditorId | null, levelId: EditorId): void;
  /** Answers whether the selection moved. */
  navigateLevel(delta: number): boolean;
  switchTab(tabName: string): void;
  cycleTab(delta: number): void;
  /** Answers whether the request was handled. */
  openCampaignWorldByNumber(worldNumber: number): boolean;
  release(): void;
}

export function createEditorPanelNavigation(deps: EditorPanelNavigationDeps): EditorPanelNavigation {
  const tabButtons = () => [...deps.document.querySelectorAll<HTMLElement>('.editor-tab')];

  function selectLevel(worldId: EditorId | null, levelId: EditorId): void {
    // These two calls must precede the new selection: what the pointer holds and what the config
    // fields contain still belong to the old level.
    deps.letGo();
    deps.readConfigPanel();
    // Set before the painting below, so that whatever asks for the current level during it gets
    // the new one.
    navigation.currentLevel = { worldId, levelId };
    deps.boardHistory?.setNavigation({ levelId });
    deps.renderGrid();
    for (const row of levelRows(deps.document)) {
      row.classList.toggle('active', sameEditorLevelId(row.dataset.level, levelId));
    }
    deps.renderConfigPanel(deps.getConfigLevel());
    deps.syncPotionTile();
    deps.updateBoardToolbar();
  }

  function navigateLevel(delta: number): boolean {
    const selected = navigation.currentLevel;
    if (!selected) return false;
    const levels = levelsOf(deps.getCurrentWorld());
    const position = levels.findIndex(({ id }) => sameEditorLevelId(id, selected.levelId));
    // Holds the target inside the list: of three levels, position 2 with a delta of 1 gives min(2,
    // 3) = 2, which is no move and answers false. With an empty list it becomes 0, where there is
    // no level, and the id falls back to the empty string.
    const next = Math.max(0, Math.min(levels.length - 1, position + delta));
    const levelId = levels[next]?.id ?? '';
    if (position < 0 || next === position || levelId === '') return false;

    selectLevel(selected.worldId, levelId);
    deps.afterPaint(() => {
      // By the time of the paint another level may have been selected; the row is then left where
      // it is.
      if (sameEditorLevelId(navigation.currentLevel?.levelId, levelId))
        revealLevelRow(deps.document, levelId);
    });
    return true;
  }

  function switchTab(tabName: string): void {
    deps.releaseBlockTooltip();
    deps.hideSpeedTooltip({ immediate: true });
    deps.hideVarietyTooltip({ immediate: true });
    deps.hideTimeTooltip({ immediate: true });
    // A read-only level shows its config whenever the palette is asked for.
    const shown = tabName === 'palette' && deps.isReadOnly() ? 'config' : tabName;
    for (const button of tabButtons()) button.classList.toggle('active', button.dataset.tab === shown);
    for (const tab of TABS) {
      deps.document.getElementById(`editor-tab-${tab}`)?.classList.toggle('hidden', tab !== shown);
    }
  }

  function cycleTab(delta: number): void {
    const active = tabButtons().find((button) => button.classList.contains('active'));
    // With no active tab, or one whose name is not in the list, counting starts at the palette.
    const position = Math.max(0, TABS.indexOf(active?.dataset.tab ?? 'palette'));
    // A negative remainder is fine, since at counts from the end: from the palette, 0 - 1 gives
    // -1, which is config. From config, 1 + 1 gives 2 % 2 = 0, the palette.
    const next = TABS.at((position + delta) % TABS.length) ?? 'palette';
    switchTab(deps.isReadOnly() ? 'config' : next);
  }

  function openCampaignWorldByNumber(worldNumber: number): boolean {
    const isWorldNumber =
      Number.isInteger(worldNumber) && worldNumber >= 1 && worldNumber <= CAMPAIGN_WORLD_COUNT;
    if (!deps.isCampaignMode() || !isWorldNumber) return false;
    // The world is already open, so the request counts as handled and nothing is reloaded.
    if (deps.getCampaignWorldNum() === worldNumber) return true;
    const index = worldNumber - 1;
    // World 3 is looked up at index 2, so both lists must be in the order of the world numbers.
    // The campaign data steps in when the screen's list has no entry there.
    const world = deps.getCampaignWorlds()[index] ?? deps.getFallbackCampaignWorlds()?.[index];
    const worldId = world?.worldId || world?.id;
    if (!worldId) return false;
    // True below means that the request was passed on, not that the world has opened: the action
    // runs when resolveUnsavedBefore calls it.
    deps.resolveUnsavedBefore(() => deps.openLevelEditor(worldId, world.userId || 'campaign', worldNumber));
    return true;
  }

  const navigation: EditorPanelNavigation = {
    currentLevel: null,
    selectLevel,
    navigateLevel,
    switchTab,
    cycleTab,
    openCampaignWorldByNumber,
    release() {
      navigation.currentLevel = null;
    },
  };
  return navigation;
}
