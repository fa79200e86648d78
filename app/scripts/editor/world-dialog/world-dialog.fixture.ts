/*
 * Wires the world dialog's real controllers, session and persistence functions together over the
 * page's document, while the test plays the service and the image decoder. A save runs through the
 * real code down to `fetchWorlds`, which records the request and then asks `service.answer` for
 * the reply. What the dialog asks of the world around it ends up in `seen`, or in
 * `service.reloads`. The parts need each other in a circle, so some are reached through closures
 * that may run only once the wiring is complete. The returned objects are the very ones the
 * controllers hold, so a test steers the dialog by changing them.
 */
import type { BackendRequestOptions } from '../../auth/authenticated-backend-client';
import { createWorldAssetResolver } from '../../game/render/world-asset-resolver';
import { localizeContentText } from '../../i18n/content-text';
import { WORLD_DEFS } from '../../rules/worlds/world-defs';
import { createEditorModeState } from '../../runtime/editor-mode-state';
import { nothing, openDocument, smallWorld } from '../document/document.fixture';
import { createEditorWorld } from '../persistence/world-create';
import { persistEditorWorldEdit } from '../persistence/world-edit';
import { createWorldSaves } from '../persistence/world-saves';
import * as assetHelp from './choices/asset-help';
import * as colorPalette from './choices/color-palette';
import type { WorldImageResult } from './choices/image-files';
import * as musicSelector from './choices/music-selector';
import { createWorldModalMediaSession } from './media-session';
import { createWorldModalModeView } from './mode-view';
import * as modalPreview from './preview-view';
import { createWorldModalRuntimePorts, createWorldModalSavePublicationPorts } from './runtime-ports';
import { createWorldModalSaveController } from './save-controller';
import { createWorldModalScreenController } from './screen-controller';
import { createWorldModalSession, showsFallbackBackground } from './session';

/**
 * The cast spares the tests one of their own, also for elements that are no inputs. An unknown id
 * still gives null, which the test of the removed markup relies on.
 */
export const element = (id: string) => document.getElementById(id) as HTMLInputElement;

