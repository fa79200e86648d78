import { followLanguage } from '../../i18n/follow-language';
import { isAnotherOverlayOpen } from '../../input/overlay-presence';
import { MAX_CAMPAIGN_WORLDS, MIN_CAMPAIGN_WORLDS } from '../../rules/worlds/world-limits';
import { isMenuScreenInFront, returnFocus } from '../../runtime/start-screen';
import { onFileDrag, refuseFiles } from '../events';
import { newRequestId } from '../persistence/world-requests';
import { type CampaignBody, publicWorldsUrl, sendCampaign } from './campaign-requests';
import { createCampaignCover } from './cover';
import { bindCampaignDialogKeys } from './dialog-keys';
import { mountCampaignDialog } from './dialog-markup';
import { CAMPAIGN_STEPS, createCampaignDialogView } from './dialog-view';
import { actionButton, partOf, windowOf } from './elements';
import type {
  CampaignDialogState,
  CampaignStep,
  CampaignWorld,
  EditorCampaignsDeps,
  UserCampaign,
} from './types';
import { createCampaignWorldPicker } from './world-picker';
import { worldMapUrl } from './world-summaries';

/** A service that doesn't answer keeps the designer for no longer than this. */
const PATIENCE_MS = 30_000;

interface CloseOptions {
  /** Also during a save. */
  force?: boolean;
  restoreFocus?: boolean;
}

/** Creates, edits and deletes one campaign at a time. */
export interface CampaignDialog {
  /** `worlds` are the designer's own approved ones. */
  open(campaign: UserCampaign | null | undefined, worlds: readonly CampaignWorld[]): void;
  /** True when it closed a dialog. */
  close(options?: CloseOptions): boolean;
  isBusy(): boolean;
  /** Has the list loaded once the designer has left the open dialog, which would else be closed. False without one. */
  postpone(loadList: () => unknown): boolean;
  /** What is to be loaded once the dialog has closed. */
  awaitedLoad(): (() => unknown) | null;
}

interface Opening {
  state: CampaignDialogState;
  close(options?: CloseOptions): boolean;
  postpone(loadList: () => unknown): void;
  awaitedLoad(): (() => unknown) | null;
}

export function createCampaignDialog(deps: EditorCampaignsDeps): CampaignDialog {
  let latest: Opening | null = null;
  const current = () => (latest?.state.signal.aborted ? null : latest);
  return {
    open(campaign, worlds) {
      latest = current() ?? openDialog(deps, campaign ?? null, worlds);
    },
    close: (options) => current()?.close(options) ?? false,
    isBusy: () => current()?.state.busy ?? false,
    postpone(loadList) {
      const opening = current();
      opening?.postpone(loadList);
      return Boolean(opening);
    },
    awaitedLoad: () => current()?.awaitedLoad() ?? null,
  };
}

