import { setKeyedText } from '../../i18n/keyed-text';
import { isAnotherOverlayOpen } from '../../input/overlay-presence';
import { WORLD_DESCRIPTION_MAX_LENGTH, WORLD_NAME_MAX_LENGTH } from '../document/limits';
import { worldIdOf } from '../document/records';
import type { EditorWorld } from '../document/types';
import { buttonById } from '../persistence/buttons';
import { createDefaultEditorWorldLevels, type WorldCreateRequest } from '../persistence/world-create';
import type { WorldEditRequest, WorldSettings } from '../persistence/world-edit';
import { removeWorldImage, type WorldImagePorts } from '../persistence/world-images';
import {
  newRequestId,
  refusalTextKey,
  type WorldContentPorts,
  worldUrl,
} from '../persistence/world-requests';
import { normalizeWorldAccent } from './choices/color-palette';
import { fieldById } from './elements';
import type { WorldModalRuntimePolicy } from './policy';
import { followSavedWorld, type SavedWorldDeps } from './saved-world';
import type { WorldModalSession } from './session';

export interface WorldModalSavePorts extends SavedWorldDeps, WorldContentPorts {
  console: Pick<Console, 'error'>;
  session: WorldModalSession;
  policy: WorldModalRuntimePolicy;
  apiUrl: string;
  persistWorldEdit(request: WorldEditRequest): Promise<EditorWorld | undefined | null>;
  musicTheme(): string;
  language(): string;
  /** An administrator has chosen to edit somebody's public world. */
  isAdminModeration(): boolean;
  translate(key: string): string;
  /** One that a controller can close, too. */
  showNotice(message: string): void;
  localizedWorldName(world: EditorWorld): string;
  /** With a world, the list comes back on its tab. */
  reloadWorlds(followed?: EditorWorld): unknown;
  closeModal(): void;
}

export interface WorldModalSaveDeps extends WorldModalSavePorts {
  createEditorWorld(request: WorldCreateRequest): Promise<EditorWorld | null>;
}

export interface WorldModalSaveController {
  /** The save button: in edit mode it hands over to `edit`. */
  create(): Promise<void>;
  /** True when the service has accepted every step and the records are up to date. */
  edit(options?: { closeAfter?: boolean }): Promise<boolean>;
}

/** One press of the save button, with the fields as they stood then. */
interface Attempt extends WorldImagePorts {
  settings: WorldSettings;
  /** The dialog has been neither closed nor opened again. */
  isCurrent(): boolean;
  /** Gives the button back. */
  end(labelKey: string): void;
  /** Unless it has been told with the refused image. */
  tellFailure(error?: unknown): void;
}

/** A text that was left alone keeps all its languages, and what its field had no room for. */
const isUntouched = (typed: unknown, shown: string, maxLength: number): boolean =>
  typed === shown.slice(0, maxLength).trim();

