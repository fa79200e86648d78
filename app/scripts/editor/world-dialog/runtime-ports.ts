/*
 * Turns one record of long-lived game objects into the narrower dependency records that the
 * dialog's mode, policy, screen, save and publication code take. The first factory builds the
 * policy and hands it to the screen as well; that policy is also an input of the second factory,
 * so the two run in this order. What changes during play, such as the current world, the dirty
 * flag or the campaign mode, is wrapped in functions that read its holder at the moment of the
 * call. Parts of `media` are reached through optional chaining, so one that is absent is skipped.
 */
import type { WorldAssetResolver } from '../../game/render/world-asset-resolver';
import type { EditorMode } from '../../runtime/editor-mode-state';
import { WORLDS_API } from '../../runtime/editor-settings';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { EditorBoardHistory } from '../document/history';
import { worldIdOf } from '../document/records';
import type { EditorDocumentSession } from '../document/session';
import type { EditorWorldPublicationDeps } from '../persistence/publication';
import type { WorldModalMedia } from './media-session';
import type { WorldModalModeView, WorldModalModeViewDeps } from './mode-view';
import {
  createWorldModalRuntimePolicy,
  type WorldModalRuntimePolicy,
  type WorldModalRuntimePolicyDeps,
} from './policy';
import type { WorldModalSavePorts } from './save-controller';
import type { WorldModalScreenDeps } from './screen-controller';
import type { WorldModalSession } from './session';

/** What every controller of the dialog stands on: a plain record of holders that last as long as the game. */
export interface WorldModalContext
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'>,
    Pick<
      WorldAssetResolver,
      | 'communityAssetUrl'
      | 'communityBackgroundUrl'
      | 'communityMapUrl'
      | 'getCampaignWorldDef'
      | 'getCampaignBiomeAsset'
    >,
    Pick<WorldModalScreenDeps, 'translate' | 'localizedWorldName' | 'localizedContentText'> {
  console: Pick<Console, 'warn' | 'error'>;
  session: WorldModalSession;
  media: WorldModalMedia;
  editorDocument: EditorDocumentSession;
  editorMode: EditorMode;
  /**
   * Both flags are read through this object at each question. Copied out of it, they would stay as
   * they were at wiring time.
   */
  interactionState: { readonly adminWriteMode: boolean; readonly moderationEditing: boolean };
}

export interface WorldModalGamepadPort {
  setRoot(root: HTMLElement): void;
  clearRoot(root: HTMLElement): void;
  setFocus(element: HTMLElement, options: { focusDom: boolean }): unknown;
}

export interface WorldModalRuntimeInputs extends WorldModalContext {
  gamepadModal: WorldModalGamepadPort;
  /**
   * May answer null or undefined, as while the ports are being built: `modeDeps` come out of that
   * same call.
   */
  modeView(): WorldModalModeView | null | undefined;
  actions: Pick<
    WorldModalRuntimePolicyDeps,
    'isEditorReadOnly' | 'deleteWorldById' | 'showImageModerationDialog'
  > &
    Pick<
      WorldModalScreenDeps,
      | 'headerMapUrl'
      | 'applyI18n'
      | 'usesController'
      | 'isBackKey'
      | 'hideControllerTooltip'
      | 'openFile'
      | 'publishOrWithdraw'
      | 'moderate'
      | 'create'
      | 'afterClose'
    >;
}

export interface WorldModalRuntimePorts {
  modeDeps: WorldModalModeViewDeps;
  policy: WorldModalRuntimePolicy;
  screenDeps: WorldModalScreenDeps;
}

export function createWorldModalRuntimePorts(inputs: WorldModalRuntimeInputs): WorldModalRuntimePorts {
  const { document, session, media, editorDocument, interactionState, gamepadModal, translate, actions } =
    inputs;
  // Later entries win, so an action would replace an input of the same name. The spread copies the
  // references held now: a holder such as `session` has to be changed in place afterwards, because
  // a new object in `inputs` would go unnoticed here.
  const shared = {
    ...inputs,
    ...actions,
    isCampaignMode: () => inputs.editorMode.campaign,
    // The record passed on holds nothing but the pack chosen in the dialog. No upload fields of
    // the world go along, so its own image can't come out of them.
    showBaseBackground: () =>
      media.preview?.background(
        inputs.communityBackgroundUrl({ assetPack: session.assetPack }),
        translate('createWorld.backgroundPreviewAlt'),
      ),
  };

  const policy = createWorldModalRuntimePolicy({
    ...shared,
    worldsApi: WORLDS_API,
    currentWorld: () => editorDocument.currentWorld,
    currentWorldUserId: () => editorDocument.currentWorldUserId,
    isDirty: () => editorDocument.dirty,
    isAdminWriteMode: () => interactionState.adminWriteMode,
    isModerationEditing: () => interactionState.moderationEditing,
    showBackgroundError: (message: string) => media.preview?.error('background', message),
    warn: (message: string) => inputs.console.warn(message),
    showBackground: (src: string) => media.preview?.background(src),
  });

  return {
    modeDeps: { document, translate, closeColorPalette: () => media.colorPalette?.close() },
    policy,
    screenDeps: {
      ...shared,
      policy,
      // The dialog becomes the controller's root before one of its controls gets the focus. With
      // `focusDom: false` the document's own focus is left out of it, and the screen has already
      // blurred the control by then.
      enterWithController(modal: HTMLElement, control: HTMLElement) {
        gamepadModal.setRoot(modal);
        gamepadModal.setFocus(control, { focusDom: false });
      },
      leaveWithController: (modal: HTMLElement) => gamepadModal.clearRoot(modal),
    },
  };
}

