/*
 * Attaches the listeners of the world dialog and turns clicks, keys, drags and chosen files into
 * calls on a set of actions. Apart from one drag counter for each picker it stores nothing:
 * whether a picker accepts a file is read from the markup at the moment of the event. Background
 * and map share one picker routine and differ in their file handler and their removal. Files
 * dropped beside the pickers are refused by the dialog as a whole.
 */
import { isConfirmKey } from '../../runtime/dialog-keys';
import { onFileDrag, refuseFiles } from '../events';
import { buttonById } from '../persistence/buttons';
import type { WorldImageKind } from '../persistence/world-images';
import { fieldById, PICKER_IDS } from './elements';

/**
 * Gets undefined when a choice or a drop holds no file, so a handler has to cope with that.
 */
export type WorldFileHandler = (file: File | null | undefined) => unknown;

/** Leads to the controller's file browser, or to the system's dialog. */
export type OpenWorldFile = (
  kind: WorldImageKind,
  handleFile: WorldFileHandler,
  input: HTMLInputElement,
  preview: HTMLElement,
) => unknown;

export interface WorldModalActions {
  close(): void;
  delete(): void;
  publish(): unknown;
  reject(): unknown;
  approve(): unknown;
  create(): unknown;
  back(event: KeyboardEvent): void;
  updateDescriptionCount(): void;
  showAssetHelp(button: HTMLElement): void;
  hideAssetHelp(): void;
  showAssetHelpOnFocus(button: HTMLElement): void;
  toggleColorPalette(): void;
  openFile: OpenWorldFile;
  handleBackgroundFile: WorldFileHandler;
  handleMapFile: WorldFileHandler;
  /** Answers the placeholder's text. */
  removeBackground(): string;
  refreshBackgroundPreview(): void;
  removeMap(): void;
  renderColorPalette(): void;
}

/**
 * The click listener passes no arguments, so only actions that need none can be listed. The type
 * check ties each value to an existing action name.
 */
const BUTTON_ACTIONS = {
  'btn-cw-cancel': 'close',
  'btn-cw-close': 'close',
  'btn-cw-delete': 'delete',
  'btn-cw-publish': 'publish',
  'btn-cw-reject': 'reject',
  'btn-cw-approve': 'approve',
  'btn-cw-create': 'create',
  'cw-color-swatch': 'toggleColorPalette',
} as const satisfies Record<string, keyof WorldModalActions>;

/** A save is running, or the world is read-only. */
const isBusy = (modal: HTMLElement) => buttonById(modal, 'btn-cw-create')?.disabled === true;

function bindPicker(
  modal: HTMLElement,
  kind: WorldImageKind,
  ports: { openFile: OpenWorldFile; handleFile: WorldFileHandler; remove(): void },
): void {
  const preview = modal.querySelector<HTMLElement>(`#${PICKER_IDS[kind].preview}`);
  const input = fieldById(modal, PICKER_IDS[kind].input);
  const removeButton = buttonById(modal, PICKER_IDS[kind].remove);
  // A picker with any of its three elements missing gets no listeners at all.
  if (!preview || !input || !removeButton) return;
  // Asked anew at each event, since all three conditions sit in the markup and can change while
  // the dialog is open.
  const accepts = () => !input.disabled && !isBusy(modal) && !modal.classList.contains('readonly-mode');
  const highlight = (on: boolean) => preview.classList.toggle('drag-active', on);
  // Each child of the preview reports its own enter and leave.
  let depth = 0;

  preview.addEventListener('click', () => {
    if (accepts()) ports.openFile(kind, ports.handleFile, input, preview);
  });
  preview.addEventListener('keydown', (event) => {
    // Keys pressed in a focused child bubble up to here; the test of the target leaves them to
    // that child.
    if (event.target !== preview || !isConfirmKey(event)) return;
    event.preventDefault();
    // A held key keeps sending events. Their default is prevented as well, but only the first
    // makes a click, which then passes the same acceptance test as a mouse click.
    if (!event.repeat) preview.click();
  });
  onFileDrag(preview, 'dragenter', () => {
    if (!accepts()) return;
    // Moving from the frame onto a child sends the enter first (1 to 2) and then the leave (2 to
    // 1), so the highlight stays. Only the leave that reaches 0 takes it off.
    depth++;
    highlight(true);
  });
  onFileDrag(preview, 'dragover', (transfer) => {
    // Asked again during the drag, so a save that starts meanwhile changes the cursor and removes
    // the highlight.
    transfer.dropEffect = accepts() ? 'copy' : 'none';
    highlight(accepts());
  });
  onFileDrag(preview, 'dragleave', () => {
    // An enter that was not accepted was not counted, yet its leave still arrives; without the
    // limit the counter would fall to -1.
    depth = Math.max(0, depth - 1);
    if (depth === 0) highlight(false);
  });
  onFileDrag(preview, 'drop', (transfer) => {
    // A drop sends no dragleave, so the counter is set back by hand. Otherwise the next drag would
    // start too high and keep its highlight.
    depth = 0;
    highlight(false);
    // Of several files dropped together, the first is used.
    if (accepts()) ports.handleFile(transfer.files[0]);
    else refuseFiles(transfer);
  });
  input.addEventListener('change', () => {
    // The file is read before the value is emptied, because emptying it also clears the input's
    // file list.
    ports.handleFile(input.files?.[0]);
    // Else a picture that was improved meanwhile, under the same name, could not be chosen again.
    input.value = '';
  });
  removeButton.addEventListener('click', (event) => {
    // Keeps the click from an enclosing preview, where it would open the file browser.
    event.stopPropagation();
    if (isBusy(modal)) return;
    removeButton.classList.remove('visible');
    input.value = '';
    ports.remove();
  });
}

