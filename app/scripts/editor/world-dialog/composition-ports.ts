/*
 * Declares what the world dialog's composition needs from the rest of the editor, as types only.
 * The groups differ in when they are read: the records once while the composition is built, the
 * level screen's members at each call. `EditorWorldModalPorts` joins them with names picked from
 * the session's and the worlds screen's own port types, so a changed signature there shows up here
 * at compile time.
 */
import type { EditorSessionAssemblyPorts } from '../../app/ports/editor-session';
import type { EditorDocumentSession } from '../document/session';
import type { EditorLevel } from '../document/types';
import type { EditorPanelViewSession } from '../panel/panel-view-session';
import type { FetchWorlds } from '../persistence/world-requests';
import type { EditorWorldsRuntimeComposition } from '../worlds/composition';
import type { EditorWorldsControllerSession } from '../worlds/controller-session';
import type { EditorWorldAppearance } from './choices/world-appearance';
import type { WorldModalMedia } from './media-session';
import type { WorldModalContext, WorldModalSavePublicationInputs } from './runtime-ports';

/**
 * Each name must exist in `EditorSessionAssemblyPorts`, or the `Pick` below does not compile.
 */
type GamePortName =
  | '_editorGamepadModal'
  | '_editorMode'
  | '_editorTermsSession'
  | '_hideCwWebControllerTooltip'
  | '_inputModeSession'
  | '_isBackActionKey'
  | '_languagePreferences'
  | '_openControllerFriendlyFile'
  | 'alertDialog'
  | 'applyI18n'
  | 'cancelFrame'
  | 'communityAssetUrl'
  | 'communityBackgroundUrl'
  | 'communityMapUrl'
  | 'document'
  | 'getCampaignBiomeAsset'
  | 'getCampaignWorldDef'
  | 'localizedContentText'
  | 'localizedEditorWorldName'
  | 'performance'
  | 'requestFrame'
  | 't';

/** Read when the composition is built. */
interface EditorRecords {
  /**
   * The records must be in place before `createEditorWorldModalComposition` runs; one swapped in
   * later goes unnoticed.
   */
  _editorDocument: EditorDocumentSession;
  _editorInteractionState: WorldModalContext['interactionState'];
  _editorWorldsControllers: EditorWorldsControllerSession;
  _worldModalMedia: WorldModalMedia;
}

/** The dialogs that serve the whole editor. */
interface EditorDialogs {
  _editorGlobalDialogs: {
    showTerms(campaignMode: boolean): unknown;
    closeTerms(): void;
    showModeration(payload: Record<string, unknown>, options: { blockedOnly?: boolean }): unknown;
  };
  /**
   * Called before a notice is shown, as well as on request from outside.
   */
  _editorSessionDialogs: { ensure(): unknown };
}

/** What the dialog asks of the level screen; read at each call. */
interface LevelScreen {
  _editorPanelViewSession: Pick<EditorPanelViewSession, 'current' | 'footerAction'>;
  _editorWorldAppearance: Pick<EditorWorldAppearance, 'applyBiome' | 'applyAccent' | 'headerMapUrl'>;
  /**
   * The type is derived from what the save and publication ports expect of `history`, so the two
   * cannot drift apart.
   */
  _editorLevelBoardControllers: {
    readonly boardHistory: ReturnType<WorldModalSavePublicationInputs['history']>;
  };
  /**
   * Called before the create dialog or the campaign opens.
   */
  _editorLevelEntry: { invalidate(): void };
  _editorIsReadOnly(): boolean;
  _editorSetReadOnly(readOnly: boolean): void;
  /** Saves the levels; true when they are stored. */
  _editorSave(): Promise<boolean>;
  _editorSaveProgress: { isSaving(): boolean };
  _renderEditorLevels(): void;
  _renderEditorGrid(): void;
  _renderConfigPanel(level: EditorLevel | null): void;
  /**
   * Null when there is no current level; `_renderConfigPanel` accepts that null as it comes.
   */
  _cfgGetCurrentLevel(): EditorLevel | null;
  _closeEditorNow(): void;
  /**
   * Awaited before alerts, notices and the question about overwriting.
   */
  _untilEditorMaySpeak(): Promise<void>;
}

export interface EditorWorldModalPorts
  extends Pick<EditorSessionAssemblyPorts, GamePortName>,
    Pick<
      EditorWorldsRuntimeComposition,
      '_worldsScreenLauncher' | '_loadAndRenderWorldsScreen' | '_deleteWorldById' | '_updateEditorHeaderMap'
    >,
    EditorRecords,
    EditorDialogs,
    LevelScreen {
  console: WorldModalContext['console'];
  _editorFetch: FetchWorlds;
}
