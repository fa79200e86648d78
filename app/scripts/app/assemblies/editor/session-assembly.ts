/*
 * Leads the game's calls to the editor along two paths. Ordinary operations go to the loaded
 * editor, or to the fixed answers of a closed one, and never cause a load. Openings pass through
 * an entrance, which loads the code if need be and drops the opening if it was called off
 * meanwhile. The records are made at once and later handed to the loaded editor, so both sides
 * work on the same state.
 */
import { publishedEditorTerms } from '../../../editor/terms/status-session';
import { markOutOfReach } from '../../../menu/menu-network-view';
import * as rules from '../../../rules/authored-cell-rules';
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import * as settings from '../../../runtime/editor-settings';
import { extendPorts } from '../../../runtime/extend-ports';
import { createLazyRuntimeResource } from '../../../runtime/lazy-runtime-resource';
import { pickMembers } from '../../../runtime/pick-members';
import {
  type EditorSessionAssembly,
  type EditorSessionAssemblyPorts,
  PUBLISHED_EDITOR_RECORDS,
} from '../../ports/editor-session';
import { CLOSED_EDITOR, EDITOR_OPERATIONS, type EditorOperations } from './closed-editor';
import type { EditorPorts } from './ports';
import { createEditorRecords, type EditorRecords } from './records';
import type { EditorRuntimeShell } from './runtime-shell';

/**
 * The one door between the game and the editor. Only its records exist from the start: all else is loaded and
 * built when the first of its screens or dialogs is asked for, which in a bot's game is never.
 */