export function createWorldModalSaveController(deps: WorldModalSaveDeps): WorldModalSaveController {
  const { document, session, policy } = deps;
  /** What the presses of one opening create. A world whose image was refused exists all the same. */
  let creation = { generation: -1, requestId: '', world: null as EditorWorld | null };

  const read = (id: string, maxLength: number) =>
    (fieldById(document, id)?.value ?? '').trim().slice(0, maxLength);
  const reloadWorlds = async (followed?: EditorWorld) => deps.reloadWorlds(followed);

  function readSettings(): WorldSettings {
    const { assetPack } = session;
    return {
      name: read('cw-name', WORLD_NAME_MAX_LENGTH),
      description: read('cw-description', WORLD_DESCRIPTION_MAX_LENGTH),
      accent: normalizeWorldAccent(fieldById(document, 'cw-accent')?.value),
      musicTheme: deps.musicTheme(),
      ...(assetPack && !deps.isCampaignMode() ? { assetPack } : null),
      language: deps.language(),
    };
  }

  /** What was typed while a slow save ran is in no request yet: the dialog stays open for it. */
  const hasNewInput = ({ settings }: Attempt) => JSON.stringify(readSettings()) !== JSON.stringify(settings);

  /** Null without a name, and while another save runs. */
  function beginAttempt(): Attempt | null {
    const settings = readSettings();
    if (!settings.name) fieldById(document, 'cw-name')?.focus();
    const button = buttonById(document, 'btn-cw-create');
    if (!settings.name || !button || button.disabled) return null;

    const { generation } = session;
    const isCurrent = () => session.generation === generation;
    let isTold = false;
    let isGone = false;
    button.disabled = true;
    delete button.dataset.i18n;
    button.textContent = policy.savingText();
    return {
      settings,
      async fetchWorlds(...request) {
        const response = await deps.fetchWorlds(...request);
        isGone ||= response.status === 404;
        return response;
      },
      async readAssetError(response) {
        const { message, isShown } = await policy.readAssetError(response);
        isTold = isShown;
        return message;
      },
      warnModerationUnavailable: policy.warnIfModerationUnavailable,
      onModerating() {
        if (isCurrent()) button.textContent = policy.moderatingText();
      },
      isCurrent,
      end(labelKey) {
        if (!isCurrent()) return;
        button.disabled = false;
        setKeyedText(button, labelKey, deps.translate);
      },
      tellFailure(error) {
        // Whoever has deleted the world meanwhile misses nothing.
        if (isTold || (isGone && !isCurrent())) return;
        deps.showNotice(deps.translate(refusalTextKey(error, 'editor.saveFailed')));
      },
    };
  }

  async function storeNewWorld(attempt: Attempt): Promise<EditorWorld | null> {
    const { generation, removeBackground } = session;
    if (creation.generation !== generation) creation = { generation, requestId: newRequestId(), world: null };
    const { requestId, world: createdWorld } = creation;
    const world = await deps.createEditorWorld({
      ...attempt,
      apiUrl: deps.apiUrl,
      saves: deps.saves,
      payload: { ...attempt.settings, isCampaign: fieldById(document, 'cw-is-campaign')?.checked === true },
      defaultLevels: createDefaultEditorWorldLevels(),
      svgFile: session.backgroundFile,
      mapFile: session.mapFile,
      requestId,
      createdWorld,
      onCreated(created) {
        if (attempt.isCurrent()) creation.world = created;
      },
    });
    // The attempt before may have uploaded the background, and failed at the map.
    if (world && createdWorld && removeBackground) {
      const url = `${worldUrl(deps.apiUrl, worldIdOf(world))}/background`;
      await deps.saves.imagesInTurn(worldIdOf(world), () => removeWorldImage(attempt, url));
    }
    return world;
  }

  async function create(): Promise<void> {
    if (session.locked) return;
    if (session.worldId) return void (await edit());
    const attempt = beginAttempt();
    if (!attempt) return;
    await session.waitForImages();
    if (!attempt.isCurrent()) return;

    // After a failure the world may exist too, and the list should show it if the designer gives up.
    const outcome = await storeNewWorld(attempt).catch(() => 'failed' as const);
    if (outcome && outcome !== 'failed' && attempt.isCurrent() && !hasNewInput(attempt)) {
      deps.closeModal();
      await reloadWorlds(outcome).catch(() => {});
      return;
    }
    attempt.end('createWorld.create');
    if (outcome) reloadWorlds().catch(() => {});
    // Whoever has closed the dialog no longer wants the world.
    if (attempt.isCurrent() && (!outcome || outcome === 'failed')) attempt.tellFailure();
  }

  function settingsToSend(world: EditorWorld, typed: WorldSettings): WorldSettings {
    const { name = typed.name, description = '' } = world;
    const keepsName = isUntouched(typed.name, deps.localizedWorldName(world), WORLD_NAME_MAX_LENGTH);
    const shownDescription = deps.localizedContentText(description);
    const keepsDescription = isUntouched(typed.description, shownDescription, WORLD_DESCRIPTION_MAX_LENGTH);
    return { ...typed, ...(keepsName ? { name } : null), ...(keepsDescription ? { description } : null) };
  }

  async function storeChanges(
    attempt: Attempt,
    world: EditorWorld,
    { backgroundFile, mapFile, removeBackground, removeMap, hadBackground, hadMap }: WorldModalSession,
  ): Promise<boolean> {
    const { language, ...settings } = settingsToSend(world, attempt.settings);
    const { applySettings, show, latest, ...imageCallbacks } = followSavedWorld(deps, world, settings.accent);
    const onTheirWay = session.beginSending(world, settings);
    const saving = deps.persistWorldEdit({
      ...attempt,
      ...imageCallbacks,
      onSettingsStored(answered) {
        applySettings({
          ...settings,
          name: answered?.name || settings.name,
          description: answered?.description ?? settings.description,
          contentRevision: answered?.contentRevision ?? latest().contentRevision,
        });
        onTheirWay.arrive();
      },
      apiUrl: deps.apiUrl,
      saves: deps.saves,
      // The level screen may have saved the levels meanwhile, which these settings don't touch.
      confirmOverwrite: async (storedRevision) =>
        storedRevision === latest().contentRevision || deps.confirmOverwrite(storedRevision),
      worldId: worldIdOf(world),
      payload: { ...settings, language, adminModeration: deps.isAdminModeration() },
      contentRevision: () => latest().contentRevision,
      backgroundFile,
      mapFile,
      removeBackground,
      removeMap,
      hadBackground,
      hadMap,
      assetUrl: policy.assetMutationUrl,
    });
    const stored = await saving.finally(onTheirWay.end);
    if (stored === null) return false;
    // Once more, now with the images. While they were uploaded, the level screen may have saved anew.
    show();
    if (!attempt.isCurrent()) return false;
    session.clearUploads();
    return true;
  }

  async function edit({ closeAfter = true } = {}): Promise<boolean> {
    const { world, locked } = session;
    const attempt = world && !locked ? beginAttempt() : null;
    if (!world || !attempt) return false;
    // A publication couldn't store the fields meanwhile, and would be dropped without a word.
    const publishButton = closeAfter ? buttonById(document, 'btn-cw-publish') : null;
    if (publishButton) publishButton.disabled = true;
    const pressed = { ...session };
    await session.waitForImages();

    let refusal: unknown;
    // Whoever closes the dialog meanwhile misses only the image that was still being read.
    const saved = await storeChanges(attempt, world, attempt.isCurrent() ? session : pressed).catch(
      (error: unknown) => {
        refusal = error;
        deps.console.error('Failed to save world changes', error);
        return 'failed' as const;
      },
    );
    if (!attempt.isCurrent()) {
      if (saved === 'failed') attempt.tellFailure(refusal);
      return false;
    }
    // Also after a failure: one image may have been stored before the other was refused.
    session.hadBackground = Boolean(world.bgCustom);
    session.hadMap = Boolean(world.mapCustom);
    attempt.end('createWorld.save');
    if (publishButton) publishButton.disabled = false;
    if (saved === 'failed') attempt.tellFailure(refusal);
    if (saved !== true) return false;
    // The question whether to delete the world belongs to the dialog below it.
    const isAsking = isAnotherOverlayOpen(document, 'create-world-modal');
    if (closeAfter && !isAsking && !hasNewInput(attempt)) deps.closeModal();
    reloadWorlds().catch((error: unknown) => deps.console.error('Failed to refresh world cards', error));
    return true;
  }

  return { create, edit };
}
