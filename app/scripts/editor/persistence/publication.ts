import { setKeyedText } from '../../i18n/keyed-text';
import { isRecord } from '../../rules/is-record';
import { EDITOR_MIN_WORLD_LEVELS } from '../document/limits';
import { levelsOf, worldIdOf } from '../document/records';
import type { EditorId, EditorWorld } from '../document/types';
import { buttonById } from './buttons';
import {
  ANSWER_LIMIT_MS,
  type FetchWorlds,
  jsonRequest,
  refusalError,
  refusalTextKey,
  worldUrl,
} from './world-requests';
import type { WorldSaves } from './world-saves';

export interface PublicationContext {
  /** The world of the world dialog, if that is open. */
  modalWorld: EditorWorld | null;
  modalWorldId: EditorId | null;
  currentWorld: EditorWorld | null;
  campaignMode: boolean;
  dirty: boolean;
  setDirty(dirty: boolean): void;
  /** Counts the openings of the world dialog. */
  generation: number;
}

export interface EditorWorldPublicationDeps {
  document: Document;
  apiUrl: string;
  fetchWorlds: FetchWorlds;
  translate(key: string): string;
  alertUser(message: string): void;
  reportError(message: string, error: unknown): void;
  getContext(): PublicationContext;
  confirmPublish(): Promise<boolean>;
  confirmWithdraw(): Promise<boolean>;
  /** Stores the fields of the world dialog. */
  saveWorld(options: { closeAfter: boolean }): Promise<boolean>;
  /** The level screen's save. Refused while another one of it is under way. */
  saveLevels(): Promise<boolean>;
  isSavingLevels(): boolean;
  saves: Pick<WorldSaves, 'contentInTurn'>;
  /** Makes the open world's settings part of its baseline and of every undo step. */
  commitSavedMetadata(worldId: string): void;
  /** An administrator has opened somebody else's world. */
  isAdminWriteMode(): boolean;
  isAdminPending(world: EditorWorld): boolean;
  isModerationActive(world: EditorWorld): boolean;
  closeModal(): void;
  setReadOnly(readOnly: boolean): void;
  renderLevels(): void;
  renderGrid(): void;
  /** For the selected level. */
  renderConfig(): void;
  closeEditor(): void;
  /** With a world, the list comes back on its tab. */
  reloadWorlds(followed?: EditorWorld): unknown;
}

export interface EditorWorldPublicationController {
  /** Saves all that is unsaved and hands the world in for review. */
  publish(): Promise<void>;
  withdraw(button: HTMLButtonElement | null): Promise<void>;
  /** An administrator's decision. */
  moderate(approved: boolean): Promise<void>;
}

type Visibility = Pick<EditorWorld, 'isPublic' | 'approved'>;

interface Step extends PublicationContext {
  world: EditorWorld;
  worldId: string;
}

const FAILURES = {
  publish: { log: 'Failed to publish world', textKey: 'worlds.errorVisibility' },
  withdraw: { log: 'Failed to withdraw world', textKey: 'worlds.errorVisibility' },
  moderate: { log: 'Failed to moderate world', textKey: 'worlds.errorApproval' },
};