function openDialog(
  deps: EditorCampaignsDeps,
  campaign: UserCampaign | null,
  worlds: readonly CampaignWorld[],
): Opening {
  const { document, translate } = deps;
  const window = windowOf(document);
  const events = new window.AbortController();
  const { signal } = events;
  const state: CampaignDialogState = {
    selected: (campaign?.worldIds ?? []).map(String),
    step: 'info',
    busy: false,
    overdue: false,
    signal,
  };
  const requestId = newRequestId();
  /** A try may have been stored without an answer, or the list is out of date. */
  let isListOld = false;
  let postponed: (() => unknown) | null = null;
  const origin = document.activeElement as HTMLElement | null;
  const screen = document.getElementById('editor-worlds-screen');
  const createButton = () => document.getElementById('btn-create-campaign');
  const wasInert = screen?.inert ?? false;

  const root = mountCampaignDialog(document, translate, campaign !== null);
  const view = createCampaignDialogView(root, translate);
  const saveButton = actionButton(root, 'save');
  const name = textField('#campaign-name', campaign?.name);
  const description = textField('#campaign-description', campaign?.description);
  const endingText = textField('#campaign-ending-text', campaign?.endingText);

  const cover = createCampaignCover({
    ...deps,
    root,
    state,
    campaign,
    showError: view.showError,
    onReadingChange: updateSaveButton,
  });
  // The picker draws while it is made; the first step does the same work a moment later.
  let hasPicker = false;
  const picker = createCampaignWorldPicker({
    ...deps,
    root,
    worlds,
    state,
    apiUrl: publicWorldsUrl(deps.apiUrl),
    onChange: () => hasPicker && refresh(),
    onLimit: () => view.showError('campaigns.maximumWorlds'),
  });
  hasPicker = true;
  followLanguage(deps, picker.reword, signal);

  function textField(selector: string, text: unknown): HTMLInputElement {
    const field = partOf<HTMLInputElement>(root, selector);
    let shown = '';
    // A text left in the language before would be saved as one of the new. What has been typed stays.
    function fill(): void {
      if (field.value !== shown) return;
      field.value = text ? deps.worldName(text) : '';
      shown = field.value;
    }
    fill();
    followLanguage(deps, fill, signal);
    return field;
  }

  const hasTexts = () => Boolean(name.value.trim() && description.value.trim());

  function updateSaveButton(): void {
    saveButton.disabled = state.busy || cover.isReading() || !hasTexts() || !picker.canContinue();
  }

  function refresh(): void {
    view.showError(null);
    updateSaveButton();
    cover.showAutomatic(picker.selectedWorlds(), (world) => worldMapUrl(deps, world));
  }

  function setStep(step: CampaignStep): void {
    if (state.busy || (step === 'details' && !picker.canContinue())) return;
    picker.cancelDrag();
    state.step = step;
    view.showStep(step, picker.canContinue());
    refresh();
    view.focusStep(step);
  }

  function stepBy(direction: number): void {
    const step = CAMPAIGN_STEPS[CAMPAIGN_STEPS.indexOf(state.step) + direction];
    if (step) setStep(step);
    else if (direction < 0) leave();
  }

  function close({ force = false, restoreFocus = true }: CloseOptions = {}): boolean {
    if (signal.aborted || (state.busy && !force)) return false;
    picker.release();
    events.abort();
    root.remove();
    if (screen) screen.inert = wasInert;
    if (restoreFocus) returnFocus(origin);
    return true;
  }

  /** The load takes the focus from the list. It comes back, unless the designer has gone on to something else. */
  async function leaveTo(loadList: () => unknown): Promise<void> {
    await loadList();
    const isFocusFree = document.activeElement === document.body && !isAnotherOverlayOpen(document, null);
    if (isFocusFree) returnFocus(createButton());
  }

  const awaitedLoad = () => (isListOld ? deps.reload : postponed);

  function leave(): void {
    const loadList = awaitedLoad();
    if (close() && loadList) void leaveTo(loadList);
  }

  async function send(body: CampaignBody | null, busyButton: HTMLElement): Promise<void> {
    picker.cancelDrag();
    state.busy = true;
    const endBusy = view.showBusy(busyButton);
    view.showError(null);
    const timer = window.setTimeout(() => {
      state.overdue = true;
      view.offerWayOut();
    }, PATIENCE_MS);
    const failure = await sendCampaign(deps, campaign, body);
    window.clearTimeout(timer);
    const wasOverdue = state.overdue;
    state.busy = false;
    state.overdue = false;
    if (signal.aborted) {
      // The list that the designer went back to is older than this.
      if (wasOverdue && !failure && isMenuScreenInFront(document, 'worlds-open')) void deps.reload();
      return;
    }
    if (failure) {
      isListOld ||= failure === 'campaigns.error' || failure === 'campaigns.changed';
      endBusy();
      view.showError(failure);
      updateSaveButton();
      return;
    }
    close({ restoreFocus: false });
    await deps.reload();
    returnFocus(createButton());
  }

  /** Out of a request that may still succeed: a second one could make the same campaign again. */
  function leaveOverdue(): void {
    if (state.overdue && close({ force: true })) void leaveTo(deps.reload);
  }

  function save(): void {
    if (state.busy || cover.isReading()) return;
    if (state.selected.length > MAX_CAMPAIGN_WORLDS) view.showError('campaigns.maximumWorlds');
    else if (state.step !== 'details') stepBy(1);
    else if (!hasTexts() || state.selected.length < MIN_CAMPAIGN_WORLDS) view.showError('campaigns.required');
    else
      void send(
        {
          name: name.value.trim(),
          description: description.value.trim(),
          endingText: endingText.value.trim(),
          language: document.documentElement.lang || 'en',
          worldIds: state.selected,
          ...cover.forSave(),
          ...(campaign ? null : { requestId }),
        },
        saveButton,
      );
  }

  const actions = {
    // A controller's B presses it also under the question whether to delete the campaign.
    back: () => (view.isConfirming() ? view.confirmDelete(false) : stepBy(-1)),
    next: () => stepBy(1),
    save,
    delete: () => view.confirmDelete(true),
    keep: () => view.confirmDelete(false),
    'confirm-delete': () => cover.isReading() || send(null, actionButton(root, 'confirm-delete')),
  };
  for (const [action, run] of Object.entries(actions))
    root
      .querySelector(`[data-action="${action}"]`)
      ?.addEventListener('click', () => (state.busy ? leaveOverdue() : run()));
  for (const field of [name, description]) field.addEventListener('input', updateSaveButton);
  partOf(root, 'form').addEventListener('submit', (event) => {
    event.preventDefault();
    save();
  });
  // A picture that misses the cover would open in place of the game, or beside it.
  onFileDrag(root, 'dragover', refuseFiles);
  onFileDrag(root, 'drop', refuseFiles);
  bindCampaignDialogKeys({
    root,
    state,
    picker,
    dismiss() {
      if (state.busy) leaveOverdue();
      else if (view.isConfirming()) view.confirmDelete(false);
      else leave();
    },
  });

  document.body.append(root);
  if (screen) screen.inert = true;
  setStep(campaign ? 'worlds' : 'info');
  return {
    state,
    close,
    postpone(loadList) {
      postponed = loadList;
    },
    awaitedLoad,
  };
}
