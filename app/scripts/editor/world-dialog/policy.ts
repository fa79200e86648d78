/*
 * Decides what the user may do with the world in the dialog and passes the outcome to the mode
 * view. The rules build on each other: published, then supervised by an admin, then pending review
 * or open to moderation. Setting the mode works out the lock and stores it in the session, where
 * deletion and later read-only passes read it. The rest builds asset addresses, turns upload
 * failures into notices and picks the background for a world without its own.
 */
import type { WorldAssetResolver } from '../../game/render/world-asset-resolver';
import type { EditorId, EditorWorld } from '../document/types';
import type { WorldImageKind } from '../persistence/world-images';
import { readAnswer, type WorldAnswer, worldUrl } from '../persistence/world-requests';
import type { WorldModalModeView } from './mode-view';
import type { WorldModalSession } from './session';

export interface WorldModalRuntimePolicyDeps
  extends Pick<WorldAssetResolver, 'getCampaignWorldDef' | 'getCampaignBiomeAsset'> {
  session: WorldModalSession;
  worldsApi: string;
  currentWorld(): EditorWorld | null;
  currentWorldUserId(): string | null;
  isDirty(): boolean;
  isCampaignMode(): boolean;
  isAdminWriteMode(): boolean;
  isModerationEditing(): boolean;
  isEditorReadOnly(): boolean;
  /** Absent while the worlds screen is closed. */
  modeView(): WorldModalModeView | null | undefined;
  deleteWorldById(worldId: string, userId: string | null): unknown;
  translate(key: string): string;
  showImageModerationDialog(payload: Record<string, unknown>, options: { blockedOnly: boolean }): unknown;
  showBackgroundError(message: string): void;
  warn(message: string): void;
  showBackground(src: string): void;
  /** The background of the chosen pack. */
  showBaseBackground(): void;
}

/** The rules of the world dialog. A world left out means the dialog's, else the editor's. */
export interface WorldModalRuntimePolicy {
  isAdminPendingReview(world?: EditorWorld | null): boolean;
  isModerationActive(world?: EditorWorld | null): boolean;
  isPublished(world?: EditorWorld | null): boolean;
  applyReadOnly(locked?: boolean): void;
  setMode(edit: boolean, world?: EditorWorld | null): void;
  /** Asks for confirmation first. */
  deleteWorld(): void;
  assetMutationUrl(worldId: EditorId, asset: WorldImageKind): string;
  savingText(): string;
  moderatingText(): string;
  /** Shows what a refused image calls for, if it calls for something, and answers the failure's message. */
  readAssetError(response: Response): Promise<{ message: string; isShown: boolean }>;
  warnIfModerationUnavailable(payload: WorldAnswer | null | undefined): void;
  /** Previews the background that a world has without an uploaded one. */
  updateGeneratedPreview(world: EditorWorld): void;
  refreshFallbackPreview(): void;
}