export function createEditorWorldPublicationController(
  deps: EditorWorldPublicationDeps,
): EditorWorldPublicationController {
  function readStep(): Step | null {
    const context = deps.getContext();
    const world = context.modalWorld ?? context.currentWorld;
    const worldId = String(context.modalWorldId || worldIdOf(world));
    return world && worldId ? { ...context, world, worldId } : null;
  }

  function isCurrent(step: Step): boolean {
    const now = readStep();
    return now?.generation === step.generation && now.worldId === step.worldId;
  }

  /** Its dialog may have been closed meanwhile, and even opened again. */
  const isStillOpen = (step: Step): boolean => readStep()?.worldId === step.worldId;

  /** The editor's record of this world. Read anew each time: a save replaces it. */
  function openWorld(step: Step): EditorWorld | null {
    const { currentWorld } = deps.getContext();
    return worldIdOf(currentWorld) === step.worldId ? currentWorld : null;
  }

  const hasUnsavedLevels = (step: Step) => openWorld(step) !== null && deps.getContext().dirty;
  const saveSettings = async (step: Step) => (await deps.saveWorld({ closeAfter: false })) && isCurrent(step);
  const reloadList = (followed?: EditorWorld) => Promise.resolve(deps.reloadWorlds(followed)).catch(() => {});

  function showBusy(button: HTMLButtonElement | null, key: string): void {
    if (!button) return;
    button.disabled = true;
    delete button.dataset.i18n;
    button.textContent = deps.translate(key);
  }

  function showIdle(button: HTMLButtonElement | null, key: string): void {
    if (button) button.disabled = false;
    setKeyedText(button, key, deps.translate);
  }

  /** Its publication failed, perhaps only for us. */
  let doubtedId = '';

  /** Then nothing can be saved any more, and the way back from the publication is all that is left. */
  async function isPublicAlready(step: Step): Promise<boolean> {
    if (step.worldId !== doubtedId) return false;
    try {
      const response = await deps.fetchWorlds(worldUrl(deps.apiUrl, step.worldId), {
        authInteractive: false,
        answerWithinMs: ANSWER_LIMIT_MS,
      });
      const stored: unknown = response.ok ? await response.json() : null;
      return isRecord(stored) && stored.isPublic === true;
    } catch {
      return false;
    }
  }

  /** True when the change is stored and its world still open. */
  async function changeVisibility(
    step: Step,
    action: keyof typeof FAILURES,
    { request, result, restoreButtons }: { request: object; result: Visibility; restoreButtons(): void },
  ): Promise<boolean> {
    try {
      const response = await deps.fetchWorlds(
        worldUrl(deps.apiUrl, step.worldId),
        jsonRequest('PUT', request),
      );
      if (!response.ok) throw await refusalError(`${action}-world`, response);
    } catch (error) {
      deps.reportError(FAILURES[action].log, error);
      if (action === 'publish') doubtedId = step.worldId;
      if (isCurrent(step)) {
        restoreButtons();
        deps.alertUser(deps.translate(refusalTextKey(error, FAILURES[action].textKey)));
      }
      return false;
    }
    Object.assign(step.world, result);
    const open = openWorld(step);
    if (open) {
      Object.assign(open, result);
      deps.commitSavedMetadata(step.worldId);
    }
    if (isStillOpen(step)) return true;
    // Whoever has gone back to the list sees it as it was before the change.
    void reloadList();
    return false;
  }

  function closeOpenModal(): void {
    if (deps.document.getElementById('create-world-modal')?.classList.contains('active')) deps.closeModal();
  }

  async function leaveWorld(step: Step): Promise<void> {
    step.setDirty(false);
    deps.closeModal();
    deps.closeEditor();
    await reloadList();
  }

  async function saveEverything(step: Step): Promise<boolean> {
    // The designer may have pressed Save just before.
    const isSavingLevels = deps.isSavingLevels();
    const revision = () => openWorld(step)?.contentRevision;
    const before = revision();
    await deps.saves.contentInTurn(step.worldId, async () => {});
    if (!isCurrent(step)) return false;
    if (hasUnsavedLevels(step)) {
      // He has just been told, or asked, why that save stored nothing.
      if (isSavingLevels && revision() === before) return false;
      const saved = await deps.saveLevels();
      if (!saved || hasUnsavedLevels(step) || !isCurrent(step)) return false;
    }
    return saveSettings(step);
  }

  async function publish(): Promise<void> {
    const step = readStep();
    const button = buttonById(deps.document, 'btn-cw-publish');
    if (!step || !button || step.world.isPublic || step.campaignMode) return;
    if (levelsOf(openWorld(step) ?? step.world).length < EDITOR_MIN_WORLD_LEVELS) {
      deps.alertUser(deps.translate('worlds.publishMinLevels'));
      return;
    }
    if (!(await deps.confirmPublish()) || !isCurrent(step)) return;

    const restoreButtons = () => showIdle(button, 'worlds.publish');
    showBusy(button, 'worlds.publishing');
    if (!(await isPublicAlready(step)) && !(await saveEverything(step))) {
      if (isCurrent(step)) restoreButtons();
      return;
    }
    const result = { isPublic: true, approved: step.world.approved === true };
    if (!(await changeVisibility(step, 'publish', { request: { isPublic: true }, result, restoreButtons })))
      return;
    restoreButtons();
    closeOpenModal();
    deps.setReadOnly(true);
    void reloadList(step.world);
  }

  async function withdraw(button: HTMLButtonElement | null): Promise<void> {
    const step = readStep();
    if (!step || !button || !step.world.isPublic || step.campaignMode) return;
    if (!(await deps.confirmWithdraw()) || !isCurrent(step)) return;

    const restoreButtons = () => showIdle(button, 'worlds.hide');
    showBusy(button, 'worlds.withdrawing');
    const result = { isPublic: false, approved: false };
    if (!(await changeVisibility(step, 'withdraw', { request: { isPublic: false }, result, restoreButtons })))
      return;
    restoreButtons();
    // A draft is its designer's alone: the service would refuse whatever the administrator went on to save.
    if (deps.isAdminWriteMode()) return leaveWorld(step);
    closeOpenModal();
    deps.setReadOnly(false);
    deps.renderLevels();
    deps.renderGrid();
    deps.renderConfig();
    void reloadList(step.world);
  }

  async function moderate(approved: boolean): Promise<void> {
    const step = readStep();
    if (!step || !deps.isAdminPending(step.world) || (approved && step.dirty)) return;
    if (approved && deps.isModerationActive(step.world) && !(await saveSettings(step))) return;

    const approve = buttonById(deps.document, 'btn-cw-approve');
    const reject = buttonById(deps.document, 'btn-cw-reject');
    const buttons = [approve, reject, buttonById(deps.document, 'btn-cw-delete')].filter(
      (found) => found !== null,
    );
    for (const button of buttons) button.disabled = true;
    showBusy(approved ? approve : reject, approved ? 'worlds.approving' : 'worlds.rejecting');
    function restoreButtons(): void {
      for (const button of buttons) button.disabled = false;
      showIdle(approve, 'worlds.approve');
      showIdle(reject, 'worlds.reject');
    }

    const result = { isPublic: approved, approved };
    // Only what was looked at is approved.
    const { contentRevision, bgTs = 0, mapTs = 0 } = openWorld(step) ?? step.world;
    const request = approved ? { approved, contentRevision, bgTs, mapTs } : result;
    if (!(await changeVisibility(step, 'moderate', { request, result, restoreButtons })) || !isCurrent(step))
      return;
    restoreButtons();
    await leaveWorld(step);
  }

  return { publish, withdraw, moderate };
}