export function createEditorSessionAssembly(api: EditorSessionAssemblyPorts): EditorSessionAssembly {
  const _editorFetch: EditorSessionAssembly['_editorFetch'] = (url, options) =>
    api._authenticatedBackendClient.request(url, options);

  // `create` uses `records`, which is declared below. That works because it runs only on a load,
  // after this function has set everything up.
  const shell = createLazyRuntimeResource({
    loadModule: () => import('./runtime-shell'),
    create: (module): EditorRuntimeShell =>
      module.createEditorRuntimeShellComposition(
        extendPorts(api, { ...records, _editorFetch, console, WORLDS_API: settings.WORLDS_API }),
      ),
  });
  const loaded = () => shell.current()?.editor;

  // Four of the slot factories live in the loaded code. Calling one earlier is a mistake in the
  // order of calls, so it throws instead of returning something empty.
  function slotFactories() {
    const built = shell.current();
    if (!built) throw new Error('A session of the editor was asked for before the editor had loaded');
    return built.slotFactories;
  }
  // Records and shell need each other: the shell is built from the records, and the records take
  // factories from the shell. Deferring the factory calls breaks the circle, as the shell is
  // looked up only when a factory is used.
  const records: EditorRecords = createEditorRecords(
    api,
    createDeferredDomainCalls(slotFactories, [
      'worldModalMedia',
      'missionModes',
      'saveProgress',
      'panelNavigation',
    ]),
  );

  /** Whoever waits for the editor's code is as much on the way in as one who waits for a screen's modules. */
  function entrance() {
    let generation = 0;
    return {
      async enter<Result>(open: (editor: EditorPorts) => Result): Promise<Result | undefined> {
        // An opening remembers the count it started with. If it starts at 0 and `turnBack` raises
        // the count to 1 during the load, 0 no longer matches and `open` isn't called. Several
        // openings without a `turnBack` share a count, so each of them goes through.
        const askedIn = generation;
        const built = shell.current() ?? (await shell.load());
        return built && askedIn === generation ? open(built.editor) : undefined;
      },
      turnBack(close: (editor: EditorPorts) => void): void {
        // Raised even when no editor is loaded, since that is just when an opening may be waiting.
        generation += 1;
        const editor = loaded();
        if (editor) close(editor);
      },
    };
  }
  // Worlds, level and dialogs each have an entrance with its own count, so calling one off leaves
  // openings of the others alone.
  const worlds = entrance();
  let worldsCover: number | null = null;

  /** The cover hides the wait for the editor's code until the screen stands. */
  const openWorldsScreen: EditorSessionAssembly['openWorldsScreen'] = async (campaignMode, options) => {
    // A new attempt takes back the mark of an earlier failure before its outcome is known.
    markOutOfReach(api.document, 'editor', false);
    const cover = api._beginGameplayTransition(api.t('loading.editor'), {
      onKey: (event) => api._isBackActionKey(event) && giveUpWorlds(),
    });
    worldsCover = cover;
    // Bound to the cover of its own opening. It can run twice, once when the screen is shown and
    // again in `finally`, which also covers openings that failed or were called off.
    const lift = () => api._finishGameplayTransition(cover, { minVisibleMs: 280, showReady: false });
    try {
      // `onShown` stands after the spread, so it replaces one that the caller may have passed.
      await worlds.enter((editor) => editor.openWorldsScreen(campaignMode, { ...options, onShown: lift }));
    } catch (error) {
      // Only the latest opening may mark the menu. If cover 7 has been followed by cover 8, or
      // giving up has set the field to null, a failure of 7 is still thrown but leaves no mark.
      if (worldsCover === cover) markOutOfReach(api.document, 'editor', true);
      throw error;
    } finally {
      void lift();
    }
  };
  // Serves both the back key and other screens that call the opening off. Without a cover there is
  // nothing to cancel, but the entrance is turned back all the same, so a loaded editor also hears
  // of it.
  function giveUpWorlds(): void {
    if (worldsCover !== null) api._cancelGameplayTransition(worldsCover);
    worldsCover = null;
    worlds.turnBack((editor) => editor._worldsScreenLauncher.invalidate());
  }
  const level = entrance();
  const dialogs = entrance();

  return {
    ...pickMembers(records, PUBLISHED_EDITOR_RECORDS),
    ...createDeferredDomainCalls((): EditorOperations => loaded() ?? CLOSED_EDITOR, EDITOR_OPERATIONS),

    openWorldsScreen,
    showImageModerationDialog: (...notice) =>
      dialogs.enter((editor) => editor.showImageModerationDialog(...notice)),
    _worldsScreenLauncher: { invalidate: giveUpWorlds },
    _editorLevelEntry: {
      // An opening that was called off yields undefined, which becomes false here, so callers get
      // the same answer as for a level that didn't open.
      open: async (...world) =>
        (await level.enter((editor) => editor._editorLevelEntry.open(...world))) ?? false,
      close: () => level.turnBack((editor) => editor._editorLevelEntry.close()),
      invalidate: () => level.turnBack((editor) => editor._editorLevelEntry.invalidate()),
    },
    _editorGlobalDialogs: {
      // Before the load this only calls off waiting dialogs; there is no session to dispose of
      // yet.
      dispose: () => dialogs.turnBack((editor) => editor._editorGlobalDialogs.dispose()),
    },
    _editorStyles: { release: () => loaded()?._editorStyles.release() },

    _editorFetch,
    _buildCurrentAuthHeader: (options) => api._authenticatedBackendClient.authHeader(options),
    _checkAndRefreshToken: () => api._authIdentitySession.checkAndRefreshToken(),

    _applyEditorAccessPayload: (payload) => api._editorAccess.apply(payload),
    _syncEditorAccessUi: () => api._editorAccess.sync(),
    _applyEditorTermsStatus: (payload, profile) => api._editorTermsSession.apply(payload, profile),
    _hasAcceptedCurrentEditorTerms: () => api._editorTermsSession.hasAccepted(),
    _editorTermsDefinition: () => publishedEditorTerms(api.window),
    _preloadEditorImage: records._editorWorldAppearance.preloadImage,

    ...pickMembers(settings, [
      'CAMPAIGN_EDITOR_EMAIL',
      'CAMPAIGN_EDITOR_STEAM_ID',
      'LEVEL_HINT_MAX_LENGTH',
      'WORLDS_API',
    ]),
    _MATCHABLE_SPECIALS: rules.MATCHABLE_SPECIALS,
    _cellHiddenRewardType: rules.cellHiddenRewardType,
    _cellMysteryTargetType: rules.cellMysteryTargetType,
    _clampEditorCols: rules.clampEditorCols,
    _editorBlocksMustNotTouch: rules.blocksMustNotTouch,
    _editorCellType: rules.editorCellType,
    _editorIsSecretPatternType: rules.isSecretPatternType,
    _editorIsStructuralObstacleType: rules.isStructuralObstacleType,
    _sameEditorLevelId: rules.sameEditorLevelId,
  };
}