/** The whole dialog over a real document, with a service and an image decoder that the test answers for. */
export function wireWorldDialog(
  world = smallWorld(),
  translate = (key: string) => key,
  language = () => 'en',
) {
  const { session: editorDocument, history, place } = openDocument(world);
  // A test replaces `answer` whenever it likes, as it is looked up anew for each request. When it
  // returns undefined, `fetchWorlds` falls back on a successful reply.
  const service = {
    requests: [] as { line: string; body: Record<string, unknown> }[],
    /** With the time that the request gives it. */
    answer: (_line: string, _withinMs?: number): Response | Promise<Response> | undefined => undefined,
    reloads: 0,
  };
  const decoding: ((result: WorldImageResult) => void)[] = [];
  // Each call leaves its resolver in `decoding` and stays pending until a test calls it, so images
  // can be finished in any order, or not at all.
  const decode = () => new Promise<WorldImageResult>((resolve) => decoding.push(resolve));
  const seen = {
    errors: [] as string[],
    notices: [] as string[],
    moderation: [] as unknown[],
    deleted: [] as string[],
    filesAsked: [] as string[],
  };
  // Read at the moment of the click, so a test may set `publish` after the dialog has been wired.
  const decisions = { publish: nothing as () => unknown };
  const interactionState = { adminWriteMode: false, moderationEditing: false, readOnly: false };
  const session = createWorldModalSession();
  const saves = createWorldSaves();
  const assets = createWorldAssetResolver({
    worldDefs: WORLD_DEFS,
    isDesktopRuntime: () => false,
    location: { protocol: 'https:', hostname: 'game' },
  });
  const page = {
    window,
    document,
    translate,
    // The arrows call the functions on `window` and look them up at each call, so the fake timers
    // in force at that moment are used.
    requestFrame: (callback: FrameRequestCallback) => window.requestAnimationFrame(callback),
    cancelFrame: (frame: number) => window.cancelAnimationFrame(frame),
    startTimeout: (callback: () => void, ms?: number) => window.setTimeout(callback, ms),
    cancelTimeout: (timer?: number | null) => window.clearTimeout(timer ?? 0),
  };
  const media = createWorldModalMediaSession({
    ...page,
    shouldRefreshPreview: () => showsFallbackBackground(session),
    // `policy` is declared further down. Calling this before that line has run would throw, so
    // creating and mounting the media may not refresh the preview.
    refreshFallbackPreview: () => policy.refreshFallbackPreview(),
    getControlInputSource: () => 'mouse',
    setGamepadFocus: () => false,
    getFocusedElement: () => null,
    isGamepadUsable: () => false,
    playMenuConfirmSound: nothing,
    playMoveSound: nothing,
    isLocked: () => session.locked,
    isAudioActive: () => false,
    getAudioCtx: nothing,
    music: null,
    playMainMenuMusic: nothing,
  });
  // Both kinds share the one `decoding` queue: a test tells its images apart by the order in which
  // they were asked for.
  const imageFiles = { createWorldImageFiles: () => ({ background: decode, map: decode }) };
  media.mount({ assetHelp, colorPalette, imageFiles, modalPreview, musicSelector });

  // Handed to both port factories and spread into the result, so the screen, the save and the test
  // share one session and one `interactionState`.
  const context = {
    ...page,
    ...assets,
    console: { warn: nothing, error: (message: string) => seen.errors.push(message) },
    session,
    media,
    editorDocument,
    editorMode: createEditorModeState(),
    interactionState,
    localizedWorldName: ({ name }: { name?: unknown }) => localizeContentText(name, language()),
    localizedContentText: (value: unknown) => localizeContentText(value, language()),
  };
  const { modeDeps, policy, screenDeps } = createWorldModalRuntimePorts({
    ...context,
    gamepadModal: { setRoot: nothing, clearRoot: nothing, setFocus: nothing },
    modeView: () => modeView,
    actions: {
      isEditorReadOnly: () => interactionState.readOnly,
      deleteWorldById: (worldId) => seen.deleted.push(worldId),
      showImageModerationDialog: (_payload, options) => seen.moderation.push(options),
      headerMapUrl: (shown) => assets.communityMapUrl(shown),
      applyI18n: nothing,
      usesController: () => false,
      isBackKey: ({ key }) => key === 'Escape',
      hideControllerTooltip: nothing,
      openFile: (kind) => seen.filesAsked.push(kind),
      publishOrWithdraw: () => decisions.publish(),
      moderate: nothing,
      // The save controller is made last, because its ports need `policy` and `screen`; the button
      // reaches it only when pressed.
      create: (): unknown => save.create(),
      afterClose: nothing,
    },
  });
  const modeView = createWorldModalModeView(modeDeps);
  const screen = createWorldModalScreenController(screenDeps);

  // Requests are noted as method and path, such as `PUT /worlds/w`, before the answer is awaited,
  // so a test can count those still pending. A body that isn't a string is noted as an empty
  // object.
  async function fetchWorlds(url: string, init: BackendRequestOptions = {}): Promise<Response> {
    const line = `${init.method} ${url.slice(url.indexOf('/worlds'))}`;
    const body = typeof init.body === 'string' ? JSON.parse(init.body) : {};
    service.requests.push({ line, body });
    return (
      (await service.answer(line, init.answerWithinMs)) ??
      Response.json({ worldId: 'new', levels: body.levels, bgTs: 7 })
    );
  }
  const { saveDeps } = createWorldModalSavePublicationPorts({
    ...context,
    policy,
    history: () => history,
    actions: {
      fetchWorlds,
      persistWorldEdit: persistEditorWorldEdit,
      language,
      reloadWorlds: () => service.reloads++,
      closeModal: screen.closeAndReturn,
      generateBiomeSvg: () => '<svg/>',
      applyBiome: nothing,
      applyAccent: nothing,
      updateMapHeader: nothing,
      alertUser: nothing,
      showNotice: (message) => seen.notices.push(message),
      confirmPublish: async () => false,
      confirmWithdraw: async () => false,
      // Another window's save is therefore never overwritten on request: a save that has to ask
      // comes back refused.
      confirmOverwrite: async () => false,
      saves,
      saveWorld: async () => false,
      isSavingLevels: () => false,
      saveLevels: async () => false,
      setReadOnly: nothing,
      renderLevels: nothing,
      renderGrid: nothing,
      renderConfig: nothing,
      closeEditor: nothing,
    },
  });
  const save = createWorldModalSaveController({ ...saveDeps, createEditorWorld });
  return {
    ...context,
    world,
    history,
    place,
    service,
    saves,
    decoding,
    decisions,
    seen,
    policy,
    screen,
    save,
  };
}
