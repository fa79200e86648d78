/*
 * Builds a working level screen for tests out of the real document session, navigation, tree and
 * operations, with spies and fixed answers where they reach outside. The order of construction
 * matters: the panel is mounted first, navigation comes before the list ports that call it, and
 * the tree before the operations that re-render it. All of them share one document session and one
 * mode object. The result exposes these parts along with helpers to read the rows and to run the
 * callbacks that wait for a paint.
 */
import { vi } from 'vitest';
import { createCampaignLevelTitles } from '../../campaign/level-titles';
import { localizeContentText } from '../../i18n/content-text';
import { findLevel, levelsOf } from '../document/records';
import { createEditorDocumentSession } from '../document/session';
import type { EditorId, EditorLevel } from '../document/types';
import { createEditorPanelNavigation } from '../panel/navigation';
import { mountEditorPanelView } from '../panel/panel-view';
import { createEditorLevelListRuntimePorts } from './list-ports';
import { createEditorLevelOperations } from './operations';
import { createEditorLevelOperationsRuntimePorts } from './operations-ports';
import { levelRows } from './rows';
import { createEditorLevelSuccessBadges } from './success-badges';
import { createEditorTreeView } from './tree-view';

const nothing = () => {};

/** The level screen with its list, navigation and operations joined, on a world of these levels. */
export function openLevelList(document: Document, levels: EditorLevel[]) {
  // Replaces the whole body, so nothing from an earlier call remains in the document.
  document.body.innerHTML = '<div id="start-screen"></div>';
  mountEditorPanelView(document);
  const editorDocument = createEditorDocumentSession();
  editorDocument.load({ worldId: 'w', userId: 'ana', levels }, 'w', 'ana');
  // The returned object is this same one, so a test can switch campaign or read-only mode after
  // opening and the parts see it at their next check.
  const mode = { campaign: false, readOnly: false };
  // Callbacks wait here until a test calls paint, which makes the moment of painting explicit.
  const painted: (() => void)[] = [];
  const spies = {
    markDirty: vi.fn(),
    letGo: vi.fn(),
    alertDialog: vi.fn(),
    openDeleteDialog: vi.fn(),
    openLevelEditor: vi.fn(),
    /** Told which level is selected by then. */
    renewHighlight: vi.fn((_levelId: EditorId | undefined) => {}),
    fetch: vi.fn(async (_address: unknown) => Response.json({})),
  };
  // Used for both navigation and operations and also returned, so a test checks the very spies
  // that the parts call.
  const common = {
    ...spies,
    isReadOnly: () => mode.readOnly,
    // Asks the session at each call, since the open world may change.
    getCurrentWorld: () => editorDocument.currentWorld,
    afterPaint: (callback: () => void) => painted.push(callback),
    renderGrid: nothing,
    updateBoardToolbar: nothing,
  };
  const titles = createCampaignLevelTitles({
    t: () => 'Level',
    localizedContentText: (content) => localizeContentText(content, 'es'),
  });

  const navigation = createEditorPanelNavigation({
    ...common,
    document,
    boardHistory: null,
    letGo: spies.letGo,
    readConfigPanel: nothing,
    renderConfigPanel: nothing,
    syncPotionTile: nothing,
    releaseBlockTooltip: nothing,
    hideSpeedTooltip: nothing,
    hideVarietyTooltip: nothing,
    hideTimeTooltip: nothing,
    getConfigLevel: () => null,
    isCampaignMode: () => mode.campaign,
    getCampaignWorldNum: () => 1,
    getCampaignWorlds: () => [],
    getFallbackCampaignWorlds: () => [{ id: 'forest' }, { id: 'sea' }],
    // Proceeds at once, as though there were no unsaved changes to ask about.
    resolveUnsavedBefore: (action) => action(),
  });
  const state = { editorDocument, panelNavigation: navigation, editorMode: mode };

  const listPorts = createEditorLevelListRuntimePorts({
    document,
    state,
    constants: { statsApi: () => '/stats' },
    actions: {
      // Texts come back as their keys, so expectations do not depend on a translation.
      t: (key) => key,
      fetch: spies.fetch,
      getLanguage: () => 'es',
      localeForLang: () => 'es-ES',
      campaignGlobalLevel: () => 7,
      _officialLevelDisplayName: titles.officialDisplayName,
      _levelDisplayName: titles.displayName,
      _levelCustomName: titles.customName,
      _levelFallbackName: titles.fallbackName,
      // Reads the hint straight from the level, without the localizing and cutting of the hint
      // reader.
      _editorGetLevelHint: (_worldId, id) => String(findLevel(editorDocument.currentWorld, id)?.hint ?? ''),
      _editorLevelHasSecret: () => false,
      _editorSelectLevel: navigation.selectLevel,
      _editorIsReadOnly: common.isReadOnly,
      _editorMarkDirty: spies.markDirty,
      _isBackActionKey: ({ key }) => key === 'Escape',
      _editorOpenLevelHintDialog: nothing,
      _startTreePointerDrag: nothing,
      _editorRefreshSecretLevelIndicators: nothing,
      _editorRefreshSavingLevelIndicators: nothing,
      _updateEditorLevelSuccessBadges: nothing,
      _editorApplyReadOnlyState: nothing,
      // Reads the selection when called, not when built, so the spy shows whether the selection
      // changed before the highlight was renewed.
      renewHighlight: () => spies.renewHighlight(navigation.currentLevel?.levelId),
      _renderEditorGrid: nothing,
    },
  });
  const tree = createEditorTreeView(listPorts.tree);

  const { levelOperations } = createEditorLevelOperationsRuntimePorts({
    document,
    state,
    actions: {
      ...common,
      translate: (key) => key,
      isAutoLevelName: titles.isAutoName,
      selectLevel: navigation.selectLevel,
      renderLevels: tree.render,
      startLevelRename: tree.startRename,
      renderConfig: nothing,
      ensureDialogs: nothing,
      // Frames are accepted but their actions do not run, so work that the operations put off to a
      // frame does not happen here.
      requestFrame: () => 0,
      cancelFrame: nothing,
    },
  });

  // The first level is selected directly, without going through selectLevel, and before the first
  // render so that the tree can already see it. With no levels the id is empty.
  navigation.currentLevel = { worldId: 'w', levelId: levels[0]?.id ?? '' };
  tree.render();
  return {
    ...common,
    mode,
    editorDocument,
    navigation,
    tree,
    badges: createEditorLevelSuccessBadges(listPorts.badges),
    operations: createEditorLevelOperations(levelOperations),
    levels: () => levelsOf(editorDocument.currentWorld),
    // One entry for each row, undefined where the selector finds nothing in it.
    texts: (selector: string) => levelRows(document).map((row) => row.querySelector(selector)?.textContent),
    paint() {
      // The queue is emptied before the callbacks run, so any that they add wait for the next
      // paint.
      for (const callback of painted.splice(0)) callback();
    },
  };
}