/**
 * Pointer and focus both show and hide the help, so it can be reached by mouse and by keyboard. A
 * click shows it too and goes no further.
 */
function bindHelpButton(button: HTMLElement, actions: WorldModalActions): void {
  button.addEventListener('pointerenter', () => actions.showAssetHelp(button));
  button.addEventListener('pointerleave', () => actions.hideAssetHelp());
  button.addEventListener('focus', () => actions.showAssetHelpOnFocus(button));
  button.addEventListener('blur', () => actions.hideAssetHelp());
  button.addEventListener('click', (event) => {
    event.preventDefault();
    event.stopPropagation();
    actions.showAssetHelp(button);
  });
}

/** For a fresh dialog; the listeners go with its markup. */
export function bindWorldModalView(modal: HTMLElement, actions: WorldModalActions): void {
  for (const [id, action] of Object.entries(BUTTON_ACTIONS)) {
    buttonById(modal, id)?.addEventListener('click', () => actions[action]());
  }
  // Every key pressed in the dialog is passed on; the action itself decides which of them means
  // back.
  modal.addEventListener('keydown', (event) => actions.back(event));
  fieldById(modal, 'cw-name')?.addEventListener('keydown', (event) => {
    // While an input method is composing, Enter confirms its suggestion and must not create the
    // world.
    if (event.key === 'Enter' && !event.isComposing) actions.create();
  });
  fieldById(modal, 'cw-description')?.addEventListener('input', () => actions.updateDescriptionCount());
  for (const button of modal.querySelectorAll<HTMLElement>('.cw-asset-help-btn'))
    bindHelpButton(button, actions);
  // Dragover and drop are both handled, because a browser left to itself may open a dropped file
  // in place of the page.
  onFileDrag(modal, 'dragover', refuseFiles);
  onFileDrag(modal, 'drop', refuseFiles);

  function removeBackground(): void {
    const text = actions.removeBackground();
    const placeholder = modal.querySelector<HTMLElement>(`#${PICKER_IDS.background.placeholder}`);
    if (placeholder) {
      // The action has already removed the image and supplied this text. Emptying the inline
      // colour and display lets the stylesheet decide again, and the preview is refreshed once the
      // placeholder is ready.
      placeholder.textContent = text;
      placeholder.style.color = '';
      placeholder.style.display = '';
    }
    actions.refreshBackgroundPreview();
  }
  // Passed on without its object, like the file handlers and removeMap, so an implementation can't
  // count on `this` being the actions.
  const { openFile } = actions;
  bindPicker(modal, 'background', {
    openFile,
    handleFile: actions.handleBackgroundFile,
    remove: removeBackground,
  });
  bindPicker(modal, 'map', { openFile, handleFile: actions.handleMapFile, remove: actions.removeMap });
  actions.renderColorPalette();
}