export interface WorldModalSavePublicationInputs extends WorldModalContext {
  policy: WorldModalRuntimePolicy;
  /** That of the open level visit. */
  history():
    | Pick<EditorBoardHistory, 'syncSavedWorldMetadata' | 'syncCurrentSnapshot' | 'recomputeDirty'>
    | null
    | undefined;
  /**
   * The fields left out of the publication's dependencies are those the factory below fills in
   * itself or takes from the context, so a caller is asked for the remaining ones alone.
   */
  actions: Pick<
    WorldModalSavePorts,
    | 'persistWorldEdit'
    | 'confirmOverwrite'
    | 'saves'
    | 'language'
    | 'generateBiomeSvg'
    | 'applyBiome'
    | 'applyAccent'
    | 'updateMapHeader'
    | 'showNotice'
  > &
    Omit<
      EditorWorldPublicationDeps,
      | 'document'
      | 'apiUrl'
      | 'translate'
      | 'reportError'
      | 'getContext'
      | 'commitSavedMetadata'
      | 'isAdminWriteMode'
      | 'isAdminPending'
      | 'isModerationActive'
    >;
}

export interface WorldModalSavePublicationPorts {
  saveDeps: WorldModalSavePorts;
  publicationDeps: EditorWorldPublicationDeps;
}

/**
 * `saveDeps` is not yet all that the save controller takes: `createEditorWorld` has to be added by
 * whoever wires it.
 */
export function createWorldModalSavePublicationPorts(
  inputs: WorldModalSavePublicationInputs,
): WorldModalSavePublicationPorts {
  const { session, media, policy, editorDocument, editorMode, interactionState } = inputs;

  function commitSavedMetadata(worldId: string, stored?: readonly string[]): void {
    // A save may end after another world has been opened. If world `a` was saved and `b` is open
    // by then, the ids differ and the baseline of `b` stays untouched. The same goes for a world
    // without a baseline.
    if (worldIdOf(editorDocument.currentWorld) !== worldId || !editorDocument.savedWorld) return;
    editorDocument.commitMetadata(worldId, stored);
    // Asked for at each commit, since the level visit may have changed while the request ran. The
    // baseline is updated before the history hears of it, and the dirty flag is recomputed last,
    // once both have changed. With no history, the baseline alone is committed.
    const history = inputs.history();
    history?.syncSavedWorldMetadata();
    history?.syncCurrentSnapshot();
    history?.recomputeDirty();
  }

  const shared = { ...inputs, ...inputs.actions, apiUrl: WORLDS_API, commitSavedMetadata };
  return {
    saveDeps: {
      ...shared,
      // Without a selector, or without a value in it, the theme is `random`, the same default with
      // which the screen opens a world that has none.
      musicTheme: () => media.musicSelector?.value ?? 'random',
      currentWorld: () => editorDocument.currentWorld,
      savedWorld: () => editorDocument.savedWorld,
      isCampaignMode: () => editorMode.campaign,
      // Write mode alone is not enough: with `adminWriteMode` true and `moderationEditing` false,
      // a save sends `adminModeration: false`.
      isAdminModeration: () => interactionState.adminWriteMode && interactionState.moderationEditing,
    },
    publicationDeps: {
      ...shared,
      reportError: (message, error) => inputs.console.error(message, error),
      isAdminWriteMode: () => interactionState.adminWriteMode,
      isAdminPending: policy.isAdminPendingReview,
      isModerationActive: policy.isModerationActive,
      // A snapshot for each call. Code that has waited must ask again to see a new `generation` or
      // another open world. `dirty` is a copy too, so a change to it goes through `setDirty`,
      // which writes to the document session.
      getContext: () => ({
        modalWorld: session.world,
        modalWorldId: session.worldId,
        currentWorld: editorDocument.currentWorld,
        campaignMode: editorMode.campaign,
        dirty: editorDocument.dirty,
        setDirty(dirty) {
          editorDocument.dirty = dirty;
        },
        generation: session.generation,
      }),
    },
  };
}