export function createWorldModalRuntimePolicy(deps: WorldModalRuntimePolicyDeps): WorldModalRuntimePolicy {
  const { session } = deps;
  // Evaluated at each call, so the rules follow the session as it changes.
  const shownWorld = () => session.world ?? deps.currentWorld();

  // The default applies only when the argument is undefined. An explicit null means no world and
  // gives false, without falling back to the editor's world. In campaign mode nothing counts as
  // published.
  const isPublished = (world = shownWorld()) => !deps.isCampaignMode() && Boolean(world?.isPublic);
  const isSupervised = (world: EditorWorld | null) => deps.isAdminWriteMode() && isPublished(world);
  // Anything but an explicit true counts as pending, including a world whose approved field is
  // missing.
  const isAdminPendingReview = (world = shownWorld()) => isSupervised(world) && world?.approved !== true;
  // Admin write mode alone is not enough: moderation editing must be on and the editor must not be
  // read-only.
  const isModerationActive = (world = shownWorld()) =>
    isSupervised(world) && deps.isModerationEditing() && !deps.isEditorReadOnly();

  // Relies on translate returning the key itself when it has no text for it.
  function textOr(key: string, untranslated: string): string {
    const text = deps.translate(key);
    return text === key ? untranslated : text;
  }

  // Only campaign mode looks for an official world; without a match the pack's background is
  // shown.
  function updateGeneratedPreview(world: EditorWorld): void {
    const official = deps.isCampaignMode() ? deps.getCampaignWorldDef(world) : null;
    if (official) deps.showBackground(deps.getCampaignBiomeAsset(official.id));
    else deps.showBaseBackground();
  }

  return {
    isAdminPendingReview,
    isModerationActive,
    isPublished,
    // With no argument the stored lock is applied again, for instance after controls were added.
    // The lock is stored even when there is no mode view.
    applyReadOnly(locked = session.locked) {
      session.locked = locked;
      // The session's world is passed even if null, so here the editor's world never decides the
      // pending state.
      deps.modeView()?.applyReadOnly(locked, isAdminPendingReview(session.world));
    },
    setMode(edit, world = null) {
      const published = edit && isPublished(world);
      // A published world is locked unless moderation is active. For its owner outside admin mode,
      // published true and moderation false give locked true; an unpublished or new world gives
      // false.
      const locked = published && !isModerationActive(world);
      deps.modeView()?.setMode({
        edit,
        isCampaign: deps.isCampaignMode(),
        isPublished: published,
        adminPendingReview: edit && isAdminPendingReview(world),
        locked,
        dirty: deps.isDirty(),
      });
      session.locked = locked;
    },
    deleteWorld() {
      const { world, worldId, locked } = session;
      // A lock blocks deletion except for a world pending review, the same exception that the
      // Delete button follows.
      if (!world || !worldId || (locked && !isAdminPendingReview(world))) return;
      // An empty owner id also falls through to the current world's user, because the operator is
      // a logical or.
      deps.deleteWorldById(worldId, world.userId || deps.currentWorldUserId());
    },
    // For the map under active moderation the world's address gets /map?adminModeration=1,
    // otherwise just /map. The check takes no world, so it judges the session's or else the
    // editor's.
    assetMutationUrl: (worldId, asset) =>
      `${worldUrl(deps.worldsApi, worldId)}/${asset}${isModerationActive() ? '?adminModeration=1' : ''}`,
    savingText: () => textOr('createWorld.saving', 'Guardando...'),
    moderatingText: () => textOr('createWorld.moderating', 'Moderando...'),
    // Reads the response body, so the caller should not read it again. A strike block and a
    // rejected image open the moderation dialog, an unavailable check shows a background error,
    // and any other code shows nothing and leaves isShown false.
    async readAssetError(response) {
      const answer = await readAnswer(response);
      const blockedOnly = answer.code === 'EDITOR_STRIKES_BLOCKED';
      const isRefused = blockedOnly || answer.code === 'IMAGE_MODERATION_REJECTED';
      const isUnreviewed = answer.code === 'IMAGE_MODERATION_UNAVAILABLE';
      if (isRefused) deps.showImageModerationDialog({ ...answer }, { blockedOnly });
      if (isUnreviewed) deps.showBackgroundError(deps.translate('imageModeration.unavailable'));
      // Without an error text in the answer, status 413 gives: asset upload failed (413).
      return {
        message: answer.error || `asset upload failed (${response.status})`,
        isShown: isRefused || isUnreviewed,
      };
    },
    warnIfModerationUnavailable(payload) {
      if (payload?.moderationWarning) deps.warn('Hubo un problema al moderar el contenido.');
    },
    updateGeneratedPreview,
    refreshFallbackPreview() {
      // When the world's record is not at hand, a stub with just the id is enough to look for an
      // official world.
      if (session.worldId) updateGeneratedPreview(session.world ?? { worldId: session.worldId });
      else deps.showBaseBackground();
    },
  };
}
